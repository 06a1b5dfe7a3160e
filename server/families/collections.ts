import { COLLECTION_KINDS, type CollectionDetail, type CollectionItem } from '@/contracts/collections';
import type { JsonRecord } from '@/core/text';
import { notFound } from '../errors';
import type { Family } from '../family';
import { choice, integer, optional, record, text } from '../input';
import { newId } from '../sessions';

const MOST_LISTED = 100;

type Row = Omit<CollectionItem, 'routeParams'> & { routeParams: string | null };

const itemOf = ({ routeParams, ...row }: Row): CollectionItem => ({
  ...row,
  routeParams: routeParams === null ? null : JSON.parse(routeParams),
});

function readItem(body: JsonRecord) {
  const route = optional(body, 'route', () => text(body, 'route', { min: 0, max: 100 }));
  const routeParams = optional(body, 'routeParams', () => record(body.routeParams));
  return {
    kind: choice(body, 'kind', COLLECTION_KINDS),
    sourceType: text(body, 'sourceType', { max: 100 }),
    sourceId: text(body, 'sourceId', { max: 300 }),
    title: text(body, 'title', { max: 20_000, name: '收藏的标题' }),
    summary: text(body, 'summary', { min: 0, max: 20_000, name: '收藏的摘要' }),
    detail: optional(body, 'detail', () => text(body, 'detail', { min: 0, max: 500_000, name: '收藏的内容' })) || null,
    route: route || null,
    routeParams: routeParams ? JSON.stringify(routeParams) : null,
  };
}

/** What people collect from other places in the app. */
export default {
  name: 'collections',
  migrations: [
    `CREATE TABLE collections (
      id TEXT PRIMARY KEY,
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      kind TEXT NOT NULL,
      source_type TEXT NOT NULL,
      source_id TEXT NOT NULL,
      title TEXT NOT NULL,
      summary TEXT NOT NULL,
      detail TEXT,
      route TEXT,
      route_params TEXT,
      updated_at INTEGER NOT NULL,
      UNIQUE (user_id, source_type, source_id)
    );
    CREATE INDEX collections_by_time ON collections (user_id, updated_at);`,
  ],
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
    const known = db
      .prepare(
        'SELECT id FROM collections WHERE user_id = @userId AND source_type = @sourceType AND source_id = @sourceId',
      )
      .pluck();
    const put = db.prepare(
      `INSERT INTO collections
       VALUES (@id, @userId, @kind, @sourceType, @sourceId, @title, @summary, @detail, @route, @routeParams, @at)
       ON CONFLICT (user_id, source_type, source_id) DO UPDATE SET kind = @kind, title = @title, summary = @summary,
         detail = @detail, route = @route, route_params = @routeParams, updated_at = @at`,
    );

    route('GET', '/collections', ({ userId, query }) => {
      const limit = query.limit ? integer({ limit: Number(query.limit) }, 'limit', 1, MOST_LISTED) : MOST_LISTED;
      const rows = list.all({ userId, kind: query.kind || null, q: query.q?.trim() || null, limit }) as Row[];
      return { items: rows.map(itemOf) };
    });
    route('POST', '/collections', ({ userId, body }) => {
      const item = readItem(body);
      const created = known.get({ userId, ...item }) === undefined;
      put.run({ id: newId('c'), userId, ...item, at: now() });
      return { created };
    });
    route('GET', '/collections/:id', ({ userId, params }): CollectionDetail => {
      const row = find.get(userId, params.id) as Row | undefined;
      if (!row) throw notFound('这条收藏');
      const item = itemOf(row);
      const context = item.routeParams?.collectionContext;
      return {
        item,
        content: item.detail ?? item.summary,
        context: typeof context === 'string' ? context : '',
        incomplete: item.kind === 'chat_message' && item.detail === null,
      };
    });
    route('DELETE', '/collections/:id', ({ userId, params }) => {
      const { changes } = db.prepare('DELETE FROM collections WHERE user_id = ? AND id = ?').run(userId, params.id);
      if (changes === 0) throw notFound('这条收藏');
    });
  },
} satisfies Family;
