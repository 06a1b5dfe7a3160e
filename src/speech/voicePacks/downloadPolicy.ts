/*
 * Holds the decisions of a download apart from its input and output: what to do with bytes already
 * on the device, whether the network permits a transfer, and how progress and errors are to be
 * read. The functions depend on their arguments alone and change nothing, so the downloader can
 * ask for a new plan on each pass. Sizes and times are plain numbers in bytes and milliseconds,
 * except for the estimate, which is in seconds.
 */
import {
  type DownloadNetwork,
  formatDownloadBytes,
  type MeteredGate,
  planMeteredGate,
} from '@/assetDelivery/downloadRules';
import type { VoicePackManifestEntry } from './manifest';

/**
 * Counts failed attempts within one run; each new run starts again from 0.
 */
export const VOICE_PACK_MAX_ATTEMPTS = 5;
/**
 * One repeat after a failed check, so the second failure ends the run.
 */
export const VOICE_PACK_MAX_INTEGRITY_RETRIES = 1;

/** Kept beside an unfinished archive: what it is a part of. */
export type VoicePackDownloadState = {
  packId: string;
  version: string;
  url: string;
  totalBytes: number;
  sha256: string;
  receivedBytes: number;
  attempts: number;
  updatedAt: number;
};

export type VoicePackDownloadPlan =
  | { action: 'start'; rangeStart: 0 }
  | { action: 'resume'; rangeStart: number }
  | { action: 'verify' }
  | { action: 'restart'; reason: 'orphan_partial' | 'content_changed' | 'partial_overflow' };

type Found = { entry: VoicePackManifestEntry; state: VoicePackDownloadState | null; partialBytes: number };

/** What to do with what lies on the device already. */
export function planVoicePackDownload({ entry, state, partialBytes }: Found): VoicePackDownloadPlan {
  const held = Number.isFinite(partialBytes) ? Math.max(0, Math.floor(partialBytes)) : 0;
  // Bytes without a state cannot be matched to a version, so they are given up and not continued.
  if (!state) return held === 0 ? { action: 'start', rangeStart: 0 } : { action: 'restart', reason: 'orphan_partial' };
  // The url is left out on purpose of identity: the same content at a new address can still be
  // resumed.
  const same = state.packId === entry.packId && state.version === entry.version && state.sha256 === entry.sha256;
  if (!same) return { action: 'restart', reason: 'content_changed' };
  // For an entry of 100 bytes, 120 held means a restart, 100 verifying, 40 a resume at 40, and 0 a
  // start.
  if (held > entry.totalBytes) return { action: 'restart', reason: 'partial_overflow' };
  if (held === entry.totalBytes) return { action: 'verify' };
  return held === 0 ? { action: 'start', rangeStart: 0 } : { action: 'resume', rangeStart: held };
}

/**
 * A plan without a range start gives 0, so the result is usable as an offset for each action.
 */
export const rangeStartForPlan = (plan: VoicePackDownloadPlan) => (plan.action === 'resume' ? plan.rangeStart : 0);

export type VoicePackNetworkGate = MeteredGate | { action: 'blocked'; message: string };

export function planVoicePackNetworkGate(download: {
  network: DownloadNetwork;
  remainingBytes: number;
  meteredAllowed: boolean;
}): VoicePackNetworkGate {
  // Just the certain lack of a network blocks here; 'unknown' goes on to the metered rules.
  if (download.network !== 'none') return planMeteredGate(download);
  return { action: 'blocked', message: '现在连不上网络，等联网之后再下载语音包。' };
}

export function formatVoicePackEta(seconds: number): string {
  // Never shows less than one second: 0.4 becomes 1.
  if (seconds < 60) return `还剩约 ${Math.max(1, Math.round(seconds))} 秒`;
  const minutes = Math.round(seconds / 60);
  // Works on rounded minutes: 89 seconds give 1 minute, 3599 give 60 and so 1 hour, and 5400 give
  // 90 and so 2 hours.
  return minutes < 60 ? `还剩约 ${minutes} 分钟` : `还剩约 ${Math.round(minutes / 60)} 小时`;
}

export type VoicePackProgress = {
  percent: number;
  receivedLabel: string;
  totalLabel: string;
  etaLabel: string | null;
  bytesPerSecond: number;
};

/** Speeds of the first moments say nothing yet. */
const MEASURED_AFTER_MS = 1500;

export function computeVoicePackProgress(download: {
  receivedBytes: number;
  totalBytes: number;
  startedAtMs: number;
  nowMs: number;
  /** Already there when this attempt began. */
  baselineBytes?: number;
}): VoicePackProgress {
  // At least 1, so the division for the percentage is defined even for a size of 0.
  const total = Math.max(1, download.totalBytes);
  const received = Math.min(total, Math.max(0, download.receivedBytes));
  const elapsed = download.nowMs - download.startedAtMs;
  // Bytes from earlier attempts are taken off, or a resumed download would seem far too fast.
  const fresh = Math.max(0, received - (download.baselineBytes ?? 0));
  // With 600 of 1000 bytes received, 400 of them there before, 2000 ms give 200 fresh bytes, 100
  // per second, 4 seconds left and 60 percent. Before 1500 ms the speed is 0 and no estimate
  // appears.
  const bytesPerSecond = elapsed >= MEASURED_AFTER_MS ? Math.round((1000 * fresh) / elapsed) : 0;
  const seconds = bytesPerSecond > 0 ? Math.ceil((total - received) / bytesPerSecond) : 0;
  return {
    percent: Math.round((received / total) * 100),
    receivedLabel: formatDownloadBytes(received),
    totalLabel: formatDownloadBytes(total),
    etaLabel: seconds > 0 ? formatVoicePackEta(seconds) : null,
    bytesPerSecond,
  };
}

/**
 * Allows up to three characters that are not digits between the word and the number, so 'status
 * code: 404' gives 404. The word boundary keeps 'code 4041' from being read as 404.
 */
const STATUS = /(?:status\s*code|http\s*status|status|http|code)\D{0,3}([1-5]\d\d)\b/i;

/** Platforms name the status of a refused download in words of their own. */
export function httpStatusFromError(error: unknown): number | null {
  const status = STATUS.exec(error instanceof Error ? error.message : String(error ?? ''))?.[1];
  return status ? Number(status) : null;
}

/**
 * The name is tested first, then the message for abort, aborted or aborting as a whole word.
 * Thrown values that are not Errors do not count.
 */
export const isVoicePackAbortError = (error: unknown) =>
  error instanceof Error && (error.name === 'AbortError' || /\babort(?:ed|ing)?\b/i.test(error.message));
