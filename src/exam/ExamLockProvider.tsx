import { createContext, type ReactNode, useCallback, useContext, useMemo, useState } from 'react';
import {
  activeBlockingSession,
  type BlockingSessionKind,
  EMPTY_BLOCKING_SESSIONS,
  updateBlockingSession,
} from './blockingSession';

export type ExamLock = {
  locked: boolean;
  reason: BlockingSessionKind | null;
  setLocked(kind: BlockingSessionKind, flag: boolean): void;
};

const ExamLockContext = createContext<ExamLock | null>(null);

export function ExamLockProvider({ children }: { children: ReactNode }) {
  const [sessions, setSessions] = useState(EMPTY_BLOCKING_SESSIONS);
  const setLocked = useCallback((kind: BlockingSessionKind, flag: boolean) => {
    setSessions((held) => updateBlockingSession(held, kind, flag));
  }, []);
  const reason = activeBlockingSession(sessions);
  const value = useMemo(() => ({ locked: reason !== null, reason, setLocked }), [reason, setLocked]);
  return <ExamLockContext value={value}>{children}</ExamLockContext>;
}

export function useExamLock(): ExamLock {
  const lock = useContext(ExamLockContext);
  if (!lock) throw new Error('useExamLock must be used inside ExamLockProvider');
  return lock;
}
