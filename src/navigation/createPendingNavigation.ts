/*
 * Holds links, notification taps and an onboarding destination until they can be opened. An
 * arrival is parsed, put into the slot of its kind and tried at once; if the navigator is not
 * ready it stays there for drain. Receipts also need an account that is ready, so they are tried
 * again when one is reported. A newer arrival replaces a waiting one of its kind, and a slot is
 * emptied before its destination opens.
 */
import { createStore } from '@/core/signals';
import {
  type BookkeepingReceiptRoute,
  parseBookkeepingReceiptLink,
  RECEIPT_LINK_PREFIX,
} from '@/notifications/receiptRoute';
import { type NotificationDestination, resolveNotificationDestination } from '@/notifications/routing';
import { parsePersonalStudyPackLink } from '@/tasks/task';
import {
  type Destination,
  type FloatingQuickLink,
  parseFloatingQuickUrl,
  quickLinkDestination,
  shouldIgnoreRepeatedQuickLink,
} from './quickLinks';

/** What a tapped notification tells: who it was, what was tapped on it, when it was shown, and its data. */
export type NotificationResponse = {
  notificationId: string;
  actionId: string;
  /**
   * Part of the tap's identity, and also given to the resolver of its destination.
   */
  date: number;
  data: unknown;
};

export type PendingNavigationPorts = {
  isReady(): boolean;
  /**
   * Called only after isReady has answered true.
   */
  navigate(destination: Destination): void;
  now(): number;
};

/**
 * Arrivals from outside wait here, one slot per kind, until the navigator can take them: it is only mounted once no gate
 * is shown. The slots live as long as the process and survive a sign-out.
 */
export function createPendingNavigation({ isReady, navigate, now }: PendingNavigationPorts) {
  let quickLink: FloatingQuickLink | null = null;
  // Address and time of the latest handled link, shared by quick links and receipt links. Only
  // this one is remembered, so another link in between ends the filtering.
  let lastQuickUrl: string | null = null;
  let lastQuickAt = 0;
  let studyPackId: string | null = null;
  let receipt: BookkeepingReceiptRoute | null = null;
  let notification: { destination: NotificationDestination; requestId: string } | null = null;
  let lastNotificationId: string | null = null;
  let onboarding: Destination | null = null;
  // While this is null, receipts from links and from notifications stay in their slots.
  let receiptAccount: string | null = null;
  // A set, so a task tapped twice before the ids are taken is listed once.
  const openedTaskIds = new Set<string>();
  const taskOpened = createStore(0);

  const isRepeat = (url: string) => shouldIgnoreRepeatedQuickLink(url, lastQuickUrl, lastQuickAt, now());

  function handled(url: string) {
    lastQuickUrl = url;
    lastQuickAt = now();
  }

  function openReceipt(route: BookkeepingReceiptRoute) {
    // The time in the id makes a later opening of the same receipt a new request.
    navigate({ route: '记账', params: { ...route, receiptRequestId: `receipt-open:${now()}` } });
    return true;
  }

  function navigatePendingOnboarding(): boolean {
    const destination = onboarding;
    if (!destination || !isReady()) return false;
    // Emptied before navigating, so a call made from within the navigation cannot open it a second
    // time.
    onboarding = null;
    navigate(destination);
    return true;
  }

  function navigatePendingFloatingQuickAction(): boolean {
    const link = quickLink;
    if (!link || !isReady()) return false;
    quickLink = null;
    // Marked when it opens, not when it arrives: after a long wait for the navigator, a second
    // delivery right after the opening is still recognised.
    handled(link.url);
    navigate(quickLinkDestination(link));
    return true;
  }

  function navigatePendingBookkeepingReceipt(): boolean {
    const route = receipt;
    if (!route || !isReady() || !receiptAccount) return false;
    receipt = null;
    return openReceipt(route);
  }

  function navigatePendingNotification(): boolean {
    const pending = notification;
    if (!pending || !isReady()) return false;
    const { destination, requestId } = pending;
    if (destination.kind === 'bookkeeping_receipt') {
      // No account yet: the tap stays in its slot until one is reported.
      if (!receiptAccount) return false;
      if (receiptAccount !== destination.userId) {
        // Another account is ready, so the tap is discarded and will not open after a later switch
        // of accounts.
        notification = null;
        return false;
      }
    }
    notification = null;
    // Recorded for taps that get this far; one that still waits or was discarded leaves the
    // previous id in place.
    lastNotificationId = requestId;
    switch (destination.kind) {
      case 'bookkeeping_receipt':
        return openReceipt(destination.route);
      case 'task':
        navigate({ tab: '任务', params: { openTaskId: destination.taskId, notificationRequestId: requestId } });
        return true;
      case 'focus':
        navigate({ route: '专注陪学', params: { sessionId: destination.sessionId } });
        return true;
      case 'schedule': {
        const { eventId, occurrenceStartAt } = destination;
        navigate({ route: '珀珀日程', params: { eventId, occurrenceStartAt } });
        return true;
      }
      // Such taps are turned away before they are queued; the case completes the switch.
      case 'none':
        return false;
    }
  }

  function navigatePendingStudyPack(): boolean {
    const packId = studyPackId;
    if (!packId || !isReady()) return false;
    studyPackId = null;
    navigate({ route: '资料学习包', params: { packId } });
    return true;
  }

  function queueFloatingQuickUrl(url: string | null | undefined) {
    if (!url || isRepeat(url)) return;
    const link = parseFloatingQuickUrl(url, now());
    // A link that cannot be read leaves an earlier one waiting in the slot.
    if (!link) return;
    quickLink = link;
    navigatePendingFloatingQuickAction();
  }

  return {
    navigatePendingFloatingQuickAction,
    navigatePendingBookkeepingReceipt,
    navigatePendingNotification,
    queueFloatingQuickUrl,

    /** Every link that reaches the app. */
    queueAppUrl(url: string | null | undefined) {
      if (!url) return;
      if (url.toLowerCase().startsWith(RECEIPT_LINK_PREFIX)) {
        const route = parseBookkeepingReceiptLink(url);
        // An unreadable receipt link ends here and is not tried as a study pack or quick link.
        if (!route || isRepeat(url)) return;
        handled(url);
        receipt = route;
        navigatePendingBookkeepingReceipt();
        return;
      }
      const packId = parsePersonalStudyPackLink(url);
      if (packId) {
        studyPackId = packId;
        navigatePendingStudyPack();
      } else {
        queueFloatingQuickUrl(url);
      }
    },

    queueNotificationResponse(response: NotificationResponse | null) {
      if (!response) return;
      const destination = resolveNotificationDestination(response.data, response.date);
      if (destination.kind === 'none') return;
      if (destination.kind === 'task') {
        // Noted on arrival, even if the navigator is not ready. The id goes in before the count
        // rises, so whoever reacts to the count finds it.
        openedTaskIds.add(destination.taskId);
        taskOpened.set((count) => count + 1);
      }
      // Notification n with action a, shown at 1, becomes "n:a:1". The task page receives the same
      // text as its request id.
      const requestId = [response.notificationId, response.actionId, response.date].join(':');
      if (requestId === lastNotificationId) return;
      notification = { destination, requestId };
      navigatePendingNotification();
    },

    queueOnboardingDestination(destination: Destination) {
      // Only stored: unlike the other kinds it is not tried at once, but opens with the next
      // drain.
      onboarding = destination;
    },

    /** The account whose receipts may be opened, once its reminders are in place. */
    receiptReminderAccountReady(accountId: string | null) {
      // Set before both attempts, since each of them reads it. Null, as for no account, makes
      // receipts wait again.
      receiptAccount = accountId;
      navigatePendingBookkeepingReceipt();
      navigatePendingNotification();
    },

    /** Everything that waited for the navigator, in the order in which it counts. */
    drain() {
      // The steps do not depend on one another: a receipt without its account stays in its slot
      // while the rest open.
      navigatePendingOnboarding();
      navigatePendingFloatingQuickAction();
      navigatePendingBookkeepingReceipt();
      navigatePendingNotification();
      navigatePendingStudyPack();
    },

    /** Rises with each task that a notification opens. */
    taskOpened,
    takeOpenedTaskIds(): string[] {
      const ids = [...openedTaskIds];
      openedTaskIds.clear();
      return ids;
    },
  };
}
