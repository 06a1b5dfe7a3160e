import { createStore, useStore } from '@/core/signals';

export const FOOTPRINT_HERO_BASE_HEIGHT = 250;
export const FOOTPRINT_CHROME_TRANSITION_DISTANCE = 48;
export const FOOTPRINT_CHROME_COLLAPSE_OFFSET = 226;

/** Whether the journal is scrolled so far that its header is a plain bar; the status bar follows it. */
const collapsed = createStore(false);

export function shouldCollapseFootprintChrome(offset: number): boolean {
  return Number.isFinite(offset) && offset >= FOOTPRINT_CHROME_COLLAPSE_OFFSET;
}

export const setFootprintChromeCollapsed = (value: boolean) => collapsed.set(value);
export const getFootprintChromeCollapsedSnapshot = () => collapsed.get();
export const subscribeFootprintChromeCollapsed = collapsed.subscribe;
export const useFootprintChromeCollapsed = () => useStore(collapsed);
