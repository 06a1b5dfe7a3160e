import { useEffect, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { keyboard } from '@/native/keyboard';

/** Whether the keyboard, or the window itself, leaves room for little more than the fields. */
export function useLowWindow(): boolean {
  const { height } = useWindowDimensions();
  const [typing, setTyping] = useState(false);
  useEffect(() => keyboard.subscribe((keyboardHeight) => setTyping(keyboardHeight > 0)), []);
  return typing || height < 500;
}
