import { type RefObject, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Platform, type TextInput } from 'react-native';
import { takeUnits } from '@/core/text';

/** How long an owner may take to repeat what was typed before its own value counts. */
const SETTLE_MS = 100;
/** Phones don't say when a word is being composed, so a text that is too long is cut once typing has paused. */
const PHONE_CUT_MS = 900;

export type TextDraftOptions = {
  value: string;
  onChangeText?(text: string): void;
  maxLength?: number;
};

/**
 * The text as it stands in the field. It is always what was typed last: an owner that repeats it a moment later, or in
 * a shortened form, would otherwise break the word that an input method is composing. What the owner changes by itself
 * shows at once, or when the word is finished.
 */
export function useTextDraft(input: RefObject<TextInput | null>, { value, onChangeText, maxLength }: TextDraftOptions) {
  const [draft, setDraft] = useState(value);
  const latestValue = useRef(value);
  /** Texts that the owner was told and has not repeated yet. */
  const told = useRef<string[]>([]);
  const composing = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const settle = useCallback((delay: number) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      if (composing.current) return;
      told.current = [];
      setDraft(latestValue.current);
    }, delay);
  }, []);
  useEffect(() => () => clearTimeout(timer.current), []);

  useLayoutEffect(() => {
    latestValue.current = value;
    const repeated = told.current.lastIndexOf(value);
    if (repeated >= 0) told.current.splice(0, repeated + 1);
    else if (!composing.current) setDraft(value);
  }, [value]);

  useEffect(() => {
    if (Platform.OS !== 'web') return;
    const element = input.current as unknown as HTMLElement;
    const start = () => {
      composing.current = true;
    };
    const end = () => {
      composing.current = false;
      settle(SETTLE_MS);
    };
    element.addEventListener('compositionstart', start);
    element.addEventListener('compositionend', end);
    return () => {
      element.removeEventListener('compositionstart', start);
      element.removeEventListener('compositionend', end);
    };
  }, [input, settle]);

  const change = (text: string) => {
    const allowed = maxLength === undefined ? text : takeUnits(text, maxLength);
    setDraft(text);
    if (allowed !== latestValue.current || told.current.length > 0) told.current.push(allowed);
    settle(allowed !== text && Platform.OS !== 'web' ? PHONE_CUT_MS : SETTLE_MS);
    onChangeText?.(allowed);
  };
  return { draft, change };
}
