import type { StyleProp, TextStyle } from 'react-native';

export type LongTextFieldProps = {
  /** What it begins with. It keeps its text by itself, so that a key costs the same in a long text as in a short one. */
  initialText: string;
  onChangeText(text: string): void;
  placeholder: string;
  accessibilityLabel: string;
  /** Size and colour of the text. The field fills its place and scrolls within. */
  style?: StyleProp<TextStyle>;
};
