/*
 * Checks the rules behind dialogs, pickers, times and days as plain functions, without drawing
 * anything. Each test feeds in small values and compares whole results, so a change in order or in
 * a limit shows up at once.
 */
import { describe, expect, it } from 'vitest';
import { dayText, shiftMonth, weeksOf } from './calendarDays';
import { type AppDialogAction, arrangeDialog, dismissalOf } from './dialogModel';
import { filterPickerOptions, pickerColumns, pickerLines } from './pickerOptions';
import { fieldsFromTime, stepField, timeFromFields, typedDigits } from './timeOfDay';

describe('dialogs', () => {
  const cancel: AppDialogAction = { label: '取消', cancel: true };
  const remove: AppDialogAction = { label: '删除' };
  // Flattens an arrangement into one list: first whether it is stacked, then the labels as drawn.
  const order = (actions: AppDialogAction[], fontScale = 1) => {
    const { stacked, ordered } = arrangeDialog({ actions }, fontScale);
    return [stacked, ...ordered.map(({ label }) => label)];
  };

  it('puts short answers side by side and the way out where the thumb expects it', () => {
    expect(order([remove, cancel])).toEqual([false, '取消', '删除']);
    expect(order([remove, cancel], 1.3)).toEqual([true, '删除', '取消']);
    // Each label has 7 characters, and 14 together is over the 12 that fit in one row, so two
    // actions are stacked even at normal text size.
    expect(order([{ label: '保存并退出练习' }, { label: '不保存直接退出' }])[0]).toBe(true);
  });

  it('knows what leaving means', () => {
    expect(dismissalOf({ actions: [remove, cancel] })).toBe(cancel);
    expect(dismissalOf({ actions: [remove] })).toBeNull();
    // `cancelable: true` closes without choosing, even though a cancel action is there to be
    // chosen.
    expect(dismissalOf({ actions: [cancel], cancelable: true })).toBeNull();
    expect(dismissalOf({ actions: [cancel], cancelable: false })).toBeUndefined();
  });
});

describe('pickers', () => {
  const options = [
    { key: 'a', label: '内科学', sub: '临床 / 心血管' },
    { key: 'b', label: '外科学' },
    { key: 'c', label: 'ECG 心电图' },
  ];
  const keys = (query: string, selected = 'c') => filterPickerOptions(options, query, selected).map(({ key }) => key);

  // Without a query the selected `c` leads; with one the given order holds. Every word must be
  // found, in label or `sub` and in any order, and full-width letters match plain ones.
  it.each([
    ['', ['c', 'a', 'b']],
    ['  心 ', ['a', 'c']],
    ['ＥＣＧ 心', ['c']],
    ['心 临床', ['a']],
  ])('searches for %j', (query, found) => {
    expect(keys(query)).toEqual(found);
  });

  it('keeps groups together and in order, each line of a grid within one of them', () => {
    const grouped = [
      { key: 'a', label: '内科', group: '临床' },
      { key: 'b', label: '生理', group: '基础' },
      { key: 'c', label: '外科', group: '临床' },
      { key: 'd', label: '儿科', group: '临床' },
    ];
    // `d` is selected but stays in its place here. It also stands alone on its line, because `b`
    // belongs to the next group.
    const lines = pickerLines(filterPickerOptions(grouped, '', 'd'), 2);
    expect(lines.map((line) => (typeof line === 'string' ? line : line.map(({ key }) => key).join('')))).toEqual([
      '临床',
      'ac',
      'd',
      '基础',
      'b',
    ]);
  });

  it('gives narrow windows and large texts one column', () => {
    expect([pickerColumns(359, 1), pickerColumns(360, 1.3), pickerColumns(400, 1.31)]).toEqual([1, 2, 1]);
  });
});

describe('times', () => {
  it('reads, pads and steps round the clock', () => {
    // `7:30` lacks its leading zero and is not read as a time, so the fallback of 22:00 comes
    // back.
    expect([fieldsFromTime('7:30'), fieldsFromTime('09:05')]).toEqual([
      ['22', '00'],
      ['09', '05'],
    ]);
    expect([timeFromFields('7', '5'), timeFromFields('24', '0'), timeFromFields('', '0')]).toEqual([
      '07:05',
      null,
      null,
    ]);
    // An empty field and the impossible 99 both step as if from 0: one back gives 59, one on gives
    // 01.
    expect([stepField('23', 1, 24), stepField('', -1, 60), stepField('99', 1, 60)]).toEqual(['00', '59', '01']);
    expect(typedDigits('1a2b3')).toBe('12');
  });
});

describe('days', () => {
  it('lays out months in weeks from Monday, and turns them over the year', () => {
    // Counts the real days in each week and leaves out the blanks: February 2024 starts on a
    // Thursday, so its first week holds 4.
    const shape = (month: string) => weeksOf(month).map((week) => week.filter(Boolean).length);
    expect([shape('2024-02'), shape('2026-02'), shape('2027-02')]).toEqual([
      [4, 7, 7, 7, 4],
      [1, 7, 7, 7, 6],
      [7, 7, 7, 7],
    ]);
    // Fifteen months back from March 2026 crosses two year ends and lands in December 2024.
    expect([shiftMonth('2026-12', 1), shiftMonth('2026-01', -1), shiftMonth('2026-03', -15)]).toEqual([
      '2027-01',
      '2025-12',
      '2024-12',
    ]);
    expect(dayText('2026-09-27')).toBe('2026年9月27日，星期日');
  });
});
