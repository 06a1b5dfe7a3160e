/*
 * Derives the feature registry from the plain entries once, when the module loads, and answers
 * questions about it: which features a surface offers, which are new and which match a typed text.
 * The list is the source for the map and the id set, and its order is what the filters keep and
 * the sorts fall back on among equals. Search reads names, then navigation labels, then
 * descriptions.
 */
import { FEATURE_ENTRIES, type FeatureEntry } from './entries';

type Destinations = (typeof FEATURE_ENTRIES)[number]['destination'];

/** Where a feature opens. The names are the very ones in use, so that a call to the navigator is checked with them. */
export type FeatureDestination =
  | { kind: 'tab'; screen: Extract<Destinations, { kind: 'tab' }>['screen'] }
  | {
      kind: 'screen';
      route: Extract<Destinations, { kind: 'screen' }>['route'];
      params?: Readonly<Record<string, string>>;
    }
  | { kind: 'study-tool'; tool: Extract<Destinations, { kind: 'study-tool' }>['tool'] };

/**
 * The destination is taken out and put back as the union above, so that code reading an entry can
 * switch on its kind.
 */
export type FeatureRegistryEntry = Omit<FeatureEntry, 'destination'> & {
  /** The colour at 12 %, behind the icon. */
  tint: string;
  destination: FeatureDestination;
};
export type FeatureCategory = FeatureEntry['category'];
export type FeatureSurface = NonNullable<FeatureEntry['surfaces']>[number];

export const FEATURE_CATEGORY_LABELS: Readonly<Record<FeatureCategory, string>> = {
  learning: '学习与复习',
  life: '计划与生活',
  companion: '珀珀与成长',
  settings: '设置与扩展',
};

/**
 * Expects a colour as # and six hex digits, read in pairs from positions 1, 3 and 5: '#2f7d61'
 * becomes 'rgba(47,125,97,0.12)'. With only three digits the last channel would be NaN.
 */
function tintOf(color: string) {
  const channels = [1, 3, 5].map((start) => Number.parseInt(color.slice(start, start + 2), 16));
  return `rgba(${channels.join(',')},0.12)`;
}

export const FEATURE_REGISTRY: readonly FeatureRegistryEntry[] = FEATURE_ENTRIES.map((entry) => ({
  ...entry,
  tint: tintOf(entry.color),
}));
export const FEATURE_BY_ID: ReadonlyMap<string, FeatureRegistryEntry> = new Map(
  FEATURE_REGISTRY.map((feature) => [feature.id, feature]),
);
export const FEATURE_IDS: ReadonlySet<string> = new Set(FEATURE_BY_ID.keys());

export const DEFAULT_PINNED_FEATURE_IDS: readonly string[] = [
  'wrong-review',
  'clinical-tools',
  'bookkeeping',
  'learning-home',
  'learning-coach',
  'mipo-notes',
  'plans',
  'weather',
];

/**
 * An entry without a list of surfaces belongs to every surface; one with an empty list belongs to
 * none.
 */
export const featuresForSurface = (surface: FeatureSurface) =>
  FEATURE_REGISTRY.filter(({ surfaces }) => !surfaces || surfaces.includes(surface));

export const availableFeatures = (liveAiDisabled: boolean, surface: FeatureSurface = 'home') =>
  featuresForSurface(surface).filter((feature) => !(liveAiDisabled && feature.requiresLiveAi));

/** The words besides its name by which a feature is known: aliases, then the name of the page it opens. */
export function featureNavigationLabels({ aliases = [], destination }: FeatureRegistryEntry): string[] {
  switch (destination.kind) {
    case 'tab':
      return [...aliases, destination.screen];
    case 'screen':
      return [...aliases, destination.route];
    case 'study-tool':
      return [...aliases];
  }
}

const DEFAULT_RECENT = 6;
const MAX_RECENT = 12;

export function recentlyIntroducedFeatures(
  features: readonly FeatureRegistryEntry[] = featuresForSurface('search'),
  limit = DEFAULT_RECENT,
): FeatureRegistryEntry[] {
  // 20 becomes 12 and -3 becomes 0, while NaN, Infinity or 2.5 give the default of 6.
  const count = Number.isSafeInteger(limit) ? Math.min(MAX_RECENT, Math.max(0, limit)) : DEFAULT_RECENT;
  const dayOf = ({ introducedAt = '' }: FeatureRegistryEntry) => introducedAt;
  return features
    .filter((feature) => /^\d{4}-\d{2}-\d{2}$/.test(dayOf(feature)))
    .sort((a, b) => (dayOf(a) < dayOf(b) ? 1 : dayOf(a) > dayOf(b) ? -1 : 0))
    .slice(0, count);
}

const searchable = (text: string) => text.toLocaleLowerCase('zh-CN').replace(/\s/gu, '');

/** How well a feature answers a query, the best is 0; undefined if it does not. */
function literalScore(feature: FeatureRegistryEntry, query: string): number | undefined {
  const name = searchable(feature.name);
  const labels = featureNavigationLabels(feature).map(searchable);
  // Ordered from strongest to weakest, since the position of the first rule that holds is the
  // score: a name that begins with the query scores 1, a label that merely contains it scores 5.
  const rules = [
    name === query,
    name.startsWith(query),
    name.includes(query),
    labels.includes(query),
    labels.some((label) => label.startsWith(query)),
    labels.some((label) => label.includes(query)),
    searchable(feature.description).includes(query),
  ];
  const score = rules.indexOf(true);
  return score < 0 ? undefined : score;
}

export function literalSearchFeatures(
  query: string,
  features: readonly FeatureRegistryEntry[] = featuresForSurface('search'),
): FeatureRegistryEntry[] {
  const wanted = searchable(query);
  // An empty text is contained in every name, so it is settled here: no query means the whole list
  // in its own order.
  if (wanted === '') return [...features];
  return features
    .flatMap((feature) => {
      const score = literalScore(feature, wanted);
      // Compared with undefined because 0 is the best score, not a miss.
      return score === undefined ? [] : [{ feature, score }];
    })
    .sort((a, b) => a.score - b.score)
    .map(({ feature }) => feature);
}
