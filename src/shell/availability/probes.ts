/*
 * Asks the server two things, whether a maintenance status is published and how the API answers
 * its health check, and turns the answers into small result values. Both probes go through
 * fetchWithTimeout, which yields null when a request fails, runs late or cannot be read, and each
 * maps that null to its own negative result.
 */
import { getApiBaseUrl } from '@/api/baseUrls';
import {
  parseServerMaintenanceStatus,
  SERVER_MAINTENANCE_ERROR_CODE,
  SERVER_MAINTENANCE_STATUS_URL,
  type ServerMaintenanceStatus,
} from '@/api/maintenance';
import { withTimeout } from '@/core/clock';

export type MaintenanceProbeResult = { kind: 'status'; status: ServerMaintenanceStatus } | { kind: 'unavailable' };
export type ApiHealthProbeResult = 'reachable' | 'unreachable' | 'restarting';

/**
 * Makes the address new with each millisecond, so a cache keyed by address has no match. An
 * address that already has a query gets `&` in place of `?`.
 */
const atThisMoment = (url: string) => `${url}${url.includes('?') ? '&' : '?'}checkedAt=${Date.now()}`;

/** Asks without a session and past every cache. No answer in time is no answer, and neither is half of one. */
async function fetchWithTimeout<T>(
  url: string,
  timeoutMs: number,
  read: (response: Response) => T | Promise<T>,
): Promise<T | null> {
  const headers = { Accept: 'application/json', 'Cache-Control': 'no-cache' };
  return withTimeout(timeoutMs, async (signal) =>
    read(await fetch(atThisMoment(url), { headers, cache: 'no-store', signal })),
  ).catch(() => null);
}

export async function probeMaintenanceStatus(timeoutMs = 5000): Promise<MaintenanceProbeResult> {
  const readBody = (response: Response): unknown => (response.ok ? response.json() : null);
  const status = parseServerMaintenanceStatus(
    await fetchWithTimeout(SERVER_MAINTENANCE_STATUS_URL, timeoutMs, readBody),
  );
  return status ? { kind: 'status', status } : { kind: 'unavailable' };
}

export async function probeApiHealth(timeoutMs = 4000): Promise<ApiHealthProbeResult> {
  const health = ({ ok, status, headers }: Response): ApiHealthProbeResult => {
    if (ok) return 'reachable';
    // Both signs are needed: a 503 without the maintenance code counts as unreachable.
    const restarting = status === 503 && headers.get('X-Norvane-Error-Code') === SERVER_MAINTENANCE_ERROR_CODE;
    return restarting ? 'restarting' : 'unreachable';
  };
  return (await fetchWithTimeout(`${getApiBaseUrl()}/health`, timeoutMs, health)) ?? 'unreachable';
}
