import { CommonActions, StackActions } from '@react-navigation/native';
import { createPendingNavigation } from './createPendingNavigation';
import { navigationRef } from './navigationRef';
import type { Destination } from './quickLinks';

const addressOf = (destination: Destination): [name: string, params?: object] =>
  'tab' in destination
    ? ['Tabs', { screen: destination.tab, params: destination.params }]
    : [destination.route, destination.params];

/** Goes to a place from anywhere. Call it only once the navigator is ready. */
export function openDestination(destination: Destination) {
  const [name, params] = addressOf(destination);
  // There is one set of tabs: from a page above them, a tab is on the way back.
  navigationRef.dispatch(CommonActions.navigate(name, params, { pop: 'tab' in destination }));
}

/** The same, but what was open stays below. */
export function pushDestination(destination: Destination) {
  const [name, params] = addressOf(destination);
  navigationRef.dispatch(StackActions.push(name, params));
}

/** The one set of slots of this process. */
export const pendingNavigation = createPendingNavigation({
  isReady: () => navigationRef.isReady(),
  navigate: openDestination,
  now: Date.now,
});
