/*
 * Records each installation of an account in one row and answers with that row and the state of
 * the sync protocol. Registering again updates the row, so a client may call this at every start.
 */
import { DEVICE_ID } from '@/contracts/deviceId';
import { SYNC_PLATFORMS, SYNC_PROTOCOL_VERSION } from '@/contracts/sync';
import type { Family } from '../family';
import { choice, text } from '../input';

/** The installations that an account is used on. */
export default {
  name: 'devices',
  migrations: [
    `CREATE TABLE devices (
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      device_id TEXT NOT NULL,
      platform TEXT NOT NULL,
      app_version TEXT,
      registered_at INTEGER NOT NULL,
      last_seen_at INTEGER NOT NULL,
      PRIMARY KEY (user_id, device_id)
    ) WITHOUT ROWID;`,
  ],
  routes(route, { db, now }) {
    // A new row gets the same time twice. On a conflict registered_at is left out of the update:
    // first seen at 100 and again at 500, the row holds 100 and 500.
    const put = db.prepare(
      `INSERT INTO devices VALUES (@userId, @deviceId, @platform, @appVersion, @at, @at)
       ON CONFLICT DO UPDATE SET platform = @platform, app_version = @appVersion, last_seen_at = @at`,
    );
    const find = db.prepare(
      `SELECT device_id AS deviceId, platform, app_version AS appVersion, registered_at AS registeredAt,
         last_seen_at AS lastSeenAt FROM devices WHERE user_id = ? AND device_id = ?`,
    );
    route('POST', '/sync/devices/register', ({ userId, body, request }) => {
      const deviceId = text(body, 'deviceId', { trim: false, pattern: DEVICE_ID });
      const version = request.headers['x-app-version'];
      // A missing or repeated header is stored as null, replacing an earlier version; a long one
      // is cut to 40 characters.
      const appVersion = typeof version === 'string' ? version.slice(0, 40) : null;
      put.run({ userId, deviceId, platform: choice(body, 'platform', SYNC_PLATFORMS), appVersion, at: now() });
      // Nothing writes to the change log yet, so every position in it is its start.
      return {
        protocolVersion: SYNC_PROTOCOL_VERSION,
        serverCursor: 0,
        device: { ...(find.get(userId, deviceId) as object), lastAckCursor: 0 },
      };
    });
  },
} satisfies Family;
