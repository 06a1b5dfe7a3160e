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

/** A job that the pet can take. */
export type PetJob = {
  id: string;
  name: string;
  minLevel: number;
  minEducation?: EducationLevel;
  staminaCost: number;
  spiritCost: number;
  satietyCost: number;
  durationMs: number;
  coinReward: number;
  /** The server's own verdict; it outranks every test made here. */
  canStart?: boolean;
  blockedReason?: string;
};

/** What one serving gives. */
export type PetFood = { id: string; name: string; price: number; stamina: number; satiety: number };

/** What one use gives. */
export type PetToy = { id: string; name: string; price: number; spirit: number; affection: number };

/** One outfit of the wardrobe. */
export type PetCatalogSkin = {
  id: string;
  name: string;
  description?: string;
  /** One of the known rarities; any other text counts as none. */
  rarity?: string;
  limited?: boolean;
  limitedLabel?: string;
  /** Set on the outfits that come with a stage of education. */
  educationLevel?: string;
  /** When present, it alone says whether the outfit is owned. */
  unlocked?: boolean;
  /** How it is earned, in the server's words. */
  unlockLabel?: string;
  /** Why it is still locked. */
  lockedReason?: string;
  unlockProgressCurrent?: number;
  unlockProgressTarget?: number;
  unlockProgressUnit?: string;
  unlockAchievementId?: string;
  unlockActivityStreakStartsOn?: string;
  /** It may be worn before it is owned. */
  trialEquippable?: boolean;
};

/** One colour theme. */
export type AppThemeItem = {
  id: string;
  /** "standard" themes colour the app; "limited" ones are backgrounds for the pet. */
  kind: string;
  name: string;
  description?: string;
  /** The palette to draw, when it is not the one of the same id. */
  visualThemeId?: string;
  owned: boolean;
  equipped: boolean;
  purchasable?: boolean;
  priceCoins?: number;
  lockedReason?: string;
  unlockLabel?: string;
  unlockedAt?: string;
  unlockProgressCurrent?: number;
  unlockProgressTarget?: number;
  unlockProgressUnit?: string;
};

export type AppThemeCatalog = { coins?: number; items: AppThemeItem[] };

/** What a finished stage of education brings; foods and toys by their ids. */
export type GraduationReward = {
  coins: number;
  exp: number;
  maxStaminaBonus: number;
  foods?: string[];
  toys?: string[];
};

export type EducationStudyPolicy = {
  label: string;
  /** Lessons that finish the stage. */
  requiredSessions: number;
  /** What one lesson costs. */
  staminaCost: number;
  spiritCost: number;
  satietyCost: number;
  durationMs: number;
  subjects: string[];
  /** The stage's own outfit, and the one that comes with the next. */
  outfit: EducationOutfitRef;
  promotedOutfit?: EducationOutfitRef;
  graduationReward?: GraduationReward;
};

export type GrowthStage = { label: string; minLevel: number };

export type AffectionTitle = { title: string; icon?: string; minAffection: number };

/** The numbers of care, for explanations and advice. */
export type CareRules = {
  maxLevel: number;
  levelUpMaxStaminaBonus: number;
  maxStaminaCap: number;
  restDurationMinutes: number;
  restStaminaRecovery: number;
  restSpiritRecovery: number;
  idleStaminaRegenMinutesPerPoint: number;
  patMoodDailyLimit: number;
  patSpiritGain: number;
  patExpDailyCap: number;
  patExpGain: number;
  playMoodDailyLimit: number;
  playSpiritGain: number;
  playExpGain: number;
  minPlaySatiety: number;
  hungrySatietyAtOrBelow: number;
  tiredSpiritAtOrBelow: number;
  tiredStaminaAtOrBelow: number;
  curiousStaminaAtLeast: number;
  curiousSatietyAtLeast: number;
  happyAffectionAtLeast: number;
};

export type PetPolicy = {
  /** Lowest first. */
  educationOrder?: readonly EducationLevel[];
  growthStages?: GrowthStage[];
  affectionTitles?: AffectionTitle[];
  /** Points of the first, second, … counted day of a week. */
  affectionWeeklyDayPoints?: number[];
  affectionWeeklyMaxPoints?: number;
  maxAffection?: number;
  maxLevel?: number;
  /** What study and work need. */
  minActivitySpirit?: number;
  minActivitySatiety?: number;
  minPlaySatiety?: number;
  restDurationMs?: number;
  restStaminaRecovery?: number;
  restSpiritRecovery?: number;
  careRules?: Partial<CareRules>;
};

/** Everything that there is to do and to own, seen from one pet. */
export type PetCatalog = {
  jobs: PetJob[];
  foods: PetFood[];
  toys: PetToy[];
  skins: PetCatalogSkin[];
  studyByEducation: Partial<Record<EducationLevel, EducationStudyPolicy>>;
  policy?: PetPolicy;
  appThemes?: AppThemeCatalog;
};
