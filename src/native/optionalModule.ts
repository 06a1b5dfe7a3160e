import { requireOptionalNativeModule } from 'expo';
import { NativeModules } from 'react-native';

/** One of the app's own modules on the phone, or null in a build without it. */
export function optionalModule<T extends object>(name: string): T | null {
  return requireOptionalNativeModule<T>(name) ?? (NativeModules[name] as T | undefined) ?? null;
}
