import { AppRegistry } from 'react-native';

/** Work that the phone may start without a screen. Its code is only loaded when it first runs. */
export function registerHeadlessTask(name: string, load: () => (data: unknown) => Promise<void>): void {
  AppRegistry.registerHeadlessTask(name, () => (data) => load()(data));
}
