/*
 * Adds, reads, lists and deletes collected items; listing builds its query from optional filters.
 */
import type { CollectionDetail, CollectionItem, NewCollectionItem } from '@/contracts/collections';
import { call, query, seg, whenSet } from '../call';

type Filter = { kind?: string; q?: string; limit?: number };

export const collections = {
  getCollection: (token: string, collectionId: string) =>
    call<CollectionDetail>('GET', `/collections/${seg(collectionId)}`, token),
  addCollection: (token: string, item: NewCollectionItem) =>
    call<{ created: boolean }>('POST', '/collections', token, item),
  deleteCollection: (token: string, collectionId: string) => call('DELETE', `/collections/${seg(collectionId)}`, token),
  // The default `{}` allows a call without filters. The search text is trimmed first, so `' flu '`
  // is searched as `flu`, and each filter passes through `whenSet` before `query` builds the
  // string.
  getCollections: (token: string, { kind, q, limit }: Filter = {}) =>
    call<{ items: CollectionItem[] }>(
      'GET',
      `/collections${query({ kind: whenSet(kind), q: whenSet(q?.trim()), limit: whenSet(limit) })}`,
      token,
    ),
};
