/*
 * Runs the installer on plain objects that stand for the global one: with a source, with half of
 * one and with none.
 */
import { expect, it } from 'vitest';
import { installSecureRandomValues } from './secureRandom';

const fill = (array: Uint8Array) => array.fill(7);

it('adds a secure random source only where one is missing', () => {
  const own = { getRandomValues: () => 0 };
  expect(installSecureRandomValues({ crypto: own }, fill)).toBe(false);

  // An existing `crypto` object must be completed in place, not replaced, or its other members
  // would be lost.
  const half = {};
  const target: { crypto?: { getRandomValues?: unknown } } = { crypto: half };
  expect(installSecureRandomValues(target, fill)).toBe(true);
  expect(target.crypto).toBe(half);
  expect(target.crypto?.getRandomValues).toBe(fill);

  const bare: typeof target = {};
  expect(installSecureRandomValues(bare, fill)).toBe(true);
  expect(bare.crypto?.getRandomValues).toBe(fill);
  // The added property is not enumerable, so listing the keys does not show it.
  expect(Object.keys(bare)).toEqual([]);
  expect(installSecureRandomValues(bare, fill)).toBe(false);
});
