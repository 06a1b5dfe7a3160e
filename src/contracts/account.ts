/** The signed-in account as the server sends it. */
export type SessionUser = {
  /** The key of every per-account store on the device. */
  id: string;
  email?: string | null;
  displayName: string;
  avatarUrl?: string | null;
  emailVerified: boolean;
  phoneVerified: boolean;
  /** The bound phone number in masked form, for display. */
  phoneMasked?: string | null;
  /** "phone_sms" for accounts that sign in by SMS code and have no password. */
  authProvider: string;
  /** The app tells "super_admin", "admin", "contributor" and "invite_manager" apart. */
  role: string;
  isAdmin: boolean;
  /** Further markers, in the words of `role`. */
  identityMarkers: string[];
};

export type ConsentChoices = { thirdPartyAi?: boolean; adult?: boolean };

export type RegistrationDetails = {
  displayName: string;
  agreedToTerms: boolean;
  consents: ConsentChoices;
  birthYear: number;
  /** 1 to 12. */
  birthMonth: number;
};

/** The same as it travels. */
export type RegistrationProfile = Omit<RegistrationDetails, 'consents'> & {
  consentThirdPartyAi?: boolean;
  consentAdult?: boolean;
};

/** The answer of every sign-in and registration. */
export type AuthSessionResponse = { needsRegistration?: false; token: string; user: SessionUser };

/** The address or number was proved, but has no account yet. */
export type RegistrationNeeded = {
  needsRegistration: true;
  registrationToken: string;
  maskedEmail?: string;
  maskedPhone?: string;
};

/** The signed-in account with what the session has to know of it. */
export type AccountAnswer = SessionUser & {
  pendingConsents?: unknown[];
  aiAuthorized?: boolean;
  publicContentContributionAuthorized?: boolean;
  birthYearMissing?: boolean;
};

/** Which ways to sign in and to prove an address this server has. */
export type AuthCapabilities = {
  phoneSms?: { available?: boolean };
  email?: {
    available?: boolean;
    /** Registration with an address needs a code sent to it. */
    required?: boolean;
    supportsBindMissingEmail?: boolean;
    supportsEmailChange?: boolean;
    /** From a mistyped mail domain to the right one. */
    domainCorrections?: Record<string, string>;
  };
};

/** The same with nothing left open. Only an exact "true" opens a way. */
export function readAuthCapabilities({ phoneSms, email }: AuthCapabilities) {
  return {
    sms: phoneSms?.available === true,
    emailCode: email?.available === true,
    emailCodeRequired: email?.required === true,
    canBindEmail: email?.supportsBindMissingEmail === true,
    canChangeEmail: email?.supportsEmailChange === true,
    domainCorrections: email?.domainCorrections ?? {},
  };
}
export type KnownCapabilities = ReturnType<typeof readAuthCapabilities>;

/** The code of a 401 when the token's whole account is gone: nothing of it may stay on the phone. */
export const ACCOUNT_DELETED = 'account_deleted';

export type CodeSent = { maskedEmail: string; retryAfterSeconds: number };
export type PhoneCodeSent = { maskedPhone: string; retryAfterSeconds: number };
