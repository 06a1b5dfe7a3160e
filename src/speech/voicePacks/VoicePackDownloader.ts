/*
 * Runs a download as a loop of passes. Each pass reads the partial archive and its saved state
 * afresh, asks the policy for a plan, and then fetches a range, verifies and installs, or clears
 * the leftovers. A pass that returns a result ends the run; undefined means another pass. Failures
 * are counted in the run and bound the loop, while the partial file and its state carry the
 * progress over to a later run. The sets of running and cancelled packs are shared by all runs of
 * one downloader.
 */
import {
  classifyDownloadFailure,
  nextDownloadRetryDelayMs,
  verifyDownloadIntegrity,
} from '@/assetDelivery/downloadRules';
import {
  computeVoicePackProgress,
  planVoicePackDownload,
  rangeStartForPlan,
  VOICE_PACK_MAX_ATTEMPTS,
  VOICE_PACK_MAX_INTEGRITY_RETRIES,
  type VoicePackDownloadPlan,
  type VoicePackProgress,
} from './downloadPolicy';
import type { VoicePackManifestEntry } from './manifest';
import type { VoicePackStorage } from './storage';
import type { VoicePackRangeResult, VoicePackTransport } from './transport';

export type VoicePackPhase = 'downloading' | 'verifying' | 'installing';
export type VoicePackFailureReason = 'cancelled' | 'fatal' | 'integrity' | 'network';

/**
 * Failures are returned as values, so a caller branches on ok instead of catching.
 */
export type VoicePackDownloadResult =
  | { ok: true; packId: string; version: string; alreadyInstalled: boolean }
  | { ok: false; packId: string; reason: VoicePackFailureReason; message: string; attempts: number };

export type VoicePackTransfer = VoicePackProgress & { packId: string; receivedBytes: number; totalBytes: number };

type DownloadOptions = {
  onPhase?(phase: VoicePackPhase): void;
  onProgress?(progress: VoicePackTransfer): void;
};

type Dependencies = {
  storage: VoicePackStorage;
  transport: VoicePackTransport;
  sleep(ms: number): Promise<void>;
  now(): number;
};

/** One download from its first byte to the installed pack, or to what stopped it. */
type Run = DownloadOptions & {
  entry: VoicePackManifestEntry;
  /** Failed attempts. */
  attempts: number;
  /**
   * Counted apart from attempts, because a failed check throws away the whole archive and is
   * tolerated less often.
   */
  integrityFailures: number;
  /**
   * Restarts do not raise attempts, so they need a bound of their own.
   */
  restarts: number;
  /**
   * Explains the end of a run whose attempts are used up; each failed attempt overwrites it.
   */
  lastMessage: string;
};

/**
 * Three clearings are tried; a fourth plan to restart ends the run.
 */
const MOST_RESTARTS = 3;

/** Brings voice packs onto the device: broken-off archives go on where they ended, and only whole ones are installed. */
export class VoicePackDownloader {
  private readonly cancelled = new Set<string>();
  private readonly running = new Set<string>();

  constructor(private readonly dependencies: Dependencies) {}

  isRunning(packId: string): boolean {
    return this.running.has(packId);
  }

  /**
   * Gives a whole number of at least 0, which the planner and the range start depend on: 12.7
   * becomes 12, while -1, NaN and a failed reading become 0.
   */
  async partialBytesFor(packId: string): Promise<number> {
    const bytes = await this.dependencies.storage.partialBytes(packId).catch(() => 0);
    return Number.isFinite(bytes) ? Math.max(0, Math.floor(bytes)) : 0;
  }

  /** The run ends at its next occasion. */
  cancel(packId: string) {
    // A mark on an idle pack would stay behind and end its next run on the first pass.
    if (this.running.has(packId)) this.cancelled.add(packId);
  }

  /**
   * The mark is set first so that a running transfer can stop. Failures of storage are swallowed,
   * and the partial archive is cleared even if removing the installed pack failed.
   */
  async remove(packId: string): Promise<void> {
    const { storage } = this.dependencies;
    this.cancel(packId);
    await storage.removeInstalled(packId).catch(() => undefined);
    await this.clearPartial(packId);
  }

  async download(entry: VoicePackManifestEntry, options: DownloadOptions = {}): Promise<VoicePackDownloadResult> {
    const { packId, version } = entry;
    // An unreadable version counts as not installed, which leads to a download and not to an
    // error.
    const installed = await this.dependencies.storage.installedVersion(packId).catch(() => null);
    if (installed === version) return { ok: true, packId, version, alreadyInstalled: true };
    const run: Run = {
      ...options,
      entry,
      attempts: 0,
      integrityFailures: 0,
      restarts: 0,
      lastMessage: '下载没能完成。',
    };
    // Stands outside the try block: a refused call must not reach the finally block, which would
    // take the pack of the other run out of both sets. Nothing is awaited between this test and
    // the add below, so two calls cannot both pass.
    if (this.running.has(packId)) return this.end(run, 'fatal', '这个语音包已经在下载了。');
    this.running.add(packId);
    try {
      run.onPhase?.('downloading');
      // Passes that gain bytes leave attempts alone, so an archive may arrive in more than five
      // pieces. Those passes still come to an end, since each must hold more than the one before.
      while (run.attempts < VOICE_PACK_MAX_ATTEMPTS) {
        const result = await this.pass(run);
        if (result) return result;
      }
      return this.end(run, 'network');
    } finally {
      // Of an archive without a byte nothing need be remembered.
      if ((await this.partialBytesFor(packId)) === 0) await this.clearPartial(packId);
      // Released after the clearing above, so a new run of the same pack cannot have its fresh
      // files cleared by this one. The cancel mark goes too, or it would end that new run at once.
      this.running.delete(packId);
      this.cancelled.delete(packId);
    }
  }

  /**
   * A failed write is ignored. If bytes are found later without a state, the planner treats them
   * as an orphan and starts over.
   */
  async persistState(entry: VoicePackManifestEntry, receivedBytes: number, attempts: number): Promise<void> {
    const { packId, version, url, totalBytes, sha256 } = entry;
    const { storage, now } = this.dependencies;
    await storage
      .writeState({
        packId,
        version,
        url,
        totalBytes,
        sha256,
        receivedBytes: Math.max(0, Math.floor(receivedBytes)),
        attempts,
        updatedAt: now(),
      })
      .catch(() => undefined);
  }

  private clearPartial(packId: string): Promise<void> {
    return this.dependencies.storage.clearPartial(packId).catch(() => undefined);
  }

  /**
   * The message falls back to the one kept in the run, so callers pass one just where the end has
   * its own wording.
   */
  private end({ entry, attempts, lastMessage }: Run, reason: VoicePackFailureReason, message = lastMessage) {
    return { ok: false, packId: entry.packId, reason, message, attempts } as const;
  }

  /** Looks at what is there and does the next thing. Nothing while the run goes on. */
  private async pass(run: Run): Promise<VoicePackDownloadResult | undefined> {
    const { storage } = this.dependencies;
    const { entry } = run;
    // Tested at the start of each pass, so a cancel that comes during a wait takes effect once the
    // wait is over.
    if (this.cancelled.has(entry.packId)) return this.end(run, 'cancelled', '已取消下载。');
    const plan = planVoicePackDownload({
      entry,
      state: await storage.readState(entry.packId).catch(() => null),
      partialBytes: await this.partialBytesFor(entry.packId),
    });
    if (plan.action === 'verify') return this.verify(run);
    if (plan.action !== 'restart') return this.fetch(run, plan);
    // clearPartial hides its failures. If the files cannot be removed, each pass plans the same
    // restart, and without this count the loop would not end.
    run.restarts += 1;
    if (run.restarts > MOST_RESTARTS) {
      return this.end(run, 'fatal', '清不掉上次没下完的语音包文件，请到「管理语音包」里删除后重试。');
    }
    await this.clearPartial(entry.packId);
  }

  private async verify(run: Run): Promise<VoicePackDownloadResult | undefined> {
    const { storage } = this.dependencies;
    const { packId, version, totalBytes, sha256 } = run.entry;
    run.onPhase?.('verifying');
    const verdict = verifyDownloadIntegrity({
      expectedBytes: totalBytes,
      actualBytes: await this.partialBytesFor(packId),
      expectedSha256: sha256,
      actualSha256: await storage.hashPartial(packId).catch(() => ''),
    });
    if (verdict.ok) {
      run.onPhase?.('installing');
      try {
        // A failure here is fatal at once and the archive is not cleared. If it is still complete
        // with its state on the next run, the plan goes straight to verifying.
        await storage.install(run.entry);
        return { ok: true, packId, version, alreadyInstalled: false };
      } catch (error) {
        const message = error instanceof Error ? error.message : '语音包解包失败，可能是存储空间不够。';
        return this.end(run, 'fatal', message);
      }
    }
    // Must come before the next pass: a wrong archive of full size would be planned for verifying
    // again instead of being fetched anew.
    await this.clearPartial(packId);
    run.integrityFailures += 1;
    run.attempts += 1;
    run.lastMessage =
      verdict.reason === 'size_mismatch'
        ? '下载的文件大小不对，已经清掉重来。'
        : '下载的文件校验没通过，已经清掉重来。';
    // With one retry allowed, the first failed check gives 1 > 1, which is false, and the archive
    // is fetched again; the second gives 2 > 1 and ends the run. Earlier network failures can use
    // up the attempts sooner.
    const enough = run.integrityFailures > VOICE_PACK_MAX_INTEGRITY_RETRIES || run.attempts >= VOICE_PACK_MAX_ATTEMPTS;
    if (enough) return this.end(run, 'integrity');
    await this.waitAfter(run);
  }

  private async fetch(run: Run, plan: VoicePackDownloadPlan): Promise<VoicePackDownloadResult | undefined> {
    const { entry } = run;
    // 0 for a fresh start, otherwise the number of bytes held, which is also where the requested
    // range begins.
    const baseline = rangeStartForPlan(plan);
    run.onPhase?.('downloading');
    // Should the app die now, the next run knows what the archive is a part of.
    if (baseline === 0) await this.persistState(entry, 0, run.attempts);
    const range = await this.fetchRange(run, baseline);
    if (range.kind === 'cancelled') {
      // The partial archive is kept along with its state, so a later download can resume it.
      await this.persistState(entry, range.receivedBytes, run.attempts);
      return this.end(run, 'cancelled', '已取消下载。');
    }
    if (range.kind === 'completed') {
      // Measured on disk, whatever the transport reported. For 100 bytes in total, 40 held after a
      // start from 0 lead to a resume at 40 in the next pass, and 100 lead to verifying.
      const held = await this.partialBytesFor(entry.packId);
      await this.persistState(entry, held, 0);
      // An answer that added nothing counts as a failed attempt below; otherwise a server that
      // keeps sending nothing would hold the loop forever.
      if (held > baseline) return;
      run.lastMessage = '服务器没有返回新的数据。';
      run.attempts += 1;
      return this.waitAfter(run);
    }
    // Raised before the state is written and the wait is chosen, since both use the new count.
    run.attempts += 1;
    run.lastMessage = range.message;
    await this.persistState(entry, range.receivedBytes, run.attempts);
    if (classifyDownloadFailure({ kind: range.failure, httpStatus: range.httpStatus }) === 'retryable') {
      return this.waitAfter(run);
    }
    // What the server refuses it will not complete; a full phone can be tidied up.
    if (range.failure !== 'storage') {
      await this.clearPartial(entry.packId);
    }
    return this.end(run, 'fatal');
  }

  private async fetchRange(run: Run, baselineBytes: number): Promise<VoicePackRangeResult> {
    const { transport, now } = this.dependencies;
    const { packId, url, totalBytes } = run.entry;
    // Taken anew for each range, so the speed shown covers the current transfer without earlier
    // waits.
    const startedAtMs = now();
    try {
      // The await is needed: a bare return would let a rejection pass by the catch below.
      return await transport.fetchRange({
        packId,
        url,
        totalBytes,
        rangeStart: baselineBytes,
        // A function and not a value, so the transport can see a cancel that comes in the middle
        // of the transfer.
        isCancelled: () => this.cancelled.has(packId),
        onProgress: (receivedBytes) => {
          const progress = { receivedBytes, totalBytes, startedAtMs, nowMs: now(), baselineBytes };
          run.onProgress?.({ packId, receivedBytes, totalBytes, ...computeVoicePackProgress(progress) });
        },
      });
    } catch (error) {
      const message = error instanceof Error ? error.message : '网络异常';
      // An exception is treated as a network failure that gained nothing. The next pass measures
      // the file again, so bytes written before it still count.
      return { kind: 'failed', failure: 'network', message, receivedBytes: baselineBytes };
    }
  }

  private async waitAfter({ attempts }: Run): Promise<undefined> {
    // After the last allowed attempt there is nothing to wait for, and the run ends without delay.
    if (attempts < VOICE_PACK_MAX_ATTEMPTS) await this.dependencies.sleep(nextDownloadRetryDelayMs(attempts));
  }
}
