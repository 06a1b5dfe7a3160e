import 'fake-indexeddb/auto';
import { configure, getConfig } from '@testing-library/react';
import { vi } from 'vitest';

// React tells a button that it may be pressed again a moment after drawing it so: quicker than any finger, but not
// than a test on a busy machine. What a test has waited for is therefore handed over a moment later.
const { asyncWrapper } = getConfig();
const { setImmediate: soon } = globalThis;

configure({
  // A busy machine needs more than the usual second. Only a test that fails waits this long.
  asyncUtilTimeout: 10_000,
  asyncWrapper: (wait) =>
    asyncWrapper(async () => {
      const found = await wait();
      await new Promise((resolve) => soon(resolve));
      return found;
    }),
});

class NoResizeObserver {
  observe() {}
  unobserve() {}
  disconnect() {}
}
globalThis.ResizeObserver ??= NoResizeObserver;

// Nothing has a size here, and a list draws only the rows that its window has room for.
vi.mock('../node_modules/@shopify/flash-list/src/recyclerview/utils/measureLayout.web', async (original) => {
  const size = (width: number, height: number) => () => ({ x: 0, y: 0, width, height });
  return {
    ...(await original<object>()),
    measureParentSize: size(390, 844),
    measureFirstChildLayout: size(390, 844),
    measureItemLayout: size(390, 60),
  };
});
