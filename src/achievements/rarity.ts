import { ACHIEVEMENT_RARITY_ORDER, type Achievement, type AchievementRarity } from '@/contracts/achievements';

export { ACHIEVEMENT_RARITY_ORDER };

type RarityMeta = { label: string; color: string; border: string; background: string; glow: string };

export const ACHIEVEMENT_RARITY_META: Readonly<Record<AchievementRarity, RarityMeta>> = {
  legendary: {
    label: '传说',
    color: '#A86B0D',
    border: '#E0B34D',
    background: '#FFF4D6',
    glow: 'rgba(224,179,77,0.26)',
  },
  epic: { label: '史诗', color: '#7856A8', border: '#A788CD', background: '#F1EBF8', glow: 'rgba(120,86,168,0.2)' },
  rare: { label: '稀有', color: '#3478A5', border: '#6AA6CF', background: '#E9F3FA', glow: 'rgba(52,120,165,0.2)' },
  uncommon: {
    label: '进阶',
    color: '#2F7D61',
    border: '#69A98D',
    background: '#E7F3ED',
    glow: 'rgba(47,125,97,0.18)',
  },
  common: { label: '普通', color: '#60716C', border: '#AAB8B3', background: '#EEF2F0', glow: 'rgba(96,113,108,0.16)' },
};

const isRarity = (value: unknown): value is AchievementRarity =>
  (ACHIEVEMENT_RARITY_ORDER as readonly unknown[]).includes(value);

/** The server's word, or what the size of the goal and of its reward suggest. */
export function resolveAchievementRarity(achievement: Partial<Achievement>): AchievementRarity {
  const { rarity, progressTarget, rewardCoins: coins = 0, rewardExp: exp = 0 } = achievement;
  const target = progressTarget ?? 0;
  if (isRarity(rarity)) return rarity;
  if (target >= 3000 || coins >= 500) return 'legendary';
  if (target >= 500 || exp >= 100) return 'epic';
  if (target >= 100 || coins >= 100) return 'rare';
  return target >= 20 || coins >= 30 ? 'uncommon' : 'common';
}

export const achievementRarityRank = (achievement: Partial<Achievement>) =>
  ACHIEVEMENT_RARITY_ORDER.indexOf(resolveAchievementRarity(achievement));

export const achievementMatchesFilters = (achievement: Achievement, category: string, rarity: string) =>
  (category === 'all' || achievement.category === category) &&
  (rarity === 'all' || resolveAchievementRarity(achievement) === rarity);

/** The rarest first; among those the limited ones, then what is unlocked or nearest to it. */
export function compareAchievementsForDisplay(a: Achievement, b: Achievement): number {
  return (
    achievementRarityRank(a) - achievementRarityRank(b) ||
    Number(b.limited ?? false) - Number(a.limited ?? false) ||
    Number(b.unlocked) - Number(a.unlocked) ||
    (b.progressPercent ?? -1) - (a.progressPercent ?? -1) ||
    a.name.localeCompare(b.name, 'zh-CN')
  );
}

type Subtitle = { rarityLabel: string; limited?: boolean; limitedLabel?: string | null; omitRarity?: boolean };

export function achievementShowcaseSubtitle({ rarityLabel, limited, limitedLabel, omitRarity }: Subtitle): string {
  if (!limited) return rarityLabel;
  const label = limitedLabel || '限定';
  return omitRarity ? label : `${rarityLabel} · ${label}`;
}
