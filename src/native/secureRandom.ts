type RandomSource = { getRandomValues?: unknown };

/**
 * Gives the process `crypto.getRandomValues` where the platform has none, so that libraries find it in its usual place.
 * Tells whether it had to.
 */
export function installSecureRandomValues(
  target: { crypto?: RandomSource },
  getRandomValues: (array: Uint8Array) => Uint8Array,
): boolean {
  if (typeof target.crypto?.getRandomValues === 'function') return false;
  const source = target.crypto ?? {};
  const property = { enumerable: false, configurable: true };
  Object.defineProperty(source, 'getRandomValues', { ...property, writable: false, value: getRandomValues });
  if (!target.crypto) Object.defineProperty(target, 'crypto', { ...property, writable: true, value: source });
  return true;
}
