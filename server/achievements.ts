import type { AchievementCategory, AchievementRarity } from '@/contracts/achievements';
import { readContent } from './content';
import type { Pet } from './pet/care';

/** So much of something that the server counts. With dates, only what came between them. */
export type Goal = { count: string; target: number; unit: string; scope?: string; from?: string; until?: string };

export type Achievement = {
  id: string;
  name: string;
  description: string;
  category: AchievementCategory;
  rarity: AchievementRarity;
  kind: 'badge' | 'title';
  icon: string;
  rewardCoins: number;
  rewardExp: number;
  limited: boolean;
  limitedLabel?: string;
  goal: Omit<Goal, 'unit'>;
  outfit?: string;
};

const { counts, achievements } = readContent<{
  counts: Record<string, { unit: string }>;
  achievements: Achievement[];
}>('achievements');

export const ACHIEVEMENTS: readonly Achievement[] = achievements;

export const unitOf = ({ count }: Pick<Goal, 'count'>) => counts[count].unit;

/** How far a pet has come with what a goal counts. */
export const countOf = ({ level, counts }: Pick<Pet, 'level' | 'counts'>, { count, scope }: Omit<Goal, 'unit'>) =>
  count === 'level' ? level : (counts[scope ? `${count}:${scope}` : count] ?? 0);

/** What an outfit that comes with an achievement asks for. Those of a year are handed over with its title. */
export function outfitGoal(outfit: string): Goal | undefined {
  const goal = achievements.find((achievement) => achievement.outfit === outfit && !achievement.limited)?.goal;
  return goal && { ...goal, unit: unitOf(goal) };
}
