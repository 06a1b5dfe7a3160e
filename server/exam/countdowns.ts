import type { ExamCountdown } from '@/contracts/examProgress';
import type { Db } from '../database';
import { createPreference } from '../preferences';

/** The exam that somebody counts the days to. */
export const createCountdowns = (db: Db, now: () => number) =>
  createPreference<{ countdown: Omit<ExamCountdown, 'daysLeft'> | null }>(db, now, 'exam countdown', () => ({
    countdown: null,
  }));
