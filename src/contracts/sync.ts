/*
 * Builds the readers that check the requests and responses of device registration, pulling changes
 * and acknowledging them. Small field readers are combined into records, and rules that span
 * several fields run once those fields have been read. Problems are collected in a shared `issues`
 * list with their paths, so one pass can report several of them. The exported parsers wrap these
 * readers with the name of their endpoint, and the exported types are derived from the same
 * readers.
 */
import { isRecord } from '@/core/text';
import { DEVICE_ID } from './deviceId';
import {
  contract,
  exactly,
  isIntegerIn,
  listOf,
  mapped,
  objectOnly,
  oneOf,
  type Reader,
  recordIn,
  rule,
} from './reading';

/**
 * Every account has a log of changes. An installation registers, reads the changes after a position (its cursor), and
 * says up to which one it has applied them.
 */
export const SYNC_PROTOCOL_VERSION = 1;
export const SYNC_PLATFORMS = ['android', 'ios', 'web', 'windows', 'macos', 'unknown'] as const;

const record = recordIn();
/**
 * The three responses carry the version; the requests don't.
 */
const protocolVersion = exactly(SYNC_PROTOCOL_VERSION);
/**
 * Above `MAX_SAFE_INTEGER` neighbouring integers can become equal as numbers, and comparing
 * cursors would no longer be reliable. A change has a cursor of at least 1, which leaves 0 as the
 * position before any change.
 */
const integer = (min: 0 | 1) =>
  rule<number>(`integer >= ${min}`, (value) => isIntegerIn(value, min, Number.MAX_SAFE_INTEGER), min);
/**
 * Patterns must not have the `g` or `y` flag, since `test` would then remember its position
 * between calls. The pattern is also printed in the issue, so editing it changes the message.
 */
const matching = (pattern: RegExp) =>
  rule<string>(`string matching ${pattern}`, (value) => typeof value === 'string' && pattern.test(value), '');
const deviceId = matching(DEVICE_ID);
const platform = oneOf(SYNC_PLATFORMS, SYNC_PLATFORMS.join(' | '));

type Misfit = (at: string, expected: string, found: number) => void;

/** Compares positions of the log with each other. An issue of this kind tells the position that was found. */
function withPositions<T>(reader: Reader<T>, compare: (read: T, misfit: Misfit) => void): Reader<T> {
  // The comparison runs after the reader, even if that has already reported something, and its
  // issues follow the reader's own. `at` is given without a leading dot, because the dot is added
  // here.
  return (value, path, issues) => {
    const read = reader(value, path, issues);
    compare(read, (at, expected, found) => issues.push({ path: `${path}.${at}`, expected, actual: String(found) }));
    return read;
  };
}

// ── Registration ─────────────────────────────────────────────────────────────────────────────────────────────────────

const parseRegistrationRequest = record({ deviceId, platform });

/**
 * `appVersion` may be null but not absent: undefined is neither null nor a string and is refused.
 */
const parseDevice = record({
  deviceId,
  platform,
  appVersion: rule<string | null>('string | null', (value) => value === null || typeof value === 'string', null),
  registeredAt: integer(0),
  lastSeenAt: integer(0),
  lastAckCursor: integer(0),
});

const parseRegistration = record({
  protocolVersion,
  serverCursor: integer(0),
  // Without its device the whole answer is refused.
  device: objectOnly(parseDevice) as typeof parseDevice,
});

// ── Changes ──────────────────────────────────────────────────────────────────────────────────────────────────────────

const parseChange = record(
  {
    cursor: integer(1),
    objectType: matching(/^[a-z][a-z0-9._:-]{0,63}$/),
    objectId: matching(/^[A-Za-z0-9][A-Za-z0-9._:-]{0,127}$/),
    objectVersion: integer(1),
    operation: oneOf(['upsert', 'delete'], '"upsert" | "delete"'),
    deviceId,
    /** Built like a device's. */
    mutationId: deviceId,
    deletedAt: rule<number | null>(
      'integer >= 0 | null',
      (value) => value === null || isIntegerIn(value, 0, Number.MAX_SAFE_INTEGER),
      null,
    ),
    changedAt: integer(0),
  },
  {
    readFirst: [
      'operation',
      'deletedAt',
      ({ operation, deletedAt }, expect, received) => {
        // Looks up the value as it was received, so that the issue describes the input and not the
        // result of reading it.
        const found = isRecord(received) ? received.deletedAt : undefined;
        if (operation === 'delete') expect(deletedAt !== null, '.deletedAt', 'integer >= 0 for delete', found);
        else expect(deletedAt === null, '.deletedAt', 'null for upsert', found);
      },
    ],
  },
);

const parsePage = withPositions(
  record({
    protocolVersion,
    nextCursor: integer(0),
    serverCursor: integer(0),
    hasMore: rule<boolean>('boolean', (value) => typeof value === 'boolean', false),
    changes: listOf(objectOnly(parseChange)),
  }),
  ({ changes, nextCursor, serverCursor }, misfit) => {
    let last: number | undefined;
    for (const [index, change] of changes.entries()) {
      // An entry that is no object was already reported. Skipping it leaves `last` alone, while
      // `index` still counts it, so later paths point at the right place.
      if (!change) continue;
      if (last !== undefined && change.cursor <= last) {
        misfit(`changes[${index}].cursor`, `integer > previous cursor (${last})`, change.cursor);
      }
      // Moves on even after a misfit, so a change is compared with its direct predecessor: of the
      // cursors 5, 3, 4 just the 3 is reported, and `nextCursor` must then be 4.
      last = change.cursor;
    }
    // An empty page leaves `last` undefined and skips this check, but the one below still applies.
    if (last !== undefined && last !== nextCursor) misfit('nextCursor', `last returned cursor (${last})`, nextCursor);
    if (serverCursor < nextCursor) misfit('serverCursor', `integer >= nextCursor (${nextCursor})`, serverCursor);
  },
);

/**
 * Filtering comes after the checks, so the indexes in the issues are those of the received list.
 */
const parsePullPage = mapped(parsePage, (page) => ({
  ...page,
  changes: page.changes.filter((change) => change !== undefined),
}));

// ── Acknowledgement ──────────────────────────────────────────────────────────────────────────────────────────────────

const parseAckRequest = record({ cursor: integer(0) });

const parseAck = withPositions(
  record({ protocolVersion, deviceId, acknowledgedCursor: integer(0), serverCursor: integer(0) }),
  ({ acknowledgedCursor, serverCursor }, misfit) => {
    // Equal positions are fine: with both at 4, everything in the log is acknowledged.
    if (serverCursor < acknowledgedCursor) {
      misfit('serverCursor', `integer >= acknowledgedCursor (${acknowledgedCursor})`, serverCursor);
    }
  },
);

export type SyncDeviceRegistrationRequest = ReturnType<typeof parseRegistrationRequest>;
export type SyncDeviceRegistration = ReturnType<typeof parseRegistration>;
export type SyncDevice = ReturnType<typeof parseDevice>;
export type SyncChange = ReturnType<typeof parseChange>;
/**
 * Taken from the filtered reader, so its `changes` are those left after the undefined entries are
 * dropped.
 */
export type SyncPullPage = ReturnType<typeof parsePullPage>;
export type SyncAckRequest = ReturnType<typeof parseAckRequest>;
export type SyncAck = ReturnType<typeof parseAck>;

/**
 * `objectOnly` stands outermost, so a list in place of a record gives the single issue "object" at
 * `$` instead of one for each field.
 */
const objectContract = <T>(name: string, reader: Reader<T>) => contract(name, objectOnly(reader));

export const parseSyncDeviceRegistrationRequest = objectContract(
  'POST /sync/devices/register request',
  parseRegistrationRequest,
);
export const parseSyncDeviceRegistrationResponse = objectContract(
  'POST /sync/devices/register response',
  parseRegistration,
);
export const parseSyncPullResponse = objectContract('GET /sync/changes response', parsePullPage);
export const parseSyncAckRequest = objectContract('POST /sync/ack request', parseAckRequest);
export const parseSyncAckResponse = objectContract('POST /sync/ack response', parseAck);
