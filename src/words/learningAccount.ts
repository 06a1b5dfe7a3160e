import { type AccountData, createAccountEpoch } from '@/core/account';
import { queueOf } from '@/core/queue';
import type { KeyValueStore } from '@/core/storage';
import { learningSlotKeys } from './learningSlots';

const account = createAccountEpoch();

export const activateWordLearningAccount = account.activate;

/**
 * Keeps a copy on the phone of what the server gave or took, which counts without it. An answer that comes after the
 * account has signed out leaves nothing behind.
 */
export async function keepCopy<T>(userId: string, write: () => Promise<T>): Promise<T | null> {
  if (account.current() !== userId) return null;
  try {
    return await write();
  } catch (error) {
    console.warn('words could not be kept on the phone', error);
    return null;
  }
}

/** For a sign-out. Grades that were never sent wait for the next sign-in. */
export async function clearFlashcardLearningAccount(store: KeyValueStore, userId: string | null): Promise<void> {
  if (!userId?.trim()) return;
  const queue = queueOf(store);
  const [outbox] = learningSlotKeys(userId, ['assessment-outbox']);
  const keys = learningSlotKeys(userId).filter((key) => key !== outbox);
  await Promise.all(keys.map((key) => queue(key, () => store.remove(key))));
}

/** A deleted account loses those, too. */
export const wordLearningData: AccountData = { name: 'words', keys: learningSlotKeys };
