export const SKIN_ROW_GAP = 12;

/** Picture, margins and borders of a card, which do not grow with the texts. */
const FIXED_HEIGHT = 138;

/** Cards have a height that is known without measuring them. */
export function skinCardHeight(fontScale: number): number {
  const scale = Number.isFinite(fontScale) ? Math.min(1.5, Math.max(1, fontScale)) : 1;
  return Math.round(FIXED_HEIGHT + 100 * scale);
}

export const makeSkinRowLayout =
  (rowStride: number, headerHeight = 0) =>
  (index: number) => ({ length: rowStride, offset: headerHeight + rowStride * index, index });
