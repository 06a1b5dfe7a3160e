export type GuideScrollState = {
  scrollable: boolean;
  maxOffsetY: number;
  hiddenBelow: number;
  atEnd: boolean;
  /** Whether to hint that there is more below. */
  showMoreAffordance: boolean;
};

/** Rounding of layouts leaves up to one unit that nobody needs to scroll to. */
const SLACK = 1;

const size = (value: number) => (Number.isFinite(value) ? Math.max(0, value) : 0);

/** Tells from what was measured whether a text goes on below its window. Before anything is measured it does not. */
export function guideScrollState({
  viewportHeight,
  contentHeight,
  offsetY,
}: {
  viewportHeight: number;
  contentHeight: number;
  offsetY: number;
}): GuideScrollState {
  const viewport = size(viewportHeight);
  const content = size(contentHeight);
  const overflow = viewport > 0 && content > 0 ? content - viewport : 0;
  const scrollable = overflow > SLACK;
  const maxOffsetY = scrollable ? overflow : 0;
  const hiddenBelow = maxOffsetY - Math.min(size(offsetY), maxOffsetY);
  const atEnd = hiddenBelow <= SLACK;
  return { scrollable, maxOffsetY, hiddenBelow, atEnd, showMoreAffordance: scrollable && !atEnd };
}
