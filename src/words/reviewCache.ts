import type { KeyValueStore } from '@/core/storage';
import { learningSlotKeys } from './learningSlots';

/** After reviews were changed in bulk: the next visit asks the server what is left to learn. */
export const invalidateLearningReviewCache = async (store: KeyValueStore, userId: string) =>
  store.removeMany(learningSlotKeys(userId, ['wordbooks', 'session', 'word-card-bank']));
