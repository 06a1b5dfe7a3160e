import type { ReactNode } from 'react';
import { GateLoading } from './GateLoading';
import { useStoredFlagGate } from './useStoredFlagGate';
import { WelcomeLetterPage } from './WelcomeLetter';
import { WELCOME_LETTER_SEEN_KEY, WELCOME_LETTER_SEEN_VALUE } from './WelcomeLetterText';

/** Greets whoever has just installed the app, before anything of an account begins. */
export function WelcomeLetterGate({ children }: { children: ReactNode }) {
  const { state, open, save } = useStoredFlagGate(WELCOME_LETTER_SEEN_KEY, WELCOME_LETTER_SEEN_VALUE);
  if (state === 'granted') return children;
  if (state === 'loading') return <GateLoading />;
  const begin = () => {
    open();
    void save();
  };
  return <WelcomeLetterPage actionLabel="开始使用澄屿" onAction={begin} showReadingHint />;
}
