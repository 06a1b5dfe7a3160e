import type { ExamCatalog } from '@/contracts/examCatalog';
import type { ExamWeakness } from '@/contracts/examProgress';
import type { ExamQuestion } from '@/contracts/examQuestion';
import { type ExamScope, type ExamSessionAction, type ExamSessionSnapshot, init, reducer } from './session';

/** A prepared session on its way from the learning tab to the screen that runs it. */
export type ExamSessionHandoff = {
  /** Also goes along as the route's parameter, so that a screen never opens another's session. */
  requestId: number;
  mode: 'exam' | 'memorize';
  config: ExamScope;
  catalog: ExamCatalog | null;
  weakness?: ExamWeakness[];
  questions: ExamQuestion[];
  disclaimer: string;
  /** The saved exam that is taken up again. */
  resume?: ExamSessionSnapshot;
};

let slot: ExamSessionHandoff | null = null;

export function putExamSessionHandoff(handoff: ExamSessionHandoff) {
  slot = handoff;
}

export function takeExamSessionHandoff(): ExamSessionHandoff | null {
  const handoff = slot;
  slot = null;
  return handoff;
}

/** The first state of a screen that was opened with this id. Without a session for it, it is `init`: the screen closes. */
export function openHandedOverSession(requestId: number | undefined) {
  const handoff = takeExamSessionHandoff();
  if (!handoff || handoff.requestId !== requestId) return init;
  const { mode, config, catalog, weakness, questions, disclaimer, resume } = handoff;
  const actions: ExamSessionAction[] = [
    { type: 'SET_CATALOG', catalog },
    ...(weakness ? [{ type: 'SET_WEAKNESS', weakness } as const] : []),
    { type: 'RESTORE_CONFIG', mode, ...config },
    resume ? { type: 'RESTORE_SAVED', saved: resume } : { type: 'START_QUIZ', questions, disclaimer },
  ];
  return actions.reduce(reducer, init);
}
