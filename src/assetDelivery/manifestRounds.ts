import { indexRemoteAssetManifest, parseRemoteAssetManifest, type RemoteAssetManifestEntry } from './manifest';
import type { RemoteAssetManifestStore } from './manifestStore';

/** Brings the raw document that the server published. */
export type RemoteAssetManifestLoader = () => Promise<unknown>;

const REFRESH_ON_DEMAND_AFTER_MS = 10_000;

type Ports = {
  store?: RemoteAssetManifestStore;
  now(): number;
  /** Another manifest is in force. */
  adopted(): void;
  /** Whoever waited for the manifest can be answered. */
  settled(): void;
};

/**
 * Owns the manifest. Two sources bring one, side by side: the server and what the last run kept. A round ends when the
 * app knows as much as it will for now; the server's word always wins.
 */
export class ManifestRounds {
  loader: RemoteAssetManifestLoader | null = null;
  /** Each manifest brings new entry records: work goes on only while its entry is still the one in here. */
  manifest: ReadonlyMap<string, RemoteAssetManifestEntry> = new Map();
  hasSettled = false;

  private readonly ports: Ports;
  /** 0 while no manifest was ever adopted. */
  private loadedAtMs = 0;
  private requestedAtMs = 0;
  private fetching = false;
  private restoring = false;
  private networkAccepted = false;

  constructor(ports: Ports) {
    this.ports = ports;
  }

  open() {
    void this.restore();
    void this.refresh();
  }

  /** Asks the server. A call during a fetch returns at once. */
  async refresh(): Promise<void> {
    if (this.fetching || !this.loader) return;
    this.fetching = true;
    this.requestedAtMs = this.ports.now();
    try {
      const reading = parseRemoteAssetManifest(await this.loader());
      if (reading.ok) {
        this.networkAccepted = true;
        this.adopt(reading.manifest.entries, this.ports.now());
        this.ports.store?.save(reading.manifest.entries, this.loadedAtMs).catch(() => {});
      }
    } catch {
      // The manifest in force stays.
    }
    this.fetching = false;
    this.settle();
  }

  /** Fetches a manifest that is still missing, but not again and again. Whether a new round has begun. */
  refreshOnDemand(): boolean {
    const missing = this.loadedAtMs === 0 && this.manifest.size === 0;
    const due = this.ports.now() - this.requestedAtMs >= REFRESH_ON_DEMAND_AFTER_MS;
    if (!missing || !due || !this.loader || this.fetching) return false;
    this.hasSettled = false;
    void this.refresh();
    return true;
  }

  private async restore(): Promise<void> {
    const { store } = this.ports;
    if (!store) return;
    this.restoring = true;
    try {
      const snapshot = await store.load();
      const reading = parseRemoteAssetManifest(snapshot);
      if (snapshot && !this.networkAccepted && reading.ok && reading.issues.length === 0) {
        this.adopt(reading.manifest.entries, snapshot.fetchedAt);
      }
    } catch {
      // The server's answer is waited for.
    }
    this.restoring = false;
    if (this.manifest.size > 0 || !this.fetching) this.settle();
  }

  private adopt(entries: readonly RemoteAssetManifestEntry[], loadedAtMs: number) {
    this.manifest = indexRemoteAssetManifest({ entries });
    this.loadedAtMs = loadedAtMs;
    this.ports.adopted();
  }

  private settle() {
    // A fetch that failed early leaves the last word to the manifest of the last run.
    if (this.restoring && !this.networkAccepted) return;
    this.hasSettled = true;
    this.ports.settled();
  }
}
