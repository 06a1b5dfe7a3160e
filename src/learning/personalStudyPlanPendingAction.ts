/*
 * Holds in module memory one pending step of the study plan and the request ids given out for
 * steps of the current account. A step is queued, then each attempt is begun and finished with an
 * outcome, which either clears the step or leaves it for another try. Beginning or finishing for
 * an account other than the step's own changes nothing. The last function stands apart and
 * compares two plans.
 */
import type { PersonalStudyPlan } from '@/contracts/learning/studyPlan';

type TodayAction = {
  accountId: string;
  goalId: string;
  actionId: string;
  snapshotRevision: number;
  planDigest: string;
};
export type PendingPersonalStudyPlanAction = TodayAction & { clientRequestId: string; attempts: number };
type Outcome = 'completed' | 'evidence_required' | 'terminal_error' | 'retryable_error';

const MOST_REQUEST_IDS = 24;
const MOST_ATTEMPTS = 2;

let account: string | null = null;
let pending: PendingPersonalStudyPlanAction | null = null;
const requestIds = new Map<string, string>();

/**
 * The step of today that was begun last. Only evidence completes a step, so the app remembers it here, opens the
 * practice, and has the server look once the user is back. What belongs to another account is forgotten.
 */
export function activatePersonalStudyPlanActionAccount(accountId: string) {
  if (account !== null && account !== accountId) {
    pending = null;
    requestIds.clear();
  }
  account = accountId;
}

export function queuePersonalStudyPlanActionReconcile(
  action: TodayAction,
  createRequestId: (prefix: string) => string,
): PendingPersonalStudyPlanAction {
  const { accountId, goalId, actionId, snapshotRevision, planDigest } = action;
  activatePersonalStudyPlanActionAccount(accountId);
  // Revision and digest are part of the key, so a changed plan gets a new request id, while the
  // same step queued again reuses its old one.
  const key = [accountId, goalId, actionId, snapshotRevision, planDigest].join('\0');
  const clientRequestId = requestIds.get(key) ?? createRequestId('personal-study-plan-action');
  requestIds.set(key, clientRequestId);
  // A Map keeps insertion order, and setting a known key doesn't move it, so this is the key added
  // first, not the one used least recently. The 25th key pushes out the first.
  const [oldest] = requestIds.keys();
  if (requestIds.size > MOST_REQUEST_IDS) requestIds.delete(oldest);
  // Queueing again starts the attempts over at 0, even where the request id is reused.
  pending = { ...action, clientRequestId, attempts: 0 };
  return pending;
}

export function beginPendingPersonalStudyPlanActionAttempt(accountId: string): PendingPersonalStudyPlanAction | null {
  if (pending?.accountId !== accountId || pending.attempts >= MOST_ATTEMPTS) return null;
  // Counted at the start, so an attempt that is never finished uses up one of the two as well.
  pending = { ...pending, attempts: pending.attempts + 1 };
  return pending;
}

export function finishPendingPersonalStudyPlanActionAttempt({
  accountId,
  outcome,
}: {
  accountId: string;
  outcome: Outcome;
}) {
  if (pending?.accountId !== accountId) return;
  // A retryable error after the first attempt keeps the step; after the second it clears it, as
  // the other outcomes do at once.
  if (outcome !== 'retryable_error' || pending.attempts >= MOST_ATTEMPTS) pending = null;
}

/** Whether learning has moved the plan on since it was shown last. */
export function didPersonalStudyPlanGainEvidence(
  previous: PersonalStudyPlan | null | undefined,
  next: PersonalStudyPlan | null | undefined,
): boolean {
  if (!previous || !next || previous.goal.id !== next.goal.id) return false;
  if (next.overallProgress.evidenceCount > previous.overallProgress.evidenceCount) return true;
  // An action that the previous plan didn't list doesn't count as pending, so its completion alone
  // is no gain.
  const wasPending = (id: string) =>
    previous.today.actions.some((action) => action.id === id && action.status === 'pending');
  return next.today.actions.some(({ id, status }) => status === 'completed' && wasPending(id));
}
