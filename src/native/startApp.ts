import type { ComponentType } from 'react';
import { AppRegistry } from 'react-native';

/** Hands the app to the phone, which draws it whenever it wants one. */
export function startApp(App: ComponentType) {
  AppRegistry.registerComponent('main', () => App);
}
