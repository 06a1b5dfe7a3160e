/**
 * Computes the dock's height and the space to reserve below content: a phone with an inset of 34
 * gets 100 and 108.
 */
const BOTTOM_GAP = 8;

export type DockGeometry = { height: number; bottomGap: number; reservedBottom: number };

export function resolveDockGeometry({
  isTablet,
  bottomInset,
}: {
  isTablet: boolean;
  bottomInset: number;
}): DockGeometry {
  // A negative or non-finite inset counts as 0.
  const inset = Number.isFinite(bottomInset) ? Math.max(0, bottomInset) : 0;
  const height = (isTablet ? 76 : 66) + inset;
  return { height, bottomGap: BOTTOM_GAP, reservedBottom: height + BOTTOM_GAP };
}
