import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import type { Task } from '@/contracts/task';
import { localDayKey } from '@/core/days';
import { useFields, useStableCallback } from '@/core/react';
import { useForegroundTask } from '@/native/useForegroundTask';
import { useAuth } from '@/session/authContext';
import type { CalendarMode } from '@/tasks/calendarGrid';
import type { TaskListFilter } from '@/tasks/categories';
import { holidaysOf, loadHolidays } from '@/tasks/holidays';
import { CALENDAR_MODE_KEY, peekLocalPref, setLocalPref } from '@/tasks/localPrefs';
import type { HolidayTable } from '@/tasks/lunarCalendar';
import { monthOfDay, useTaskCalendarModel } from './useTaskCalendarModel';

/** The day and the month that the tab shows, with all that follows from them and the list. */
export function usePlanCalendar(tasks: readonly Task[], listed: boolean) {
  const isAdmin = useAuth().user?.isAdmin === true;
  const today = localDayKey();
  const state = useFields({
    todayKey: today,
    selectedKey: today,
    cursor: monthOfDay(today),
    calendarMode: (peekLocalPref(CALENDAR_MODE_KEY) === 'month' ? 'month' : 'week') as CalendarMode,
    search: '',
    filter: 'all' as TaskListFilter,
    doneOpen: false,
    noticesOpen: false,
  });
  const { todayKey, selectedKey, calendarMode } = state;

  // After midnight the tab goes on with the new day, unless it shows another one than today.
  useForegroundTask(() => {
    const day = localDayKey();
    if (day === todayKey) return;
    state.setTodayKey(day);
    if (selectedKey !== todayKey) return;
    state.setSelectedKey(day);
    state.setCursor(monthOfDay(day));
  }, `${useIsFocused()} ${selectedKey}`);

  return {
    ...state,
    ...useTaskCalendarModel({ ...state, tasks, listed, isAdmin, now: Date.now() }),
    isAdmin,
    holidays: useHolidays(state.cursor.y),
    toggleMode: useStableCallback(() => {
      const next = calendarMode === 'month' ? 'week' : 'month';
      state.setCalendarMode(next);
      setLocalPref(CALENDAR_MODE_KEY, next);
      // The month unfolds around the week in sight, whichever was leafed to before.
      if (next === 'month') state.setCursor(monthOfDay(selectedKey));
    }),
  };
}

export type PlanCalendar = ReturnType<typeof usePlanCalendar>;

/** Of the year and its neighbours: a month shows days of the next one too. */
function useHolidays(year: number): HolidayTable {
  const { token } = useAuth();
  const [holidays, setHolidays] = useState<HolidayTable>(() => holidaysOf(year));
  useEffect(() => {
    let current = true;
    const years = [year - 1, year, year + 1];
    const show = () => {
      if (current) setHolidays(Object.assign({}, ...years.map(holidaysOf)));
    };
    show();
    void Promise.all(years.map((one) => loadHolidays(token, one))).then(show);
    return () => {
      current = false;
    };
  }, [token, year]);
  return holidays;
}
