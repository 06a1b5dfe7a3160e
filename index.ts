import '@/shell/prepareProcess';
import { startApp } from '@/native/startApp';
import { App } from './App';

// The page that shows the kit. Builds for users know nothing of it.
if (__DEV__ && /[?&]kit\b/u.test(globalThis.location?.search ?? '')) {
  import('@/screens/dev/KitScreen').then(({ KitScreen }) => startApp(KitScreen));
} else {
  startApp(App);
}
