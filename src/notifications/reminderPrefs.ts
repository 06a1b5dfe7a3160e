/*
 * Fetches the account's reminder preferences from the server and keeps a copy per account on the
 * phone. `fetchReminderPrefs` stores each readable answer through `keepReminderPrefs`, and
 * `lastReminderPrefs` reads that copy back without asking the server. The account epoch ties an
 * answer to the account that asked for it.
 */
import { api } from '@/api';
import { DEFAULT_REMINDER_PREFS, type ReminderPrefs, readReminderPrefs } from '@/contracts/reminders';
import type { AccountData, AccountEpoch } from '@/core/account';
import { sameJsonOr } from '@/core/sameJson';
import { createStoredValue, type KeyValueStore } from '@/core/storage';
import { keyValue } from '@/native/keyValue';
import { reminderAccount } from './reminderAccount';

const keyOf = (accountId: string) => `norvane.reminder-prefs.v1:${accountId}`;
export const reminderPrefsData: AccountData = { name: 'reminder prefs', keys: (accountId) => [keyOf(accountId)] };

type Ports = { account: AccountEpoch; store: KeyValueStore; ask(token: string): Promise<unknown> };

/** When the account wants to be left in peace. The phone keeps it for the moments in which nobody has asked the server. */
export function createReminderPrefs({ account, store, ask }: Ports) {
  const storedValue = createStoredValue(store);
  const kept = (accountId: string) => storedValue({ key: keyOf(accountId), decode: readReminderPrefs });

  async function keepReminderPrefs(prefs: ReminderPrefs) {
    // Taken once, before the first wait, so that reading and writing use the same key even if the
    // account changes in between.
    const accountId = account.current();
    if (!accountId) return;
    const held = await kept(accountId).read();
    // Skips the write when `sameJsonOr` hands back the very object that was held.
    if (sameJsonOr<unknown>(held, prefs) !== held) await kept(accountId).write(prefs);
  }

  return {
    keepReminderPrefs,
    /** Asks the server. Undefined when it doesn't say. */
    async fetchReminderPrefs(token: string): Promise<ReminderPrefs | undefined> {
      // Bound before the request goes out; afterwards it would accept an answer meant for the
      // account before.
      const asking = account.bind();
      const prefs = readReminderPrefs(await ask(token).catch(() => null));
      if (!prefs) return undefined;
      // Nothing waits between this check and the moment `keepReminderPrefs` takes the account, so
      // both see the same one. If the account has changed or storing fails, the caller still gets
      // the answer.
      if (asking.isCurrent()) await keepReminderPrefs(prefs).catch(() => undefined);
      return prefs;
    },
    /** What the server said last. */
    async lastReminderPrefs(): Promise<ReminderPrefs> {
      const accountId = account.current();
      const held = accountId
        ? await kept(accountId)
            .read()
            .catch(() => null)
        : null;
      // Also the way out when nobody is signed in or the read fails.
      return held ?? DEFAULT_REMINDER_PREFS;
    },
  };
}

export const { keepReminderPrefs, fetchReminderPrefs, lastReminderPrefs } = createReminderPrefs({
  account: reminderAccount,
  store: keyValue,
  ask: api.getReminderPrefs,
});
