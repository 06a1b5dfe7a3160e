import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect } from 'react';
import type { ScheduleKind, ScheduleOccurrence } from '@/contracts/schedule';
import { isCalendarDay, localDayKey, startOfDayMs } from '@/core/days';
import { useRouteRequest, useStableCallback } from '@/core/react';
import { takeUnits } from '@/core/text';
import { parseWidgetCalendarDate } from '@/homeWidgets/calendarDate';
import { rangeFor } from '@/schedule/scheduleDays';
import { KINDS } from './kinds';
import type { Schedule } from './useSchedule';

const text = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

type Acts = {
  create(kind: ScheduleKind, day: string, texts: { title?: string; note?: string }): void;
  /** Null closes what is open. */
  openDetail(occurrence: ScheduleOccurrence | null): void;
};

/** What other pages, reminders and widgets ask of the schedule. Each wish comes true once and is then cleared. */
export function useScheduleRequests(schedule: Schedule, acts: Acts) {
  const navigation = useNavigation();
  const params = (useRoute().params ?? {}) as Record<string, unknown>;
  const clear = (...names: string[]) =>
    navigation.setParams(Object.fromEntries(names.map((name) => [name, undefined])) as never);

  const kind = KINDS.find((each) => each.kind === params.createKind)?.kind;
  const create = useStableCallback(() => {
    if (!kind) return;
    const day = text(params.createDate);
    const title = takeUnits(text(params.createTitle), 120);
    const note = takeUnits(text(params.createNote), 2_000);
    acts.create(kind, isCalendarDay(day) ? day : schedule.selectedDay, {
      ...(title && { title }),
      ...(note && { note }),
    });
    clear('createKind', 'createDate', 'createTitle', 'createNote');
  });
  const hasBooks = schedule.books.length > 0;
  useEffect(() => {
    if (kind && hasBooks) create();
  }, [kind, hasBooks, create]);

  const openDate = parseWidgetCalendarDate(params.openDate);
  useRouteRequest(openDate && `${params.openDate} ${params.calendarRequestId}`, () => {
    if (!openDate) return;
    schedule.show(openDate.getTime(), 'month');
    acts.openDetail(null);
    clear('openDate', 'calendarRequestId');
  });

  // A reminder has no id: cleared once it was followed, it works again when it comes back.
  const eventId = text(params.eventId);
  const startAt = Number(params.occurrenceStartAt);
  const wanted = eventId !== '' && Number.isFinite(startAt) && startAt > 0;
  const turnThere = useStableCallback(() => schedule.show(startAt, 'month'));
  // biome-ignore lint/correctness/useExhaustiveDependencies: another reminder, even one of the same event
  useEffect(() => {
    if (wanted) turnThere();
  }, [wanted, eventId, startAt, turnThere]);

  const { occurrences } = schedule;
  const find = useStableCallback(() => {
    const { from, to } = rangeFor(schedule.view, schedule.cursor);
    if (!wanted || !occurrences || schedule.view !== 'month' || startAt < from || startAt >= to) return;
    const ofEvent = occurrences.filter((each) => each.eventId === eventId);
    const found = ofEvent.find((each) => each.startAt === startAt) ?? ofEvent[0];
    if (found) acts.openDetail(found);
    if (found || schedule.byDay.has(localDayKey(startAt))) clear('eventId', 'occurrenceStartAt');
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: looked for in each list that comes
  useEffect(find, [find, occurrences, wanted, eventId, startAt]);
}

/** Nine in the morning, when new arrangements begin unless told otherwise. */
export const morningOf = (day: string) => new Date(startOfDayMs(day)).setHours(9);
