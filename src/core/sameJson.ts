/** The held data when the new one says the same, so that nothing is drawn again for it. */
export function sameJsonOr<T>(previous: T, next: T): T {
  if (Object.is(previous, next)) return previous;
  // A first answer has nothing to be like, and a long one takes a while to write.
  if (previous === null || previous === undefined) return next;
  try {
    return JSON.stringify(previous) === JSON.stringify(next) ? previous : next;
  } catch {
    return next;
  }
}
