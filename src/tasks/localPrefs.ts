import type { KeyValueStore } from '@/core/storage';
import { keyValue } from '@/native/keyValue';

export const CALENDAR_MODE_KEY = 'zp-plan-calendar-mode';
export const PLAN_QUICK_CARDS_KEY = 'zp-plan-quick-cards-v1';
/** "1" once the user doesn't want to be asked for a footprint after a plan is done. */
export const PLAN_FOOTPRINT_OFF_KEY = 'zp-plan-footprint-prompt-off';
/** Written by earlier versions only. */
export const SCHEDULE_CARDS_KEY = 'zp-plan-schedule-cards';

export const WARM_LOCAL_PREF_KEYS = [CALENDAR_MODE_KEY, PLAN_QUICK_CARDS_KEY, SCHEDULE_CARDS_KEY] as const;

/** A few settings of the phone, read once at the start so that the plan tab has them in its first frame. */
export function createLocalPrefs(store: Pick<KeyValueStore, 'getMany' | 'set'>) {
  const held = new Map<string, string | null>();
  return {
    /** Never fails: what cannot be read is as if it had never been set. */
    async warmLocalPrefs(keys: readonly string[] = WARM_LOCAL_PREF_KEYS): Promise<void> {
      if (keys.length === 0) return;
      const values = await store.getMany(keys).catch(() => []);
      values.forEach((value, at) => {
        held.set(keys[at], value);
      });
    },
    peekLocalPref: (key: string): string | null => held.get(key) ?? null,
    setLocalPref(key: string, value: string): void {
      held.set(key, value);
      store.set(key, value).catch(() => undefined);
    },
  };
}

export const { warmLocalPrefs, peekLocalPref, setLocalPref } = createLocalPrefs(keyValue);
