import type { AccountData } from '@/core/account';
import type { KeyValueStore } from '@/core/storage';
import { keyValue } from '@/native/keyValue';

/**
 * Names the content of the feature guide, after the release that brought it. It changes only with that content: whoever
 * has read the guide is not shown it again because of a release that left it alone.
 */
export const FEATURE_GUIDE_VERSION = '3.1.60-start-by-purpose';

/** The latest release that kept the guide as it was, and why. */
export const FEATURE_GUIDE_REUSE_FOR_VERSION = '3.1.62';
export const FEATURE_GUIDE_REUSE_REASON = '本版优化已有记账布局与陪伴文案，沿用原入口，不重复打断已读导览用户。';

/** The guide also covers what an older one of its own used to explain. */
const SCREENSHOT_GUIDE_KEY = 'floatingScreenshotWatchGuide:1.6.1-v2';
const SEEN = 'seen';

export const guideKey = (userId: string) => `norvane.featureGuide:${FEATURE_GUIDE_VERSION}:${userId}`;

export const featureGuideData: AccountData = { name: 'feature guide', keys: (accountId) => [guideKey(accountId)] };

/** Who has read the guide: kept on the device, and in memory for the case that the device does not keep it. */
export function createFeatureGuideMarks(store: KeyValueStore) {
  const seen = new Set<string>();
  return {
    async mark(userId: string) {
      seen.add(userId);
      await Promise.all([store.set(guideKey(userId), SEEN), store.set(SCREENSHOT_GUIDE_KEY, SEEN)]);
    },
    async isSeen(userId: string) {
      const stored = await store.get(guideKey(userId));
      return stored === SEEN || seen.has(userId);
    },
  };
}

const marks = createFeatureGuideMarks(keyValue);
export const markCurrentFeatureGuideSeen = marks.mark;
export const isCurrentFeatureGuideSeen = marks.isSeen;
