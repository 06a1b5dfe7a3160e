import { expect, it } from 'vitest';
import { createMemoryStore } from '@/core/storage';
import { createLocalPrefs, PLAN_QUICK_CARDS_KEY, SCHEDULE_CARDS_KEY } from './localPrefs';
import { noticeBodyOverflows, noticeHasMoreBelow } from './noticeScroll';
import { rememberedQuickCards, togglePlanQuickCard } from './quickCards';

it('has the settings of the phone at hand once they were read, and new ones at once', async () => {
  const store = createMemoryStore({ a: '1' });
  const { warmLocalPrefs, peekLocalPref, setLocalPref } = createLocalPrefs(store);
  // Before the first reading a stored value looks like one that was never set.
  expect(peekLocalPref('a')).toBeNull();
  await warmLocalPrefs(['a', 'b']);
  setLocalPref('b', '2');
  expect([peekLocalPref('a'), peekLocalPref('b')]).toEqual(['1', '2']);
  expect(await store.get('b')).toBe('2');

  // A store that cannot be read must not hold up the start, so the reading still resolves.
  const broken = createLocalPrefs({ getMany: () => Promise.reject(new Error('no store')), set: store.set });
  await expect(broken.warmLocalPrefs()).resolves.toBeUndefined();
});

// Unknown and repeated keys go before the list is cut to two. Text that is no list gives the
// default pair, while an empty list stays empty.
it.each([
  [{ [PLAN_QUICK_CARDS_KEY]: '["shift","shift","x","course","schedule"]' }, ['shift', 'course']],
  [{ [PLAN_QUICK_CARDS_KEY]: '[]' }, []],
  [{ [PLAN_QUICK_CARDS_KEY]: '{}' }, ['course', 'shift']],
  [{ [PLAN_QUICK_CARDS_KEY]: '[' }, ['course', 'shift']],
  [{ [SCHEDULE_CARDS_KEY]: '{"course":false}' }, ['shift']],
  [{}, ['course', 'shift']],
])('remembers the quick cards of %j', (stored: Record<string, string>, cards) => {
  expect(rememberedQuickCards((key) => stored[key] ?? null)).toEqual(cards);
});

it('keeps the two quick cards that were chosen last', () => {
  expect(togglePlanQuickCard(['course', 'shift'], 'countdown')).toEqual(['shift', 'countdown']);
  expect(togglePlanQuickCard(['course', 'shift'], 'course')).toEqual(['shift']);
  expect(togglePlanQuickCard(['course'], 'x')).toEqual(['course']);
});

// The viewport is 100 high and a rest of 4 still counts as nothing: 300 - (196 + 100) = 4 hides
// the hint, 195 leaves 5 and shows it.
it.each([
  [104, 0, false, false],
  [105, 0, true, true],
  [300, 195, true, true],
  [300, 196, true, false],
  [0, 0, false, false],
])('of a notice %i high, %i is scrolled away', (contentHeight, offsetY, overflows, moreBelow) => {
  const metrics = { contentHeight, viewportHeight: 100, offsetY };
  expect([noticeBodyOverflows(metrics), noticeHasMoreBelow(metrics)]).toEqual([overflows, moreBelow]);
});
