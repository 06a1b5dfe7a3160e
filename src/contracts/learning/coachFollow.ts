import { isTimeOfDay } from '@/core/days';
import { isRecord } from '@/core/text';
import { isIntegerIn } from '../reading';

/**
 * Whether the coach follows the user's learning with a daily reminder, and when. This contract tells only its first
 * problem, and hands the server's record on as it came.
 */
export const LEARNING_COACH_FOLLOW_CONTRACT_VERSION = 1;
/** Shown and sent while no time was chosen. */
export const LEARNING_COACH_FOLLOW_DEFAULT_TIME = '20:00';

export type LearningCoachFollow = {
  contractVersion: 1;
  enabled: boolean;
  /** HH:MM. */
  reminderTime: string | null;
  /** The reminder that the server keeps for the user. */
  taskId: string | null;
  goalId: string | null;
  recommendationId: string | null;
  nextDueAt: number | null;
  updatedAt: number | null;
};

export type LearningCoachFollowUpdateRequest = { confirmed: true; enabled: boolean; reminderTime: string };

export class LearningCoachFollowValidationError extends Error {
  override readonly name = 'LearningCoachFollowValidationError';
}

export const isLearningCoachReminderTime = isTimeOfDay;

export function parseLearningCoachFollowResponse(value: unknown): LearningCoachFollow {
  demand(isRecord(value), 'response must be an object');
  demand(value.contractVersion === LEARNING_COACH_FOLLOW_CONTRACT_VERSION, 'unsupported contractVersion');
  demand(typeof value.enabled === 'boolean', 'enabled must be boolean');
  demand(value.reminderTime === null || isLearningCoachReminderTime(value.reminderTime), 'invalid reminderTime');
  for (const name of ['taskId', 'goalId', 'recommendationId']) {
    demand(value[name] === null || typeof value[name] === 'string', `${name} must be string or null`);
  }
  for (const name of ['nextDueAt', 'updatedAt']) {
    const isTime = isIntegerIn(value[name], 0, Number.MAX_SAFE_INTEGER);
    demand(value[name] === null || isTime, `${name} must be a timestamp or null`);
  }
  return value as LearningCoachFollow;
}

export function parseLearningCoachFollowUpdateRequest(value: unknown): LearningCoachFollowUpdateRequest {
  demand(isRecord(value), 'request must be an object');
  const { confirmed, enabled, reminderTime } = value;
  const complete = confirmed === true && typeof enabled === 'boolean' && isLearningCoachReminderTime(reminderTime);
  demand(complete, 'confirmed, enabled and valid reminderTime are required');
  return { confirmed, enabled, reminderTime };
}

function demand(ok: boolean, problem: string): asserts ok {
  if (!ok) throw new LearningCoachFollowValidationError(problem);
}
