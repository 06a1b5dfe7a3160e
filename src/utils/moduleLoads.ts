export type ModuleLoadTiming = { module: number; ms: number; at: number; failed: boolean };

const SLOWEST_UNREPORTED_MS = 50;
const LONGEST_MS = 60_000;
const KEPT = 16;
const timings: ModuleLoadTiming[] = [];

function record(module: number, elapsed: number, failed: boolean) {
  const ms = Math.round(elapsed);
  if (!Number.isInteger(module) || module < 0 || module > 255 || !(ms >= SLOWEST_UNREPORTED_MS)) return;
  timings.push({ module, ms: Math.min(ms, LONGEST_MS), at: Date.now(), failed });
  if (timings.length > KEPT) timings.shift();
}

/** Loads a screen's code and notes the time when it was slow enough for a user to feel. */
export async function measureModuleLoad<T>(
  module: number,
  load: () => Promise<T>,
  clock = () => performance.now(),
): Promise<T> {
  const start = clock();
  let failed = true;
  try {
    const loaded = await load();
    failed = false;
    return loaded;
  } finally {
    record(module, clock() - start, failed);
  }
}

/** The lines that the stall report of the feedback diagnostics appends. */
export function getModuleLoadTimingsText(): string {
  if (timings.length === 0) return '';
  return [
    '页面模块同步加载（序号对应本版本注册顺序，仅记录≥50ms）：',
    ...timings.map(
      ({ module, ms, at, failed }) => `${new Date(at).toISOString()} module=${module} ms=${ms} failed=${failed}`,
    ),
  ].join('\n');
}
