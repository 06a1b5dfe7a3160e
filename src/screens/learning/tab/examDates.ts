/*
 * Turns exam types, countdown labels, dates and day counts into the Chinese text that the learner
 * reads.
 */
import type { ExamCountdown } from '@/contracts/examProgress';
import { ownEntry } from '@/core/text';

type Exams = Readonly<Record<string, string>>;

export const examTypeDisplayLabel = (examType: string, exams: Exams) => ownEntry(exams, examType) ?? '考试目标';

export function examCountdownDisplayLabel({ label, examType }: ExamCountdown, exams: Exams): string {
  const own = label.trim();
  // A label that merely repeats the type counts as none; one that is itself a key of `exams` shows
  // that entry's name.
  return own && own !== examType ? (ownEntry(exams, own) ?? own) : examTypeDisplayLabel(examType, exams);
}

/** 2026年8月2日 */
export function fmtExamDate(text: string | null | undefined): string {
  const [, year, month, day] = /(\d{4})-(\d{1,2})-(\d{1,2})/.exec(text ?? '') ?? [];
  return year ? `${year}年${Number(month)}月${Number(day)}日` : text || '未设置';
}

export const daysLeftText = (daysLeft: number) => (daysLeft > 0 ? `${daysLeft}天` : daysLeft === 0 ? '今天' : '已结束');
