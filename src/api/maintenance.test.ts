/*
 * Checks the maintenance rules with fixed documents and times, without a network or a real clock.
 * Two valid documents, one for each value of active, serve as the ground: the refusal cases spoil
 * one of them at a time, and the time of the quiet one doubles as "now" for the countdown and the
 * refresh interval. The last tests cover the critical paths and the choice between a restart and a
 * network fault.
 */
import { describe, expect, it } from 'vitest';
import {
  explainServerUnavailable,
  isAvailabilityCriticalPath,
  maintenanceCountdown,
  maintenanceRefreshIntervalMs,
  parseServerMaintenanceStatus,
} from './maintenance';

const quiet = {
  active: false,
  reason: null,
  message: '',
  startedAt: null,
  expectedEndAt: null,
  updatedAt: '2026-01-01T00:00:00.000Z',
  incidentId: null,
  compensationCoins: 0,
};
/**
 * Sits on the edges of what is allowed: the end equals the start, the incident id uses all four
 * permitted marks, and the coins are the highest accepted amount.
 */
const announced = {
  active: true,
  reason: 'data_maintenance',
  message: '整理数据',
  startedAt: '2026-01-01T01:00:00.000Z',
  expectedEndAt: '2026-01-01T01:00:00.000Z',
  updatedAt: '2026-01-01T00:00:00.000Z',
  incidentId: 'A1:b_c-d.',
  compensationCoins: 100,
};

describe('the maintenance document', () => {
  it.each([quiet, announced])('is taken as it stands (active: $active)', (document) => {
    expect(parseServerMaintenanceStatus(document)).toEqual(document);
  });

  // The rows stay close to a limit so that one rule decides. 121 characters is one too many, and
  // "-abcdefgh" is long enough and fails by its first character alone. "constructor" exists on
  // every plain object by inheritance, so a careless lookup would accept it as a reason.
  it.each([
    ['a ninth key', { ...quiet, more: 1 }],
    ['a missing key', { ...quiet, updatedAt: undefined }],
    ['a message outside a maintenance', { ...quiet, message: ' ' }],
    ['coins outside a maintenance', { ...quiet, compensationCoins: 50 }],
    ['a time without milliseconds', { ...quiet, updatedAt: '2026-01-01T00:00:00Z' }],
    ['an end before the start', { ...announced, expectedEndAt: '2026-01-01T00:59:59.000Z' }],
    ['an unknown reason', { ...announced, reason: 'constructor' }],
    ['a long message', { ...announced, message: '长'.repeat(121) }],
    ['a short incident id', { ...announced, incidentId: 'abc' }],
    ['an incident id that starts with a dash', { ...announced, incidentId: '-abcdefgh' }],
    ['other coins', { ...announced, compensationCoins: 20 }],
    ['a list', [quiet]],
  ])('is refused with %s', (_, document) => {
    expect(parseServerMaintenanceStatus(document)).toBeNull();
  });
});

// 3725 seconds are 1 hour, 2 minutes and 5 seconds, but the seconds are dropped once there are
// hours. 0.4 is rounded up to a full second.
it.each([
  [3725, '预计还需 1小时2分'],
  [3600, '预计还需 1小时'],
  [125, '预计还需 2分5秒'],
  [60, '预计还需 1分0秒'],
  [0.4, '预计还需 1秒'],
  [0, '维护时间比预计稍长，珀珀正在继续确认服务状态'],
])('counts %s seconds down in words', (seconds, label) => {
  const now = Date.parse(quiet.updatedAt);
  expect(maintenanceCountdown(new Date(now + seconds * 1000).toISOString(), now).label).toBe(label);
});

// The first row shows the order of the rules: an end that has been reached beats a minimized gate.
it.each([
  [{ expectedEndAt: quiet.updatedAt, minimized: true }, 5_000],
  [{ minimized: true, retryAfterSeconds: 2 }, 10_000],
  [{ retryAfterSeconds: 2 }, 5_000],
  [{ retryAfterSeconds: 8 }, 8_000],
  [{ retryAfterSeconds: 60 }, 15_000],
  [{ retryAfterSeconds: null }, 15_000],
])('looks again in time: %o', (state, ms) => {
  expect(maintenanceRefreshIntervalMs({ ...state, nowMs: Date.parse(quiet.updatedAt) })).toBe(ms);
});

// The first four are critical. The others share only the beginning of a critical name or go deeper
// than the exact /app/config.
it('knows the paths without which the app cannot go on', () => {
  const paths = [
    '/pet/feed?x=1',
    '/me',
    '/auth/login',
    '/app/config?v=2',
    '/pets',
    '/memory',
    '/app/config/x',
    '/authx',
  ];
  expect(paths.filter(isAvailabilityCriticalPath)).toEqual(paths.slice(0, 4));
});

it.each([
  ['restarting', false, 'service_restarting'],
  ['unreachable', true, 'service_restarting'],
  ['unreachable', false, 'network'],
  ['reachable', true, 'network'],
] as const)('explains a %s server (edge answered: %s) by %s', (healthProbe, edgeAnswered, reason) => {
  expect(explainServerUnavailable({ healthProbe, edgeAnswered })).toBe(reason);
});
