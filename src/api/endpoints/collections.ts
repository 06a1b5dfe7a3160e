import { call, query, seg, whenSet } from '../call';

export const collections = {
  getCollection: (token: string, collectionId: string) => call('GET', `/collections/${seg(collectionId)}`, token),
  addCollection: (token: string, item: object) => call('POST', '/collections', token, item),
  deleteCollection: (token: string, collectionId: string) => call('DELETE', `/collections/${seg(collectionId)}`, token),
  getCollections: (token: string, { kind, q, limit }: { kind?: string; q?: string; limit?: number } = {}) =>
    call('GET', `/collections${query({ kind: whenSet(kind), q: whenSet(q?.trim()), limit: whenSet(limit) })}`, token),
};
