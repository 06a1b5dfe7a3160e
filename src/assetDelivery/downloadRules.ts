/** Rules that hold for every file the app downloads for keeps, pictures and voice packs alike. */

export type DownloadFailure = { kind: 'network' | 'storage' | 'integrity' | 'http'; httpStatus?: number };

/** Whether trying again can help. */
export function classifyDownloadFailure({ kind, httpStatus = 0 }: DownloadFailure): 'retryable' | 'fatal' {
  if (kind === 'network' || kind === 'integrity') return 'retryable';
  if (kind === 'storage') return 'fatal';
  const refused = httpStatus >= 400 && httpStatus < 500 && httpStatus !== 408 && httpStatus !== 429;
  return refused ? 'fatal' : 'retryable';
}

/** How long to wait after the failed attempt of this number, counted from 1. */
export function nextDownloadRetryDelayMs(attempt: number): number {
  const number = Number.isFinite(attempt) && attempt > 0 ? Math.max(1, Math.floor(attempt)) : 1;
  return Math.min(30_000, 1000 * 2 ** (number - 1));
}

export type DownloadIntegrity = { ok: true } | { ok: false; reason: 'size_mismatch' | 'hash_mismatch' };

export function verifyDownloadIntegrity(file: {
  expectedBytes: number;
  actualBytes: number;
  expectedSha256: string;
  actualSha256: string;
}): DownloadIntegrity {
  if (file.actualBytes !== file.expectedBytes) return { ok: false, reason: 'size_mismatch' };
  const expected = file.expectedSha256.trim().toLowerCase();
  const intact = /^[0-9a-f]{64}$/u.test(expected) && expected === file.actualSha256.trim().toLowerCase();
  return intact ? { ok: true } : { ok: false, reason: 'hash_mismatch' };
}

export function formatDownloadBytes(bytes: number): string {
  if (!Number.isFinite(bytes) || bytes <= 0) return '0MB';
  const size = bytes / 1024 / 1024;
  return `${size < 10 ? size.toFixed(1) : Math.round(size)}MB`;
}

/** "wifi", "none", "unknown"; any other value is a mobile network. */
export type DownloadNetwork = 'wifi' | 'none' | 'unknown' | 'cellular';

export type MeteredGate = { action: 'proceed' } | { action: 'confirm_metered'; message: string };

/** Asks before a download that the user started spends mobile data. For networks that are there. */
export function planMeteredGate(download: {
  network: DownloadNetwork;
  remainingBytes: number;
  meteredAllowed: boolean;
}): MeteredGate {
  if (download.network === 'wifi' || download.meteredAllowed) return { action: 'proceed' };
  const size = formatDownloadBytes(download.remainingBytes);
  const message =
    download.network === 'unknown'
      ? `这次要下载约 ${size}，暂时判断不出你连的是 Wi-Fi 还是流量。建议连上 Wi-Fi 再下；确认现在可以用流量的话也能直接开始。`
      : `现在是移动网络，还要下载约 ${size}。建议连上 Wi-Fi 再下；也可以现在就用流量下载。`;
  return { action: 'confirm_metered', message };
}
