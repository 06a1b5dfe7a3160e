export const ACHIEVEMENT_CATEGORIES = [
  'study',
  'growth',
  'companionship',
  'schedule',
  'bookkeeping',
  'contribution',
] as const;
export type AchievementCategory = (typeof ACHIEVEMENT_CATEGORIES)[number];

/** Highest first. */
export const ACHIEVEMENT_RARITY_ORDER = ['legendary', 'epic', 'rare', 'uncommon', 'common'] as const;
export type AchievementRarity = (typeof ACHIEVEMENT_RARITY_ORDER)[number];

export type Achievement = {
  id: string;
  name: string;
  description: string;
  /** A category of the future is shown only among all. */
  category: AchievementCategory | (string & {});
  rarity?: string;
  kind: 'title' | 'badge' | (string & {});
  unlocked: boolean;
  unlockedAt?: number | null;
  progressCurrent?: number | null;
  progressTarget?: number | null;
  progressPercent?: number | null;
  progressUnit?: string | null;
  /** The day from which is counted, as the server writes it. */
  progressStartsAt?: string | null;
  rewardCoins?: number;
  rewardExp?: number;
  limited?: boolean;
  limitedLabel?: string | null;
  icon?: string | null;
};

/** What is shown at home. */
export type AchievementShowcase = {
  slotCount: number;
  maxSlots: number;
  equippedIds: string[];
  nextSlotCost: number | null;
};

export type AchievementsAnswer = { achievements: Achievement[]; showcase: AchievementShowcase };
