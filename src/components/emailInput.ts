import type { TextInputProps } from 'react-native';

/** For every field that takes an address: nothing in it is a word to be corrected. */
export const emailInput = {
  keyboardType: 'email-address',
  autoComplete: 'email',
  autoCapitalize: 'none',
  autoCorrect: false,
  spellCheck: false,
} as const satisfies TextInputProps;
