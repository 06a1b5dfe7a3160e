/*
 * Turns a link from outside into a typed quick link, and that into a destination in the app.
 * Parsing matches the address, finds the action, then checks the parameters which that action
 * needs. Some bad parameters refuse the whole link with null, while others are left out and the
 * page opens without them. The repeat filter is separate and keeps no state: its caller supplies
 * the last address and time.
 */
import { type MockExamQuickLinkPlan, parseMockExamQuickLink } from '@/contracts/mockExamLink';
import { QUICK_LINK_BASE } from '@/core/links';
import { parseWidgetCalendarDate } from '@/homeWidgets/calendarDate';
import { deviceAddress } from '@/native/deviceFolders';
import type { RouteParams, StackRouteName, TabRouteName } from './routes';

/**
 * Compared as whole words, so "plan" cannot catch "plan-create" and the order has no effect.
 */
const ACTIONS = [
  'bookkeeping-notification',
  'bookkeeping-scan',
  'bookkeeping',
  'floating-capture-setup',
  'plan-create',
  'plan',
  'focus',
  'chat',
  'clinical',
  'review',
  'achievements',
  'study',
  'schedule',
  'weather',
  'pet',
] as const;
export type QuickLinkAction = (typeof ACTIONS)[number];

/** One arrival from outside the app: a bubble, a widget, an alarm screen, a captured payment. */
export type FloatingQuickLink = {
  action: QuickLinkAction;
  /** The screen that is opened acts once for each id. */
  requestId: number;
  /** As received, for the repeat filter. */
  url: string;
  mockExamQuick?: MockExamQuickLinkPlan;
  imagePath?: string;
  candidateId?: string;
  transactionType?: 'income' | 'expense';
  bookkeepingView?: 'overview';
  taskId?: string;
  scheduleDate?: string;
};

/**
 * The plus sign is escaped because it would otherwise repeat the letter before it. Nothing but a
 * query or a fragment may follow the action, so "chat/more" does not match; the fragment is
 * ignored.
 */
const QUICK_URL = new RegExp(`^${QUICK_LINK_BASE.replace('+', '\\+')}([a-z-]+)(?:\\?([^#]*))?(?:#.*)?$`, 'iu');
const UUID_V4 = /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/iu;

/**
 * The one folder from which a link may name a picture. Any app can open a link, and the picture is sent to recognition
 * and deleted afterwards: without this rule a link could hand over any private file.
 */
export const CAPTURE_FOLDER = 'file:///cache/captures/';

/** The phone's own side names the picture by where the phone keeps it. */
function capturedImage(named = ''): string | undefined {
  // Takes only the last part of the path, made of word characters and hyphens with a picture's
  // ending.
  const name = /\/([\w-]+\.(?:png|jpe?g|webp))$/iu.exec(named)?.[1];
  if (!name) return undefined;
  const address = CAPTURE_FOLDER + name;
  const given = named.startsWith('/') ? `file://${named}` : named;
  // The address is rebuilt from the bare name and must equal what was given.
  // "captures/../notes.png" yields the name notes.png, but the rebuilt address lacks the "../", so
  // it is turned down. The result is the app's form of the address, even when the phone's form
  // came in.
  return given === address || given === deviceAddress(address) ? address : undefined;
}

function planRequestId(value: string | null, now: number): number | null {
  if (value === null) return now;
  // Digits without a leading zero: "12" passes, while "0" and "012" become NaN and end as null. So
  // does a number too large to be held exactly.
  const id = /^[1-9]\d*$/u.test(value) ? Number(value) : Number.NaN;
  return Number.isSafeInteger(id) ? id : null;
}

export function parseFloatingQuickUrl(url: string, now = Date.now()): FloatingQuickLink | null {
  const match = QUICK_URL.exec(url);
  const action = ACTIONS.find((known) => known === match?.[1].toLowerCase());
  if (!match || !action) return null;
  const query = new URLSearchParams(match[2] ?? '');
  // A parameter that is missing or blank gives undefined; "%20t1%20" gives "t1".
  const trimmed = (name: string) => query.get(name)?.trim() || undefined;
  const type = query.get('type');
  const transactionType = type === 'income' || type === 'expense' ? type : undefined;
  // An id that is missing, zero or not a number is replaced by the current time. Creating a plan
  // applies its own stricter rule below.
  const link: FloatingQuickLink = { action, requestId: Number(query.get('requestId')) || now, url };

  switch (action) {
    case 'bookkeeping':
      return { ...link, transactionType, bookkeepingView: query.get('view') === 'overview' ? 'overview' : undefined };
    case 'bookkeeping-scan':
      // A picture that is turned down does not refuse the link; the page opens without it.
      return { ...link, transactionType, imagePath: capturedImage(trimmed('imagePath')) };
    case 'bookkeeping-notification': {
      const candidateId = trimmed('candidateId');
      // Without a valid candidate the link is refused.
      return candidateId && UUID_V4.test(candidateId) ? { ...link, candidateId } : null;
    }
    case 'plan-create': {
      const requestId = planRequestId(query.get('requestId'), now);
      return requestId === null ? null : { ...link, requestId };
    }
    case 'plan':
      return { ...link, taskId: trimmed('taskId') };
    case 'study': {
      if (query.get('mode') !== 'mock_exam') return link;
      const mockExamQuick = parseMockExamQuickLink(url);
      // Null from the plan's parser refuses the link, whereas a study link in another mode just
      // opens the tab.
      return mockExamQuick && { ...link, mockExamQuick };
    }
    case 'schedule': {
      const date = query.get('date');
      // A date that the calendar does not have is left out: 2026-02-30 opens the schedule with no
      // day chosen.
      return { ...link, scheduleDate: date && parseWidgetCalendarDate(date) ? date : undefined };
    }
    default:
      return link;
  }
}

export const REPEAT_WINDOW_MS = 1500;

/** The phone can deliver one tap twice in quick succession. */
export function shouldIgnoreRepeatedQuickLink(
  url: string,
  lastUrl: string | null,
  lastHandledAt: number,
  now: number,
  windowMs = REPEAT_WINDOW_MS,
): boolean {
  const since = now - lastHandledAt;
  // Zero means that nothing was handled yet. If the clock was set back, the difference is negative
  // and the link counts as new. A repeat after 1499 ms is ignored, one after 1500 ms is not.
  return url === lastUrl && lastHandledAt > 0 && since >= 0 && since < windowMs;
}

/**
 * Tabs is excluded as a route, because a tab is named through the first form.
 */
export type Destination =
  { tab: TabRouteName; params?: RouteParams } | { route: Exclude<StackRouteName, 'Tabs'>; params?: RouteParams };

/** Where a quick link leads. Parameters are cleared by name, since a screen that is still open keeps its old ones. */
export function quickLinkDestination(link: FloatingQuickLink): Destination {
  // A link that names no type counts as an expense.
  const { action, requestId, transactionType = 'expense' } = link;
  const quickEntry = {
    quickRequestId: requestId as number | undefined,
    quickType: transactionType as string | undefined,
    sharedImagePath: link.imagePath,
    notificationCandidateId: link.candidateId,
  };
  switch (action) {
    case 'bookkeeping':
      // For the overview the id and type are cleared, so no request for a new entry goes along.
      return {
        route: '记账',
        params: link.bookkeepingView ? { ...quickEntry, quickRequestId: undefined, quickType: undefined } : quickEntry,
      };
    case 'bookkeeping-scan':
    case 'bookkeeping-notification':
      return { route: '记账', params: quickEntry };
    case 'floating-capture-setup':
      return { route: '悬浮宠物' };
    case 'plan-create':
      return {
        tab: '任务',
        params: { createPlanRequestId: requestId, openTaskId: undefined, notificationRequestId: undefined },
      };
    case 'plan':
      // The prefix marks ids that came by link: request 7 becomes "native-alarm:7". Without a task
      // the tab opens with no parameters.
      return {
        tab: '任务',
        params: link.taskId
          ? { openTaskId: link.taskId, notificationRequestId: `native-alarm:${requestId}` }
          : undefined,
      };
    case 'focus':
      return { route: '专注陪学' };
    case 'clinical':
      return { route: '临床工具' };
    case 'review':
      return { route: '遗忘曲线' };
    case 'achievements':
      return { route: '成就墙' };
    case 'weather':
      return { route: '天气关怀' };
    case 'schedule':
      return {
        route: '珀珀日程',
        params: link.scheduleDate ? { openDate: link.scheduleDate, calendarRequestId: requestId } : undefined,
      };
    case 'study':
      return { tab: '学习', params: link.mockExamQuick && { mockExamQuick: link.mockExamQuick } };
    case 'pet':
      return { tab: '宠物' };
    case 'chat':
      return { tab: '聊天' };
  }
}
