import { Keyboard as PhoneKeyboard } from 'react-native';
import type { Keyboard } from './keyboard.types';

export const keyboard: Keyboard = {
  subscribe(listener) {
    const shown = PhoneKeyboard.addListener('keyboardDidShow', (event) => listener(event.endCoordinates.height));
    const hidden = PhoneKeyboard.addListener('keyboardDidHide', () => listener(0));
    return () => {
      shown.remove();
      hidden.remove();
    };
  },
  dismiss: () => PhoneKeyboard.dismiss(),
};
