/*
 * Joins the saved sessions, kept in the key-value store, to the screen: one handler resumes a
 * session and navigates with its request id, the other forgets it and starts anew.
 */
import { useGeneration } from '@/core/generation';
import { useStableCallback } from '@/core/react';
import { keyValue } from '@/native/keyValue';
import { createSavedSessions, type SessionHost } from './savedSession';

export const savedSessions = createSavedSessions(keyValue);

type ExamSavedSessionInputs = SessionHost & {
  navigation: { navigate(route: '模拟考场', params: { requestId: number }): void };
  startQuiz(): void;
};

/** Coming back to a session that was left for later, or giving it up. */
export function useExamSavedSession({ navigation, startQuiz, ...host }: ExamSavedSessionInputs) {
  // Each resume takes a new number, under the save key of the present owner.
  const resumes = useGeneration(host.saveKey);
  return {
    resumeSaved: useStableCallback(() =>
      savedSessions.resume(host, (requestId) => navigation.navigate('模拟考场', { requestId }), resumes.next()),
    ),
    discardSavedAndStartFresh: useStableCallback(async () => {
      // Forgetting is awaited first; if it fails, no quiz starts.
      await savedSessions.forget(host);
      startQuiz();
    }),
  };
}
