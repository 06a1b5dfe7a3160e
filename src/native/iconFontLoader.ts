import iconFont from '@assets/generated/icons.ttf';
import { loadAsync } from 'expo-font';
import { createStore } from '@/core/signals';

export const ICON_FONT = 'Ionicons';

/** Android draws a text once, with the fonts it has in that moment: icons wait for theirs. */
export const iconFontLoaded = createStore(false);

loadAsync({ [ICON_FONT]: iconFont }).then(
  () => iconFontLoaded.set(true),
  (error) => console.warn('[icons] font could not be loaded', error),
);
