import { type Dispatch, type SetStateAction, useMemo } from 'react';
import type { Task } from '@/contracts/task';
import { localDayKey, shiftDayKey, shiftLocalCalendarMonth, startOfDayMs } from '@/core/days';
import { useStableCallback } from '@/core/react';
import type { CalendarMode } from '@/tasks/calendarGrid';
import type { TaskListFilter } from '@/tasks/categories';
import {
  calendarMarks,
  dayDeltaLabel,
  dayRows,
  daySummary,
  entriesFor,
  entryOf,
  listRows,
  petLine,
} from '@/tasks/planRows';
import { CURRENT_APP_VERSION, visibleReleaseTasks } from '@/tasks/releaseNotices';

/** A month of the calendar; `m` counts from 0. */
export type CalendarCursor = { y: number; m: number };

export const monthOfDay = (dayKey: string): CalendarCursor => {
  const [y, month] = dayKey.split('-').map(Number);
  return { y, m: month - 1 };
};

type Setter<T> = Dispatch<SetStateAction<T>>;

type TaskCalendarInputs = {
  todayKey: string;
  tasks: readonly Task[];
  isAdmin: boolean;
  now: number;
  selectedKey: string;
  setSelectedKey: Setter<string>;
  noticesOpen: boolean;
  setNoticesOpen: Setter<boolean>;
  doneOpen: boolean;
  setDoneOpen: Setter<boolean>;
  search: string;
  filter: TaskListFilter;
  /** The whole list is in sight, rather than a day. */
  listed: boolean;
  calendarMode: CalendarMode;
  cursor: CalendarCursor;
  setCursor: Setter<CalendarCursor>;
};

/** What the plan tab shows around its list of tasks. It holds nothing itself: the tab does. */
export function useTaskCalendarModel(inputs: TaskCalendarInputs) {
  const { tasks, isAdmin, now, todayKey, selectedKey, noticesOpen, doneOpen, search, filter, listed } = inputs;
  const { calendarMode, cursor, setSelectedKey, setCursor, setNoticesOpen, setDoneOpen } = inputs;

  // Lateness is told as of the time when the list or the day came: a row does not change under the finger, but what was
  // left undone yesterday belongs to today.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `now` is another with every drawing
  const late = useMemo(() => now, [tasks, todayKey]);
  const all = useMemo(
    () => visibleReleaseTasks(tasks, CURRENT_APP_VERSION).map((task) => entryOf(task, late)),
    [tasks, late],
  );
  const entries = useMemo(() => entriesFor(all, isAdmin), [all, isAdmin]);
  const day = useMemo(() => ({ selectedKey, todayKey }), [selectedKey, todayKey]);

  const show = (key: string) => {
    setSelectedKey(key);
    setCursor((held) => {
      const month = monthOfDay(key);
      return held.y === month.y && held.m === month.m ? held : month;
    });
  };
  const selectDay = useStableCallback((key: string) => {
    show(key);
    setDoneOpen(false);
  });

  return {
    marks: useMemo(() => calendarMarks(entries), [entries]),
    dayRows: useMemo(() => {
      const fold = (open: boolean, setOpen: Setter<boolean>) => ({ open, onToggle: () => setOpen((held) => !held) });
      return dayRows(entries, day, {
        notices: fold(noticesOpen, setNoticesOpen),
        done: fold(doneOpen, setDoneOpen),
      });
    }, [entries, day, noticesOpen, setNoticesOpen, doneOpen, setDoneOpen]),
    // Its filter alone decides about the tasks of administrators. Sorting thousands takes a while: not before it is seen.
    allRows: useMemo(
      () => (listed ? listRows(all, { filter, search, todayKey }) : []),
      [listed, all, filter, search, todayKey],
    ),
    headerYM: calendarMode === 'month' ? cursor : monthOfDay(selectedKey),
    daySummary: useMemo(() => daySummary(entries, day), [entries, day]),
    dayDeltaLabel: dayDeltaLabel(day),
    petLine: useMemo(() => petLine(entries, todayKey), [entries, todayKey]),

    selectDay,
    /** A month or a week back or forth, whichever is shown. */
    shiftMonth: useStableCallback((delta: number) => {
      if (calendarMode === 'week') selectDay(shiftDayKey(selectedKey, 7 * delta));
      else setCursor(({ y, m }) => monthOfDay(localDayKey(new Date(y, m + delta, 1).getTime())));
    }),
    /** By the clock, which may be past a midnight that the tab has not noticed yet. */
    goToday: useStableCallback(() => show(localDayKey())),
    jumpToMonth: useStableCallback((y: number, m: number) => {
      setCursor({ y, m });
      if (calendarMode !== 'week') return;
      const shown = monthOfDay(selectedKey);
      const moved = shiftLocalCalendarMonth(new Date(startOfDayMs(selectedKey)), (y - shown.y) * 12 + m - shown.m);
      selectDay(localDayKey(moved.getTime()));
    }),
  };
}
