import 'fake-indexeddb/auto';
import { configure } from '@testing-library/react';

// A busy machine needs more than the usual second. Only a test that fails waits this long.
configure({ asyncUtilTimeout: 10_000 });

class NoResizeObserver {
  observe() {}
  unobserve() {}
  disconnect() {}
}
globalThis.ResizeObserver ??= NoResizeObserver;
