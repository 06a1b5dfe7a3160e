import { useGeneration } from '@/core/generation';
import { useStableCallback } from '@/core/react';
import { keyValue } from '@/native/keyValue';
import { createSavedSessions, type SessionHost } from './savedSession';

/** For hosts that only save, such as the mock exam. */
export const savedSessions = createSavedSessions(keyValue);

type ExamSavedSessionInputs = SessionHost & {
  navigation: { navigate(route: '模拟考场', params: { requestId: number }): void };
  startQuiz(): void;
};

/** Leaving a session for later, and coming back to it. */
export function useExamSavedSession({ navigation, startQuiz, ...host }: ExamSavedSessionInputs) {
  const resumes = useGeneration(host.saveKey);
  return {
    saveAndExit: useStableCallback(() => savedSessions.save(host)),
    resumeSaved: useStableCallback(() =>
      savedSessions.resume(host, (requestId) => navigation.navigate('模拟考场', { requestId }), resumes.next()),
    ),
    discardSavedAndStartFresh: useStableCallback(async () => {
      await savedSessions.forget(host);
      startQuiz();
    }),
  };
}
