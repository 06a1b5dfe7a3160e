import { useEffect, useMemo, useState } from 'react';
import type { ExamCatalog } from '@/contracts/examCatalog';
import { lastPracticeScope, type PersistedPracticeConfig, resolvePersistedPracticeConfig } from '@/exam/practiceScope';
import { EXAM_CONSENTED_KEY, examSaveKey } from '@/exam/sessionKeys';
import { keyValue } from '@/native/keyValue';
import { useAuth } from '@/session/authContext';
import type { Session } from '../../exam/useSession';

type LocalMemory = {
  dispatch: Session['dispatch'];
  catalog: ExamCatalog | null;
  /** The home page is in front: a session may have been left since. */
  looking: boolean;
};

const nothing = () => null;

/** What this phone knows of the learner's practice: the last scope, an unfinished session, the accepted notice. */
export function useLocalMemory({ dispatch, catalog, looking }: LocalMemory) {
  const { accountId } = useAuth();
  const [config, setConfig] = useState<PersistedPracticeConfig | null>(null);
  const [readScope, setReadScope] = useState(false);
  const [readSession, setReadSession] = useState(false);

  useEffect(() => {
    let isCurrent = true;
    void lastPracticeScope(keyValue, accountId)
      .read()
      .catch(nothing)
      .then((held) => {
        if (!isCurrent) return;
        setConfig(held ?? null);
        setReadScope(true);
      });
    return () => {
      isCurrent = false;
    };
  }, [accountId]);

  useEffect(() => {
    if (!looking) return;
    let isCurrent = true;
    void keyValue
      .get(examSaveKey(accountId))
      .catch(nothing)
      .then((saved) => {
        if (!isCurrent) return;
        dispatch({ type: 'SET_HAS_SAVED', value: saved !== null });
        setReadSession(true);
      });
    return () => {
      isCurrent = false;
    };
  }, [accountId, looking, dispatch]);

  useEffect(() => {
    void keyValue
      .get(EXAM_CONSENTED_KEY)
      .catch(nothing)
      .then((given) => {
        if (given === '1') dispatch({ type: 'SET_CONSENT' });
      });
  }, [dispatch]);

  return {
    ready: readScope && readSession,
    hasConfig: config !== null,
    /** As far as the catalog still has it. */
    lastConfig: useMemo(() => config && catalog && resolvePersistedPracticeConfig(config, catalog), [config, catalog]),
    remember(changed: PersistedPracticeConfig) {
      // Before that, it would take the place of what was kept.
      if (!readScope) return;
      setConfig(changed);
      lastPracticeScope(keyValue, accountId).write(changed).catch(nothing);
    },
  };
}
