import { expect, it } from 'vitest';
import { sameJsonOr } from './sameJson';

it('keeps held data that says the same', () => {
  const held = [{ a: 1 }];
  expect(sameJsonOr(held, [{ a: 1 }])).toBe(held);
  expect(sameJsonOr(held, [{ a: 2 }])).not.toBe(held);
});
