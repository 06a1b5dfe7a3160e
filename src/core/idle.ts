export type IdleRequest = { cancel(): void };

type IdleGlobal = {
  requestIdleCallback?: (callback: () => void, options: { timeout: number }) => number;
  cancelIdleCallback?: (handle: number) => void;
};

/** Runs the callback once at the next idle moment, at the latest after the time-out where the platform tells idle times. */
export function runWhenIdle(callback: () => void, { timeout = 1000 }: { timeout?: number } = {}): IdleRequest {
  const { requestIdleCallback, cancelIdleCallback } = globalThis as IdleGlobal;
  let done = false;
  const once = () => {
    if (done) return;
    done = true;
    callback();
  };
  if (requestIdleCallback && cancelIdleCallback) {
    const handle = requestIdleCallback(once, { timeout: Math.max(0, timeout) });
    return { cancel: () => cancelIdleCallback(handle) };
  }
  const timer = setTimeout(once, 1);
  return { cancel: () => clearTimeout(timer) };
}

export function waitForIdle(options?: { timeout?: number }): Promise<void> {
  return new Promise((resolve) => {
    runWhenIdle(resolve, options);
  });
}
