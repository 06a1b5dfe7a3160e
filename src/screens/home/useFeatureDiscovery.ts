import { useIsFocused } from '@react-navigation/native';
import { useEffect, useMemo, useState } from 'react';
import {
  dismissHomeFeatureDiscoveryExposure,
  homeFeatureDiscoveryDayKey,
  loadHomeFeatureDiscoveryExposureEligibility,
  recordHomeFeatureDiscoveryExposure,
  selectHomeFeatureDiscovery,
} from '@/features/discovery';
import type { HomeFeatureHubState } from '@/features/hub';
import type { FeatureRegistryEntry } from '@/features/registry';
import { useAuth } from '@/session/authContext';

/** The feature of the day, while it may still be shown: on each visit it is asked anew, and opened once it is gone. */
export function useFeatureDiscovery(features: readonly FeatureRegistryEntry[], hubState: HomeFeatureHubState) {
  const focused = useIsFocused();
  const { accountId } = useAuth();
  const dayKey = homeFeatureDiscoveryDayKey(Date.now());
  const [allowedOn, setAllowedOn] = useState('');

  useEffect(() => {
    setAllowedOn('');
    if (!focused || !accountId) return;
    let current = true;
    loadHomeFeatureDiscoveryExposureEligibility({ accountId, dayKey, now: Date.now() }).then(
      (eligible) => current && setAllowedOn(eligible ? dayKey : ''),
      () => undefined,
    );
    return () => {
      current = false;
    };
  }, [focused, accountId, dayKey]);

  const feature = useMemo(
    () =>
      allowedOn === dayKey && accountId
        ? selectHomeFeatureDiscovery({ accountId, now: Date.now(), features, hubState })
        : null,
    [allowedOn, dayKey, accountId, features, hubState],
  );
  return {
    feature,
    /** It is in sight. The store counts no more than it allows. */
    seen() {
      if (accountId) recordHomeFeatureDiscoveryExposure({ accountId, dayKey, now: Date.now() }).catch(() => undefined);
    },
    opened() {
      setAllowedOn('');
      if (accountId) dismissHomeFeatureDiscoveryExposure({ accountId, dayKey }).catch(() => undefined);
    },
  };
}
