/*
 * Finds the achievement that the account wears in the server's list and showcase, with a snapshot
 * for the time before the answer. Changes announced inside the app arrive by subscription and
 * replace the data without another request.
 */
import { useEffect } from 'react';
import { subscribeAchievementShowcaseUpdate } from '@/achievements/showcaseSync';
import { api } from '@/api';
import { useServerData } from '@/components/useServerData';
import type { Achievement } from '@/contracts/achievements';
import { isRecord } from '@/core/text';
import { useAuth } from '@/session/authContext';

type Worn = { achievement: Achievement | null };

const snapshot = {
  name: 'home-worn-achievement',
  version: 1,
  // A stored null is valid: it says that nothing is worn.
  decode: (json: unknown): Worn | null =>
    isRecord(json) && (json.achievement === null || isRecord(json.achievement)) ? (json as Worn) : null,
};

/** The achievement that is shown at home; null until it is known. A change on the wall is followed at once. */
export function useWornAchievement(): Worn | null {
  const { accountId } = useAuth();
  const { data, replace } = useServerData<Worn>({
    async ask(token) {
      const { achievements, showcase } = await api.getAchievements(token);
      // With several equipped ids, the first match in the order of `achievements` wins, not the
      // first id.
      const worn = achievements.find(({ id }) => showcase?.equippedIds.includes(id));
      return { achievement: worn ?? null };
    },
    failed: '',
    snapshot,
  });
  useEffect(
    () =>
      subscribeAchievementShowcaseUpdate((update) => {
        // Updates for another account are ignored.
        if (update.accountId === accountId) replace({ achievement: update.equippedAchievement ?? null });
      }),
    [accountId, replace],
  );
  // Null means not known yet; an object whose achievement is null means that none is worn.
  return data;
}
