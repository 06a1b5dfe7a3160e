import { createStore, del, entries, set } from 'idb-keyval';
import { onceUntilFailure } from '@/core/overlap';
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

type Kept = { request: NotificationRequest; since: number };

const LONGEST_TIMER_MS = 2 ** 31 - 1;

/** Kept between visits, so that a reminder for tonight outlives a reload. What came due meanwhile is dropped. */
const database = createStore('norvane-notifications', 'scheduled');
const kept = new Map<string, Kept>();
const timers = new Map<string, ReturnType<typeof setTimeout>>();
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
  clearTimeout(timers.get(id));
  timers.delete(id);
}

async function forget(id: string) {
  disarm(id);
  if (kept.delete(id)) await del(id, database);
}

function arm(id: string, { request, since }: Kept) {
  disarm(id);
  const time = nextFireTime(request.trigger, since, Date.now());
  if (time === null) return void forget(id).catch(() => {});
  const wait = time - Date.now();
  const timer = setTimeout(
    () => {
      const entry = kept.get(id);
      if (!entry) return;
      if (wait <= LONGEST_TIMER_MS) {
        try {
          show(request);
        } catch (error) {
          console.warn('[notifications] could not be shown', error);
        }
      }
      arm(id, entry);
    },
    Math.min(wait, LONGEST_TIMER_MS),
  );
  timers.set(id, timer);
}

const ready = onceUntilFailure(async () => {
  for (const [id, entry] of await entries<string, Kept>(database)) {
    kept.set(id, entry);
    arm(id, entry);
  }
});

export const notifications: Notifications = {
  setChannel: async () => {},
  isChannelOff: async () => false,
  permission: async () => permissionNow(),
  async requestPermission() {
    if (supported()) await Notification.requestPermission();
    return permissionNow();
  },
  async schedule(request) {
    await ready();
    await forget(request.id);
    if (request.trigger.kind === 'now') {
      show(request);
      return;
    }
    const entry = { request, since: Date.now() };
    await set(request.id, entry, database);
    kept.set(request.id, entry);
    arm(request.id, entry);
  },
  async cancel(id) {
    await ready();
    await forget(id);
  },
  async scheduled() {
    await ready();
    return [...kept.values()].map(({ request: { id, title, body, data = {}, trigger } }) => ({
      id,
      title,
      body,
      data,
      trigger,
    }));
  },
  presented: async () => [...onDisplay.values()].map(({ shown }) => shown),
  dismiss: async (id) => onDisplay.get(id)?.view.close(),
  onReceived: received.subscribe,
  onResponse: responses.subscribe,
  async lastResponse() {
    // Asked at start, which is also when the reminders of earlier visits have to be armed again.
    await ready();
    return last;
  },
  clearLastResponse: async () => {
    last = null;
  },
};
