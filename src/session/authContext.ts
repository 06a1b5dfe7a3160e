import { createContext, useContext } from 'react';
import type { ConsentChoices, RegistrationDetails, SessionUser } from '@/contracts/account';

/** How a sign-in by code ended: signed in, or the address has no account yet. */
export type EmailCodeSignIn =
  { needsRegistration: false } | { needsRegistration: true; registrationToken: string; maskedEmail: string };

export type PhoneCodeSignIn =
  { needsRegistration: false } | { needsRegistration: true; registrationToken: string; maskedPhone: string };

export type PhoneCodeRequest = { maskedPhone: string; retryAfterSeconds: number };

export type SessionState = {
  /** The live session token; null means signed out. */
  token: string | null;
  /** Whose session it is. Known from the first moment, also without a network: what the device keeps per account hangs on it. */
  accountId: string | null;
  /** The signed-in account, null until loaded. */
  user: SessionUser | null;
  /** True until the restore at start has finished. */
  loading: boolean;
  /** What the account must still sign; the app only tests whether it is empty. */
  pendingConsents: unknown[];
  aiAuthorized: boolean;
  publicContentContributionAuthorized: boolean;
  birthYearMissing: boolean;
  needsOnboarding: boolean;
  /** Nobody signed out here: why the server takes the last session no more. */
  sessionEnded: 'expired' | 'account_deleted' | null;
};

export type AuthOperations = {
  completeOnboarding(): void;
  submitBirthYear(year: number, month: number): Promise<void>;
  register(
    email: string,
    password: string,
    displayName: string,
    agreedToTerms: boolean,
    consents: ConsentChoices,
    birthYear: number,
    birthMonth: number,
    emailCode?: string,
  ): Promise<void>;
  login(email: string, password: string): Promise<void>;
  loginWithEmailCode(email: string, code: string): Promise<EmailCodeSignIn>;
  registerWithEmail(registrationToken: string, details: RegistrationDetails): Promise<void>;
  requestPhoneSmsCode(phone: string): Promise<PhoneCodeRequest>;
  verifyPhoneSmsCode(phone: string, code: string): Promise<PhoneCodeSignIn>;
  registerWithPhone(registrationToken: string, details: RegistrationDetails): Promise<void>;
  requestPhoneBindCode(phone: string): Promise<PhoneCodeRequest>;
  bindPhone(phone: string, code: string): Promise<void>;
  logout(options?: { accountDeleted?: boolean }): Promise<void>;
  updateAvatar(avatarUrl: string | null): Promise<void>;
  signConsents(consents: ConsentChoices): Promise<void>;
  setAiAuthorization(authorized: boolean): Promise<boolean>;
  setPublicContentContributionAuthorization(authorized: boolean): Promise<boolean>;
  refreshSession(): Promise<void>;
  changeLoginPassword(code: string, newPassword: string): Promise<{ emailVerifiedByThisChange: boolean }>;
  requestLoginPasswordChangeCode(): Promise<{ maskedEmail: string; retryAfterSeconds: number }>;
  changeAccountEmailSequential(email: string, newCode: string, currentProof: string): Promise<{ email: string }>;
};

export type AuthContextValue = SessionState & AuthOperations;

/** Filled by `AuthProvider`. It stands apart so that tests can put a session of their own around a screen. */
export const AuthContext = createContext<AuthContextValue | null>(null);

export function useAuth(): AuthContextValue {
  const value = useContext(AuthContext);
  if (!value) throw new Error('useAuth must be used inside AuthProvider');
  return value;
}
