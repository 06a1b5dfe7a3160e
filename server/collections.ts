import type { NewCollectionItem } from '@/contracts/collections';
import type { Db } from './database';
import { newId } from './sessions';

export const collectionTable = `CREATE TABLE collections (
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
  CREATE INDEX collections_by_time ON collections (user_id, updated_at);`;

/** What people keep from other places in the app, one row for each source. */
export function createCollections(db: Db, now: () => number) {
  const known = db.prepare('SELECT 1 FROM collections WHERE user_id = ? AND source_type = ? AND source_id = ?').pluck();
  const put = db.prepare(
    `INSERT INTO collections
     VALUES (@id, @userId, @kind, @sourceType, @sourceId, @title, @summary, @detail, @route, @routeParams, @at)
     ON CONFLICT (user_id, source_type, source_id) DO UPDATE SET kind = @kind, title = @title, summary = @summary,
       detail = @detail, route = @route, route_params = @routeParams, updated_at = @at`,
  );
  const forget = db.prepare(
    `DELETE FROM collections
     WHERE user_id = @userId AND source_type = @sourceType AND substr(source_id, 1, length(@prefix)) = @prefix`,
  );
  return {
    /** Keeps it, or brings what was kept up to date. True when it is new. */
    put(userId: string, { detail, route, routeParams, ...item }: NewCollectionItem): boolean {
      const created = known.get(userId, item.sourceType, item.sourceId) === undefined;
      put.run({
        ...item,
        id: newId('c'),
        userId,
        detail: detail || null,
        route: route || null,
        routeParams: routeParams ? JSON.stringify(routeParams) : null,
        at: now(),
      });
      return created;
    },
    /** The source is gone, with everything that was kept of it. */
    forgetSource: (userId: string, sourceType: string, prefix: string) => forget.run({ userId, sourceType, prefix }),
  };
}
