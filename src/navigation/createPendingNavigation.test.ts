/*
 * Checks quick links from address to destination, then the slots in which arrivals wait. The first
 * group is pure parsing. The second drives the slots with a navigator and a clock that the test
 * sets by hand, and reads the result from the list of opened destinations.
 */
import { describe, expect, it } from 'vitest';
import { createPendingNavigation } from './createPendingNavigation';
import type { Destination } from './quickLinks';
import { parseFloatingQuickUrl, quickLinkDestination } from './quickLinks';

const quick = 'exp+zounpet-mobile://quick/';
/**
 * The total of 10 equals the target of its one section; a refused link further down changes only
 * the total.
 */
const plan = {
  requestId: 'req-1',
  examType: 'physician',
  unitId: 'u1',
  target: 10,
  sections: [{ questionType: 'A1', target: 10, subject: '内科', difficulty: 'easy', mode: 'standalone' }],
};
const studyLink = (value: unknown) =>
  `${quick}study?${new URLSearchParams({ mode: 'mock_exam', plan: JSON.stringify(value) })}`;
const candidateId = '3f2504e0-4f89-41d3-9a0c-0305e82c3301';

describe('quick links', () => {
  // A property that is undefined counts as missing for toEqual, so a row may write out cleared
  // parameters or leave them away. The impossible 30 February still opens the schedule, only
  // without a date.
  it.each<[string, Destination]>([
    ['EXP+ZOUNPET-MOBILE://QUICK/CHAT#x', { tab: '聊天' }],
    [
      `${quick}plan-create?requestId=12`,
      { tab: '任务', params: { createPlanRequestId: 12, openTaskId: undefined, notificationRequestId: undefined } },
    ],
    [
      `${quick}plan?taskId=%20t1%20&requestId=7`,
      {
        tab: '任务',
        params: { openTaskId: 't1', notificationRequestId: 'native-alarm:7' },
      },
    ],
    [`${quick}schedule?date=2026-02-30`, { route: '珀珀日程', params: undefined }],
    [studyLink(plan), { tab: '学习', params: { mockExamQuick: plan } }],
  ])('%s opens its place', (url, destination) => {
    // 99 is the time that serves as id when a link brings none; no destination listed above
    // contains it.
    const link = parseFloatingQuickUrl(url, 99);
    expect(link && quickLinkDestination(link)).toEqual(destination);
  });

  // In order: a path after the action, an unknown action, an id of zero, a leading zero, a missing
  // candidate, a UUID of version 1 in place of 4, and a total that differs from its section.
  it.each([
    `${quick}chat/more`,
    `${quick}unknown`,
    `${quick}plan-create?requestId=0`,
    `${quick}plan-create?requestId=012`,
    `${quick}bookkeeping-notification`,
    `${quick}bookkeeping-notification?candidateId=${candidateId.replace('41d3', '11d3')}`,
    studyLink({ ...plan, target: 11 }),
  ])('refuses %s', (url) => {
    expect(parseFloatingQuickUrl(url)).toBeNull();
  });

  it('takes pictures only from the folder of captures', () => {
    const imagePath = (path: string) =>
      parseFloatingQuickUrl(`${quick}bookkeeping-scan?imagePath=${encodeURIComponent(path)}`)?.imagePath;
    expect(imagePath('file:///cache/captures/pay-1.png')).toBe('file:///cache/captures/pay-1.png');
    // One path lies elsewhere, one starts in the folder but climbs out of it, and one names
    // another folder of the app.
    for (const path of ['/data/secret.png', 'file:///cache/captures/../notes.png', 'file:///document/a.png']) {
      expect(imagePath(path)).toBeUndefined();
    }
  });
});

describe('pending navigation', () => {
  function setUp() {
    const opened: Destination[] = [];
    // Read anew at each call, so a test can change readiness and time midway. The clock starts
    // above zero because a last opening at 0 means that there was none.
    const state = { ready: false, now: 10_000 };
    const pending = createPendingNavigation({
      isReady: () => state.ready,
      navigate: (destination) => opened.push(destination),
      now: () => state.now,
    });
    return { opened, state, pending };
  }

  it('keeps the newest arrival of each kind and opens them in order once the navigator is there', () => {
    const { opened, state, pending } = setUp();
    pending.queueAppUrl('norvane://personal-study-pack/p1');
    pending.queueNotificationResponse({
      notificationId: 'n',
      actionId: 'a',
      date: 1,
      data: { kind: 'task', taskId: 't' },
    });
    pending.queueAppUrl(`${quick}focus`);
    // Takes the slot of the focus link, which is therefore never opened.
    pending.queueAppUrl(`${quick}weather`);
    expect(opened).toEqual([]);
    state.ready = true;
    pending.drain();
    expect(opened.map((place) => ('tab' in place ? place.tab : place.route))).toEqual([
      '天气关怀',
      '任务',
      '资料学习包',
    ]);
    expect(pending.takeOpenedTaskIds()).toEqual(['t']);
  });

  it('opens a link once when it arrives twice, and a tap once when it is reported twice', () => {
    const { opened, state, pending } = setUp();
    state.ready = true;
    const tap = { notificationId: 'n', actionId: 'a', date: 1, data: { kind: 'focus_active' } };
    // The link opens at 0, is ignored at 1499 and opens again at 1500, since the ignored arrival
    // does not prolong the window. The tap keeps its id and opens only the first time.
    for (const later of [0, 1499, 1500]) {
      state.now = 10_000 + later;
      pending.queueAppUrl(`${quick}pet`);
      pending.queueNotificationResponse(tap);
    }
    expect(opened).toEqual([{ tab: '宠物' }, { route: '专注陪学', params: {} }, { tab: '宠物' }]);
  });

  it('shows receipts only to the account they belong to', () => {
    const { opened, state, pending } = setUp();
    state.ready = true;
    const data = { kind: 'bookkeeping_receipt', userId: 'u1', bookId: 'b', sourceDayOffset: 0, enabledAt: 1 };
    const tap = (notificationId: string) =>
      pending.queueNotificationResponse({ notificationId, actionId: 'a', date: Date.UTC(2026, 2, 5), data });
    tap('first');
    // The waiting receipt belongs to u1, so it is dropped here and not kept for the account that
    // follows.
    pending.receiptReminderAccountReady('u2');
    pending.receiptReminderAccountReady('u1');
    expect(opened).toEqual([]);
    tap('second');
    expect(opened).toHaveLength(1);
  });
});
