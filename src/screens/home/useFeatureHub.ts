/*
 * Keeps the features offered on the home page, their use and pins, and the selected quick tools.
 * Both states begin with defaults and are replaced by what is stored for the account. A change is
 * then made twice: at once in memory, and again in the store, whose failure is swallowed so that
 * the page goes on. Without an account, changes stay in memory.
 */
import { useEffect, useMemo, useState } from 'react';
import { useLiveAiDisabled } from '@/ai/appConfig';
import { api } from '@/api';
import type { AppDialogApi } from '@/components/ui';
import { useStableCallback } from '@/core/react';
import {
  defaultHomeFeatureHubState,
  loadHomeFeatureHubState,
  MAX_PINNED_HOME_FEATURES,
  recordHomeFeatureUse,
  recordStoredHomeFeatureUse,
  togglePinnedHomeFeature,
  toggleStoredPinnedHomeFeature,
} from '@/features/hub';
import {
  defaultQuickToolsSelectionState,
  loadQuickToolsSelectionState,
  toggleQuickToolSelection,
  toggleStoredQuickToolSelection,
} from '@/features/quickTools';
import { availableFeatures, type FeatureRegistryEntry } from '@/features/registry';
import { isBuilt } from '@/navigation/notHereYet';
import { openDestination } from '@/navigation/pendingNavigation';
import type { Destination } from '@/navigation/quickLinks';
import { useAuth } from '@/session/authContext';

/**
 * A feature is offered only if its page is built. What is neither a tab nor a screen is a study
 * tool inside the 学习 tab, so that tab must be built, and diagram-studio needs 图示工坊 as well.
 */
const leadsSomewhere = ({ destination }: FeatureRegistryEntry) => {
  if (destination.kind === 'tab') return isBuilt(destination.screen);
  if (destination.kind === 'screen') return isBuilt(destination.route);
  return isBuilt('学习') && (destination.tool !== 'diagram-studio' || isBuilt('图示工坊'));
};

/**
 * For a study tool the time of the press serves as request id, so a later press on the same tool
 * makes a new request rather than repeating the old one.
 */
function placeOf({ destination }: FeatureRegistryEntry, now: number): Destination {
  if (destination.kind === 'tab') return { tab: destination.screen };
  if (destination.kind === 'screen') return { route: destination.route, params: destination.params };
  return { tab: '学习', params: { openStudyToolQuick: { requestId: now, tool: destination.tool } } };
}

/** The features that the home page offers, which of them the account keeps at hand, and the one way to open them. */
export function useFeatureHub({ showNotice }: AppDialogApi) {
  const { token, accountId } = useAuth();
  const liveAiDisabled = useLiveAiDisabled();
  const features = useMemo(() => availableFeatures(liveAiDisabled, 'home').filter(leadsSomewhere), [liveAiDisabled]);
  const [hub, setHub] = useState(defaultHomeFeatureHubState);
  const [tools, setTools] = useState(defaultQuickToolsSelectionState);

  useEffect(() => {
    let current = true;
    if (accountId) {
      // An answer that arrives after the account has changed is dropped, or it would show one
      // account's pins to another.
      void loadHomeFeatureHubState(accountId).then((stored) => current && setHub(stored));
      void loadQuickToolsSelectionState(accountId).then((stored) => current && setTools(stored));
    }
    return () => {
      current = false;
    };
  }, [accountId]);

  const open = useStableCallback((feature: FeatureRegistryEntry) => {
    // One time serves the count in memory, the stored count and the request id, so that they
    // agree.
    const now = Date.now();
    // Counting must not keep anybody from getting there.
    if (token) api.recordFeatureEngagement(token, { event: 'open', featureIds: [feature.id] }).catch(() => undefined);
    setHub((held) => recordHomeFeatureUse(held, feature.id, now));
    if (accountId) recordStoredHomeFeatureUse(accountId, feature.id, now).catch(() => undefined);
    openDestination(placeOf(feature, now));
  });

  const togglePinned = useStableCallback((id: string) => {
    // The limit holds only for adding. With the maximum pinned, a press on a pinned feature still
    // removes it, while one on another feature shows the notice and changes nothing.
    if (!hub.pinnedIds.includes(id) && hub.pinnedIds.length >= MAX_PINNED_HOME_FEATURES) {
      const message = `最多固定 ${MAX_PINNED_HOME_FEATURES} 个。先取消一个，再添加新的功能。`;
      return showNotice({ title: '常用功能已满', tone: 'warning', message });
    }
    setHub((held) => togglePinnedHomeFeature(held, id));
    if (accountId) toggleStoredPinnedHomeFeature(accountId, id).catch(() => undefined);
  });

  const toggleTool = useStableCallback((id: string) => {
    setTools((held) => toggleQuickToolSelection(held, id, features));
    if (accountId) toggleStoredQuickToolSelection(accountId, id, features).catch(() => undefined);
  });

  // A selected tool may not be on offer now, for instance while live AI is disabled. It is left
  // out here but not removed from `tools`, so it can come back with its feature.
  const toolIds = tools.selectedIds.filter((id) => features.some((feature) => feature.id === id));
  return { features, hub, toolIds, open, togglePinned, toggleTool };
}
