/*
 * Deletes expired rows from many tables in one transaction, driven by a list of table, column and
 * time to keep. A time of 0 means that the column itself holds the moment of expiry. Expired decks
 * go through `purgeDecks`, whose count starts the total.
 */
import { type Db, wipeDeleted } from './database';
import { purgeDecks } from './learning/decks';
import { MESSAGE_LIFE_MS } from './outbox';
import { SESSION_LIFE_MS } from './sessions';

const HOUR = 60 * 60_000;
const DAY = 24 * HOUR;

/** How long a row stays after the moment in one of its columns. */
const KEPT: [table: string, column: string, ms: number][] = [
  ['outbound_messages', 'created_at', MESSAGE_LIFE_MS],
  ['verification_codes', 'expires_at', HOUR],
  ['tickets', 'expires_at', DAY],
  ['guesses', 'since', DAY],
  ['ai_calls', 'last_at', DAY],
  ['ai_spent_plans', 'expires_at', HOUR],
  ['request_receipts', 'created_at', 7 * DAY],
  ['content_import_files', 'created_at', DAY],
  ['content_imports', 'created_at', 30 * DAY],
  ['imported_content', 'deleted_at', DAY],
  ['imported_content', 'withdrawn_at', DAY],
  ['tasks', 'done_at', 7 * DAY],
  ['memories', 'expires_at', 0],
  ['review_items', 'purge_after', 0],
  ['knowledge_trees', 'purge_after', 0],
  ['memory_candidates', 'created_at', 90 * DAY],
  ['chat_actions', 'created_at', 30 * DAY],
  ['sessions', 'used_at', SESSION_LIFE_MS],
  ['deleted_sessions', 'deleted_at', DAY],
  ['sign_in_places', 'last_at', SESSION_LIFE_MS],
];

/** Deletes what has served its time. */
export function forgetOld(db: Db, now: number) {
  const deleted = db.transaction(() =>
    KEPT.reduce(
      (sum, [table, column, ms]) => {
        // Names cannot be bound as parameters, so they come from the fixed list above. A null
        // column fails the comparison, so a task that is not done stays.
        return sum + db.prepare(`DELETE FROM ${table} WHERE ${column} < ?`).run(now - ms).changes;
      },
      purgeDecks(db, now),
    ),
  )();
  // Runs after the commit, and is skipped when nothing was deleted.
  if (deleted > 0) wipeDeleted(db);
}
