import type { ComponentType } from 'react';
import { AppRegistry } from 'react-native';
import { HiddenPage } from './HiddenPage';

/** Hands the app to the phone, which draws it whenever it wants one. */
export function startApp(App: ComponentType) {
  const Whole = () => (
    <>
      <App />
      <HiddenPage />
    </>
  );
  AppRegistry.registerComponent('main', () => Whole);
}
