/*
 * Keeps one snapshot of the offline voice on the device and publishes each change of it to
 * subscribers. A refresh derives the state from the installed files. A download loads the
 * manifest, hands the matching entry to the downloader, turns its callbacks into patches of the
 * snapshot and ends with a refresh. The status 'downloading' doubles as a lock: while it stands, a
 * refresh changes nothing and a second download is refused. It therefore has to be replaced before
 * the refresh that closes a download or a removal can take effect.
 */
import type { DownloadNetwork } from '@/assetDelivery/downloadRules';
import { singleFlight } from '@/core/overlap';
import { createEmitter } from '@/core/signals';
import { offlineTts } from '@/native/speech';
import type { VoicePackState } from '../backendSelection';
import { planVoicePackNetworkGate, type VoicePackNetworkGate } from './downloadPolicy';
import {
  fetchVoicePackManifest,
  parseVoicePackManifest,
  type VoicePackManifest,
  type VoicePackManifestEntry,
} from './manifest';
import { findVoicePackPreset, OFFLINE_VOICE_PACK_PRESETS } from './presets';
import { createVoicePackStorage, type VoicePackStorage } from './storage';
import { createVoicePackTransport } from './transport';
import {
  VoicePackDownloader,
  type VoicePackDownloadResult,
  type VoicePackFailureReason,
  type VoicePackPhase,
  type VoicePackTransfer,
} from './VoicePackDownloader';

/** What is known of the packs on offer. */
export type VoicePackCatalog = 'pending' | 'available' | 'empty' | 'unreachable';

export type VoicePackSnapshot = {
  state: VoicePackState;
  progress: VoicePackTransfer | null;
  phase: VoicePackPhase | null;
  phaseStartedAt: number | null;
  /** Of the last download, until another begins or somebody has taken note. */
  failure: { packId: string; reason: VoicePackFailureReason; message: string } | null;
  catalog: VoicePackCatalog;
};

type Dependencies = {
  downloader: VoicePackDownloader;
  installation: Pick<VoicePackStorage, 'evaluate' | 'modelDirPath'>;
  fetchManifest(): Promise<unknown>;
  probeNetwork(): Promise<DownloadNetwork>;
  now(): number;
};

/**
 * Shared by the refusals made before the downloader is asked, hence no attempts.
 */
const REFUSED = { ok: false, reason: 'fatal', attempts: 0 } as const;
/**
 * Spread into a patch when a run is over, so that its phase, start time and progress do not
 * outlive it.
 */
const AT_REST = { progress: null, phase: null, phaseStartedAt: null };

/** The one place that knows about the offline voice on this device. None of its operations fails. */
export class OfflineVoicePackManager {
  private readonly snapshots = createEmitter<VoicePackSnapshot>();
  private snapshot: VoicePackSnapshot = { ...AT_REST, state: { status: 'absent' }, failure: null, catalog: 'pending' };
  private manifest: VoicePackManifest | null = null;

  constructor(private readonly dependencies: Dependencies) {}

  /**
   * Field initialisers run from top to bottom, so the emitter has to be declared above this line.
   */
  readonly subscribe = this.snapshots.subscribe;
  /**
   * The same object comes back until the next emit, so a reader can detect a change by identity.
   */
  readonly getSnapshot = () => this.snapshot;

  getPackState(): VoicePackState {
    return this.snapshot.state;
  }

  modelDirPath(packId: string): string | null {
    try {
      return this.dependencies.installation.modelDirPath(packId);
    } catch {
      return null;
    }
  }

  /** Looks at what is installed. */
  readonly refresh = singleFlight(() => this.runRefresh());

  async runRefresh(): Promise<VoicePackSnapshot> {
    // Looking at the files now would replace 'downloading' with a verdict on a half-finished pack
    // and so release the lock.
    if (this.isDownloading()) return this.snapshot;
    // Called below without its object, so an implementation of evaluate must not rely on this.
    const { evaluate } = this.dependencies.installation;
    // A pack whose evaluation fails counts as null and leaves the verdicts on the other packs
    // intact.
    const evaluations = await Promise.all(
      OFFLINE_VOICE_PACK_PRESETS.map(({ packId }) => evaluate(packId).catch(() => null)),
    );
    // Begun while the files were read.
    if (this.isDownloading()) return this.snapshot;
    // The first installed pack in preset order wins, and an installed pack hides a corrupt one.
    // With one corrupt and one installed preset the state becomes 'installed'.
    const installed = evaluations.find((found) => found?.status === 'installed');
    const corrupt = evaluations.find((found) => found?.status === 'corrupt');
    if (installed) this.emit({ state: installed });
    else if (corrupt) this.emit({ state: { status: 'corrupt', packId: corrupt.packId } });
    else this.emit({ state: { status: 'absent' } });
    return this.snapshot;
  }

  async loadManifest(): Promise<VoicePackManifest | null> {
    // A manifest once read is reused until a fatal download drops it. A failed reading is not
    // remembered, so the next call fetches again.
    if (!this.manifest) {
      // A rejected fetch becomes null and takes the same way through the parser as a refusal by
      // the server.
      const document = await this.dependencies.fetchManifest().catch(() => null);
      const reading = parseVoicePackManifest(document);
      if (!reading.ok) {
        this.emit({ catalog: reading.reason === 'empty' ? 'empty' : 'unreachable' });
        return null;
      }
      this.manifest = reading.manifest;
    }
    // Also emitted when the manifest was already held, which corrects a catalog value left by an
    // earlier call.
    this.emit({ catalog: 'available' });
    return this.manifest;
  }

  catalogStatus(): VoicePackCatalog {
    return this.snapshot.catalog;
  }

  entryFor(packId: string): VoicePackManifestEntry | null {
    return this.manifest?.entries.find((entry) => entry.packId === packId) ?? null;
  }

  async planNetworkGate(packId: string, meteredAllowed: boolean): Promise<VoicePackNetworkGate> {
    const { downloader, probeNetwork } = this.dependencies;
    // The exact size from a loaded manifest comes first, then the preset's estimate, then 0 for an
    // unknown pack. This method does not load the manifest itself.
    const size = this.entryFor(packId)?.totalBytes ?? findVoicePackPreset(packId)?.approxDownloadBytes ?? 0;
    // With a size of 100 and 40 bytes held, 60 remain. The floor of 0 matters when the estimate is
    // smaller than what is already held.
    const remainingBytes = Math.max(0, size - (await downloader.partialBytesFor(packId)));
    // A failed probe counts as 'unknown' and not as 'none', so it does not block the download as
    // being offline.
    const network = await probeNetwork().catch(() => 'unknown' as const);
    return planVoicePackNetworkGate({ network, remainingBytes, meteredAllowed });
  }

  async startDownload(packId: string): Promise<VoicePackDownloadResult> {
    const { downloader, now } = this.dependencies;
    // Has to come before the lock is tested. Two calls may both wait here, but from the test to
    // the emit of 'downloading' there is no further await, so the first to resume takes the lock
    // and the other is refused.
    await this.loadManifest();
    // Asked for on two pages at once.
    if (this.isDownloading()) return { ...REFUSED, packId, message: '这个语音包已经在下载了。' };
    const entry = this.entryFor(packId);
    // loadManifest has just set the catalog, which tells a server with nothing on offer from one
    // that could not be read. A loaded manifest without this pack gets the second message.
    if (!entry) {
      const message =
        this.snapshot.catalog === 'empty'
          ? '现在还没有可以下载的珀珀语音包，等我们上架之后这里会自动出现。这跟你的网络没有关系。'
          : '这次没能拿到语音包的下载信息，请检查网络后重试。';
      this.emit({ progress: null, failure: { packId, reason: 'fatal', message } });
      return { ...REFUSED, packId, message };
    }
    // Takes the lock and wipes the failure and progress of the previous run in one emit, so
    // subscribers do not see a mixture.
    this.emit({
      state: { status: 'downloading', packId, percent: 0 },
      failure: null,
      progress: null,
      phase: 'downloading',
      phaseStartedAt: now(),
    });
    const result = await downloader.download(entry, {
      onPhase: (phase) => {
        // The downloader reports 'downloading' again on each transfer. Without this test every
        // retry would set the elapsed time back to zero.
        if (phase !== this.snapshot.phase) this.emit({ phase, phaseStartedAt: now() });
      },
      onProgress: (progress) => {
        // remove() may have set the state to 'absent' while the transfer was still winding down;
        // late progress would bring 'downloading' back.
        if (!this.isDownloading()) return;
        this.emit({ progress, state: { status: 'downloading', packId, percent: progress.percent } });
      },
    });
    if (result.ok) {
      this.emit({ ...AT_REST, failure: null, state: { status: 'installed', packId, version: result.version } });
    } else {
      const { reason, message } = result;
      // Perhaps the server has moved it: the next download asks anew.
      if (reason === 'fatal') this.manifest = null;
      // A cancelled download was asked for, so it leaves no failure to show.
      const failure = reason === 'cancelled' ? null : { packId, reason, message };
      // Leaving 'downloading' here is what lets the refresh below read the files; it patches the
      // state alone, so the failure stays visible.
      this.emit({ ...AT_REST, failure, state: { status: 'absent' } });
    }
    await this.refresh();
    return result;
  }

  cancel(packId: string) {
    this.dependencies.downloader.cancel(packId);
  }

  /**
   * The downloader swallows storage errors, so the pack may still be there afterwards. The closing
   * refresh then puts the real state back in place of 'absent'.
   */
  async remove(packId: string): Promise<void> {
    await this.dependencies.downloader.remove(packId);
    this.emit({ ...AT_REST, failure: null, state: { status: 'absent' } });
    await this.refresh();
  }

  dismissFailure() {
    if (this.snapshot.failure) this.emit({ failure: null });
  }

  private isDownloading(): boolean {
    return this.snapshot.state.status === 'downloading';
  }

  /**
   * Merges shallowly: a key in the patch replaces the old value even when it is null, and a key
   * left out keeps it. The snapshot is replaced before subscribers are told, so getSnapshot
   * already gives them the new one.
   */
  private emit(patch: Partial<VoicePackSnapshot>) {
    this.snapshot = { ...this.snapshot, ...patch };
    this.snapshots.emit(this.snapshot);
  }
}

let manager: OfflineVoicePackManager | null = null;

/** The app's one manager. */
export function offlineVoicePackManager(): OfflineVoicePackManager {
  // Built on first use and then kept, because the snapshot, the lock and the downloader's sets of
  // running packs live in the instance.
  if (!manager) {
    // The downloader and the manager get the same storage, so what one installs the other
    // evaluates.
    const storage = createVoicePackStorage(offlineTts);
    const sleep = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));
    const transport = createVoicePackTransport();
    manager = new OfflineVoicePackManager({
      downloader: new VoicePackDownloader({ storage, transport, sleep, now: Date.now }),
      installation: storage,
      fetchManifest: fetchVoicePackManifest,
      // The app has no way to tell mobile data from Wi-Fi.
      probeNetwork: async () => 'unknown',
      now: Date.now,
    });
  }
  return manager;
}
