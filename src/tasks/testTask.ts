import type { Task } from '@/contracts/task';

/** A plan with only what a test is about. */
export const testTask = (given: Partial<Task> = {}): Task => ({
  id: 't1',
  description: '背书',
  repeat: 'none',
  done: false,
  createdAt: 0,
  remindedCount: 0,
  ...given,
});
