/*
 * Stores each user's learning goals, the whole goal as JSON in one row, with the status, primary
 * flag and creation time copied into columns for queries. New goals go through `create`, which
 * checks the scope and the number of goals before it saves version 1. Later edits and status
 * changes first pass `open`, which refuses a stale version or a finished goal, and then `change`,
 * which raises the version and saves. Whichever of them makes a goal primary first takes the flag
 * off the goal that holds it. Recommendations and the goal list read the result through
 * `primaryOf`, `hasOpen` and `answerFor`.
 */
import {
  canTransitionLearningGoalStatus,
  LEARNING_GOAL_MAX_LIST_ITEMS,
  type LearningGoal,
  type LearningGoalCreateRequest,
  type LearningGoalList,
  type LearningGoalStatus,
  type LearningGoalUpdateRequest,
} from '@/contracts/learning/goals';
import { cnDayKey } from '@/core/days';
import type { Db } from '../database';
import { ApiFailure, badRequest, notFound } from '../errors';
import { createCountdowns } from '../exam/countdowns';
import { findProgram, programFor } from './programs';

/**
 * The partial index covers only rows with `is_primary = 1`, so a user can have many other goals
 * but one primary at most.
 */
export const goalTables = `CREATE TABLE learning_goals (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    id TEXT NOT NULL,
    status TEXT NOT NULL,
    is_primary INTEGER NOT NULL,
    goal TEXT NOT NULL,
    created_at INTEGER NOT NULL,
    PRIMARY KEY (user_id, id)
  ) WITHOUT ROWID;
  CREATE UNIQUE INDEX learning_goals_primary ON learning_goals (user_id) WHERE is_primary = 1;`;

/**
 * Also thrown for an id that is already taken and for a status change that is not allowed, since a
 * client with a current view would not have asked for either.
 */
export const goalChanged = () =>
  new ApiFailure(409, '这个目标刚刚在别处更新过，请刷新后重试。', 'learning_goal_version_conflict');

type NewGoal = Omit<LearningGoalCreateRequest, 'clientRequestId' | 'confirmed'>;
type Changes = Omit<LearningGoalUpdateRequest, 'clientRequestId' | 'confirmed' | 'expectedVersion'>;

const isOpen = ({ status }: LearningGoal) => status === 'active' || status === 'paused';

/** The goals that somebody has set. At most one of them, an active one, is the primary goal that all advice is about. */
export function createGoals(db: Db, now: () => number) {
  const rows = db.prepare('SELECT goal FROM learning_goals WHERE user_id = ? ORDER BY created_at DESC, id').pluck();
  const one = db.prepare('SELECT goal FROM learning_goals WHERE user_id = ? AND id = ?').pluck();
  const primary = db.prepare('SELECT goal FROM learning_goals WHERE user_id = ? AND is_primary = 1').pluck();
  // The conflict clause names no target, so in SQLite it fires for the primary index too: saving a
  // second primary would write it over the row of the first. That is why `makeRoomForPrimary` has
  // to run before the save. `created_at` keeps its first value on an update.
  const put = db.prepare(
    `INSERT INTO learning_goals VALUES (@userId, @id, @status, @isPrimary, @goal, @at)
     ON CONFLICT DO UPDATE SET status = @status, is_primary = @isPrimary, goal = @goal`,
  );
  // Oldest by creation, not by when it was closed. Active and paused goals are not touched.
  const dropOldest = db.prepare(
    `DELETE FROM learning_goals WHERE user_id = @userId AND id IN (SELECT id FROM learning_goals
       WHERE user_id = @userId AND status IN ('completed', 'abandoned') ORDER BY created_at LIMIT 1)`,
  );
  const countdowns = createCountdowns(db, now);

  const read = (json: unknown): LearningGoal | undefined => (json ? JSON.parse(json as string) : undefined);
  const list = (userId: string) => rows.all(userId).map((json) => read(json) as LearningGoal);
  const primaryOf = (userId: string) => read(primary.get(userId));

  // The columns are taken from the same object as the JSON, so the two agree as long as writes go
  // through here.
  function save(userId: string, goal: LearningGoal): LearningGoal {
    const { id, status, isPrimary, createdAt } = goal;
    put.run({ userId, id, status, isPrimary: Number(isPrimary), goal: JSON.stringify(goal), at: createdAt });
    return goal;
  }

  /** Every change is a new version, so that a phone that has not seen it is told. */
  const change = (userId: string, goal: LearningGoal, changes: Partial<LearningGoal>) =>
    save(userId, { ...goal, ...changes, version: goal.version + 1, updatedAt: Math.max(now(), goal.updatedAt) });

  // The goal that loses the flag gets a new version as well, so a client still holding its old
  // version is refused. A goal that is already primary is left alone here; the caller writes it
  // once itself.
  function makeRoomForPrimary(userId: string, id: string) {
    const held = primaryOf(userId);
    if (held && held.id !== id) change(userId, held, { isPrimary: false });
  }

  // An empty list of nodes passes and an unknown program does not. One node id that the program no
  // longer has rejects the whole scope.
  function demandScope({ programId, domainId, knowledgeNodeIds }: LearningGoal['scope']) {
    const program = findProgram(programId);
    const known = program?.nodes.map(({ id }) => id) ?? [];
    if (program?.domainId === domainId && knowledgeNodeIds.every((id) => known.includes(id))) return;
    throw badRequest('学习目录已经更新，请重新选择学习项目和科目。', 'learning_scope_unknown');
  }

  function find(userId: string, id: string): LearningGoal {
    const goal = read(one.get(userId, id));
    if (!goal) throw notFound('这个学习目标');
    return goal;
  }

  // The version is compared before the status, so a client that missed the closing of a goal is
  // told to refresh rather than that the goal has ended.
  function open(userId: string, id: string, expectedVersion: number): LearningGoal {
    const goal = find(userId, id);
    if (goal.version !== expectedVersion) throw goalChanged();
    if (!isOpen(goal)) throw new ApiFailure(409, '这个目标已经结束，需要继续时请新建目标。', 'learning_goal_closed');
    return goal;
  }

  /** The countdown of the learning tab, until a goal was made of it. */
  function countdownCandidate(userId: string, goals: LearningGoal[]): LearningGoalList['legacyExamCountdownCandidate'] {
    const { value, updatedAt } = countdowns.read(userId);
    const { countdown } = value;
    const program = countdown && programFor(countdown.examType);
    // An exam that is today or past is not offered, nor is one whose type belongs to no program.
    if (!countdown || !program || countdown.examDate <= cnDayKey(now())) return null;
    const sourceId = `${countdown.examType}-${countdown.examDate}`;
    // Goals of any status count, so ending the goal does not bring its countdown back while the
    // goal is stored. A countdown moved to another date has another `sourceId` and is offered
    // again.
    if (goals.some(({ origin }) => origin.referenceId === sourceId)) return null;
    return {
      source: 'exam_countdown',
      sourceId,
      title: countdown.label,
      targetDate: countdown.examDate,
      domainId: program.domainId,
      programId: program.id,
      updatedAt: updatedAt ?? 0,
      requiresConfirmation: true,
    };
  }

  return {
    find,
    open,
    primaryOf,
    hasOpen: (userId: string) => list(userId).some(isOpen),
    answerFor(userId: string): LearningGoalList {
      const goals = list(userId);
      return {
        contractVersion: 1,
        goals,
        activePrimaryGoalId: primaryOf(userId)?.id ?? null,
        legacyExamCountdownCandidate: countdownCandidate(userId, goals),
      };
    },
    create(userId: string, { goalId: id, makePrimary, ...fields }: NewGoal): LearningGoal {
      demandScope(fields.scope);
      // Without this check the upsert in `save` would silently replace the existing goal.
      if (one.get(userId, id)) throw goalChanged();
      const goals = list(userId);
      // At the limit one finished goal makes way for the new one, so the count stays the same.
      // Only when all are still open is the request refused.
      if (goals.length >= LEARNING_GOAL_MAX_LIST_ITEMS) {
        if (goals.every(isOpen))
          throw new ApiFailure(409, '目标已经很多了，先结束一些再新建吧。', 'learning_goal_limit');
        dropOldest.run({ userId });
      }
      if (makePrimary) makeRoomForPrimary(userId, id);
      const at = now();
      const times = { confirmedAt: at, createdAt: at, updatedAt: at, closedAt: null };
      return save(userId, { id, version: 1, ...fields, status: 'active', isPrimary: makePrimary, ...times });
    },
    update(userId: string, id: string, expectedVersion: number, { makePrimary, ...fields }: Changes): LearningGoal {
      const goal = open(userId, id, expectedVersion);
      if (fields.scope) demandScope(fields.scope);
      if (makePrimary && goal.status !== 'active') throw badRequest('先恢复这个目标，再设为主目标。');
      if (makePrimary) makeRoomForPrimary(userId, id);
      // Spreading an undefined field would erase the stored value. A null is kept, so a field can
      // be cleared on purpose.
      const given = Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));
      // Leaving out `makePrimary` keeps the flag as it is, while false takes it off.
      return change(userId, goal, { ...given, isPrimary: makePrimary ?? goal.isPrimary });
    },
    // Unlike in `update`, `makePrimary` sets the flag outright: a primary goal loses it when this
    // is false.
    transition(userId: string, id: string, expectedVersion: number, status: LearningGoalStatus, makePrimary: boolean) {
      const goal = open(userId, id, expectedVersion);
      if (!canTransitionLearningGoalStatus(goal.status, status)) throw goalChanged();
      if (makePrimary) makeRoomForPrimary(userId, id);
      const closes = status === 'completed' || status === 'abandoned';
      // Never earlier than the last update, even if the clock was set back. A change to a status
      // that does not close the goal resets it to null.
      const closedAt = closes ? Math.max(now(), goal.updatedAt) : null;
      return change(userId, goal, { status, isPrimary: makePrimary, closedAt });
    },
  };
}
