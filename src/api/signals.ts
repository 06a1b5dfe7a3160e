import { createEmitter } from '@/core/signals';
import type { ServerMaintenanceStatus } from './maintenance';
import type { NetworkFailureKind } from './networkFailure';

/** How one request met the server. `critical` marks the paths without which the app cannot go on. */
export type ServerAvailabilitySignal =
  | { kind: 'api_reachable'; critical: boolean }
  | { kind: 'transport_failure'; critical: boolean; networkKind: NetworkFailureKind }
  | {
      kind: 'service_unavailable';
      critical: boolean;
      status: ServerMaintenanceStatus | null;
      retryAfterSeconds: number | null;
      /** The proxy in front answered, since the service itself restarts. */
      edgeAnswered: boolean;
    };

type AvailabilityHandler = (signal: ServerAvailabilitySignal) => void;

let handler: AvailabilityHandler | null = null;
let held: ServerAvailabilitySignal | null = null;

/** Without a handler the latest signal waits, so that a request older than the gate still reaches it. */
export function emitServerAvailabilitySignal(signal: ServerAvailabilitySignal): void {
  if (handler) handler(signal);
  else held = signal;
}

export function setServerAvailabilityHandler(next: AvailabilityHandler | null): void {
  handler = next;
  if (!next || !held) return;
  const waiting = held;
  held = null;
  next(waiting);
}

const activity = createEmitter<string>();

/** Tells that the account's tasks or footprints may have changed. */
export function invalidateActivitySignals(token: string | null | undefined): void {
  if (token) activity.emit(token);
}

export const subscribeActivitySignals = activity.subscribe;
