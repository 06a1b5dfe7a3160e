import { createStore, del, entries, promisifyRequest, set } from 'idb-keyval';
import { createKeyedQueue } from '@/core/queue';
import { createEmitter } from '@/core/signals';
import { nextFireTime } from './notificationSchedule';
import type {
  NotificationRequest,
  NotificationResponse,
  Notifications,
  ShownNotification,
} from './notifications.types';
import type { Permission } from './permissions';

export type * from './notifications.types';

type Kept = { request: NotificationRequest; since: number; shownAt?: number };

const LONGEST_TIMER_MS = 2 ** 31 - 1;
/** A window in the background may need a while for what is due. */
const LATEST_MS = 5 * 60_000;

/**
 * Kept between visits, so that a reminder for tonight outlives a reload. What came due meanwhile is dropped. All windows
 * share the list: what one sets or withdraws holds for the others, and only one of them shows it.
 */
const database = createStore('norvane-notifications', 'scheduled');
const queue = createKeyedQueue();
const inTurn = <T>(work: () => Promise<T>) => queue('list', work);
const timers = new Map<string, { time: number; timer: ReturnType<typeof setTimeout> }>();
const onDisplay = new Map<string, { shown: ShownNotification; view: Notification }>();
const received = createEmitter<ShownNotification>();
const responses = createEmitter<NotificationResponse>();
let last: NotificationResponse | null = null;

const supported = () => typeof Notification !== 'undefined';

function permissionNow(): Permission {
  if (!supported()) return { granted: false, canAskAgain: false };
  return { granted: Notification.permission === 'granted', canAskAgain: Notification.permission !== 'denied' };
}

function show(request: NotificationRequest) {
  if (!permissionNow().granted) throw new Error('Notifications are not permitted');
  const { id, title, body, data = {}, sound = true, sticky, autoDismiss = true } = request;
  const view = new Notification(title, { body, tag: id, silent: !sound, requireInteraction: sticky ?? false });
  const shown: ShownNotification = { id, data, date: Date.now() };
  onDisplay.set(id, { shown, view });
  const gone = () => {
    if (onDisplay.get(id)?.view === view) onDisplay.delete(id);
  };
  view.onclose = gone;
  view.onclick = () => {
    window.focus();
    if (autoDismiss) view.close();
    last = { ...shown, actionId: 'default' };
    responses.emit(last);
  };
  received.emit(shown);
}

function disarm(id: string) {
  clearTimeout(timers.get(id)?.timer);
  timers.delete(id);
}

function arm(id: string, { request, since }: Kept) {
  const now = Date.now();
  const time = nextFireTime(request.trigger, since, now);
  const armed = timers.get(id);
  // One that is due rings in a moment, and then looks for what comes after it.
  if (time === null || armed?.time === time || (armed && armed.time <= now)) return;
  disarm(id);
  const ringInTurn = () =>
    void inTurn(() => ring(id, time)).catch((error) => console.warn('[notifications] could not be shown', error));
  timers.set(id, { time, timer: setTimeout(ringInTurn, Math.min(time - now, LONGEST_TIMER_MS)) });
}

/** Reads what is to come, and sets this window's alarms for it. */
async function look(): Promise<Kept[]> {
  const list = new Map(await entries<string, Kept>(database));
  for (const id of timers.keys()) if (!list.has(id)) disarm(id);
  for (const [id, entry] of list) {
    if (nextFireTime(entry.request.trigger, entry.since, Date.now() - LATEST_MS) !== null) arm(id, entry);
    else {
      list.delete(id);
      await del(id, database);
    }
  }
  return [...list.values()];
}

/** Gives what is to be shown at that time to the first window that asks. */
const take = (id: string, time: number) =>
  database('readwrite', async (store) => {
    const there = await promisifyRequest<Kept | undefined>(store.get(id));
    const { trigger } = there?.request ?? {};
    if (!there || !trigger || there.shownAt === time || nextFireTime(trigger, there.since, time - 1) !== time) {
      return null;
    }
    const again = nextFireTime(trigger, there.since, time) !== null;
    if (again) store.put({ ...there, shownAt: time }, id);
    else store.delete(id);
    await promisifyRequest(store.transaction);
    return there.request;
  });

async function ring(id: string, time: number) {
  timers.delete(id);
  const request = time <= Date.now() ? await take(id, time) : null;
  await look();
  if (request) show(request);
}

export const notifications: Notifications = {
  setChannel: async () => {},
  isChannelOff: async () => false,
  permission: async () => permissionNow(),
  async requestPermission() {
    if (supported()) await Notification.requestPermission();
    return permissionNow();
  },
  schedule: (request) =>
    inTurn(async () => {
      disarm(request.id);
      if (request.trigger.kind === 'now') {
        await del(request.id, database);
        show(request);
        return;
      }
      const entry = { request, since: Date.now() };
      await set(request.id, entry, database);
      arm(request.id, entry);
    }),
  cancel: (id) =>
    inTurn(async () => {
      disarm(id);
      await del(id, database);
    }),
  async scheduled() {
    const list = await inTurn(look);
    return list.map(({ request: { id, title, body, data = {}, trigger } }) => ({ id, title, body, data, trigger }));
  },
  presented: async () => [...onDisplay.values()].map(({ shown }) => shown),
  dismiss: async (id) => onDisplay.get(id)?.view.close(),
  onReceived: received.subscribe,
  onResponse: responses.subscribe,
  async lastResponse() {
    // Asked at start, which is also when the reminders of earlier visits have to be armed again.
    await inTurn(look);
    return last;
  },
  clearLastResponse: async () => {
    last = null;
  },
};
