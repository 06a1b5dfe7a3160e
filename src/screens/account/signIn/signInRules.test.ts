import { expect, test } from 'vitest';
import { normalizeMainlandPhoneInput } from '@/contracts/mainlandPhone';
import { EMPTY_FORM } from './signInForm';
import { checkedCodeRegistration } from './signInRules';
import { welcomeArtHeight } from './welcomeArtHeight';

test.each([
  ['+86 138-1234 5678', '13812345678'],
  ['0086（138）12345678', '13812345678'],
  ['＋８６１３８１２３４５６７８', '13812345678'],
  ['8613812345678', null],
  ['1381234567', null],
  ['12812345678', null],
  ['13812345678x', null],
])('phone number %s', (typed, digits) => {
  expect(normalizeMainlandPhoneInput(typed)).toBe(digits);
});

test('the month of birth counts as not reached yet', () => {
  const march = new Date(2026, 2, 31);
  const born = (birthYear: number, birthMonth: number) => ({
    ...EMPTY_FORM,
    nickname: '小雨',
    agreedToTerms: true,
    adult: true,
    birthYear,
    birthMonth,
  });
  expect(() => checkedCodeRegistration(born(2008, 3), march)).toThrow('年满 18 周岁');
  expect(checkedCodeRegistration(born(2008, 2), march)).toMatchObject({ birthYear: 2008, birthMonth: 2 });
  expect(checkedCodeRegistration(born(2008, 3), new Date(2026, 3, 1))).toMatchObject({ birthMonth: 3 });
});

test.each([
  [{ width: 360, height: 800, fontScale: 1 }, 200],
  [{ width: 600, height: 800, fontScale: 1 }, 232],
  [{ width: 600, height: 800, fontScale: 1.5 }, 184],
  [{ width: 900, height: 1200, fontScale: 1 }, 260],
])('the welcome leaves room for the fields: %o', (window, height) => {
  expect(welcomeArtHeight(window)).toBeCloseTo(height);
});
