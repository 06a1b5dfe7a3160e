/** The held data when the new one says the same, so that nothing is drawn again for it. */
export function sameJsonOr<T>(previous: T, next: T): T {
  if (Object.is(previous, next)) return previous;
  try {
    return JSON.stringify(previous) === JSON.stringify(next) ? previous : next;
  } catch {
    return next;
  }
}
