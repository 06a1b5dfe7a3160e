/*
 * Checks the feature search, the stored hub and quick tools, and the daily discovery against the
 * real registry. Several expectations name exact ids, so edits to the registry's entries, order or
 * default pins can change them. The stored cases use account ids of their own, 'hub' and 'found',
 * and their steps build on one another, so the order of calls within a test matters.
 */
import { describe, expect, it, test } from 'vitest';
import { createSeededRandom, stableHash } from '@/core/random';
import {
  dismissHomeFeatureDiscoveryExposure,
  loadHomeFeatureDiscoveryExposureEligibility,
  recordHomeFeatureDiscoveryExposure,
  selectHomeFeatureDiscovery,
} from './discovery';
import {
  defaultHomeFeatureHubState,
  loadHomeFeatureHubState,
  normalizeHomeFeatureHubState,
  recordHomeFeatureUse,
  toggleStoredPinnedHomeFeature,
} from './hub';
import { loadQuickToolsSelectionState, resolveQuickToolFeatures, toggleStoredQuickToolSelection } from './quickTools';
import { availableFeatures, FEATURE_REGISTRY, recentlyIntroducedFeatures } from './registry';
import {
  buildFeatureFinderIdleSuggestions,
  featureFinderIdlePlaceholder,
  rankRegistryLiteralMatches,
  resolveSemanticFeatureMatches,
} from './search';

const ids = (features: readonly { id: string }[]) => features.map(({ id }) => id);

describe('search', () => {
  it.each([
    ['记账', ['bookkeeping']],
    ['学习', ['learning-home', 'footprints', 'learning-coach']],
    ['我想背单词', ['flashcard-learning', 'memory-cards']],
    ['帮我复习错题', ['wrong-book', 'personal-learning-content', 'flashcard-learning']],
    ['ＭＢＴＩ测试', ['personality-exploration']],
    ['种 树！', ['mipo-garden']],
    ['鑫', []],
    [' 。', []],
  ])('finds what %s means', (query, best) => {
    // Where nothing should be found, `best.length` is 0 and a slice of none would pass whatever
    // came back. Taking one instead makes a stray hit fail the test.
    expect(ids(rankRegistryLiteralMatches(query, FEATURE_REGISTRY)).slice(0, best.length || 1)).toEqual(best);
  });

  it('takes from a model only what exists, each once and at most three', () => {
    const match = (featureId: string, confidence: number, reason?: string) => ({ featureId, confidence, reason });
    const resolve = (...matches: ReturnType<typeof match>[]) =>
      resolveSemanticFeatureMatches(matches, FEATURE_REGISTRY);
    // Covers a repeated id, an id outside the registry and a confidence above 1. The expected
    // order has settings at 0.8 before weather at 0.9, so the matches are not sorted by
    // confidence.
    const found = resolve(
      match('settings', 0.8, `${'长'.repeat(79)}😀`),
      match('settings', 0.7),
      match('unknown', 0.9),
      match('weather', 1.2),
      match('weather', 0.9),
    );
    expect(found.map(({ feature }) => feature.id)).toEqual(['settings', 'weather']);
    // The emoji takes two UTF-16 units, which makes the reason 81 units long. The cut has to drop
    // it whole, since half a surrogate pair would be left otherwise.
    expect(found[0].reason).toBe('长'.repeat(79));
    // Four known ids go in, all at full confidence, so it is the limit that removes one.
    expect(resolve(...['chat', 'plans', 'focus', 'games'].map((id) => match(id, 1)))).toHaveLength(3);
  });

  it('suggests what is used and what is new in turn, the same for the same seed', () => {
    const recent = recentlyIntroducedFeatures(FEATURE_REGISTRY, 6);
    const trending = FEATURE_REGISTRY.slice(0, 3);
    const suggestions = buildFeatureFinderIdleSuggestions(recent, trending, 7);
    expect(suggestions).toHaveLength(8);
    // Two different sources in the first two places show that new and used features take turns.
    expect(new Set(suggestions.slice(0, 2).map(({ source }) => source)).size).toBe(2);
    expect(new Set(suggestions.map(({ feature }) => feature.id)).size).toBe(8);
    // The same seed must give the same list, or the suggestions would jump whenever they are built
    // again.
    expect(buildFeatureFinderIdleSuggestions(recent, trending, 7)).toEqual(suggestions);
    // Without trending features and with room for one, the single suggestion has to be a new one,
    // which fixes the wording of the placeholder.
    const [onlyNew] = buildFeatureFinderIdleSuggestions(recent, [], 1, 1);
    expect(featureFinderIdlePlaceholder(onlyNew)).toBe(`最近上线：${onlyNew.feature.name}`);
    // Pins the generator's first number for seed 0; another algorithm would reorder the
    // suggestions of existing seeds.
    expect(createSeededRandom(0)()).toBe(0.26642920868471265);
  });
});

describe('what an account keeps at hand', () => {
  it('reads old and broken records as well as it can', () => {
    // The later use of chat, at 8, wins over the one at 5 and brings its own count, which is
    // missing and so becomes 1. The text '9' is no number and becomes 0, which puts plans last.
    const state = normalizeHomeFeatureHubState({
      version: 7,
      pinnedIds: ['chat', 'nowhere', 'chat', 'plans'],
      recent: [
        { id: 'chat', lastUsedAt: 5, useCount: 2.7 },
        { id: 'plans', lastUsedAt: '9' },
        { id: 'chat', lastUsedAt: 8 },
      ],
    });
    expect(state).toEqual({
      version: 1,
      pinnedIds: ['chat', 'plans'],
      recent: [
        { id: 'chat', lastUsedAt: 8, useCount: 1 },
        { id: 'plans', lastUsedAt: 0, useCount: 1 },
      ],
    });
    // A missing list means the defaults, whereas an empty one is a user's choice to pin nothing
    // and must stay empty.
    expect(normalizeHomeFeatureHubState({}).pinnedIds).toHaveLength(8);
    expect(normalizeHomeFeatureHubState({ pinnedIds: [] }).pinnedIds).toEqual([]);
  });

  it('counts a feature opened twice once, and forgets the ninth', () => {
    // Eleven openings of ten features, with the position in the list as the time. Eight places
    // remain, so chat and plans, the oldest two, drop out.
    const opened = [
      'chat',
      'chat',
      'plans',
      'focus',
      'games',
      'notes',
      'weather',
      'schedule',
      'settings',
      'mipo-house',
      'collections',
    ];
    const state = opened.reduce((held, id, at) => recordHomeFeatureUse(held, id, at), defaultHomeFeatureHubState());
    expect(state.recent).toHaveLength(8);
    expect(state.recent[0].id).toBe('collections');
    expect(ids(state.recent)).not.toContain('chat');
  });

  it('loses neither of two changes at once, and begins the tools with the pins', async () => {
    // Both changes start before either is awaited. If each read the record and wrote it back on
    // its own, the later write would wipe out the earlier one.
    await Promise.all([
      toggleStoredPinnedHomeFeature('hub', 'wrong-review'),
      toggleStoredPinnedHomeFeature('hub', 'games'),
    ]);
    const { pinnedIds } = await loadHomeFeatureHubState('hub');
    expect(pinnedIds.slice(0, 2)).toEqual(['clinical-tools', 'bookkeeping']);
    expect(pinnedIds.at(-1)).toBe('games');
    const tools = await loadQuickToolsSelectionState('hub');
    // No tools have been chosen for this account yet, so the first three pins stand in.
    expect(tools.selectedIds).toEqual(['clinical-tools', 'bookkeeping', 'learning-home']);
    await toggleStoredQuickToolSelection('hub', 'bookkeeping');
    // Taking bookkeeping out first frees the place that chat then gets at the end.
    expect((await toggleStoredQuickToolSelection('hub', 'chat')).selectedIds).toEqual([
      'clinical-tools',
      'learning-home',
      'chat',
    ]);
    // The unknown id is left out and the free places are filled up to three.
    expect(ids(resolveQuickToolFeatures(['chat', 'gone']))).toEqual(['chat', 'wrong-review', 'clinical-tools']);
  });
});

test('the feature of the day is one the account does not use, shown three times with four hours between', async () => {
  const hubState = defaultHomeFeatureHubState();
  // Months count from 0, so 8 is September; nine in the morning local time keeps the moment well
  // inside its day.
  const day = (date: number) => new Date(2026, 8, date, 9).getTime();
  const choose = (now: number, state = hubState) =>
    selectHomeFeatureDiscovery({ accountId: '1001', now, features: availableFeatures(false), hubState: state })?.id;
  expect([choose(day(14)), choose(day(15))]).toEqual(['five-movements-six-qi', 'communication-board']);
  // A use on the 1st lies 13 days back on the 14th, within the 30 days, so the feature counts as
  // known and leaves the candidates.
  expect(choose(day(14), recordHomeFeatureUse(hubState, 'five-movements-six-qi', day(1)))).not.toBe(
    'five-movements-six-qi',
  );
  // Pins the hash itself, since a different one would change the daily choice for accounts.
  expect(stableHash('abc')).toBe(440920331);

  const at = { accountId: 'found', dayKey: '2026-09-14' };
  const hour = 3_600_000;
  const shown: boolean[] = [];
  // Awaited one by one, because each answer depends on the count before it. Hour 13 is three hours
  // after 10 and refused, 14 is exactly four and allowed, 18 is the third showing, and 22 fails on
  // the count alone.
  for (const now of [10, 13, 14, 18, 22])
    shown.push(await recordHomeFeatureDiscoveryExposure({ ...at, now: now * hour }));
  expect(shown).toEqual([true, false, true, true, false]);
  // A new day key makes the offer possible again after three showings; the dismissal then closes
  // that day although nothing was shown on it.
  const tomorrow = { ...at, dayKey: '2026-09-15', now: 30 * hour };
  expect(await loadHomeFeatureDiscoveryExposureEligibility(tomorrow)).toBe(true);
  await dismissHomeFeatureDiscoveryExposure(tomorrow);
  expect(await loadHomeFeatureDiscoveryExposureEligibility(tomorrow)).toBe(false);
});
