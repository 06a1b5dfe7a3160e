/*
 * Ranks features against a typed sentence, accepts a model's answer in place of that ranking, and
 * picks suggestions for an empty search field. Literal ranking normalizes both sides, tries a
 * ladder of exact rules and only then measures how much the texts share. The semantic path trusts
 * the order of the matches it is given and merely filters them. Suggestions depend on their lists,
 * limit and seed alone, so the same input gives the same row.
 */
import { shuffled } from '@/core/lists';
import { createSeededRandom } from '@/core/random';
import { takeUnits } from '@/core/text';
import { type FeatureRegistryEntry, featureNavigationLabels } from './registry';

/* Finds features by what people call them. The server ranks with the same rules when no model can read the sentence. */

export const MAX_FEATURE_FINDER_RESULTS = 3;
const LONGEST_REASON = 80;

export type FeatureFinderResult = { feature: FeatureRegistryEntry; reason?: string };
export type FeatureFinderIdleSuggestion = { feature: FeatureRegistryEntry; source: 'trending' | 'recent' };
export type SemanticFeatureMatch = { featureId: string; confidence: number; reason?: string };

/**
 * NFKC folds full-width forms, so 'ＭＢＴＩ' and 'mbti' become equal. Everything but letters and
 * digits goes, which leaves a query of mere punctuation empty.
 */
const normalized = (text: string) =>
  text
    .normalize('NFKC')
    .toLocaleLowerCase('zh-CN')
    .replace(/[^\p{L}\p{N}]/gu, '');

/** The longest stretch that stands in both texts. */
function longestSharedRun(a: string, b: string): number {
  let longest = 0;
  // Each cell holds the length of the run that ends at that pair of units, one more than the cell
  // diagonally above. The spare column at the front stays 0, so a run can start at the first unit.
  // For 'abcd' and 'xbcy', b gives 1 and c gives 2, so the result is 2.
  let above = new Uint16Array(b.length + 1);
  for (const unit of a.split('')) {
    const row = new Uint16Array(b.length + 1);
    for (let at = 0; at < b.length; at++) {
      if (b[at] !== unit) continue;
      row[at + 1] = above[at] + 1;
      longest = Math.max(longest, row[at + 1]);
    }
    above = row;
  }
  return longest;
}

const sharedCharacterCount = (a: string, b: string) =>
  [...new Set(a)].filter((character) => b.includes(character)).length;

/** The lower, the better; undefined for no match at all. */
function rankOf(feature: FeatureRegistryEntry, query: string): number | undefined {
  const name = normalized(feature.name);
  const description = normalized(feature.description);
  // A label that normalizes to nothing has to go: every query contains the empty text, so it would
  // match them all.
  const labels = featureNavigationLabels(feature).map(normalized).filter(Boolean);
  const longestLabel = Math.max(0, ...labels.map(({ length }) => length));
  // The first rule that holds decides, so the order matters as well as the numbers. A query of 2
  // units that begins a name ranks 98. Where the query contains the name, a longer name wins: one
  // of 4 units ranks 296.
  const rules: [boolean, number][] = [
    [name === query, 0],
    [labels.includes(query), 50],
    [name.startsWith(query), 100 - query.length],
    [labels.some((label) => label.startsWith(query)), 150 - query.length],
    [name.includes(query), 200 - query.length],
    [labels.some((label) => label.includes(query)), 250 - query.length],
    [name !== '' && query.includes(name), 300 - name.length],
    [labels.some((label) => query.includes(label)), 350 - longestLabel],
    [description.includes(query), 400 - query.length],
  ];
  const literal = rules.find(([holds]) => holds);
  if (literal) return literal[1];

  const runs = {
    name: longestSharedRun(query, name),
    description: longestSharedRun(query, description),
    label: Math.max(0, ...labels.map((label) => longestSharedRun(query, label))),
  };
  // A single character in common is too little; at least one text must share two units in a row
  // with the query.
  if (Math.max(runs.name, runs.description, runs.label) < 2) return undefined;
  const sharedWithLabels = Math.max(0, ...labels.map((label) => sharedCharacterCount(query, label)));
  // Runs weigh more than scattered characters, and the name more than labels or description. '学单词'
  // against the name '单词学习' has a run of 2 and 3 shared characters: 36 + 9 = 45, a rank of 955 if
  // nothing else is shared.
  const closeness =
    18 * runs.name +
    12 * runs.description +
    16 * runs.label +
    3 * sharedCharacterCount(query, name) +
    sharedCharacterCount(query, description) +
    2 * sharedWithLabels;
  return 1000 - closeness;
}

/** What answers the query by its words, best first: by name, by other names, then by what they have in common. */
export function rankRegistryLiteralMatches(
  query: string,
  features: readonly FeatureRegistryEntry[],
): FeatureRegistryEntry[] {
  const wanted = normalized(query);
  // Unlike literalSearchFeatures, an empty query finds nothing here.
  if (wanted === '') return [];
  return features
    .flatMap((feature) => {
      const rank = rankOf(feature, wanted);
      return rank === undefined ? [] : [{ feature, rank }];
    })
    .sort((a, b) => a.rank - b.rank)
    .map(({ feature }) => feature);
}

/** The features that a model has named, each once and only those that are offered. */
export function resolveSemanticFeatureMatches(
  matches: readonly SemanticFeatureMatch[],
  features: readonly FeatureRegistryEntry[],
): FeatureFinderResult[] {
  const results = new Map<string, FeatureFinderResult>();
  for (const { featureId, confidence, reason } of matches) {
    if (results.size === MAX_FEATURE_FINDER_RESULTS) break;
    const feature = features.find(({ id }) => id === featureId);
    // Written as a negated range so that NaN is refused too. Confidence only admits a match, it
    // does not sort; skipped matches do not count towards the three.
    if (!feature || results.has(featureId) || !(confidence >= 0 && confidence <= 1)) continue;
    results.set(featureId, { feature, reason: takeUnits((reason ?? '').trim(), LONGEST_REASON) });
  }
  return [...results.values()];
}

const DEFAULT_SUGGESTIONS = 8;
const MOST_SUGGESTIONS = 12;

/** Features to look at while nothing is searched for: those that others open and those that are new, in turn. */
export function buildFeatureFinderIdleSuggestions(
  recentFeatures: readonly FeatureRegistryEntry[],
  trendingFeatures: readonly FeatureRegistryEntry[],
  seed: number,
  limit = DEFAULT_SUGGESTIONS,
): FeatureFinderIdleSuggestion[] {
  const most = Number.isSafeInteger(limit) ? Math.min(MOST_SUGGESTIONS, Math.max(0, limit)) : DEFAULT_SUGGESTIONS;
  // Both shuffles and the later choice of the leading list draw from this one generator, so
  // changing the order of those steps changes the row that a given seed yields.
  const random = createSeededRandom(Number.isFinite(seed) ? seed : 0);
  const trending = shuffled([...new Set(trendingFeatures)], random);
  const recent = shuffled(
    [...new Set(recentFeatures)].filter((feature) => !trendingFeatures.includes(feature)),
    random,
  );
  const lists: FeatureFinderIdleSuggestion[][] = [
    trending.map((feature) => ({ feature, source: 'trending' })),
    recent.map((feature) => ({ feature, source: 'recent' })),
  ];
  if (random() >= 0.5) lists.reverse();
  const [first, second] = lists;
  // Pairs the lists by position; the shorter one leaves undefined, which is filtered out below.
  // Trending A, B, C and recent X give A, X, B, C when trending leads.
  const inTurn = Array.from({ length: Math.max(first.length, second.length) }, (_, index) => [
    first[index],
    second[index],
  ]);
  return inTurn
    .flat()
    .filter((suggestion) => suggestion !== undefined)
    .slice(0, most);
}

export function featureFinderIdlePlaceholder(suggestion?: FeatureFinderIdleSuggestion | null): string {
  if (!suggestion) return '问珀珀：你想找什么功能？';
  return `${suggestion.source === 'trending' ? '大家常找' : '最近上线'}：${suggestion.feature.name}`;
}
