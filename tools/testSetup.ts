import 'fake-indexeddb/auto';
import { cleanup } from '@testing-library/react';
import { afterEach, vi } from 'vitest';
import { finishAppAlert, getAppAlert } from '../src/components/ui/alertQueue';
import './testWaits';

// Test files share a process, so each test leaves it as it was.
afterEach(() => {
  cleanup();
  // An alert that nobody answered would cover the next test's page.
  for (let alert = getAppAlert(); alert; alert = getAppAlert()) finishAppAlert(alert, undefined, false);
  vi.useRealTimers();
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
