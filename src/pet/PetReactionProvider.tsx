import { createContext, type ReactNode, useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react';

const REACTION_MS = 20_000;

export type PetReaction = 'happy' | 'sad';
export type PetReactionValue = {
  reaction: PetReaction | null;
  /** Takes the mood of any reply; only happy and sad ones leave a trace. */
  triggerReaction(mood: string | null | undefined): void;
};

const PetReactionContext = createContext<PetReactionValue | null>(null);

/** The short mood that a chat reply leaves behind on the pet at home. */
export function PetReactionProvider({ children }: { children: ReactNode }) {
  const [reaction, setReaction] = useState<PetReaction | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const triggerReaction = useCallback((mood: string | null | undefined) => {
    if (mood !== 'happy' && mood !== 'sad') return;
    setReaction(mood);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setReaction(null), REACTION_MS);
  }, []);
  const value = useMemo(() => ({ reaction, triggerReaction }), [reaction, triggerReaction]);
  return <PetReactionContext value={value}>{children}</PetReactionContext>;
}

export function usePetReaction(): PetReactionValue {
  const value = useContext(PetReactionContext);
  if (!value) throw new Error('usePetReaction must be used inside PetReactionProvider');
  return value;
}
