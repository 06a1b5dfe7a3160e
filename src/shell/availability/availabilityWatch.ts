/*
 * Turns request signals and probe results into one state: a notice, a maintenance put aside, and a
 * count of recoveries. Every look goes through `recheck`, which gets a maintenance document and
 * hands it to `apply`; an active maintenance is settled there, and otherwise `checkHealth` chooses
 * between recovery, restart and lost network. The store holds what the app sees, while the
 * variables beside it remember snoozes, dismissals and the last failure between looks. The count
 * rises in `recover` alone.
 */
import { explainServerUnavailable, type ServerMaintenanceStatus } from '@/api/maintenance';
import type { NetworkFailureKind } from '@/api/networkFailure';
import type { ServerAvailabilitySignal } from '@/api/signals';
import { singleFlight } from '@/core/overlap';
import { createStore } from '@/core/signals';
import type { ApiHealthProbeResult, MaintenanceProbeResult } from './probes';

/**
 * An unforced look 7,999 ms after the last answer uses it again; at 8,000 ms it probes.
 */
const PROBE_FRESH_MS = 8_000;
const SNOOZE_MS = 30_000;

export type ServerAvailabilityNotice =
  | { kind: 'maintenance'; status: ServerMaintenanceStatus; retryAfterSeconds: number | null }
  | { kind: 'service_restarting' }
  | { kind: 'network'; networkKind: NetworkFailureKind };

export type AvailabilityState = {
  /**
   * At most one of this and `offlineMaintenance` is set.
   */
  notice: ServerAvailabilityNotice | null;
  /** The maintenance under which a signed-in user went on with what works offline. */
  offlineMaintenance: ServerMaintenanceStatus | null;
  recoverySequence: number;
};

export type AvailabilityPorts = {
  probeMaintenance(): Promise<MaintenanceProbeResult>;
  probeHealth(): Promise<ApiHealthProbeResult>;
  now(): number;
};

/**
 * Learns from every request and from two probes whether the server can be reached, and which notice says so. It blocks
 * no request: the app below keeps its state and its own errors.
 */
export function createAvailabilityWatch({ probeMaintenance, probeHealth, now }: AvailabilityPorts) {
  const state = createStore<AvailabilityState>({ notice: null, offlineMaintenance: null, recoverySequence: 0 });
  const change = (next: Partial<AvailabilityState>) => state.set((held) => ({ ...held, ...next }));
  // Set by `refresh` and taken by `apply`, because `recheck` is handed only `force`.
  let fallbackWanted = false;
  let networkKind: NetworkFailureKind = 'unreachable';
  let lastProbe: { at: number; result: MaintenanceProbeResult } | null = null;
  let snoozedUntil = 0;
  // Remembers that a notice was dismissed while the server was still away, so its return still
  // counts as a recovery.
  let putAway = false;
  let edgeAnswered = false;
  let dismissedIncident: string | null = null;
  let retryAfterSeconds: number | null = null;

  function recover() {
    edgeAnswered = false;
    const { notice, offlineMaintenance, recoverySequence } = state.get();
    // Ordinary answers end here while nothing is wrong; otherwise each would raise the count and
    // set the pages reloading.
    if (!notice && !offlineMaintenance && !putAway) return;
    putAway = false;
    dismissedIncident = null;
    state.set({ notice: null, offlineMaintenance: null, recoverySequence: recoverySequence + 1 });
  }

  async function checkHealth() {
    // The state is read only after this wait, since the user may have gone offline or snoozed the
    // notice meanwhile.
    const healthProbe = await probeHealth();
    if (healthProbe === 'reachable') {
      recover();
    } else if (!state.get().offlineMaintenance && now() >= snoozedUntil) {
      const kind = explainServerUnavailable({ edgeAnswered, healthProbe });
      change({ notice: kind === 'network' ? { kind, networkKind } : { kind } });
    }
  }

  async function apply(result: MaintenanceProbeResult) {
    // Taken before the health check waits, so a wish that arrives during it is kept for the next
    // look.
    const wanted = fallbackWanted;
    fallbackWanted = false;
    const { notice, offlineMaintenance } = state.get();
    if (result.kind === 'status' && result.status.active) {
      const { status } = result;
      // The incident stays put aside, but its status is replaced, so a changed expected end
      // reaches the timer.
      if (status.incidentId === dismissedIncident) change({ notice: null, offlineMaintenance: status });
      else change({ notice: { kind: 'maintenance', status, retryAfterSeconds }, offlineMaintenance: null });
      return;
    }
    const underMaintenance = notice?.kind === 'maintenance' || offlineMaintenance !== null;
    // Only a readable document ends a maintenance.
    if (result.kind === 'unavailable' && underMaintenance) return;
    // With no notice up and nobody asking for one, the look ends silently, which is how a failure
    // that is not critical stays unseen.
    if (wanted || notice || underMaintenance) await checkHealth();
  }

  const recheck = singleFlight(async (force: boolean) => {
    if (force || !lastProbe || now() - lastProbe.at >= PROBE_FRESH_MS) {
      // `at` is read after the probe has answered, so a slow probe does not use up its own
      // freshness.
      lastProbe = { result: await probeMaintenance(), at: now() };
    }
    await apply(lastProbe.result);
  });

  function refresh({ force = false, showNetworkFallback = false } = {}): Promise<void> {
    if (showNetworkFallback) fallbackWanted = true;
    return recheck(force);
  }

  return {
    state,
    refresh,
    handleSignal(signal: ServerAvailabilitySignal) {
      if (signal.kind === 'service_unavailable') {
        ({ edgeAnswered, retryAfterSeconds } = signal);
        // Forced, because a held document may be older than the maintenance that this answer
        // announces.
        void refresh({ force: true, showNetworkFallback: signal.critical });
        return;
      }
      edgeAnswered = false;
      const { notice } = state.get();
      if (signal.kind === 'transport_failure') {
        networkKind = signal.networkKind;
        // Not forced, so a burst of failed requests shares one probe.
        void refresh({ showNetworkFallback: signal.critical && now() >= snoozedUntil });
      } else if (signal.critical && (notice ? notice.kind !== 'maintenance' : putAway)) {
        recover();
      }
    },
    /** Puts off a restarting or network notice; a maintenance stays. The pages still hear when the server is back. */
    dismissNetworkNotice() {
      const { notice } = state.get();
      if (!notice || notice.kind === 'maintenance') return;
      snoozedUntil = now() + SNOOZE_MS;
      putAway = true;
      change({ notice: null });
    },
    continueOffline() {
      const { notice } = state.get();
      if (notice?.kind !== 'maintenance') return;
      // The next probe still reports this incident as active; the id is what keeps `apply` from
      // putting the notice up again.
      dismissedIncident = notice.status.incidentId;
      change({ notice: null, offlineMaintenance: notice.status });
    },
  };
}
