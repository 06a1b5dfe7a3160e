import '@/shell/prepareProcess';
import { startApp } from '@/native/startApp';
import { App } from './App';

// For whoever builds the app: `/?kit` shows the kit, `/?screen=记账` any page. Builds for users know neither.
const asked = new URLSearchParams(__DEV__ ? globalThis.location?.search : '');
if (__DEV__ && asked.has('kit')) {
  import('@/screens/dev/KitScreen').then(({ KitScreen }) => startApp(KitScreen));
} else if (__DEV__ && asked.has('screen')) {
  import('@/screens/dev/openScreen').then(({ prepareScreen }) => prepareScreen(asked)).then(() => startApp(App));
} else {
  startApp(App);
}
