/*
 * Takes the reduce-motion setting from React Native, once when asked and again on each change.
 */
import { AccessibilityInfo } from 'react-native';
import type { MotionPreference } from './motion.types';

export const motion: MotionPreference = {
  reduced: () => AccessibilityInfo.isReduceMotionEnabled(),
  subscribe(listener) {
    const subscription = AccessibilityInfo.addEventListener('reduceMotionChanged', listener);
    return () => subscription.remove();
  },
};
