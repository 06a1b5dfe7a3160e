/*
 * Loads the exam catalogue, gives it a snapshot to be kept under, and words the reason when there
 * is none to show.
 */
import { useRef } from 'react';
import { api } from '@/api';
import { useServerData } from '@/components/useServerData';
import { type ExamCatalog, examCatalogFrom } from '@/contracts/examCatalog';
import { isRecord } from '@/core/text';
import { examCatalogFailureCopy } from '@/exam/practiceScope';

const snapshot = {
  name: 'exam-catalog',
  version: 1,
  decode: (json: unknown) => (isRecord(json) && isRecord(json.exams) ? (json as ExamCatalog) : null),
};

/** What can be practised. The phone keeps it, so that the learning tab stands at once. */
export function useExamCatalog() {
  const failure = useRef<unknown>(null);
  const page = useServerData({
    async ask(token) {
      try {
        return examCatalogFrom(await api.getExamCatalog(token));
      } catch (error) {
        // The error is noted before it is thrown on: the hook needs the throw to register a
        // failure, while the text below is made from the original error.
        failure.current = error;
        throw error;
      }
    },
    failed: '',
    snapshot,
  });
  return {
    catalog: page.data,
    /** Why there is none. */
    failure: page.data || page.error === null ? null : examCatalogFailureCopy(failure.current),
    reload: () => void page.reload(),
  };
}

export type ExamCatalogPage = ReturnType<typeof useExamCatalog>;
