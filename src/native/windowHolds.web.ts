/*
 * Marks work in progress with the browser's Web Locks, which all windows of one origin share.
 */
import type { WindowHolds } from './windowHolds.types';

/** Missing on pages that did not come over a safe connection. */
const locks = () => globalThis.navigator?.locks as LockManager | undefined;

export const windowHolds: WindowHolds = {
  hold(name) {
    let release = () => {};
    const released = new Promise<void>((resolve) => {
      release = resolve;
    });
    // The lock lasts until the promise resolves; shared mode lets several windows hold one name.
    void locks()?.request(name, { mode: 'shared' }, () => released);
    return release;
  },
  async names() {
    const { held = [], pending = [] } = (await locks()?.query()) ?? {};
    return new Set([...held, ...pending].flatMap(({ name }) => name ?? []));
  },
};
