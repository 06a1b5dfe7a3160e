/*
 * Shows the letter until a stored flag says it was read, then gives way to the children. The
 * letter page is imported lazily, so later starts need not load it.
 */
import type { ReactNode } from 'react';
import { lazyScreen } from '@/components/lazyScreen';
import { GateLoading } from './GateLoading';
import { useStoredFlagGate } from './useStoredFlagGate';
import { WELCOME_LETTER_SEEN_KEY, WELCOME_LETTER_SEEN_VALUE } from './welcomeLetterSeen';

const WelcomeLetterPage = lazyScreen(async () => (await import('./WelcomeLetter')).WelcomeLetterPage);

/** Greets whoever has just installed the app, before anything of an account begins. */
export function WelcomeLetterGate({ children }: { children: ReactNode }) {
  const { state, open, save } = useStoredFlagGate(WELCOME_LETTER_SEEN_KEY, WELCOME_LETTER_SEEN_VALUE);
  if (state === 'granted') return children;
  if (state === 'loading') return <GateLoading />;
  // Opens without waiting for the write; if that fails, the letter merely appears again at the
  // next start.
  const begin = () => {
    open();
    void save();
  };
  return <WelcomeLetterPage actionLabel="开始使用澄屿" onAction={begin} showReadingHint />;
}
