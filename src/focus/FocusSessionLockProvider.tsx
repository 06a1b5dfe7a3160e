import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';

export type FocusSessionLockValue = {
  /** The focus session that holds the screen, if any. */
  activeSessionId: string | null;
  setActiveSessionId(id: string | null): void;
  /** The running clock fills the screen: the shell paints the ground and the status bar to match. */
  immersive: boolean;
  setImmersive(immersive: boolean): void;
};

const FocusSessionLockContext = createContext<FocusSessionLockValue | null>(null);

export function FocusSessionLockProvider({ children }: { children: ReactNode }) {
  const [activeSessionId, setActiveSessionId] = useState<string | null>(null);
  const [immersive, setImmersive] = useState(false);
  const value = useMemo(
    () => ({ activeSessionId, setActiveSessionId, immersive, setImmersive }),
    [activeSessionId, immersive],
  );
  return <FocusSessionLockContext value={value}>{children}</FocusSessionLockContext>;
}

export function useFocusSessionLock(): FocusSessionLockValue {
  const lock = useContext(FocusSessionLockContext);
  if (!lock) throw new Error('useFocusSessionLock must be used inside FocusSessionLockProvider');
  return lock;
}
