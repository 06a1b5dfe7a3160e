import { useEffect, useMemo, useRef, useState } from 'react';
import { api } from '@/api';
import { createLearningRequestId } from '@/api/learning';
import { type AppDialogApi, userFacingErrorMessage } from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type { ScheduleBook, ScheduleEvent } from '@/contracts/schedule';
import { localDayKey, shiftDayKey } from '@/core/days';
import { singleFlight } from '@/core/overlap';
import { useBusyAction, useFields, useStableCallback } from '@/core/react';
import { syncScheduleReminders } from '@/notifications/scheduleReminders';
import { byLocalDay, rangeFor, type ScheduleView, shiftCursor } from '@/schedule/scheduleDays';
import { useAuth } from '@/session/authContext';
import { lookOf } from './kinds';

export const ALL_BOOKS = 'all';
export const SEMESTER_DAYS = 126;
const NO_BOOKS: ScheduleBook[] = [];
const NO_EVENTS: ScheduleEvent[] = [];

/** The account's books. Somebody who has none yet gets one of each kind. */
async function ensureScheduleBooks(token: string): Promise<ScheduleBook[]> {
  const { books } = await api.getScheduleBootstrap(token);
  if (books.length > 0) return books;
  const today = localDayKey();
  const semester = { semesterStartDate: today, semesterEndDate: shiftDayKey(today, SEMESTER_DAYS) };
  const first = [
    { kind: 'course', name: '我的课程表', ...semester },
    { kind: 'shift', name: '我的排班表' },
    { kind: 'custom', name: '生活日程' },
  ] as const;
  const made: ScheduleBook[] = [];
  // One after another: the server lists them in the order in which they came.
  for (const book of first) {
    const clientRequestId = createLearningRequestId('schedule-book');
    const answer = await api.createScheduleBook(token, { ...book, color: lookOf(book.kind).color, clientRequestId });
    made.push(answer.book);
  }
  return made;
}

/** The schedule as the server has it, the part of it in view, and the one way to change it. */
export function useSchedule({ showNotice }: AppDialogApi) {
  const { token } = useAuth();
  const { view, setView, cursor, setCursor, selectedDay, setSelectedDay, bookFilter, setBookFilter } = useFields({
    view: 'week' as ScheduleView,
    cursor: Date.now(),
    selectedDay: localDayKey(),
    bookFilter: ALL_BOOKS,
  });
  const { from, to } = useMemo(() => rangeFor(view, cursor), [view, cursor]);
  const [ensureBooks] = useState(() => singleFlight(ensureScheduleBooks));
  const failed = '请检查网络后重试。';

  const shelf = useServerData({
    ask: async (asker) => {
      const books = await ensureBooks(asker);
      return { books, events: (await api.getScheduleEvents(asker)).events };
    },
    failed,
  });
  const agenda = useServerData({
    key: `${from} ${to} ${bookFilter}`,
    ask: (asker) => api.getScheduleAgenda(asker, from, to, bookFilter === ALL_BOOKS ? undefined : bookFilter, true),
    failed,
  });
  const books = shelf.data?.books ?? NO_BOOKS;
  const occurrences = agenda.data?.occurrences;

  // Where nothing is shown yet, the page itself says why.
  const error = agenda.data && (agenda.error ?? shelf.error);
  useEffect(() => {
    if (error) showNotice({ title: '日程加载失败', tone: 'danger', message: error });
  }, [error, showNotice]);

  // Each change asks anew: what is on its way may have been asked for before it.
  const [refreshes, setRefreshes] = useState(0);
  const refresh = useStableCallback(async () => {
    setRefreshes((count) => count + 1);
    await Promise.all([shelf.reload(), agenda.reload()]);
    setRefreshes((count) => count - 1);
  });

  const changing = useBusyAction();
  /**
   * Sends one change at a time and tells whether the server has taken it. From then on it counts, whatever becomes of
   * the steps behind it.
   */
  const change = useStableCallback(
    async (send: (token: string) => Promise<unknown>, told: { title: string; fallback: string }) => {
      const done = await changing.run(async () => {
        if (!token) return false;
        try {
          await send(token);
          return true;
        } catch (failure) {
          const message = userFacingErrorMessage(failure, told.fallback);
          showNotice({ title: told.title, tone: 'danger', message });
          return false;
        }
      });
      if (!done || !token) return false;
      void refresh();
      syncScheduleReminders(token, { force: true }).catch((error: unknown) =>
        console.warn('schedule reminder sync failed', error),
      );
      return true;
    },
  );

  return {
    token,
    view,
    setView,
    cursor,
    selectedDay,
    setSelectedDay,
    bookFilter,
    setBookFilter,
    /** Turns to a day, wherever it is. */
    show(at: number, inView: ScheduleView = view) {
      setView(inView);
      setCursor(at);
      setSelectedDay(localDayKey(at));
    },
    turn(step: 1 | -1) {
      const next = shiftCursor(view, cursor, step);
      setCursor(next);
      setSelectedDay(localDayKey(next));
    },
    books,
    events: shelf.data?.events ?? NO_EVENTS,
    /** What the page says while there are no occurrences. */
    agenda,
    occurrences,
    byDay: useMemo(() => byLocalDay(occurrences ?? []), [occurrences]),
    refresh,
    refreshing: refreshes > 0,
    change,
    changing: changing.busy,
  };
}
export type Schedule = ReturnType<typeof useSchedule>;

/** Names what is created. Sent again unchanged after a failure, it is the same request, which the server applies once. */
export function useRequestNames(prefix: string) {
  const last = useRef({ text: '', id: '' });
  return {
    named<T extends object>(body: T): T & { clientRequestId: string } {
      const text = JSON.stringify(body);
      if (text !== last.current.text) last.current = { text, id: createLearningRequestId(prefix) };
      return { ...body, clientRequestId: last.current.id };
    },
    /** The next one is another, even if it says the same. */
    done() {
      last.current = { text: '', id: '' };
    },
  };
}
