import { isCalendarDay, localDayKey } from '@/core/days';

/** A goal's day, YYYY-MM-DD, as the calendar of the phone has it. */
export const isLearningGoalDate = isCalendarDay;

export const formatLearningGoalDate = (date: Date): string => localDayKey(date.getTime());

/** At noon, so that no change of clocks moves it to another day. */
export function parseLearningGoalDate(text: string): Date | null {
  if (!isLearningGoalDate(text)) return null;
  const [year, month, day] = text.split('-').map(Number);
  return new Date(year, month - 1, day, 12);
}

export function learningGoalDateLabel(text: string): string {
  if (!isLearningGoalDate(text)) return '点此选择日期';
  const [year, month, day] = text.split('-').map(Number);
  return `${year}年${month}月${day}日`;
}
