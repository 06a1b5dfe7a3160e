/*
 * Checks which single need or activity petFlavor mentions when several could apply, including the
 * spirit limit.
 */
import { expect, test } from 'vitest';
import type { PetProfile } from '@/contracts/pet';
import { petFlavor } from './flavor';

const pet = { petName: ' ', satiety: 80, stamina: 80, spirit: 50 } as PetProfile;

test.each([
  [{}, '正安静地陪着你'],
  [{ spirit: 25 }, '提不起精神'],
  [{ spirit: 26 }, '正安静地陪着你'],
  [{ satiety: 30, stamina: 10 }, '有点饿'],
  [{ satiety: 0, isResting: true }, '在小窝里休息'],
])('what matters most is said: %o', (more, text) => {
  expect(petFlavor({ ...pet, ...more })).toMatch(new RegExp(`^珀珀.*${text}`, 'u'));
});
