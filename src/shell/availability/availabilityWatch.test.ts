/*
 * Drives the watch through its ports with a clock set by hand and answers kept in a `world`
 * object, then checks which notice stands and how many recoveries were counted. The ports read
 * `world` at the moment of the call, so a test changes it and sends the next signal.
 * `handleSignal` returns nothing to wait for, hence `settle` after each signal that starts a look;
 * `refresh` is awaited directly.
 */
import { expect, it } from 'vitest';
import type { ServerMaintenanceStatus } from '@/api/maintenance';
import { createAvailabilityWatch } from './availabilityWatch';
import type { ApiHealthProbeResult, MaintenanceProbeResult } from './probes';

const maintenance = (incidentId: string): MaintenanceProbeResult => ({
  kind: 'status',
  status: {
    active: true,
    reason: 'data_maintenance',
    message: '正在整理数据',
    startedAt: '2026-03-05T00:00:00.000Z',
    expectedEndAt: '2026-03-05T01:00:00.000Z',
    updatedAt: '2026-03-05T00:00:00.000Z',
    incidentId,
    compensationCoins: 50,
  },
});
/**
 * The cast is enough because the watch reads nothing but `active` from a status that is not
 * active.
 */
const quiet: MaintenanceProbeResult = {
  kind: 'status',
  status: { active: false } as ServerMaintenanceStatus,
};

function setUp() {
  const world = { now: 100_000, document: quiet, health: 'reachable' as ApiHealthProbeResult, probes: 0 };
  const watch = createAvailabilityWatch({
    probeMaintenance: async () => {
      world.probes += 1;
      return world.document;
    },
    probeHealth: async () => world.health,
    now: () => world.now,
  });
  const settle = () => new Promise((resolve) => setTimeout(resolve));
  const shown = () => watch.state.get().notice?.kind ?? null;
  return { world, watch, settle, shown };
}

const lost = (critical: boolean) => ({ kind: 'transport_failure', critical, networkKind: 'timeout' }) as const;

it('shows a lost network only for what the app cannot do without, and looks once for many failures', async () => {
  const { world, watch, settle, shown } = setUp();
  world.health = 'unreachable';
  watch.handleSignal(lost(false));
  await settle();
  expect(shown()).toBeNull();
  // The clock has not moved, so the first probe's answer is used again and `probes` stays at 1;
  // only the health is asked anew.
  watch.handleSignal(lost(true));
  await settle();
  expect(watch.state.get().notice).toEqual({ kind: 'network', networkKind: 'timeout' });
  expect(world.probes).toBe(1);
  watch.dismissNetworkNotice();
  // Dismissed at 100,000, the notice is snoozed until 130,000. At 129,999 the failure shows
  // nothing, and one millisecond later the same failure does.
  world.now += 29_999;
  watch.handleSignal(lost(true));
  await settle();
  expect(shown()).toBeNull();
  world.now += 1;
  watch.handleSignal(lost(true));
  await settle();
  expect(shown()).toBe('network');
  watch.handleSignal({ kind: 'api_reachable', critical: true });
  expect(watch.state.get()).toMatchObject({ notice: null, recoverySequence: 1 });
});

it('tells the pages that the server is back, also when the user has put the notice away', async () => {
  const { world, watch, settle } = setUp();
  world.health = 'unreachable';
  watch.handleSignal(lost(true));
  await settle();
  watch.dismissNetworkNotice();
  // The first answer settles the recovery that was still owed, and the second finds nothing wrong,
  // so the count stops at 1.
  for (let answers = 0; answers < 2; answers++) watch.handleSignal({ kind: 'api_reachable', critical: true });
  expect(watch.state.get()).toMatchObject({ notice: null, recoverySequence: 1 });
});

it('tells a restarting service from a lost network', async () => {
  const { world, watch, settle, shown } = setUp();
  world.health = 'unreachable';
  const busy = { kind: 'service_unavailable', critical: true, status: null, retryAfterSeconds: 1 } as const;
  watch.handleSignal({ ...busy, edgeAnswered: true });
  await settle();
  expect(shown()).toBe('service_restarting');
  // Health is 'unreachable' both times, so `edgeAnswered` alone makes the difference.
  watch.handleSignal({ ...busy, edgeAnswered: false });
  await settle();
  expect(shown()).toBe('network');
});

it('keeps a maintenance until a readable document ends it, and lets the user go on offline', async () => {
  const { world, watch, shown } = setUp();
  world.document = maintenance('incident-1');
  await watch.refresh({ force: true });
  expect(shown()).toBe('maintenance');
  // Health is 'reachable' in this world, so the notice would vanish if an unreadable document led
  // to a health check.
  world.document = { kind: 'unavailable' };
  await watch.refresh({ force: true });
  expect(shown()).toBe('maintenance');
  watch.continueOffline();
  // A new object with the same id: the incident is recognised by `incidentId`, not by identity.
  world.document = maintenance('incident-1');
  await watch.refresh({ force: true });
  expect(watch.state.get()).toMatchObject({ notice: null, offlineMaintenance: { incidentId: 'incident-1' } });
  world.document = maintenance('incident-2');
  await watch.refresh({ force: true });
  expect(shown()).toBe('maintenance');
  world.document = quiet;
  await watch.refresh({ force: true });
  expect(watch.state.get()).toEqual({ notice: null, offlineMaintenance: null, recoverySequence: 1 });
});
