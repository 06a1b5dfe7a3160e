import type { Achievement, AchievementShowcase } from '@/contracts/achievements';
import { createEmitter } from '@/core/signals';

/** Tells the home page what is worn now, without asking the server again. */
const updates = createEmitter<{
  accountId: string;
  showcase: AchievementShowcase;
  equippedAchievement?: Achievement;
}>();

export const subscribeAchievementShowcaseUpdate = updates.subscribe;
export const publishAchievementShowcaseUpdate = updates.emit;
