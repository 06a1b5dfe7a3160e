import { Platform, type ScrollViewProps } from 'react-native';

/**
 * For scrolling pages and lists: dragging them hides the keyboard. A browser would take any scrolling for a drag, also
 * that which brings a field into sight when it is pressed, and the field would lose the focus at once.
 */
export const dragToHideKeyboard: Pick<ScrollViewProps, 'keyboardDismissMode'> =
  Platform.OS === 'web' ? {} : { keyboardDismissMode: 'on-drag' };
