/*
 * Checks the sync readers from both sides: valid records come back equal and without unknown keys,
 * and damaged ones are refused with an exact list of issues. One valid sample of each larger
 * record is built first, and most refusals alter a few places of such a sample. The issues are
 * flattened to strings, so the wording, the paths and the order in which a reader reports them are
 * all part of what is tested.
 */
import { describe, expect, it } from 'vitest';
import type { ApiContractValidationError } from './issues';
import {
  parseSyncAckRequest,
  parseSyncAckResponse,
  parseSyncDeviceRegistrationRequest,
  parseSyncDeviceRegistrationResponse,
  parseSyncPullResponse,
} from './sync';
import { changed } from './testProblems';

/**
 * The prefix and the repeated letter have eight characters each, 16 together, which is the
 * shortest name the pattern takes. The `mutationId` of 15 characters further down falls one short.
 */
const deviceId = `install-${'a'.repeat(8)}`;
const request = { deviceId, platform: 'unknown' };
const registration = {
  protocolVersion: 1,
  serverCursor: 0,
  device: { ...request, appVersion: null, registeredAt: 1, lastSeenAt: 1, lastAckCursor: 0 },
};
const upsert = {
  cursor: 5,
  objectType: 'learning_goal',
  objectId: 'g',
  objectVersion: 1,
  operation: 'upsert',
  deviceId,
  mutationId: deviceId,
  deletedAt: null,
  changedAt: 0,
};
/**
 * A `deletedAt` of 0 is a real time, so this sample would be refused if the reader tested for
 * truthiness instead of null.
 */
const removal = { ...upsert, cursor: 9, operation: 'delete', deletedAt: 0 };
const page = { protocolVersion: 1, nextCursor: 9, serverCursor: 9, hasMore: false, changes: [upsert, removal] };
const ack = { protocolVersion: 1, deviceId, acknowledgedCursor: 4, serverCursor: 4 };

/**
 * Joins the values of an issue in the order its keys were set: path, expected, actual, with two
 * spaces between. A value that is wrongly accepted gives an empty list, which then fails against
 * the expected issues.
 */
function issuesOf(read: () => unknown) {
  try {
    read();
    return [];
  } catch (error) {
    return (error as ApiContractValidationError).issues.map((issue) => Object.values(issue).join('  '));
  }
}

it('takes every record as it is meant, without further keys', () => {
  expect(parseSyncDeviceRegistrationRequest({ ...request, extra: 1 })).toEqual(request);
  expect(parseSyncDeviceRegistrationResponse(changed(registration, { 'device.extra': 1 }))).toEqual(registration);
  expect(parseSyncPullResponse(page)).toEqual(page);
  // With no changes there is no last cursor to match, so `nextCursor` may be 3 while
  // `serverCursor` stays 9.
  expect(parseSyncPullResponse({ ...page, nextCursor: 3, changes: [] }).changes).toEqual([]);
  expect(parseSyncAckRequest({ cursor: 0 })).toEqual({ cursor: 0 });
  expect(parseSyncAckResponse(ack)).toEqual(ack);
});

describe('a page of changes', () => {
  it.each<[string, object, string[]]>([
    [
      'a position twice',
      { 'changes.1.cursor': 5, nextCursor: 5 },
      ['$.changes[1].cursor  integer > previous cursor (5)  5'],
    ],
    ['another end than its last change', { nextCursor: 8 }, ['$.nextCursor  last returned cursor (9)  8']],
    ['an end beyond the log', { serverCursor: 8 }, ['$.serverCursor  integer >= nextCursor (9)  8']],
    [
      'a removal without its time',
      { 'changes.1.deletedAt': null },
      ['$.changes[1].deletedAt  integer >= 0 for delete  null'],
    ],
    [
      'a time of removal without one',
      { 'changes.0.deletedAt': 0 },
      ['$.changes[0].deletedAt  null for upsert  number'],
    ],
    [
      'names of the wrong form',
      { 'changes.0.objectType': 'Goal', 'changes.0.mutationId': 'a'.repeat(15) },
      [
        '$.changes[0].objectType  string matching /^[a-z][a-z0-9._:-]{0,63}$/  string',
        '$.changes[0].mutationId  string matching /^[A-Za-z0-9][A-Za-z0-9._:-]{15,127}$/  string',
      ],
    ],
    [
      'an unknown operation, and a change that is none',
      { changes: [null, { ...removal, operation: 'merge' }] },
      [
        '$.changes[0]  object  null',
        '$.changes[1].operation  "upsert" | "delete"  string',
        '$.changes[1].deletedAt  null for upsert  number',
      ],
    ],
    [
      'no changes at all',
      { changes: undefined, hasMore: 0 },
      ['$.hasMore  boolean  number', '$.changes  array  undefined'],
    ],
  ])('refuses %s', (_, changes, issues) => {
    // `changed` works on a clone, so no case affects the next. The whole list is compared, and a
    // follow-up issue would fail the case; this is why the repeated position also sets
    // `nextCursor` to 5.
    expect(issuesOf(() => parseSyncPullResponse(changed(page, changes)))).toEqual(issues);
  });
});

it.each<[string, () => unknown, string[]]>([
  ['a list', () => parseSyncAckRequest([]), ['$  object  array']],
  [
    'a registration without its device',
    () => parseSyncDeviceRegistrationResponse({ ...registration, device: undefined }),
    ['$.device  object  undefined'],
  ],
  [
    'a device of an unknown kind',
    () =>
      parseSyncDeviceRegistrationResponse(
        changed(registration, { 'device.platform': 'tv', 'device.appVersion': undefined }),
      ),
    [
      '$.device.platform  android | ios | web | windows | macos | unknown  string',
      '$.device.appVersion  string | null  undefined',
    ],
  ],
  [
    'more acknowledged than there is',
    () => parseSyncAckResponse({ ...ack, serverCursor: 3 }),
    ['$.serverCursor  integer >= acknowledgedCursor (4)  3'],
  ],
])('refuses %s', (_, read, issues) => {
  expect(issuesOf(read)).toEqual(issues);
});
