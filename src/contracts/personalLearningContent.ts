const DAY_MS = 24 * 60 * 60_000;

/** Whole days until something deleted is gone for good. */
export const memoryCardTrashRemainingDays = (purgeAfter: number | null | undefined, now = Date.now()): number =>
  typeof purgeAfter === 'number' && Number.isFinite(purgeAfter)
    ? Math.max(0, Math.ceil((purgeAfter - now) / DAY_MS))
    : 0;
