/*
 * Gathers five separate answers about the learner into one record, keeps it as a snapshot and
 * passes parts of it to the exam session. A refresh is merged over what is already held, so a
 * single failed request doesn't blank its field. `held` carries the last data from each render
 * into the next request.
 */
import { useEffect, useRef } from 'react';
import { api } from '@/api';
import { useServerData } from '@/components/useServerData';
import type { CareerProfile } from '@/contracts/career';
import type { ExamCountdown, ExamStats, ExamStreak, ExamWeakness } from '@/contracts/examProgress';
import { isRecord } from '@/core/text';
import type { Session } from '../../exam/useSession';

type LearningProgress = {
  stats: ExamStats | null;
  streak: ExamStreak | null;
  weakness: ExamWeakness[];
  career: CareerProfile | null;
  countdown: ExamCountdown | null;
};

const NOTHING: LearningProgress = { stats: null, streak: null, weakness: [], career: null, countdown: null };

const snapshot = {
  name: 'learning-progress',
  version: 1,
  // Spreading over `NOTHING` gives a snapshot that lacks a field null there instead of undefined.
  decode: (json: unknown) => (isRecord(json) && Array.isArray(json.weakness) ? { ...NOTHING, ...json } : null),
};

/** How far the learner has come, kept on the phone too. What can't be read stays as it was. */
export function useLearningProgress(dispatch: Session['dispatch']) {
  const held = useRef<LearningProgress | null>(null);
  const { data, reload, adopt } = useServerData<LearningProgress>({
    async ask(token): Promise<LearningProgress> {
      const asked = [
        api.getExamStats(token).then((stats) => ({ stats })),
        api.getExamStreak(token).then((streak) => ({ streak })),
        api.getExamWeakness(token).then((weakness) => (Array.isArray(weakness) ? { weakness } : {})),
        api.getCareer(token).then((career) => ({ career })),
        api.getExamCountdown(token).then(({ countdown }) => ({ countdown })),
      ];
      const answers = await Promise.allSettled<Partial<LearningProgress>>(asked);
      // With no answer at all there is nothing to take in.
      if (answers.every(({ status }) => status === 'rejected')) await asked[0];
      const known = answers.map((answer) => (answer.status === 'fulfilled' ? answer.value : {}));
      // Later sources win: empty values, then what was held, then the new answers. If stats fail
      // and streak succeeds, the old stats stand beside the new streak.
      return Object.assign({ ...NOTHING, ...held.current }, ...known);
    },
    failed: '',
    snapshot,
  });
  held.current = data;

  // A session shows some of it, and leans towards what is weak.
  useEffect(() => {
    if (!data) return;
    const { stats, streak, weakness, career } = data;
    dispatch({ type: 'SET_STATS', stats });
    // A missing streak is not sent, so the session keeps the one it has; stats and career are
    // passed on even when null.
    if (streak) dispatch({ type: 'SET_STREAK', streak });
    dispatch({ type: 'SET_WEAKNESS', weakness });
    dispatch({ type: 'SET_CAREER', career });
  }, [data, dispatch]);

  return {
    known: data !== null,
    countdown: data?.countdown ?? null,
    weakness: data?.weakness ?? NOTHING.weakness,
    setCountdown(countdown: ExamCountdown | null) {
      // Shows the new countdown at once, then fetches everything again to bring in the server's
      // state.
      adopt((known) => ({ ...known, countdown }));
      void reload();
    },
    reload,
  };
}
