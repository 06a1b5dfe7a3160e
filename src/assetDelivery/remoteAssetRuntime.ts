import { createKeyedQueue } from '@/core/queue';
import { createEmitter } from '@/core/signals';
import type { KnownAssets } from './assetFiles';
import type { RemoteAssetCacheEntry, RemoteAssetCacheSummary } from './cachePolicies';
import { CacheUpkeep } from './cacheUpkeep';
import {
  downloadRemoteAsset,
  type RemoteAssetCancelFlag,
  type RemoteAssetDownloadResult,
  type RemoteAssetStorage,
  type RemoteAssetTransport,
} from './downloadRemoteAsset';
import {
  type EquippedAssetWarmup,
  orderRemoteAssetQueue,
  planEquippedAssetWarmup,
  planRemoteAssetDispatch,
  planRemoteAssetRoutePrefetch,
  type RemoteAssetCandidate,
  type RemoteAssetIntent,
  type RemoteAssetNetworkKind,
  type RemoteAssetQueueItem,
} from './fetchPolicies';
import type { RemoteAssetManifestEntry } from './manifest';
import { ManifestRounds, type RemoteAssetManifestLoader } from './manifestRounds';
import type { RemoteAssetManifestStore } from './manifestStore';
import { remoteAssetRelativePathSafe } from './paths';

export type RemoteAssetRuntimePorts = {
  transport: RemoteAssetTransport;
  storage: RemoteAssetStorage;
  documentUri(relativePath: string): string;
  /** Whether a file is there and holds at least one byte. */
  exists(relativePath: string): boolean;
  scanCache(known: KnownAssets): RemoteAssetCacheEntry[];
  purgeStaging(): void;
  manifestStore?: RemoteAssetManifestStore;
  /** Whether the file holds the entry's content. Without it, files of earlier runs are trusted. */
  verifyInstalled?(entry: RemoteAssetManifestEntry, relativePath: string): Promise<boolean>;
  clock?: { now(): number; sleep(ms: number): Promise<void> };
};

const realClock = {
  now: () => Date.now(),
  sleep: (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms)),
};

const ENSURE_TIMEOUT_MS = 8000;

/** What a download means for whoever waits for the art. */
export function classifyRemoteAssetRound(status: RemoteAssetDownloadResult['status']) {
  if (status === 'installed' || status === 'cached') return 'installed';
  return status === 'cancelled' ? 'retry_soon' : 'settled_on_placeholder';
}

const sameContent = (a: RemoteAssetManifestEntry | undefined, b: RemoteAssetManifestEntry) =>
  a?.sha256 === b.sha256 && a.bytes === b.bytes && a.ext === b.ext;

/**
 * The one owner of the art that does not come with the app. Screens ask by asset key: they get the address of a
 * verified file at once, or null and later a sign. Until then, and when the art cannot be had, they show a stand-in.
 */
export class RemoteAssetRuntime {
  private readonly ports: RemoteAssetRuntimePorts;
  private readonly clock: NonNullable<RemoteAssetRuntimePorts['clock']>;
  private readonly rounds: ManifestRounds;
  private readonly cache: CacheUpkeep;
  private readonly inOrder = createKeyedQueue();
  private network: RemoteAssetNetworkKind = 'unknown';
  private booted = false;

  private queued: RemoteAssetQueueItem[] = [];
  private readonly running = new Map<string, { item: RemoteAssetQueueItem; signal: RemoteAssetCancelFlag }>();
  /** Keys whose download has not ended yet, interrupted ones included: they share a staging file with the next. */
  private readonly transfers = new Set<string>();
  private readonly checking = new Set<string>();
  /** The entry whose content the key's file was last found to hold. */
  private readonly verified = new Map<string, RemoteAssetManifestEntry>();

  private readonly gaveUp = new Set<string>();
  /** Keys asked for that the manifest does not list. */
  private readonly awaitingManifest = new Map<string, RemoteAssetIntent>();
  private readonly prefetchedRoutes = new Map<string, boolean>();
  private pendingWarmup: EquippedAssetWarmup | null = null;
  /** The key whose file has changed, or null for all of them. */
  private readonly changes = createEmitter<string | null>();

  constructor(ports: RemoteAssetRuntimePorts) {
    this.ports = ports;
    this.clock = ports.clock ?? realClock;
    this.rounds = new ManifestRounds({
      store: ports.manifestStore,
      now: this.clock.now,
      adopted: () => {
        this.cache.forgetSnapshot();
        this.rebuildIndex();
      },
      settled: () => this.settleManifestRound(),
    });
    this.cache = new CacheUpkeep({ ...ports, manifest: () => this.rounds.manifest });
  }

  /** Happens by itself with the first question. */
  boot(loader?: RemoteAssetManifestLoader) {
    if (this.booted) return;
    this.booted = true;
    if (loader) this.rounds.loader = loader;
    try {
      this.ports.purgeStaging();
    } catch {
      // Leftovers cost space, nothing else.
    }
    this.rounds.open();
  }

  setManifestLoader(loader: RemoteAssetManifestLoader) {
    if (!this.booted) this.rounds.loader = loader;
  }

  setNetwork(network: RemoteAssetNetworkKind) {
    this.network = network;
  }

  refreshManifest(): Promise<void> {
    return this.rounds.refresh();
  }

  hasManifest(): boolean {
    return this.rounds.manifest.size > 0;
  }

  /** Address of the verified file, or null. */
  cachedUri(assetKey: string): string | null {
    this.boot();
    const path = this.cache.installed.get(assetKey);
    if (path === undefined) {
      // A file of an earlier run is looked at before it is served.
      const entry = this.rounds.manifest.get(assetKey);
      if (entry && this.pathOnDisk(entry)) this.request(assetKey, 'interactive');
      return null;
    }
    if (!this.ports.exists(path)) {
      this.cache.installed.delete(assetKey);
      return null;
    }
    this.cache.lastUsedAtMs.set(assetKey, this.clock.now());
    try {
      return this.ports.documentUri(path);
    } catch {
      return null;
    }
  }

  hasGivenUp(assetKey: string): boolean {
    return this.gaveUp.has(assetKey) && !this.cache.installed.has(assetKey);
  }

  /** The listener reads what has changed through `cachedUri` and `hasGivenUp`. */
  subscribe(assetKey: string, listener: () => void): () => void {
    return this.changes.subscribe((changed) => {
      if (changed === null || changed === assetKey) listener();
    });
  }

  request(assetKey: string, intent: RemoteAssetIntent) {
    this.boot();
    const isQueued = this.queued.some((item) => item.assetKey === assetKey);
    if (isQueued || this.cache.installed.has(assetKey) || this.running.has(assetKey)) return;
    const entry = this.rounds.manifest.get(assetKey);
    if (!entry) {
      this.awaitManifest(assetKey, intent);
      return;
    }
    if (this.checking.has(assetKey)) return;

    this.awaitingManifest.delete(assetKey);
    this.gaveUp.delete(assetKey);
    const path = this.pathOnDisk(entry);
    if (path && this.ports.verifyInstalled) void this.checkCached(entry, path, intent);
    else this.enqueue(entry, intent);
  }

  /** Waits for a file. Null when it cannot be had, or not in time. */
  ensure(assetKey: string, timeoutMs = ENSURE_TIMEOUT_MS): Promise<string | null> {
    const known = this.cachedUri(assetKey);
    if (known) return Promise.resolve(known);
    return new Promise((resolve) => {
      const finish = (uri: string | null) => {
        clearTimeout(timer);
        unsubscribe();
        resolve(uri);
      };
      const timer = setTimeout(() => finish(this.cachedUri(assetKey)), Math.max(1, timeoutMs));
      const unsubscribe = this.subscribe(assetKey, () => {
        const uri = this.cachedUri(assetKey);
        if (uri || this.hasGivenUp(assetKey)) finish(uri);
      });
      // After the subscription: the request itself may give up.
      this.request(assetKey, 'interactive');
    });
  }

  /** These files are never removed in this run. */
  pin(assetKeys: readonly string[]) {
    for (const key of assetKeys) this.cache.pinned.add(key);
  }

  /** Fetches the art of a route that opens. */
  prefetchForRoute(routeName: string, enabled = true) {
    this.boot();
    const route = routeName.trim();
    if (!route) return;
    this.prefetchedRoutes.set(route, enabled);
    if (!this.hasManifest()) return;
    const { fetch } = planRemoteAssetRoutePrefetch({
      route,
      enabled,
      network: this.network,
      candidates: this.prefetchCandidates(),
      cachedKeys: new Set(this.cache.installed.keys()),
    });
    for (const { assetKey } of fetch) this.request(assetKey, 'prefetch');
  }

  /** Fetches and keeps what the pet wears. */
  warmupEquipped(warmup: EquippedAssetWarmup) {
    this.boot();
    this.pendingWarmup = warmup;
    if (!this.hasManifest()) return;
    const { fetch, pinKeys } = planEquippedAssetWarmup({
      ...warmup,
      candidates: this.prefetchCandidates(),
      cachedKeys: new Set(this.cache.installed.keys()),
    });
    this.pin(pinKeys);
    for (const { assetKey } of fetch) this.request(assetKey, 'interactive');
  }

  cacheSummary(): RemoteAssetCacheSummary {
    return this.cache.summary();
  }

  /** Removes everything that may go; answers the bytes freed. */
  async clearCache(): Promise<number> {
    try {
      const freed = await this.cache.clear();
      this.changes.emit(null);
      return freed;
    } catch {
      return 0;
    }
  }

  prefetchCandidates(): RemoteAssetCandidate[] {
    return [...this.rounds.manifest.values()].map(({ assetKey, groupId, bytes }) => ({ assetKey, groupId, bytes }));
  }

  private isCurrent(entry: RemoteAssetManifestEntry): boolean {
    return this.rounds.manifest.get(entry.assetKey) === entry;
  }

  private pathOnDisk(entry: RemoteAssetManifestEntry): string | null {
    const path = remoteAssetRelativePathSafe(entry);
    return path && this.ports.exists(path) ? path : null;
  }

  /** A new manifest keeps those files served whose content it still names. */
  private rebuildIndex() {
    const before = this.cache.installed;
    const installed = new Map<string, string>();
    for (const [key, entry] of this.rounds.manifest) {
      const path = this.pathOnDisk(entry);
      const known = before.get(key) === path && sameContent(this.verified.get(key), entry);
      if (path && (known || !this.ports.verifyInstalled)) installed.set(key, path);
    }
    this.cache.installed = installed;
  }

  private awaitManifest(assetKey: string, intent: RemoteAssetIntent) {
    this.awaitingManifest.set(assetKey, intent);
    if (this.rounds.hasSettled && !this.rounds.refreshOnDemand()) this.settleOnPlaceholder(assetKey);
  }

  private settleManifestRound() {
    const awaiting = [...this.awaitingManifest];
    this.awaitingManifest.clear();
    for (const [key, intent] of awaiting) {
      if (this.rounds.manifest.has(key)) this.request(key, intent);
      else this.settleOnPlaceholder(key);
    }
    if (this.hasManifest()) {
      for (const [route, enabled] of [...this.prefetchedRoutes]) this.prefetchForRoute(route, enabled);
      if (this.pendingWarmup) this.warmupEquipped(this.pendingWarmup);
    }
    this.changes.emit(null);
  }

  private settleOnPlaceholder(assetKey: string) {
    if (this.cache.installed.has(assetKey)) return;
    this.gaveUp.add(assetKey);
    this.changes.emit(assetKey);
  }

  private serve(entry: RemoteAssetManifestEntry, relativePath: string) {
    this.cache.installed.set(entry.assetKey, relativePath);
    this.verified.set(entry.assetKey, entry);
  }

  /** Reads a file that is on disk already, one at a time, and fetches it again when it is not what it should be. */
  private async checkCached(entry: RemoteAssetManifestEntry, path: string, intent: RemoteAssetIntent): Promise<void> {
    const { assetKey } = entry;
    this.checking.add(assetKey);
    try {
      const intact = await this.inOrder('verify', async () => this.ports.verifyInstalled?.(entry, path));
      if (this.isCurrent(entry) && intact && this.ports.exists(path)) {
        this.serve(entry, path);
        this.gaveUp.delete(assetKey);
        this.changes.emit(assetKey);
      } else if (this.isCurrent(entry)) {
        await this.cache.discardFile(path, () => this.isCurrent(entry));
        if (this.isCurrent(entry)) this.enqueue(entry, intent);
      }
    } catch {
      if (this.isCurrent(entry)) this.settleOnPlaceholder(assetKey);
    }
    this.checking.delete(assetKey);
    if (!this.isCurrent(entry)) this.request(assetKey, intent);
  }

  private enqueue({ assetKey, bytes }: RemoteAssetManifestEntry, intent: RemoteAssetIntent) {
    this.queued.push({ assetKey, intent, queuedAtMs: this.clock.now(), bytes });
    this.pump();
  }

  private pump() {
    this.dropUnlisted();
    const { start, pause } = planRemoteAssetDispatch({
      queued: this.queued.filter(({ assetKey }) => !this.transfers.has(assetKey)),
      running: [...this.running.values()].map(({ item }) => item),
    });
    for (const item of pause) {
      const paused = this.running.get(item.assetKey);
      if (paused) paused.signal.aborted = true;
      this.running.delete(item.assetKey);
      this.queued.push({ ...item, queuedAtMs: this.clock.now() });
    }
    for (const item of start) {
      const entry = this.rounds.manifest.get(item.assetKey);
      this.unqueue(item.assetKey);
      if (entry) void this.run(item, entry);
    }
    this.queued = orderRemoteAssetQueue(this.queued);
  }

  private unqueue(assetKey: string) {
    this.queued = this.queued.filter((item) => item.assetKey !== assetKey);
  }

  /** Keys that a new manifest dropped leave the queue before the slots are given out, so that none is lost on them. */
  private dropUnlisted() {
    const unlisted = this.queued.filter(({ assetKey }) => !this.rounds.manifest.has(assetKey));
    for (const { assetKey } of unlisted) this.unqueue(assetKey);
    for (const { assetKey } of unlisted) this.settleOnPlaceholder(assetKey);
  }

  private async run(item: RemoteAssetQueueItem, entry: RemoteAssetManifestEntry): Promise<void> {
    const { assetKey, intent } = item;
    const signal: RemoteAssetCancelFlag = { aborted: false };
    this.running.set(assetKey, { item, signal });
    this.transfers.add(assetKey);
    try {
      const result = await downloadRemoteAsset(
        { entry, intent, network: this.network, signal },
        { transport: this.ports.transport, storage: this.ports.storage, clock: this.clock },
      );
      if (result.status === 'installed' || result.status === 'cached') {
        const { relativePath } = result;
        await this.finish(entry, relativePath, result.status === 'installed' ? result.bytes : entry.bytes);
      } else {
        // An interrupted download waits in the queue, however its last attempt ended.
        const settled = classifyRemoteAssetRound(result.status) === 'settled_on_placeholder' && !signal.aborted;
        if (settled) this.gaveUp.add(assetKey);
        this.changes.emit(assetKey);
      }
    } catch {
      this.gaveUp.add(assetKey);
      this.changes.emit(assetKey);
    }
    this.running.delete(assetKey);
    this.transfers.delete(assetKey);
    if (this.rounds.manifest.get(assetKey)?.sha256 !== entry.sha256) this.request(assetKey, intent);
    this.pump();
  }

  private async finish(entry: RemoteAssetManifestEntry, relativePath: string, bytes: number) {
    const { assetKey } = entry;
    if (sameContent(this.rounds.manifest.get(assetKey), entry)) {
      this.serve(entry, relativePath);
      // An interrupted download may have got through after all.
      this.unqueue(assetKey);
    }
    this.cache.lastUsedAtMs.set(assetKey, this.clock.now());
    this.cache.noteFile(entry, relativePath, bytes);
    this.gaveUp.delete(assetKey);
    this.changes.emit(assetKey);
    await this.cache.enforceBudget();
  }
}
