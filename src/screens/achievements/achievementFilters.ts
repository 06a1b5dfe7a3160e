/*
 * Defines the two achievement filters and the choices offered for each, in display order. Both
 * lists begin with ALL, the value that stands for no narrowing.
 */
import { ACHIEVEMENT_RARITY_META, ACHIEVEMENT_RARITY_ORDER } from '@/achievements/rarity';
import type { AchievementCategory, AchievementRarity } from '@/contracts/achievements';

export const ALL = 'all';

export type AchievementFilters = { category: AchievementCategory | typeof ALL; rarity: AchievementRarity | typeof ALL };

export const CATEGORIES: readonly { value: AchievementFilters['category']; label: string }[] = [
  { value: ALL, label: '全部' },
  { value: 'study', label: '学习' },
  { value: 'growth', label: '成长' },
  { value: 'companionship', label: '陪伴' },
  { value: 'schedule', label: '日程' },
  { value: 'bookkeeping', label: '记账' },
  { value: 'contribution', label: '贡献' },
];

/**
 * Built from the shared rarity order and labels, so a rarity added there appears here by itself.
 * Categories, in contrast, are written out by hand.
 */
export const RARITIES: readonly { value: AchievementFilters['rarity']; label: string }[] = [
  { value: ALL, label: '全部' },
  ...ACHIEVEMENT_RARITY_ORDER.map((value) => ({ value, label: ACHIEVEMENT_RARITY_META[value].label })),
];
