import { createContext, runInContext } from 'node:vm';

// biome-ignore lint/suspicious/noExplicitAny: what crosses between the app and its phone has no types
export type Loose = any;

/** A JavaScript world with nothing of Node in it, as the phone's engine offers it to the app. */
export function createWorld(report: (error: unknown) => void) {
  const context = createContext({});
  const run = <T = Loose>(code: string): T => runInContext(code, context);
  const world = run('globalThis');
  const timers = new Set<NodeJS.Timeout>();
  let stopped = false;

  /** Calls into the app, as the phone does: what the app throws there ends up with its error handler. */
  const enter =
    (work: (...values: Loose[]) => unknown) =>
    (...values: unknown[]) => {
      if (stopped) return undefined;
      try {
        return work(...values);
      } catch (error) {
        report(error);
        return undefined;
      }
    };
  const start = (timer: NodeJS.Timeout) => {
    timers.add(timer);
    return Number(timer);
  };
  const after = (work: (...values: Loose[]) => unknown, ms = 0, ...values: unknown[]) =>
    start(setTimeout(enter(work), ms, ...values));
  const clear = (id: number | undefined) => clearTimeout(id);

  const [parse, Bytes, AppError, AppPromise] = run('[JSON.parse, Uint8Array, Error, Promise]');
  const json = (value: unknown) => (value === undefined ? undefined : parse(JSON.stringify(value)));
  const bytes = (from: Uint8Array): Uint8Array => new Bytes(from);
  const error = (cause: unknown) =>
    cause instanceof AppError ? cause : new AppError(cause instanceof Error ? cause.message : String(cause));
  /** What a native module's method answers with: later, and with values of the app's own world. */
  const answer = <T>(work: () => T | Promise<T>): Promise<T> =>
    new AppPromise((resolve: (value: T) => void, reject: (reason: unknown) => void) => {
      setImmediate(() =>
        Promise.resolve()
          .then(work)
          .then(enter(resolve), (cause) => enter(reject)(error(cause))),
      );
    });

  Object.assign(world, {
    setTimeout: after,
    clearTimeout: clear,
    setInterval: (work: () => void, ms: number) => start(setInterval(enter(work), ms)),
    clearInterval: clear,
    requestAnimationFrame: (work: (now: number) => void) => after(() => work(performance.now()), 16),
    cancelAnimationFrame: clear,
    nativePerformanceNow: () => performance.now(),
    btoa: (text: string) => btoa(text),
    atob: (text: string) => atob(text),
    encodeText: (text: string) => bytes(Buffer.from(text)),
  });
  run('globalThis.TextEncoder = class { encode(text = "") { return encodeText(String(text)); } }');
  run('delete globalThis.WebAssembly; delete globalThis.SharedArrayBuffer;');

  function stop() {
    stopped = true;
    for (const timer of timers) clearTimeout(timer);
  }
  return { world, run, enter, after, clear, json, bytes, error, answer, stop };
}

export type World = ReturnType<typeof createWorld>;
