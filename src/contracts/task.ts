import type { ExamQuestion } from './examQuestion';
import type { QuestionDetail } from './practice';

export type TaskRepeat = 'none' | 'daily' | 'weekly' | 'monthly' | 'yearly';

/** How a task reminds. Absent on old records. */
export type ReminderDelivery = 'system_calendar' | 'system_alarm' | 'app_notification' | 'none' | 'needs_choice';

/** One plan, notice or study task as the server sends it. Times are epoch milliseconds. */
export type Task = {
  id: string;
  description: string;
  dueAt?: number;
  repeat: TaskRepeat;
  category?: string;
  important?: boolean;
  done: boolean;
  reminderDelivery?: ReminderDelivery;
  /** A quick link of the app or a web address that the task opens. */
  link?: string;
  /** The notice is also shown when the app starts. */
  popup?: boolean;
  imageUrl?: string;
  imageAlt?: string;
  createdAt: number;
  remindedCount: number;
};

/** Where a finished job of the learning side leads. */
export type LearningTaskTarget =
  | { kind: 'knowledge_tree'; treeId: string }
  /** A practice scope. */
  | { kind: 'question_supply'; config: Record<string, unknown> }
  | { kind: 'document_workshop'; config?: { manuscript?: unknown } }
  | { kind: 'question_detail'; question: ExamQuestion & Omit<QuestionDetail, 'status'> };

export type HolidayDay = {
  name: string;
  /** False for a working day that makes up for a day off. */
  isOffDay: boolean;
};
