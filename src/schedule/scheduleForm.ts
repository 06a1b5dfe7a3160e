import type {
  ScheduleBook,
  ScheduleEvent,
  ScheduleKind,
  ScheduleOccurrence,
  SchedulePlan,
  ScheduleRepeatMode,
  WeeklyRecurrence,
} from '@/contracts/schedule';

/** One event while it is written. Texts hold what was typed. */
export type ScheduleForm = {
  kind: ScheduleKind;
  /** Empty when there is no book. */
  bookId: string;
  title: string;
  location: string;
  note: string;
  teacher: string;
  department: string;
  position: string;
  shiftType: string;
  startAt: number;
  endAt: number;
  repeatMode: ScheduleRepeatMode;
  weekParity: WeeklyRecurrence['weekParity'];
  /** 0 is Sunday. */
  weekdays: number[];
  /** Counted from 1, as are the days of the cycle. */
  weekNumbers: string;
  cycleLengthDays: string;
  activeCycleDays: string;
  /** Minutes before the start. */
  reminders: number[];
};

const MINUTE = 60_000;
const LASTS_MINUTES: Record<ScheduleKind, number> = { course: 90, shift: 480, custom: 60 };
const LONGEST_CYCLE = 60;

/** What a new event begins with. */
export function formFor(kind: ScheduleKind, books: readonly ScheduleBook[], at = Date.now()): ScheduleForm {
  const startAt = new Date(at).setSeconds(0, 0);
  const book = books.find((each) => each.kind === kind) ?? books[0];
  return {
    kind,
    bookId: book?.id ?? '',
    title: '',
    location: '',
    note: '',
    teacher: '',
    department: '',
    position: '',
    shiftType: kind === 'shift' ? '白班' : '',
    startAt,
    endAt: startAt + LASTS_MINUTES[kind] * MINUTE,
    repeatMode: kind === 'course' ? 'weekly' : 'none',
    weekParity: 'all',
    weekdays: [new Date(startAt).getDay()],
    weekNumbers: '',
    cycleLengthDays: '4',
    activeCycleDays: '1,2',
    reminders: [20],
  };
}

type Details = Pick<ScheduleForm, 'bookId' | 'kind' | 'title' | 'startAt' | 'endAt' | 'reminders'> &
  Pick<ScheduleForm, 'location' | 'note' | 'teacher' | 'department' | 'position' | 'shiftType'>;

const detailsOf = (held: ScheduleEvent | ScheduleOccurrence): Details => ({
  bookId: held.bookId,
  kind: held.kind,
  title: held.title,
  startAt: held.startAt,
  endAt: held.endAt,
  reminders: held.reminders,
  location: held.location ?? '',
  note: held.note ?? '',
  teacher: held.teacher ?? '',
  department: held.department ?? '',
  position: held.position ?? '',
  shiftType: held.shiftType ?? '',
});

/** The whole event, with all its repetitions. */
export function formOfEvent(event: ScheduleEvent): ScheduleForm {
  const form = { ...formFor(event.kind, [], event.startAt), ...detailsOf(event), repeatMode: event.repeatMode };
  if (event.repeatMode === 'rotation') {
    const { cycleLengthDays, activeCycleDays } = event.recurrence;
    return {
      ...form,
      cycleLengthDays: String(cycleLengthDays),
      activeCycleDays: activeCycleDays.map((day) => day + 1).join(','),
    };
  }
  const { weekParity, weekdays, weekNumbers } = event.recurrence;
  return {
    ...form,
    weekParity,
    weekdays: weekdays.map((day) => turnWeekday(day, -daysAhead(event.startAt))),
    weekNumbers: weekNumbers.join(','),
  };
}

/** One time of an event, to be changed for itself. */
export const formOfOccurrence = (occurrence: ScheduleOccurrence, books: readonly ScheduleBook[]): ScheduleForm => ({
  ...formFor(occurrence.kind, books, occurrence.startAt),
  ...detailsOf(occurrence),
  repeatMode: 'none',
});

/** The whole numbers from 0 up in what was typed, each once and in order. */
export function parseNumberList(text: string, offset = 0): number[] {
  const numbers = text
    .split(/[,，、\s]+/u)
    .filter((piece) => piece !== '')
    .map((piece) => Number(piece) - offset)
    .filter((number) => Number.isInteger(number) && number >= 0);
  return [...new Set(numbers)].sort((a, b) => a - b);
}

export const cycleLengthOf = (text: string) =>
  Math.min(LONGEST_CYCLE, Math.max(1, Math.round(Number(text.trim()) || 1)));

/**
 * The server repeats events on the calendar of UTC+8. A phone elsewhere can be a day behind or ahead of it at the hour
 * of the event, and its weekdays with it.
 */
function daysAhead(at: number): number {
  const there = new Date(at + 8 * 60 * MINUTE).getUTCDay();
  return there - new Date(at).getDay();
}
const turnWeekday = (day: number, days: number) => (day + days + 7) % 7;

function planOf(form: ScheduleForm, book: ScheduleBook | undefined): SchedulePlan {
  const { startAt, endAt, repeatMode } = form;
  if (repeatMode === 'rotation') {
    const cycleLengthDays = cycleLengthOf(form.cycleLengthDays);
    const activeCycleDays = parseNumberList(form.activeCycleDays, 1);
    return { startAt, endAt, repeatMode, recurrence: { cycleLengthDays, activeCycleDays } };
  }
  const { semesterStartDate: first, semesterEndDate: last } = book ?? {};
  const recurrence = {
    weekAnchorAt: first ? new Date(`${first}T00:00:00`).getTime() : startAt,
    weekdays: form.weekdays.map((day) => turnWeekday(day, daysAhead(startAt))),
    weekParity: form.weekParity,
    weekNumbers: parseNumberList(form.weekNumbers),
    intervalWeeks: 1,
    ...(last && { until: new Date(`${last}T23:59:59`).getTime() }),
  };
  return { startAt, endAt, repeatMode, recurrence };
}

/** What the server is told about a whole event. `defaultColor` is for an event whose book has none. */
export function eventBody(form: ScheduleForm, book: ScheduleBook | undefined, defaultColor: string) {
  const title = form.title.trim();
  return {
    bookId: form.bookId,
    kind: form.kind,
    title,
    ...planOf(form, book),
    timezone: 'Asia/Shanghai',
    color: book?.color || defaultColor,
    location: form.location.trim(),
    note: form.note.trim(),
    teacher: form.teacher.trim(),
    department: form.department.trim(),
    position: form.position.trim(),
    shiftType: form.shiftType.trim(),
    reminders: form.reminders,
    links: form.kind === 'course' ? { focusSubject: title } : {},
    source: 'manual',
  };
}

/** What the server is told about one time that differs from the others. */
export const overrideBody = (form: ScheduleForm, { originalStartAt }: ScheduleOccurrence) => ({
  originalStartAt,
  action: 'override',
  overrideStartAt: form.startAt,
  overrideEndAt: form.endAt,
  overrideTitle: form.title.trim(),
  overrideLocation: form.location.trim(),
  overrideNote: form.note.trim(),
});

type Problem = { title: string; message: string };
const NAMED: Record<ScheduleKind, string> = { course: '课程', shift: '班次', custom: '日程' };

/** Why the form cannot be saved yet, or null. */
export function problemOf(form: ScheduleForm, once = false): Problem | null {
  if (!form.bookId) return { title: '还没有日程本', message: '请先在“管理日程本”中创建一个日程本。' };
  if (!form.title.trim()) return { title: '还差一个标题', message: `请填写${NAMED[form.kind]}名称。` };
  if (form.endAt <= form.startAt) return { title: '结束时间不正确', message: '跨天安排请把结束日期调到第二天。' };
  if (once) return null;
  if (form.repeatMode === 'weekly' && form.weekdays.length === 0) {
    return { title: '还没有选星期', message: '每周重复的安排，请至少选择一个星期几。' };
  }
  if (form.repeatMode === 'rotation') {
    const length = cycleLengthOf(form.cycleLengthDays);
    const days = parseNumberList(form.activeCycleDays, 1);
    if (days.length === 0 || days.some((day) => day >= length)) {
      return { title: '上班日不在周期里', message: `周期共 ${length} 天，上班日请填写 1 到 ${length} 之间的数字。` };
    }
  }
  return null;
}
