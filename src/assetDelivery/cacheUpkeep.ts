import { createKeyedQueue } from '@/core/queue';
import type { KnownAssets } from './assetFiles';
import {
  planManualRemoteAssetClear,
  planRemoteAssetEviction,
  type RemoteAssetCacheEntry,
  type RemoteAssetCacheSummary,
  summarizeRemoteAssetCache,
} from './cachePolicies';
import type { RemoteAssetStorage } from './downloadRemoteAsset';
import type { RemoteAssetManifestEntry } from './manifest';
import { remoteAssetShaPrefix } from './paths';

type Ports = {
  storage: RemoteAssetStorage;
  exists(relativePath: string): boolean;
  scanCache(known: KnownAssets): RemoteAssetCacheEntry[];
  manifest(): ReadonlyMap<string, RemoteAssetManifestEntry>;
};

/** Knows which files may be served and keeps the folder within its budget. */
export class CacheUpkeep {
  /** Relative paths by asset key: files whose content was verified in this run. */
  installed = new Map<string, string>();
  readonly lastUsedAtMs = new Map<string, number>();
  /** Never removed. A pin holds until the process ends. */
  readonly pinned = new Set<string>();

  private readonly ports: Ports;
  private readonly inOrder = createKeyedQueue();
  /** The last scan by relative path, kept up to date; null when the folder has to be looked at again. */
  private snapshot: Map<string, RemoteAssetCacheEntry> | null = null;

  constructor(ports: Ports) {
    this.ports = ports;
  }

  forgetSnapshot() {
    this.snapshot = null;
  }

  noteFile(entry: RemoteAssetManifestEntry, relativePath: string, bytes: number) {
    const { assetKey, groupId, sha256 } = entry;
    this.snapshot?.set(relativePath, {
      assetKey,
      groupId,
      relativePath,
      bytes,
      lastUsedAtMs: this.lastUsedAtMs.get(assetKey) ?? 0,
      current: this.ports.manifest().get(assetKey)?.sha256 === sha256,
    });
  }

  /** Removes a file whose content is wrong. Fails when it cannot be removed. */
  discardFile(relativePath: string, stillWanted: () => boolean): Promise<void> {
    return this.maintain(async () => {
      if (!stillWanted()) return;
      await this.ports.storage.removeInstalled(relativePath);
      if (this.ports.exists(relativePath)) throw new Error('Cache removal incomplete');
      this.snapshot?.delete(relativePath);
    });
  }

  async enforceBudget(): Promise<void> {
    await this.maintain(async () => {
      const entries = this.snapshot ? this.held() : this.scan();
      await this.removeAll(planRemoteAssetEviction({ entries, pinnedKeys: this.pinned }).evict);
    }).catch(() => {});
  }

  /** Removes all that may go and answers the bytes that this freed. */
  clear(): Promise<number> {
    return this.maintain(() =>
      this.removeAll(planManualRemoteAssetClear({ entries: this.scan(), pinnedKeys: this.pinned }).evict),
    );
  }

  summary(): RemoteAssetCacheSummary {
    let entries: RemoteAssetCacheEntry[];
    try {
      entries = this.scan();
    } catch {
      entries = this.held();
    }
    return summarizeRemoteAssetCache({ entries, pinnedKeys: this.pinned });
  }

  /** Removals happen one at a time, in the order in which they were asked for. */
  private maintain<T>(task: () => Promise<T>): Promise<T> {
    return this.inOrder('cache', task);
  }

  private async removeAll(entries: readonly RemoteAssetCacheEntry[]): Promise<number> {
    let freed = 0;
    for (const entry of entries) if (await this.remove(entry)) freed += entry.bytes;
    return freed;
  }

  private async remove({ assetKey, relativePath }: RemoteAssetCacheEntry): Promise<boolean> {
    // The pet may have put it on since the plan was made.
    if (this.pinned.has(assetKey)) return false;
    try {
      await this.ports.storage.removeInstalled(relativePath);
    } catch {
      return false;
    }
    if (this.ports.exists(relativePath)) return false;
    this.snapshot?.delete(relativePath);
    // A newer version of the key stays served.
    if (this.installed.get(assetKey) === relativePath) this.installed.delete(assetKey);
    return true;
  }

  private scan(): RemoteAssetCacheEntry[] {
    const currentShaPrefixes = new Map(
      [...this.ports.manifest()].map(([key, { sha256 }]) => [key, remoteAssetShaPrefix(sha256)]),
    );
    const found = this.ports.scanCache({ currentShaPrefixes, lastUsedAtMs: this.lastUsedAtMs });
    this.snapshot = new Map(found.map((entry) => [entry.relativePath, entry]));
    return this.held();
  }

  private held(): RemoteAssetCacheEntry[] {
    return [...(this.snapshot?.values() ?? [])].map((entry) => ({
      ...entry,
      lastUsedAtMs: this.lastUsedAtMs.get(entry.assetKey) ?? entry.lastUsedAtMs,
    }));
  }
}
