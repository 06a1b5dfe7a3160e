/*
 * Pins down when a leading letter is a label to remove and when it belongs to the option's own
 * text, for whole lists and for one option.
 */
import { expect, it } from 'vitest';
import { optionLabel, optionTextsWithoutLabels, stripOptionPrefix } from './optionLabels';

it.each([
  [
    ['A. Aspirin', 'B. Heparin', 'C. Warfarin'],
    ['Aspirin', 'Heparin', 'Warfarin'],
  ],
  [['A. Aspirin', 'B. Heparin', 'D. Warfarin'], null],
  [['E. coli', 'S. aureus'], null],
  [
    ['A、阿司匹林', ' B、肝素 '],
    ['阿司匹林', '肝素'],
  ],
  [
    ['Ａ．甲', 'Ｂ．乙'],
    ['甲', '乙'],
  ],
  [
    ['b) x', 'a) y'],
    ['x', 'y'],
  ],
  [['A.', 'B. Heparin', 'K. x'], null],
])('reads %j without the letters that are labels', (options, expected) => {
  // Null in the table means that the list must come back as it was given.
  expect(optionTextsWithoutLabels(options)).toEqual(expected ?? options);
});

it('judges an option beside the others of its question', () => {
  const options = ['A. Aspirin', 'B. Heparin'];
  expect(stripOptionPrefix('B. Heparin', options)).toBe('Heparin');
  expect(stripOptionPrefix('B. Heparin')).toBe('B. Heparin');
  // This text is not in the list, so it is judged alone; the separator 、 marks a label even then.
  expect(stripOptionPrefix('C、肝素', options)).toBe('肝素');
  expect([4, 5].map(optionLabel)).toEqual(['E', '6']);
});
