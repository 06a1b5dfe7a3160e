/**
 * Builds the storage keys for an account's learning data, one for each slot.
 */
const SLOTS = [
  'wordbooks',
  'wordbook-goal',
  'session',
  'word-card-bank',
  'quiz-sets',
  'mock-exam-draft',
  'assessment-outbox',
  'card-preferences',
] as const;

export type LearningSlot = (typeof SLOTS)[number];

/** Where an account's words and quizzes lie on this phone. */
export function learningSlotKey(userId: string, slot: LearningSlot): string {
  // Without this, data could be stored under a key that belongs to no account.
  if (!userId.trim()) throw new Error('flashcard_account_required');
  // Encoded, so that a slash in the id adds no segment to the key.
  return `@norvane/flashcard-learning/v1/${encodeURIComponent(userId)}/${slot}`;
}

export const learningSlotKeys = (userId: string, slots: readonly LearningSlot[] = SLOTS) =>
  slots.map((slot) => learningSlotKey(userId, slot));
