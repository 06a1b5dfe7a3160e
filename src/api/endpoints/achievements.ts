import { call } from '../call';

export const achievements = {
  getAchievements: (token: string) => call('GET', '/achievements', token),
  setAchievementShowcase: (token: string, equippedIds: readonly unknown[]) =>
    call('POST', '/achievements/showcase', token, { equippedIds }),
};
