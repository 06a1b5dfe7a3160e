/*
 * Keeps an account's display choices for learning cards in a stored value under a slot key of its
 * own. Reading and writing go through the same accessor, and a read that finds nothing gives the
 * defaults.
 */
import { createStoredValue, type KeyValueStore } from '@/core/storage';
import { isRecord } from '@/core/text';
import { learningSlotKey } from './learningSlots';

export type LearningCardPreferences = {
  /** Says in Chinese what the word means that is to be completed. */
  showChinesePrompt: boolean;
};

export const DEFAULT_LEARNING_CARD_PREFERENCES: LearningCardPreferences = { showChinesePrompt: true };

const preferencesIn = (store: KeyValueStore, userId: string) =>
  createStoredValue(store)({
    key: learningSlotKey(userId, 'card-preferences'),
    // Only a stored false turns the prompt off. A missing field, a string or something that is no
    // object gives true, as the default does.
    decode: (json): LearningCardPreferences => ({
      showChinesePrompt: !(isRecord(json) && json.showChinesePrompt === false),
    }),
  });

export const readLearningCardPreferences = async (store: KeyValueStore, userId: string) =>
  (await preferencesIn(store, userId).read()) ?? DEFAULT_LEARNING_CARD_PREFERENCES;

export const writeLearningCardPreferences = (
  store: KeyValueStore,
  userId: string,
  { showChinesePrompt }: LearningCardPreferences,
) => preferencesIn(store, userId).write({ showChinesePrompt: showChinesePrompt === true });
