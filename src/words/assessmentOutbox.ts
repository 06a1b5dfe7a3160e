import { ApiError, errorCodeOf, NetworkError } from '@/api/errors';
import type { LearningRecall, LearningRecallResult } from '@/contracts/words';
import type { KeyValueStore } from '@/core/storage';
import {
  type LearningAssessmentOutboxItem,
  readLearningAssessmentOutbox,
  removeLearningAssessmentOutboxItem,
} from './learningStore';

type Recall = (cardId: string, recall: LearningRecall) => Promise<LearningRecallResult>;

type Delivery =
  | { outcome: 'delivered'; reply: LearningRecallResult }
  /** The word was reviewed on another device in the meantime. */
  | { outcome: 'done_elsewhere' }
  /** For a reason that passes. */
  | { outcome: 'waiting' }
  | { outcome: 'refused'; error: unknown };

/** These refuse the session or the app, not the grade, which is good once the user has signed in or updated. */
const NOT_ABOUT_THE_GRADE = [0, 401, 426, 429];

export const shouldKeepOutbox = (error: unknown): boolean =>
  error instanceof NetworkError ||
  (error instanceof ApiError && (error.status >= 500 || NOT_ABOUT_THE_GRADE.includes(error.status)));

function failedDelivery(error: unknown): Delivery {
  if (errorCodeOf(error) === 'memory_card_not_due') return { outcome: 'done_elsewhere' };
  return shouldKeepOutbox(error) ? { outcome: 'waiting' } : { outcome: 'refused', error };
}

/** Sends a grade that lies in the outbox, where it stays only while it can still arrive. */
export async function deliverAssessment(
  store: KeyValueStore,
  userId: string,
  { clientRequestId, cardId, assessment, sessionToken, createdAt }: LearningAssessmentOutboxItem,
  recall: Recall,
): Promise<Delivery> {
  const delivery = await recall(cardId, { clientRequestId, assessment, sessionToken, assessedAt: createdAt }).then(
    (reply): Delivery => ({ outcome: 'delivered', reply }),
    failedDelivery,
  );
  if (delivery.outcome !== 'waiting') {
    // One that stays is sent again, and the server knows it by its id.
    await removeLearningAssessmentOutboxItem(store, userId, clientRequestId).catch((error: unknown) =>
      console.warn('a delivered grade remains in the outbox', error),
    );
  }
  return delivery;
}

/** Sends what is left, the oldest first, up to the first that has to wait. True when any has arrived. */
export async function replayAssessmentOutbox(store: KeyValueStore, userId: string, recall: Recall): Promise<boolean> {
  let arrived = false;
  for (const item of await readLearningAssessmentOutbox(store, userId)) {
    const { outcome } = await deliverAssessment(store, userId, item, recall);
    if (outcome === 'waiting') break;
    arrived ||= outcome === 'delivered';
  }
  return arrived;
}
