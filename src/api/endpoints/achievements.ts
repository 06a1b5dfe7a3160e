/*
 * Reads the user's achievements and replaces the showcase by sending the equipped ids in the order
 * given, without checking them here.
 */
import type { AchievementShowcase, AchievementsAnswer } from '@/contracts/achievements';
import { call } from '../call';

export const achievements = {
  getAchievements: (token: string) => call<AchievementsAnswer>('GET', '/achievements', token),
  setAchievementShowcase: (token: string, equippedIds: readonly string[]) =>
    call<{ showcase: AchievementShowcase }>('POST', '/achievements/showcase', token, { equippedIds }),
};
