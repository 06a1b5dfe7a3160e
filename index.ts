import '@/shell/prepareProcess';
import { startApp } from '@/native/startApp';
import { pendingNavigation } from '@/navigation/pendingNavigation';
import type { Destination } from '@/navigation/quickLinks';
import { App } from './App';

// For whoever builds the app: `/?kit` shows the kit, `/?screen=记账` any page of the stack. Builds for users know neither.
const asked = new URLSearchParams(__DEV__ ? globalThis.location?.search : '');
if (__DEV__ && asked.has('kit')) {
  import('@/screens/dev/KitScreen').then(({ KitScreen }) => startApp(KitScreen));
} else {
  const screen = asked.get('screen');
  if (__DEV__ && screen) pendingNavigation.queueOnboardingDestination({ route: screen } as Destination);
  startApp(App);
}
