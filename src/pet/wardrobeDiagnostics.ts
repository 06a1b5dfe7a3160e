/** The names under which the wardrobe's work is timed. */
export const WARDROBE_TIMINGS = {
  merge: 'catalog-merge',
  sort: 'catalog-sort',
  list: 'list-build',
  card: 'card-build',
} as const;

/**
 * Bounds the set of mounted ids and also the reported number of skins, so neither grows with the
 * catalog.
 */
const MOST_IDS = 1000;
/**
 * Counted for each recorder; a new recorder starts again from none.
 */
const MOST_LINES = 8;

/**
 * Running figures instead of single samples, so the memory needed depends on the number of names
 * and not of calls.
 */
type Timing = { count: number; totalMs: number; maxMs: number };
type Viewport = { width: number; height: number; rowHeight: number; windowScreens: number };
export type WardrobeSnapshotPoint = 'entered' | 'sample-4s' | 'load-ready' | 'leaving';

const hundredths = (value: number) => Math.round(value * 100) / 100;

/** Measures how quickly the wardrobe loads and draws, and writes it down in a few lines of a fixed form. */
export function createWardrobeDiagnosticRecorder({ now, emit }: { now(): number; emit(line: string): void }) {
  // Both elapsedMs and firstCommitAtMs count from here, so the recorder should be created when the
  // wait to be measured begins.
  const createdAt = now();
  const timings = new Map<string, Timing>();
  const mounted = new Set<string>();
  let cardRenders = 0;
  let skinCount = 0;
  let loadAwaitMs = 0;
  let firstCommitAtMs: number | null = null;
  let renderToEffectMaxMs = 0;
  let viewport: Viewport | null = null;
  let lines = 0;

  // A time that is negative or not finite is dropped whole, since one such value would spoil the
  // total for good. Card builds also raise cardRenders, whether they come through here directly or
  // through measure.
  function record(name: string, ms: number) {
    if (!Number.isFinite(ms) || ms < 0) return;
    const timing = timings.get(name) ?? { count: 0, totalMs: 0, maxMs: 0 };
    timings.set(name, {
      count: timing.count + 1,
      totalMs: timing.totalMs + ms,
      maxMs: Math.max(timing.maxMs, ms),
    });
    if (name === WARDROBE_TIMINGS.card) cardRenders += 1;
  }

  return {
    now,
    record,
    // The finally block records the time even when the work throws, and the error still goes on to
    // the caller. Only synchronous work is covered: for a promise, the clock stops as soon as it
    // is returned, not when it settles.
    measure<T>(name: string, work: () => T): T {
      const start = now();
      try {
        return work();
      } finally {
        record(name, now() - start);
      }
    },
    // A later call replaces the earlier figures. A count of 1500 is reported as 1000.
    catalogReady(count: number, loadMs: number) {
      skinCount = Math.min(MOST_IDS, Math.max(0, Math.floor(count)));
      loadAwaitMs = Math.max(0, loadMs);
    },
    // One bad number rejects all four, and the viewport noted before stays.
    viewport(width: number, height: number, rowHeight: number, windowScreens: number) {
      if (![width, height, rowHeight, windowScreens].every((value) => Number.isFinite(value) && value > 0)) return;
      viewport = {
        width: hundredths(width),
        height: hundredths(height),
        rowHeight: hundredths(rowHeight),
        windowScreens,
      };
    },
    // renderStart must come from this recorder's own now, or the difference means nothing. Only
    // the first call sets firstCommitAtMs. A card mounted again adds no id but can still raise the
    // maximum.
    cardMounted(skinId: string, renderStart: number) {
      const at = now();
      if (mounted.size < MOST_IDS) mounted.add(skinId);
      firstCommitAtMs ??= at - createdAt;
      renderToEffectMaxMs = Math.max(renderToEffectMaxMs, at - renderStart);
    },
    // The limit is checked before the report is built, so further calls cost next to nothing.
    snapshot(point: WardrobeSnapshotPoint) {
      lines += 1;
      if (lines > MOST_LINES) return;
      const report = {
        schema: 'norvane.wardrobe-render/v1',
        point,
        elapsedMs: hundredths(now() - createdAt),
        preview: 'static-image',
        skinCount,
        cardRenders,
        uniqueCardsMounted: mounted.size,
        viewport,
        loadAwaitMs: hundredths(loadAwaitMs),
        firstCommitAtMs: firstCommitAtMs === null ? null : hundredths(firstCommitAtMs),
        renderToEffectMaxMs: hundredths(renderToEffectMaxMs),
        timings: Object.fromEntries(
          [...timings].map(([name, { count, totalMs, maxMs }]) => [
            name,
            { count, totalMs: hundredths(totalMs), maxMs: hundredths(maxMs) },
          ]),
        ),
      };
      emit(`[wardrobe-diag] ${JSON.stringify(report)}`);
    },
  };
}

export type WardrobeDiagnostics = ReturnType<typeof createWardrobeDiagnosticRecorder>;

/** Nothing is measured in the app that users get. To measure, return a recorder here. */
export const createWardrobeRenderDiagnostics = (): WardrobeDiagnostics | null => null;

/** Does the work, timed when somebody measures. */
export const timed = <T>(diagnostics: WardrobeDiagnostics | null | undefined, name: string, work: () => T): T =>
  diagnostics ? diagnostics.measure(name, work) : work();
