/*
 * Checks the registry's real data and the two lookups that order it, by newness and by search. The
 * expected lists name real features in their exact order, so adding, renaming or dating an entry
 * can call for a change here too.
 */
import glyphs from '@react-native-vector-icons/ionicons/glyphmaps/Ionicons.json';
import { describe, expect, it } from 'vitest';
import { STACK_ROUTES, TAB_ROUTES } from '@/navigation/routes';
import {
  DEFAULT_PINNED_FEATURE_IDS,
  FEATURE_BY_ID,
  FEATURE_REGISTRY,
  literalSearchFeatures,
  recentlyIntroducedFeatures,
} from './registry';

const ids = (features: readonly { id: string }[]) => features.map(({ id }) => id);

it('leads only to places that exist, with icons that exist, under ids of its own', () => {
  const tabs: readonly string[] = TAB_ROUTES;
  const routes: readonly string[] = STACK_ROUTES;
  // Collecting the broken entries instead of asserting one by one makes a failure list their ids.
  // A study tool has only its icon checked here.
  const broken = FEATURE_REGISTRY.filter(({ destination, icon }) => {
    if (!Object.hasOwn(glyphs, icon)) return true;
    if (destination.kind === 'tab') return !tabs.includes(destination.screen);
    return destination.kind === 'screen' && !routes.includes(destination.route);
  });
  expect(ids(broken)).toEqual([]);
  // The map holds one entry per id, so a duplicate would make it smaller than the list.
  expect(FEATURE_BY_ID.size).toBe(FEATURE_REGISTRY.length);
  expect(DEFAULT_PINNED_FEATURE_IDS.filter((id) => !FEATURE_BY_ID.has(id))).toEqual([]);
  expect(FEATURE_BY_ID.get('learning-home')?.tint).toBe('rgba(47,125,97,0.12)');
});

describe('what is new', () => {
  const newest = [
    'mipo-garden',
    'clinical-proofread',
    'personality-exploration',
    'mipo-wellbeing-care',
    'personal-learning-content',
    'five-movements-six-qi',
    'communication-board',
  ];
  // 20 is more than there are dated features, 2.5 is no whole number and falls back to 6, and -3
  // is raised to 0.
  it.each([
    [undefined, 6],
    [20, 7],
    [2.5, 6],
    [-3, 0],
  ])('a limit of %s gives %i', (limit, count) => {
    expect(ids(recentlyIntroducedFeatures(undefined, limit))).toEqual(newest.slice(0, count));
  });
});

describe('literal search', () => {
  it('puts names before labels before descriptions, and keeps the order among equals', () => {
    // The spaces in the query are dropped before matching. The last three names do not contain it,
    // so a label or the description brings them in.
    expect(literalSearchFeatures(' 学 习 ').map(({ name }) => name)).toEqual([
      '学习中心',
      '学习足迹',
      '珀珀学习教练',
      '个人学习内容',
      '资料学习包',
      '单词学习',
      '中医运气学习盘',
      '用药学习卡',
      '趣味学习',
      '专注陪学',
      '疾病思维导图',
      '桌面小组件',
    ]);
  });

  it.each([
    ['背单词', 'flashcard-learning'],
    ['刷卡', 'flashcard-learning'],
    ['排版', 'document-workshop'],
    ['mbti', 'personality-exploration'],
  ])('finds %s', (query, id) => {
    expect(ids(literalSearchFeatures(query))).toEqual([id]);
  });
});
