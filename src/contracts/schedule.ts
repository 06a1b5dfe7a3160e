/** What a book of the schedule holds: lessons, shifts at work, or anything else. */
export type ScheduleKind = 'course' | 'shift' | 'custom';

export type ScheduleBook = {
  id: string;
  kind: ScheduleKind;
  name: string;
  /** #RRGGBB */
  color: string;
  /** Days written YYYY-MM-DD; only books of courses have them. */
  semesterStartDate?: string;
  semesterEndDate?: string;
  archived: boolean;
};

export type WeeklyRecurrence = {
  /** Lies in week 1, from which the weeks of the semester are counted. */
  weekAnchorAt: number;
  /** 0 is Sunday. */
  weekdays: number[];
  weekParity: 'all' | 'odd' | 'even';
  /** Only in these weeks; empty means in all of them. */
  weekNumbers: number[];
  intervalWeeks: number;
  until?: number;
};

export type RotationRecurrence = {
  cycleLengthDays: number;
  /** 0 is the first day of the cycle, on which the event starts. */
  activeCycleDays: number[];
};

export type ScheduleRecurrence = WeeklyRecurrence | RotationRecurrence;

/** When something takes place. An event that doesn't repeat has the weekly form too. */
export type SchedulePlan = { startAt: number; endAt: number } & (
  | { repeatMode: 'none' | 'weekly'; recurrence: WeeklyRecurrence }
  | { repeatMode: 'rotation'; recurrence: RotationRecurrence }
);
export type ScheduleRepeatMode = SchedulePlan['repeatMode'];

export type ScheduleEventLinks = {
  /** What the focus timer is set to. */
  focusSubject?: string;
  /** The plan that was made from the event. */
  planId?: string;
  /** The note that serves as the course's pages. */
  noteBookId?: string;
};

type ScheduleDetails = {
  bookId: string;
  kind: ScheduleKind;
  title: string;
  color: string;
  location?: string | null;
  note?: string | null;
  teacher?: string | null;
  department?: string | null;
  position?: string | null;
  shiftType?: string | null;
  /** Minutes before the start. */
  reminders: number[];
  links: ScheduleEventLinks;
};

export type ScheduleEvent = ScheduleDetails & SchedulePlan & { id: string };

/** One time at which an event takes place, with what was changed for this time alone. */
export type ScheduleOccurrence = ScheduleDetails & {
  occurrenceId: string;
  eventId: string;
  bookName: string;
  startAt: number;
  endAt: number;
  /** The start that the event's rule gives. It names the occurrence when it is changed or cancelled. */
  originalStartAt: number;
  allDay: boolean;
  isCancelled: boolean;
  /** Whether it was changed for this time alone. */
  isException: boolean;
  /** What to delete to have the occurrence back as it was. */
  exceptionId?: string;
};

export type ScheduleAgenda = {
  occurrences: ScheduleOccurrence[];
  /** By the days of UTC+8, which are not those of every phone. */
  byDay: Record<string, ScheduleOccurrence[]>;
  stats: { total: number };
};

export type ScheduleIcsImportResult = {
  imported: number;
  /** Known before. */
  skipped: number;
  warnings: string[];
};
