/*
 * Keeps, for each account and card, which recall masks were chosen last. Reading and writing share
 * the stored value built by `selectionOf`, and both swallow storage errors, so a failing store
 * means no remembered choice rather than an error. All keys of an account start with the same
 * prefix, by which `erase` finds them.
 */
import type { AccountData } from '@/core/account';
import { createStoredValue, type KeyValueStore } from '@/core/storage';
import { isRecord } from '@/core/text';
import { keyValue } from '@/native/keyValue';

type Selection = { schemaVersion: 1; selectedMaskIds: string[]; updatedAt: number };

/**
 * Encoding turns a colon inside an id into %3A, so the parts can't run together. The closing colon
 * keeps the prefix of user "a" from matching the keys of user "ab".
 */
const keysOf = (userId: string) => `norvane.knowledge-card-recall.v1:${encodeURIComponent(userId)}:`;

const selectionOf = (store: KeyValueStore, userId: string, cardId: string) =>
  createStoredValue(store)({
    key: `${keysOf(userId)}${encodeURIComponent(cardId)}`,
    decode: (json) => (isRecord(json) && Array.isArray(json.selectedMaskIds) ? (json as Selection) : null),
  });

/** What the learner hid of this card the last time, as far as the card still says it. */
export async function readKnowledgeCardRecallSelection(
  store: KeyValueStore,
  userId: string,
  cardId: string,
  validIds: ReadonlySet<string>,
): Promise<string[]> {
  const held = await selectionOf(store, userId, cardId)
    .read()
    .catch(() => null);
  // Decoding checks only that there is an array; this filter drops whatever isn't a current mask
  // id.
  return held?.selectedMaskIds.filter((id) => validIds.has(id)) ?? [];
}

/** Never fails: without it the next round starts from what is recommended. */
export function writeKnowledgeCardRecallSelection(
  store: KeyValueStore,
  userId: string,
  cardId: string,
  ids: readonly string[],
): Promise<void> {
  const selection: Selection = { schemaVersion: 1, selectedMaskIds: [...new Set(ids)], updatedAt: Date.now() };
  return selectionOf(store, userId, cardId)
    .write(selection)
    .catch(() => undefined);
}

export const knowledgeCardRecallData: AccountData = {
  name: 'knowledge card recall',
  async erase(accountId) {
    const keys = await keyValue.keys();
    await keyValue.removeMany(keys.filter((key) => key.startsWith(keysOf(accountId))));
  },
};
