import { CommonActions, StackActions } from '@react-navigation/native';
import { createPendingNavigation } from './createPendingNavigation';
import { navigationRef } from './navigationRef';
import type { Destination } from './quickLinks';

const target = (destination: Destination) =>
  'tab' in destination
    ? (['Tabs', { screen: destination.tab, params: destination.params }] as const)
    : ([destination.route, destination.params] as const);

/** Goes to a place from anywhere. Call it only once the navigator is ready. */
export function openDestination(destination: Destination) {
  navigationRef.dispatch(CommonActions.navigate(...target(destination)));
}

/** The same, but what was open stays below. */
export function pushDestination(destination: Destination) {
  navigationRef.dispatch(StackActions.push(...target(destination)));
}

/** The one set of slots of this process. */
export const pendingNavigation = createPendingNavigation({
  isReady: () => navigationRef.isReady(),
  navigate: openDestination,
  now: Date.now,
});
