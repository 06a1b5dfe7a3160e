export const WELLBEING_CARE_CONTRACT_VERSION = 1;
export const WELLBEING_CARE_ROUTE = '/me/wellbeing-care';
export const WELLBEING_PROFILE_ROUTE = '/me/wellbeing-profile';

/** Care around the user's own cycle, worked out from what was entered and nothing else. */
export type CycleCare = {
  enabled: boolean;
  /** YYYY-MM-DD on the phone's calendar; null whenever the care is off. */
  lastPeriodStart: string | null;
  cycleLengthDays: number;
  periodLengthDays: number;
  /** How many days ahead the first reminder comes; 0 for none. */
  advanceDays: number;
  /** HH:MM on the phone's clock. */
  reminderTime: string;
  /** Leaves the subject out of what a locked screen shows. */
  discreetMode: boolean;
};

/** A weekly reminder to ask a partner how they are. It records nothing about them. */
export type PartnerCare = {
  enabled: boolean;
  /** 0 is Sunday. */
  weekday: number;
  reminderTime: string;
};

export type WellbeingCarePreferences = {
  contractVersion: number;
  cycle: CycleCare;
  partner: PartnerCare;
  /** Set by the server with each change. */
  updatedAt: number | null;
};

export const defaultWellbeingCarePreferences = (): WellbeingCarePreferences => ({
  contractVersion: WELLBEING_CARE_CONTRACT_VERSION,
  cycle: {
    enabled: false,
    lastPeriodStart: null,
    cycleLengthDays: 28,
    periodLengthDays: 5,
    advanceDays: 3,
    reminderTime: '20:00',
    discreetMode: true,
  },
  partner: { enabled: false, weekday: 5, reminderTime: '20:00' },
  updatedAt: null,
});
