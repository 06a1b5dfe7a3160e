export const FOOTPRINT_IMAGE_VIEWER_MIN_SCALE = 1;
export const FOOTPRINT_IMAGE_VIEWER_MAX_SCALE = 4;

const SWIPE = 54;
/** A swipe goes sideways rather than up or down. */
const SIDEWAYS = 1.15;

const clamp = (value: number, min: number, max: number) => Math.min(max, Math.max(min, value));

export function normalizeFootprintImageViewerIndex(index: number, count: number): number {
  return Number.isFinite(index) ? clamp(Math.trunc(index), 0, Math.max(0, Math.trunc(count) - 1)) : 0;
}

export function clampFootprintImageViewerScale(scale: number): number {
  return Number.isFinite(scale) ? clamp(scale, FOOTPRINT_IMAGE_VIEWER_MIN_SCALE, FOOTPRINT_IMAGE_VIEWER_MAX_SCALE) : 1;
}

type Offset = { x: number; y: number; scale: number; viewportWidth: number; viewportHeight: number };

/** Lets a picture be moved only as far as it reaches beyond the window. */
export function clampFootprintImageViewerOffset({ x, y, scale, viewportWidth, viewportHeight }: Offset) {
  const beyond = (clampFootprintImageViewerScale(scale) - 1) / 2;
  const held = (value: number, size: number) => {
    const limit = Math.max(0, size) * beyond;
    // Adding 0 keeps a picture at rest from standing at -0.
    return clamp(Number.isFinite(value) ? value : 0, -limit, limit) + 0;
  };
  return { x: held(x, viewportWidth), y: held(y, viewportHeight) };
}

/** What a finished movement of one finger asks for: the next picture, the one before, or neither. */
export function footprintImageViewerPageStep(dx: number, dy: number): -1 | 0 | 1 {
  const isSwipe = Number.isFinite(dx) && Number.isFinite(dy) && Math.abs(dx) >= SWIPE;
  if (!isSwipe || Math.abs(dx) <= SIDEWAYS * Math.abs(dy)) return 0;
  return dx < 0 ? 1 : -1;
}
