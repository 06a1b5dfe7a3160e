/*
 * Checks which plans still wait for a reminder choice, and in what order they are returned.
 */
import { expect, it } from 'vitest';
import { pendingReminderChoiceTasks } from './reminderChoice';
import { testTask } from './testTask';

it('asks about own plans with a time whose reminder nobody has chosen', () => {
  const tasks = [
    testTask({ id: 'later', dueAt: 2, reminderDelivery: 'needs_choice' }),
    testTask({ id: 'old', dueAt: 1 }),
    testTask({ id: 'done', dueAt: 1, done: true }),
    testTask({ id: 'no time' }),
    testTask({ id: 'chosen', dueAt: 1, reminderDelivery: 'none' }),
    testTask({ id: 'countdown', dueAt: 1, category: 'holiday', reminderDelivery: 'needs_choice' }),
  ];
  // 'old' has no reminderDelivery, which counts as needs_choice. It comes before 'later' because 1
  // < 2, although it follows it in the input.
  expect(pendingReminderChoiceTasks(tasks).map(({ id }) => id)).toEqual(['old', 'later']);
});
