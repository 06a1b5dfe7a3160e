import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { runWhenIdle, waitForIdle } from '@/core/idle';

/** Runs a focus effect once the app is idle, and not at all for a screen that was left before. */
export function useDeferredFocusEffect(effect: () => undefined | (() => void)) {
  useFocusEffect(
    useCallback(() => {
      let cleanUp: undefined | (() => void);
      const request = runWhenIdle(() => {
        cleanUp = effect();
      });
      return () => {
        request.cancel();
        cleanUp?.();
      };
    }, [effect]),
  );
}

/** Lets touches and animations finish before a heavy first load. */
export const waitForInteractions = () => waitForIdle();
