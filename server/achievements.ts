import { readContent } from './content';

/** So much of something that the server counts. With dates, only what came between them. */
export type Goal = { count: string; target: number; unit: string; from?: string; until?: string };

export type Achievement = { id: string; limited: boolean; goal: Omit<Goal, 'unit'>; outfit?: string };

const { counts, achievements } = readContent<{
  counts: Record<string, { unit: string }>;
  achievements: Achievement[];
}>('achievements');

export const ACHIEVEMENTS: readonly Achievement[] = achievements;

/** What an outfit that comes with an achievement asks for. Those of a year are handed over with its title. */
export function outfitGoal(outfit: string): Goal | undefined {
  const goal = achievements.find((achievement) => achievement.outfit === outfit && !achievement.limited)?.goal;
  return goal && { ...goal, unit: counts[goal.count].unit };
}
