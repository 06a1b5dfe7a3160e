/*
 * Builds everything the learning tab shares around one exam session host: catalog, remembered
 * scope, progress, start flow, knowledge cards and requests from the route. Once the catalog is
 * loaded and the local reads have finished, the catalog goes into the session and the last scope
 * may follow. A start without consent is parked in `waiting` and resumed by an effect when consent
 * arrives. The host is created first although it needs functions that depend on it, so it reaches
 * them through arrows and the `start` ref.
 */
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import type { AppDialogApi } from '@/components/ui';
import { usePracticeAnswerSync } from '@/components/usePracticeAnswerSync';
import { useStableCallback } from '@/core/react';
import { parsePersistedPracticeConfig } from '@/exam/practiceScope';
import { type ExamSessionState, init } from '@/exam/session';
import { useAuth } from '@/session/authContext';
import { useExamSessionHost } from '../../exam/useExamSessionHost';
import { useExamKnowledgeCards } from '../cards/useExamKnowledgeCards';
import { useExamCatalog } from './useExamCatalog';
import { useExamStartFlow } from './useExamStartFlow';
import { useLearningProgress } from './useLearningProgress';
import { useLocalMemory } from './useLocalMemory';
import { useQuickEntries } from './useQuickEntries';

const SYNCED_MS = 250;

/** All that the learning tab knows, and the one session that runs in it. */
export function useLearningTab(dialog: AppDialogApi) {
  const { token } = useAuth();
  const focused = useIsFocused();
  const start = useRef<() => Promise<boolean | undefined>>(async () => undefined);
  /** A start that waits until the practice notice has been accepted. */
  const waiting = useRef(false);

  const host = useExamSessionHost({
    first: () => init,
    dialog,
    // `openWrongBook` and `progress` are declared further down. The arrows look them up when
    // called; passing them directly would throw during the first render.
    loadWrong: () => openWrongBook(),
    startQuiz: () => start.current(),
    refreshStats: () => void progress.reload(),
    onPracticeNotice(accepted) {
      // A refusal drops the parked start, or a later consent would launch a quiz that nobody asks
      // for any more.
      if (!accepted) waiting.current = false;
    },
  });
  const { s, dispatch, current } = host;
  const openWrongBook = useStableCallback(() => dispatch({ type: 'SET_SCREEN', screen: 'wrong' }));
  const isHome = s.screen === 'catalog';

  const catalogPage = useExamCatalog();
  const { catalog } = catalogPage;
  const progress = useLearningProgress(dispatch);
  const memory = useLocalMemory({ dispatch, catalog, looking: focused && isHome });

  // The catalog changes the scope, and so does what was practised last. A session that runs keeps its own.
  const takeCatalog = useStableCallback(() => {
    dispatch({ type: 'SET_CATALOG', catalog });
    // `lastConfig` is no dependency of the effect below, so remembering a new scope does not by
    // itself trigger a restore.
    if (memory.lastConfig && isBetweenSessions(current())) dispatch({ type: 'RESTORE_CONFIG', ...memory.lastConfig });
  });
  useEffect(() => {
    if (catalog && memory.ready) takeCatalog();
  }, [catalog, memory.ready, takeCatalog]);

  const rememberScope = useStableCallback(() => {
    if (!s.catalog) return;
    const { mode, examType, unitId, subject, chapter, questionType, difficulty } = current();
    const scope = { mode, examType, unitId, subject, chapter, questionType, difficulty, savedAt: Date.now() };
    const config = parsePersistedPracticeConfig(scope);
    if (config) memory.remember(config);
  });

  const { revision } = usePracticeAnswerSync();
  const { reload } = progress;
  useEffect(() => {
    if (revision === 0) return;
    // Each revision cancels the timer of the one before. Revisions at 0, 100 and 200 ms lead to
    // one reload at 450 ms.
    const timer = setTimeout(reload, SYNCED_MS);
    return () => clearTimeout(timer);
  }, [revision, reload]);

  const starting = useExamStartFlow({
    host,
    dialog,
    rememberScope,
    askForConsent() {
      waiting.current = true;
      dispatch({ type: 'SHOW_CONSENT' });
    },
  });
  // Renewed on every render, so that the host and the consent effect call the latest `startQuiz`.
  start.current = starting.startQuiz;
  useEffect(() => {
    if (!s.consented || !waiting.current) return;
    // Cleared before the start, which may have to park itself again. Consent that arrives with
    // nothing parked, such as the stored one, starts nothing.
    waiting.current = false;
    void start.current();
  }, [s.consented]);

  const library = useExamKnowledgeCards({ host, dialog });
  useQuickEntries({
    library,
    ready: focused && isHome && token !== null,
    catalog: s.catalog,
    catalogFailed: catalogPage.failure !== null,
    host,
    starting,
    dialog,
    openWrongBook,
    retryCatalog: catalogPage.reload,
  });

  // The order of the cases counts: a locked redo gets the notice, and an unlocked one returns to
  // the wrong book instead of the catalog.
  function goBack() {
    if (host.isLockedSession) {
      const message = '请先点"结束"或"保存进度并退出"，再离开——不然计时会一直跑，进度也可能没保存下来。';
      dialog.showNotice({ title: '考试进行中', tone: 'warning', message });
    } else if (s.screen === 'grading') {
      // The result is on its way.
    } else if (s.isRedo && (s.screen === 'answering' || s.screen === 'result')) openWrongBook();
    else dispatch({ type: 'SET_SCREEN', screen: 'catalog' });
  }

  return {
    host,
    starting,
    library,
    goBack,
    openWrongBook,
    rememberScope,
    lastConfig: memory.lastConfig,
    /** Until then nobody can say what there is to go on with. */
    knowsWhereItWas: memory.ready && (catalog !== null || !memory.hasConfig || catalogPage.failure !== null),
    progress,
    catalogPage,
    /** Where the home page was left. */
    homeOffset: useRef(0),
  };
}

export type LearningTab = ReturnType<typeof useLearningTab>;

const isBetweenSessions = ({ screen }: ExamSessionState) => !['answering', 'grading', 'result'].includes(screen);
