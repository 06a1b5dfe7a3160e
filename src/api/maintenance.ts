/*
 * Reads the published maintenance document and derives from it what a waiting screen needs.
 * parseServerMaintenanceStatus lets a value through only if its keys, types and ranges all fit,
 * and gives null otherwise, so later steps can rely on the fields. The countdown and the refresh
 * interval are computed from the expected end and a current time that tests can pass in. Separate
 * from the document, two small rules decide which paths are critical and whether a failure looks
 * like a restart or a network fault.
 */
import { WEBSITE_URL } from '@/core/hosts';
import { isRecord, type JsonRecord, ownEntry } from '@/core/text';

/** The header value by which the proxy in front of the server says that the service itself restarts. */
export const SERVER_MAINTENANCE_ERROR_CODE = 'SERVICE_UNAVAILABLE';
export const SERVER_MAINTENANCE_STATUS_URL = `${WEBSITE_URL}/.well-known/norvane-maintenance.json`;

/**
 * The keys are the accepted reasons as well as the source of the type: a reason added here passes
 * the check in isAnnounced at once.
 */
const REASON_LABELS = {
  schema_migration: '系统升级',
  data_maintenance: '数据维护',
  scheduled_maintenance: '例行维护',
  emergency_recovery: '紧急恢复',
} as const;
export type ServerMaintenanceReason = keyof typeof REASON_LABELS;

/** The document that the website publishes; outside a maintenance everything but `updatedAt` is empty. */
export type ServerMaintenanceStatus = {
  active: boolean;
  reason: ServerMaintenanceReason | null;
  message: string;
  startedAt: string | null;
  expectedEndAt: string | null;
  updatedAt: string;
  incidentId: string | null;
  compensationCoins: number;
};

/**
 * The type makes sure that each entry is a field, but not that all fields are listed. A field
 * added to ServerMaintenanceStatus has to be added here too, or documents that carry it are
 * refused for their key count.
 */
const KEYS: readonly (keyof ServerMaintenanceStatus)[] = [
  'active',
  'reason',
  'message',
  'startedAt',
  'expectedEndAt',
  'updatedAt',
  'incidentId',
  'compensationCoins',
];

/**
 * Takes unknown because isAnnounced uses it as the check for a raw reason; undefined means that
 * the reason is not known.
 */
export function serverMaintenanceReasonLabel(reason: unknown): string | undefined {
  return typeof reason === 'string' ? ownEntry(REASON_LABELS, reason) : undefined;
}

/** Strict on purpose: whatever else answers under the address must not close the app. */
export function parseServerMaintenanceStatus(value: unknown): ServerMaintenanceStatus | null {
  if (!isRecord(value) || Object.keys(value).length !== KEYS.length) return null;
  // Together with the equal count above, finding each key as an own property proves that there are
  // no extra ones.
  if (!KEYS.every((key) => Object.hasOwn(value, key)) || !isTimestamp(value.updatedAt)) return null;
  // active must be a real boolean. A value such as 1 or "true" matches neither branch, and fits
  // becomes false.
  const fits = value.active === true ? isAnnounced(value) : value.active === false && isQuiet(value);
  return fits ? ({ ...value } as ServerMaintenanceStatus) : null;
}

function isQuiet({ reason, message, startedAt, expectedEndAt, incidentId, compensationCoins }: JsonRecord): boolean {
  const absent = [reason, startedAt, expectedEndAt, incidentId].every((field) => field === null);
  return absent && message === '' && compensationCoins === 0;
}

function isAnnounced(status: JsonRecord): boolean {
  const { reason, message, startedAt, expectedEndAt, incidentId, compensationCoins } = status;
  // Both times are checked before they are compared, so Date.parse gets strings that it can read.
  // An end equal to the start is accepted. The incident id has 8 to 64 characters: one letter or
  // digit, then 7 to 63 more. includes compares without conversion, so the text "50" is refused in
  // spite of the cast.
  return (
    serverMaintenanceReasonLabel(reason) !== undefined &&
    typeof message === 'string' &&
    message.length >= 1 &&
    message.length <= 120 &&
    isTimestamp(startedAt) &&
    isTimestamp(expectedEndAt) &&
    Date.parse(expectedEndAt) >= Date.parse(startedAt) &&
    typeof incidentId === 'string' &&
    /^[A-Za-z0-9][A-Za-z0-9._:-]{7,63}$/u.test(incidentId) &&
    [0, 50, 100].includes(compensationCoins as number)
  );
}

function isTimestamp(value: unknown): value is string {
  // The pattern fixes the form, milliseconds and Z included, but would let a month 13 through;
  // Date.parse below gives NaN for that.
  const written = typeof value === 'string' && /^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}:\d{2}\.\d{3}Z$/u.test(value);
  return written && !Number.isNaN(Date.parse(value));
}

export type MaintenanceCountdown = { phase: 'counting' | 'overdue'; secondsRemaining: number; label: string };

export function maintenanceCountdown(expectedEndAt: string | null, nowMs = Date.now()): MaintenanceCountdown {
  const remaining = Date.parse(expectedEndAt ?? '') - nowMs;
  // Written as a negation because an unreadable end makes remaining NaN, and NaN fails every
  // comparison. That case ends here as overdue; a test for remaining <= 0 would let it run on into
  // the label.
  if (!(remaining > 0)) {
    return { phase: 'overdue', secondsRemaining: 0, label: '维护时间比预计稍长，珀珀正在继续确认服务状态' };
  }
  // Rounded up, so 400 ms still count as 1 second and the counting phase does not show zero.
  const secondsRemaining = Math.ceil(remaining / 1000);
  const hours = Math.floor(secondsRemaining / 3600);
  const minutes = Math.floor((secondsRemaining % 3600) / 60);
  // 3725 gives 1 hour and 2 minutes without the 5 seconds; 125 gives 2 minutes and 5 seconds.
  // Parts that do not apply are false and are filtered out, while a "0秒" is a non-empty string and
  // stays, as in 60 seconds.
  const parts = [
    hours > 0 && `${hours}小时`,
    minutes > 0 && `${minutes}分`,
    hours === 0 && `${secondsRemaining % 60}秒`,
  ];
  return { phase: 'counting', secondsRemaining, label: `预计还需 ${parts.filter(Boolean).join('')}` };
}

/** How long the gate waits before it looks again. */
export function maintenanceRefreshIntervalMs({
  expectedEndAt,
  retryAfterSeconds,
  minimized,
  nowMs = Date.now(),
}: {
  expectedEndAt?: string | null;
  retryAfterSeconds?: number | null;
  minimized?: boolean;
  nowMs?: number;
}): number {
  // Comes first, so that an overdue end is checked every 5 seconds even while the gate is
  // minimized.
  if (expectedEndAt && Date.parse(expectedEndAt) <= nowMs) return 5_000;
  if (minimized) return 10_000;
  // Seconds become milliseconds and are held between 5 and 15 seconds: 2 gives 5_000, 8 gives
  // 8_000 and 60 gives 15_000. Without a value it is 15 seconds.
  return Math.min(15_000, Math.max(5_000, 1000 * (retryAfterSeconds ?? 15)));
}

/** Without these the app has no session, no pet and no configuration. */
export function isAvailabilityCriticalPath(path: string): boolean {
  // The query is cut off first, so "/app/config?v=2" matches. /app/config has to be the whole
  // path, while pet, me and auth also cover what lies below them, but not longer names such as
  // /pets.
  return /^\/(?:app\/config$|(?:pet|me|auth)(?:\/|$))/u.test(path.split('?', 1)[0]);
}

export function explainServerUnavailable({
  healthProbe,
  edgeAnswered,
}: {
  healthProbe: 'reachable' | 'unreachable' | 'restarting';
  edgeAnswered: boolean;
}): 'service_restarting' | 'network' {
  // A failed probe alone could be the user's own connection. If the edge has answered, the way to
  // the proxy works, and the service behind it is taken to be restarting.
  const restarting = healthProbe === 'restarting' || (healthProbe === 'unreachable' && edgeAnswered);
  return restarting ? 'service_restarting' : 'network';
}
