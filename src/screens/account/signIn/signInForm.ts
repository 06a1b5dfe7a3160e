import type { EmailStage } from '@/utils/emailAdvice';

/** What the person types and chooses on the sign-in screen. It is kept while they look at the other ways in. */
export type SignInForm = {
  mode: 'login' | 'register';
  method: 'phone' | 'email_code' | 'password';
  /** The ways in by code: first the code, then, for a new account, the consents. */
  otpStep: 'verify' | 'consent';
  /** Registration with a password: first the account, then the consents. */
  registerStep: 1 | 2;

  phone: string;
  /** E-mail address, phone number or user name. */
  account: string;
  adviceStage: EmailStage;
  /** The address that was probably meant. */
  suggestion: string | null;
  password: string;
  passwordShown: boolean;
  nickname: string;
  stayLoggedIn: boolean;

  birthYear: number | null;
  /** 1 to 12. */
  birthMonth: number | null;
  agreedToTerms: boolean;
  adult: boolean;
  thirdPartyAi: boolean;

  /** The one line that says what is wrong. */
  error: string | null;
};

export const EMPTY_FORM: SignInForm = {
  mode: 'login',
  method: 'password',
  otpStep: 'verify',
  registerStep: 1,
  phone: '',
  account: '',
  adviceStage: 'typing',
  suggestion: null,
  password: '',
  passwordShown: false,
  nickname: '',
  stayLoggedIn: true,
  birthYear: null,
  birthMonth: null,
  agreedToTerms: false,
  adult: false,
  thirdPartyAi: false,
  error: null,
};
