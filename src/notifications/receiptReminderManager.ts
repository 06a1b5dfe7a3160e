/*
 * Keeps the phone's daily receipt notifications and the floating overlay in line with the wishes
 * stored for the active account. Account changes, new quiet hours and saved wishes all end in
 * `reconcile`, which reads the stored document, builds the plans, clears what does not match and
 * schedules what is missing. These runs wait in one queue, while the account and quiet hours
 * change at once, outside it. A run therefore carries a `stillWanted` check taken when it was
 * asked for, and consults it after waiting, before it touches shared state.
 */
import { DEFAULT_REMINDER_PREFS, type ReminderPrefs } from '@/contracts/reminders';
import { createGeneration } from '@/core/generation';
import { createKeyedQueue } from '@/core/queue';
import type { KeyValueStore } from '@/core/storage';
import { floatingOverlay } from '@/native/floatingOverlay';
import { keyValue } from '@/native/keyValue';
import { type Notifications, notifications, type ScheduledNotification } from '@/native/notifications';
import {
  buildReceiptReminderPlan,
  isReceiptReminderPreference,
  MOST_RECEIPT_REMINDERS,
  parseReceiptReminderPreferences,
  parseReceiptReminderQuietPrefs,
  RECEIPT_REMINDER_PREFIX,
  type ReceiptReminderPlan,
  type ReceiptReminderPreference,
  receiptReminderStorageKey,
} from './receiptReminders';
import { validReceiptReminderId } from './receiptRoute';
import { ensureAndroidChannel, getNotificationPermissionGranted, REMINDER_CHANNEL_ID } from './reminderChannel';

type Ports = Pick<Notifications, 'scheduled' | 'cancel' | 'presented' | 'dismiss'> & {
  storage: Pick<KeyValueStore, 'get' | 'set' | 'remove'>;
  permission(): Promise<boolean>;
  /** The floating pet reminds too. */
  configureOverlay(plans: readonly ReceiptReminderPlan[]): void;
  schedule(plan: ReceiptReminderPlan): Promise<void>;
};

const isOfReceipts = ({ id }: { id: string }) => id.startsWith(RECEIPT_REMINDER_PREFIX);

/**
 * The equal number of keys together with `every` makes the data match exactly: one extra key
 * counts as a difference. A reminder set for 21:00 whose plan now says 20:30 fails here, so it is
 * cancelled and set anew.
 */
function isPlanned({ trigger, data }: ScheduledNotification, plan: ReceiptReminderPlan): boolean {
  const wanted = Object.entries(plan.data);
  return (
    trigger?.kind === 'daily' &&
    trigger.hour === plan.hour &&
    trigger.minute === plan.minute &&
    Object.keys(data).length === wanted.length &&
    wanted.every(([name, value]) => data[name] === value)
  );
}

/**
 * The daily receipt reminders of the signed-in account, which only this device knows. One change at a time; what is under
 * way for an account that has left stops at its next step.
 */
export function createReceiptReminderManager(ports: Ports) {
  const { storage } = ports;
  const queue = createKeyedQueue();
  // One key for all accounts: the work of a new account starts only after that of the old one has
  // ended.
  const inTurn = <T>(task: () => Promise<T>) => queue('receipts', task);
  const generation = createGeneration();
  let isCurrent = generation.next();
  let account: string | null = null;
  let quietPrefs = DEFAULT_REMINDER_PREFS;
  let fromServer = false;

  // Runs at once rather than in turn, so that queued work of the former account finds itself
  // outdated and its quiet hours do not pass to the next one.
  function change(userId: string | null) {
    isCurrent = generation.next();
    account = userId;
    quietPrefs = DEFAULT_REMINDER_PREFS;
    fromServer = false;
    ports.configureOverlay([]);
  }

  const read = (userId: string) => storage.get(receiptReminderStorageKey(userId));
  const write = (userId: string, books: readonly ReceiptReminderPreference[]) =>
    storage.set(receiptReminderStorageKey(userId), JSON.stringify({ version: 1, books, quietPrefs }));

  /** Takes away what is not planned, and gives back what is still to be set. */
  async function sweep(plans: readonly ReceiptReminderPlan[]): Promise<ReceiptReminderPlan[]> {
    const planned = new Map(plans.map((plan) => [plan.identifier, plan]));
    // Starts with all plans and loses those already set correctly. With A and B planned, and A and
    // an old C on the phone, C is cancelled and B is given back. A planned reminder with the wrong
    // time is cancelled but stays in here, so it is set again.
    const missing = new Map(planned);
    const scheduled = (await ports.scheduled()).filter(isOfReceipts);
    const presented = (await ports.presented()).filter(isOfReceipts);
    const work: Promise<void>[] = [];
    for (const there of scheduled) {
      const plan = planned.get(there.id);
      if (plan && isPlanned(there, plan)) missing.delete(there.id);
      else work.push(ports.cancel(there.id));
    }
    for (const { id } of presented) if (!planned.has(id)) work.push(ports.dismiss(id));
    // One failed removal does not keep the others from finishing, but it does keep new reminders
    // from being set.
    const results = await Promise.allSettled(work);
    if (results.some(({ status }) => status === 'rejected')) throw new Error('reminders remain');
    return [...missing.values()];
  }

  async function reconcile(userId: string | null, stillWanted: () => boolean) {
    if (!stillWanted()) return;
    const document = userId && (await read(userId));
    // The account may have changed during the read; going on would put the old account's quiet
    // hours over those of the new one.
    if (!stillWanted()) return;
    const books = parseReceiptReminderPreferences(document);
    const kept = parseReceiptReminderQuietPrefs(document);
    // Stored quiet hours count only until the server's have come. After that the server's are
    // written back, if they differ and there are books to keep them with.
    if (!fromServer) quietPrefs = kept ?? DEFAULT_REMINDER_PREFS;
    else if (userId && books.length > 0 && JSON.stringify(kept) !== JSON.stringify(quietPrefs)) {
      await write(userId, books);
    }
    const permitted = userId !== null && (await ports.permission());
    // Without an account or permission there are no plans, so the sweep below takes away every
    // receipt reminder.
    const plans = books.flatMap((book) => (permitted && buildReceiptReminderPlan(userId, book, quietPrefs)) || []);
    if (!stillWanted()) return;
    ports.configureOverlay(plans);
    const missing = await sweep(plans).catch(() => {
      throw new Error('提醒尚未完整同步，请回到应用后重试。');
    });
    for (const plan of missing) {
      if (!stillWanted()) return;
      await ports.schedule(plan);
      // The account left while this one was being set, after `change` had already run.
      if (!stillWanted()) await ports.cancel(plan.identifier);
    }
  }

  return {
    getActiveAccount: () => account,
    /** The quiet hours that hold: the server's, else those kept, else the usual ones. */
    getReminderPrefs: () => quietPrefs,

    setAccount(userId: string | null): Promise<void> {
      const next = validReceiptReminderId(userId) ? userId : null;
      if (next !== account) change(next);
      // Taken after `change`; taken before, this run would count as outdated itself.
      const stillWanted = isCurrent;
      return inTurn(() => reconcile(next, stillWanted));
    },

    /** Takes over the account's quiet hours, where they are known. */
    sync(prefs?: ReminderPrefs): Promise<void> {
      if (prefs) {
        // Set before the turn comes, so that runs already waiting use these hours too.
        quietPrefs = prefs;
        fromServer = true;
      }
      const [userId, stillWanted] = [account, isCurrent];
      return inTurn(() => reconcile(userId, stillWanted));
    },

    async load(userId: string): Promise<ReceiptReminderPreference[]> {
      if (!validReceiptReminderId(userId)) throw new Error('请重新登录后设置提醒。');
      return parseReceiptReminderPreferences(await read(userId));
    },

    save(userId: string, preference: ReceiptReminderPreference): Promise<void> {
      const stillWanted = isCurrent;
      // Checked when the turn comes and again after the read, since the account can change during
      // either wait.
      const check = () => {
        if (account !== userId || !stillWanted()) throw new Error('账号已变更，请重新打开小票。');
      };
      return inTurn(async () => {
        check();
        if (!isReceiptReminderPreference(preference)) throw new Error('请填写有效的提醒时间。');
        const { bookId, enabled, time, enabledAt } = preference;
        const held = parseReceiptReminderPreferences(await read(userId));
        // Books that are switched off are dropped here, so they don't use up the limit. The book
        // being saved is not counted either: at the limit, one that is already on can still get
        // another time.
        const others = held.filter((book) => book.enabled && book.bookId !== bookId);
        if (others.length >= MOST_RECEIPT_REMINDERS) {
          throw new Error('最多可为 20 个账本开启提醒，请先关闭不需要的提醒。');
        }
        check();
        await write(userId, [...others, { bookId, enabled, time, enabledAt }]);
        // Called directly, because waiting for a new turn inside this one would never end. The
        // wish is stored by now: if this throws, `save` fails, yet a later run picks the wish up.
        await reconcile(userId, stillWanted);
      });
    },

    /** Ends the account's reminders; `erase` forgets its wishes too. */
    stop(userId: string | null, erase = false): Promise<void> {
      change(null);
      const stillWanted = isCurrent;
      return inTurn(async () => {
        if (validReceiptReminderId(userId)) {
          const books = parseReceiptReminderPreferences(await read(userId).catch(() => null));
          const ids = books.map(({ bookId }) => `${RECEIPT_REMINDER_PREFIX}${userId}:${bookId}`);
          // Does not ask `stillWanted`: these go even if another account signs in meanwhile and
          // the `reconcile` below gives up. The ids come from the stored books, so erasing has to
          // wait until after this.
          await Promise.allSettled(ids.flatMap((id) => [ports.cancel(id), ports.dismiss(id)]));
          if (erase) await storage.remove(receiptReminderStorageKey(userId));
        }
        await reconcile(null, stillWanted);
      });
    },
  };
}

export const receiptReminderManager = createReceiptReminderManager({
  storage: keyValue,
  scheduled: notifications.scheduled,
  cancel: notifications.cancel,
  presented: notifications.presented,
  dismiss: notifications.dismiss,
  permission: getNotificationPermissionGranted,
  configureOverlay(plans) {
    // `reconcile` calls this before it sweeps and schedules, so an error let through here would
    // stop both.
    try {
      floatingOverlay.configureReceiptReminders(plans.map((plan) => ({ ...plan, channelId: REMINDER_CHANNEL_ID })));
    } catch {
      // The notifications come all the same.
    }
  },
  async schedule({ identifier, hour, minute, data }) {
    // Android shows no notification whose channel does not exist, so the channel comes first.
    await ensureAndroidChannel();
    await notifications.schedule({
      id: identifier,
      channelId: REMINDER_CHANNEL_ID,
      title: '珀珀 · 收支小票',
      body: '到约好的回顾时间啦，点开看看这一天的收支。',
      data,
      trigger: { kind: 'daily', hour, minute },
    });
  },
});
