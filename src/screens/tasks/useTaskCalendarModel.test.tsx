/*
 * Renders the calendar model with one plan and moves its clock over midnight with the very same
 * `tasks` array. The first group of rows must turn from 今天 to 已过期, which shows that lateness is
 * worked out anew when the day changes.
 */
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { startOfDayMs } from '@/core/days';
import { testTask } from '@/tasks/testTask';
import { useTaskCalendarModel } from './useTaskCalendarModel';

test('what was left undone yesterday is late today, also when the list is still the same', () => {
  const [yesterday, today] = ['2026-12-31', '2027-01-01'];
  // Due at 23:59 on the 31st. The first drawing is at 23:58, so the plan is not late yet; the
  // second is 1 ms into the new year.
  const tasks = [testTask({ id: 'report', dueAt: startOfDayMs(today) - 60_000 })];
  const set = vi.fn();
  const view = { listed: false, calendarMode: 'week', cursor: { y: 2026, m: 11 }, search: '', filter: 'all' } as const;
  const folds = { noticesOpen: false, setNoticesOpen: set, doneOpen: false, setDoneOpen: set };
  const held = { tasks, isAdmin: false, setSelectedKey: set, setCursor: set, ...view, ...folds };
  const on = (day: string, now: number) => ({ ...held, todayKey: day, selectedKey: day, now });
  const { result, rerender } = renderHook(useTaskCalendarModel, {
    initialProps: on(yesterday, startOfDayMs(today) - 120_000),
  });
  expect(result.current.dayRows[0]).toMatchObject({ title: '今天', count: 1 });
  rerender(on(today, startOfDayMs(today) + 1));
  expect(result.current.dayRows[0]).toMatchObject({ title: '已过期', count: 1 });
});
