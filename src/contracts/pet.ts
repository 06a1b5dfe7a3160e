/** Built-in moods; the server may send others, which are shown as they stand. */
export type PetMood = 'calm' | 'happy' | 'sleepy' | 'curious' | 'hungry' | 'tired';

/** Lowest first. */
export type EducationLevel =
  'kindergarten' | 'preschool' | 'elementary' | 'middle' | 'high' | 'college' | 'master' | 'doctor';

export type EducationOutfitRef = { skinId: string; educationLevel: EducationLevel; name: string };

type PetTitle = { icon: string; title: string };

/** The pet as the server keeps it. Times are epoch milliseconds, day keys are YYYY-MM-DD. */
export type PetProfile = {
  petName: string;
  mipoAvatarUrl: string | null;
  /** Coins that the next rename costs. */
  renameCostNext?: number;
  level: number;
  exp: number;
  nextLevelExp: number;
  levelTitle?: PetTitle;
  affectionTitle?: PetTitle;
  mood: PetMood | (string & {});
  stamina: number;
  maxStamina: number;
  /** 0 to 100, as is the spirit. */
  satiety: number;
  spirit: number;
  coins: number;
  affection: number;
  affectionActiveDays: number;
  affectionWeekDays: number;
  affectionWeekStart: string;
  affectionActivityDate: string;
  education: EducationLevel;
  educationReward?: { outfit: EducationOutfitRef };
  studyProgress: number;
  studyingSubject: string;
  lastStudyDate: string;
  /** The pet does one of rest, study and work at a time. */
  isResting: boolean;
  restEndsAt: number;
  isStudying: boolean;
  studyEndsAt: number;
  isWorking: boolean;
  workEndsAt: number;
  workingJobId: string | null;
  careDate: string;
  playsToday?: number;
  /** How many of each the pet has; a missing id is none. */
  foods: Record<string, number>;
  toys: Record<string, number>;
  ownedSkins: string[];
  trialSkinIds: string[];
  /** Empty counts as "sprout". */
  equippedSkinId: string;
  skinUnlockDates: Record<string, string>;
  limitedTitleKeys: string[];
  /** Null is none; absent is the first of `limitedTitleKeys`. */
  equippedLimitedTitleKey?: string | null;
  equippedAppThemeId: string;
};
