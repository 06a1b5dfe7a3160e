import { StackActions, useNavigation, useRoute } from '@react-navigation/native';
import { useEffect } from 'react';
import { openHandedOverSession } from '@/exam/sessionHandoff';
import { openDestination } from '@/navigation/pendingNavigation';
import type { ExamSessionHostInputs } from './sessionBundle';
import { useExamSessionHost } from './useExamSessionHost';

/** The way back to the learning tab, which opens its wrong-question book. */
const loadWrong = () =>
  openDestination({
    tab: '学习',
    params: { openStudyToolQuick: { requestId: Date.now(), tool: 'wrong-book' } },
  });

/** A session on a page of its own. The learning tab has prepared it; the page goes when it is over, or was never there. */
export function useHandedOverSession(inputs: Omit<ExamSessionHostInputs, 'first' | 'loadWrong'>) {
  const navigation = useNavigation();
  const { key, params } = useRoute();
  const { requestId } = (params ?? {}) as { requestId?: number };
  const host = useExamSessionHost({ ...inputs, first: () => openHandedOverSession(requestId), loadWrong });

  const isOver = host.s.screen === 'catalog';
  useEffect(() => {
    // This page and no other, wherever the user has gone meanwhile.
    if (isOver) navigation.dispatch({ ...StackActions.pop(), source: key, target: navigation.getState()?.key });
  }, [isOver, navigation, key]);

  return host;
}
