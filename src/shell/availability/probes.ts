import { getApiBaseUrl } from '@/api/baseUrls';
import {
  parseServerMaintenanceStatus,
  SERVER_MAINTENANCE_ERROR_CODE,
  SERVER_MAINTENANCE_STATUS_URL,
  type ServerMaintenanceStatus,
} from '@/api/maintenance';

export type MaintenanceProbeResult = { kind: 'status'; status: ServerMaintenanceStatus } | { kind: 'unavailable' };
export type ApiHealthProbeResult = 'reachable' | 'unreachable' | 'restarting';

const atThisMoment = (url: string) => `${url}${url.includes('?') ? '&' : '?'}checkedAt=${Date.now()}`;

/** Asks without a session and past every cache. No answer in time is no answer. */
async function fetchWithTimeout(url: string, timeoutMs: number): Promise<Response | null> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), timeoutMs);
  try {
    return await fetch(atThisMoment(url), {
      headers: { Accept: 'application/json', 'Cache-Control': 'no-cache' },
      cache: 'no-store',
      signal: abort.signal,
    });
  } catch {
    return null;
  } finally {
    clearTimeout(timer);
  }
}

export async function probeMaintenanceStatus(timeoutMs = 5000): Promise<MaintenanceProbeResult> {
  const response = await fetchWithTimeout(SERVER_MAINTENANCE_STATUS_URL, timeoutMs);
  const body: unknown = response?.ok ? await response.json().catch(() => null) : null;
  const status = parseServerMaintenanceStatus(body);
  return status ? { kind: 'status', status } : { kind: 'unavailable' };
}

export async function probeApiHealth(timeoutMs = 4000): Promise<ApiHealthProbeResult> {
  const response = await fetchWithTimeout(`${getApiBaseUrl().replace(/\/+$/u, '')}/health`, timeoutMs);
  if (response?.ok) return 'reachable';
  const restarting =
    response?.status === 503 && response.headers.get('X-Norvane-Error-Code') === SERVER_MAINTENANCE_ERROR_CODE;
  return restarting ? 'restarting' : 'unreachable';
}
