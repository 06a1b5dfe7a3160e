/*
 * Answers from the browser's reduced-motion media query; without `matchMedia` the answer is false
 * and a subscription does nothing.
 */
import type { MotionPreference } from './motion.types';

const query = () => globalThis.matchMedia?.('(prefers-reduced-motion: reduce)');

export const motion: MotionPreference = {
  reduced: async () => query()?.matches ?? false,
  subscribe(listener) {
    const media = query();
    const changed = () => listener(media.matches);
    media?.addEventListener('change', changed);
    return () => media?.removeEventListener('change', changed);
  },
};
