/** The registry under the names of the home page. */
export {
  availableFeatures as availableHomeFeatures,
  DEFAULT_PINNED_FEATURE_IDS as DEFAULT_PINNED_HOME_FEATURE_IDS,
  FEATURE_BY_ID as HOME_FEATURE_BY_ID,
  FEATURE_CATEGORY_LABELS as HOME_FEATURE_CATEGORY_LABELS,
  FEATURE_IDS as HOME_FEATURE_IDS,
  FEATURE_REGISTRY as HOME_FEATURES,
  featureNavigationLabels,
  featuresForSurface,
  literalSearchFeatures,
  literalSearchFeatures as searchHomeFeatures,
  recentlyIntroducedFeatures,
} from './registry';
