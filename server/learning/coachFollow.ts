/*
 * Keeps the reminder in two places: its time and task id in a preference, the task itself among
 * the user's plans. `set` replaces the task and then notes the new id; `of` looks the task up by
 * that id and calls the reminder enabled only while it exists. `reminderIn` cuts the same answer
 * down to what a study plan shows.
 */
import { LEARNING_COACH_FOLLOW_CONTRACT_VERSION, type LearningCoachFollow } from '@/contracts/learning/coachFollow';
import type { PersonalStudyPlan } from '@/contracts/learning/studyPlan';
import { cnDayKey } from '@/core/days';
import type { Db } from '../database';
import { createPreference } from '../preferences';
import { createTasks } from '../tasks';
import { createGoals } from './goals';

const DAY = 24 * 60 * 60_000;

/** The one daily reminder to learn that the coach keeps, for those who have asked for it. */
export function createCoachFollow(db: Db, now: () => number) {
  const kept = createPreference<{ reminderTime: string | null; taskId: string | null }>(
    db,
    now,
    'coach follow',
    () => ({
      reminderTime: null,
      taskId: null,
    }),
  );
  const tasks = createTasks(db, now);
  const goals = createGoals(db, now);
  const remove = db.prepare('DELETE FROM tasks WHERE user_id = ? AND id = ?');

  function of(userId: string): LearningCoachFollow {
    const { value, updatedAt } = kept.read(userId);
    const { reminderTime } = value;
    // Whoever deletes the reminder among the plans has switched it off.
    const task = value.taskId ? tasks.find(userId, value.taskId) : undefined;
    const goalId = (task && goals.primaryOf(userId)?.id) ?? null;
    return {
      contractVersion: LEARNING_COACH_FOLLOW_CONTRACT_VERSION,
      enabled: task !== undefined,
      reminderTime,
      taskId: task?.id ?? null,
      goalId,
      recommendationId: null,
      nextDueAt: task?.dueAt ?? null,
      updatedAt,
    };
  }

  return {
    of,
    reminderIn(userId: string): PersonalStudyPlan['reminder'] {
      const { enabled, reminderTime, taskId, goalId, recommendationId, nextDueAt } = of(userId);
      return { enabled, reminderTime: enabled ? reminderTime : null, taskId, goalId, recommendationId, nextDueAt };
    },
    set(userId: string, enabled: boolean, reminderTime: string): LearningCoachFollow {
      const { taskId: before } = kept.read(userId).value;
      // The old task goes even when only the time changes, because the preference holds a single
      // task id and a second task would be out of its reach.
      if (before) remove.run(userId, before);
      let taskId: string | null = null;
      if (enabled) {
        // With 20:00 chosen at 19:00 in UTC+8 the first reminder is due today; at 20:00 sharp or
        // later `today` is no longer ahead, so it is due tomorrow at 20:00.
        const today = Date.parse(`${cnDayKey(now())}T${reminderTime}:00+08:00`);
        taskId = tasks.add(userId, {
          description: '看看今天的学习下一步',
          dueAt: today > now() ? today : today + DAY,
          repeat: 'daily',
          category: 'learning_coach_follow',
        });
      }
      // The time is kept when the reminder is switched off too: `of` still gives it, while
      // `reminderIn` gives null.
      kept.write(userId, { reminderTime, taskId });
      return of(userId);
    },
  };
}
