/*
 * Passes presses of the hardware back key to a listener until the returned function is called.
 */
import { BackHandler as PhoneBackHandler } from 'react-native';
import type { BackHandler } from './backHandler.types';

export const backHandler: BackHandler = {
  subscribe(listener) {
    const subscription = PhoneBackHandler.addEventListener('hardwareBackPress', listener);
    return () => subscription.remove();
  },
};
