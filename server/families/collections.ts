/*
 * Stores things a user has collected, then lists, searches, opens and deletes them. Reads go
 * through prepared statements whose column aliases match the contract, and `itemOf` turns the one
 * JSON column back into an object. Every statement here is limited to the user's own rows.
 */
import {
  COLLECTION_KINDS,
  type CollectionDetail,
  type CollectionItem,
  type NewCollectionItem,
} from '@/contracts/collections';
import type { JsonRecord } from '@/core/text';
import { collectionTable, createCollections } from '../collections';
import { notFound } from '../errors';
import type { Family } from '../family';
import { choice, integer, optional, record, text } from '../input';

const MOST_LISTED = 100;

/**
 * The database holds the route parameters as JSON text or null; the other columns already have
 * their final form.
 */
type Row = Omit<CollectionItem, 'routeParams'> & { routeParams: string | null };

const itemOf = ({ routeParams, ...row }: Row): CollectionItem => ({
  ...row,
  routeParams: routeParams === null ? null : JSON.parse(routeParams),
});

/**
 * The title uses the default minimum length, while summary, detail and route are given a minimum
 * of 0 and so may be empty.
 */
function readItem(body: JsonRecord): NewCollectionItem {
  return {
    kind: choice(body, 'kind', COLLECTION_KINDS),
    sourceType: text(body, 'sourceType', { max: 100 }),
    sourceId: text(body, 'sourceId', { max: 300 }),
    title: text(body, 'title', { max: 20_000, name: '收藏的标题' }),
    summary: text(body, 'summary', { min: 0, max: 20_000, name: '收藏的摘要' }),
    detail: optional(body, 'detail', () => text(body, 'detail', { min: 0, max: 500_000, name: '收藏的内容' })),
    route: optional(body, 'route', () => text(body, 'route', { min: 0, max: 100 })),
    routeParams: optional(body, 'routeParams', () => record(body.routeParams)),
  };
}

/** What people collect from other places in the app. */
export default {
  name: 'collections',
  migrations: [collectionTable],
  routes(route, { db, now }) {
    const COLUMNS = `id, kind, source_type AS sourceType, source_id AS sourceId, title, summary, detail, route,
      route_params AS routeParams, updated_at AS updatedAt`;
    const list = db.prepare(
      `SELECT ${COLUMNS} FROM collections
       WHERE user_id = @userId AND (@kind IS NULL OR kind = @kind)
         AND (@q IS NULL OR instr(lower(title || char(10) || summary || char(10) || coalesce(detail, '')), lower(@q)))
       ORDER BY updated_at DESC, rowid DESC LIMIT @limit`,
    );
    const find = db.prepare(`SELECT ${COLUMNS} FROM collections WHERE user_id = ? AND id = ?`);
    const collections = createCollections(db, now);

    route('GET', '/collections', ({ userId, query }) => {
      // Query values are strings, so the limit is converted before it is checked. A missing or
      // empty one means MOST_LISTED.
      const limit = query.limit ? integer({ limit: Number(query.limit) }, 'limit', 1, MOST_LISTED) : MOST_LISTED;
      // Empty values become null, and so does a search of nothing but spaces, so a blank search
      // box lists everything.
      const rows = list.all({ userId, kind: query.kind || null, q: query.q?.trim() || null, limit }) as Row[];
      return { items: rows.map(itemOf) };
    });
    route('POST', '/collections', ({ userId, body }) => {
      return { created: collections.put(userId, readItem(body)) };
    });
    route('GET', '/collections/:id', ({ userId, params }): CollectionDetail => {
      const row = find.get(userId, params.id) as Row | undefined;
      if (!row) throw notFound('这条收藏');
      const item = itemOf(row);
      // `routeParams` is free-form, so the context is used below only if it is a string.
      const context = item.routeParams?.collectionContext;
      return {
        item,
        content: item.detail ?? item.summary,
        context: typeof context === 'string' ? context : '',
        incomplete: item.kind === 'chat_message' && item.detail === null,
      };
    });
    route('DELETE', '/collections/:id', ({ userId, params }) => {
      // Matching on both ids means that another user's item gives the same answer as one that does
      // not exist.
      const { changes } = db.prepare('DELETE FROM collections WHERE user_id = ? AND id = ?').run(userId, params.id);
      if (changes === 0) throw notFound('这条收藏');
    });
  },
} satisfies Family;
