import { useEffect, useState } from 'react';
import type { StudyContentLibraryPage, StudyContentLibrarySource } from '@/contracts/studyImport';
import { useGeneration } from '@/core/generation';
import { useStableCallback } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { getStudyContentLibrary } from '@/studyContent/importProtocol';

const EMPTY: StudyContentLibraryPage = { items: [], batches: [], nextOffset: null };

/** The imported content of a source, page after page. Another source or search begins anew. */
export function useStudyContentLibrary(source: StudyContentLibrarySource, query: string) {
  const { token } = useAuth();
  const [page, setPage] = useState(EMPTY);
  const [loading, setLoading] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const rounds = useGeneration(token);

  const load = useStableCallback(async (offset: number) => {
    if (!token) return;
    const isCurrent = rounds.next();
    setLoading(true);
    setError(null);
    try {
      const next = await getStudyContentLibrary(token, source, offset, query);
      if (!isCurrent()) return;
      setPage((held) => {
        if (offset === 0) return next;
        const known = new Set(held.items.map(({ id }) => id));
        return { ...next, items: [...held.items, ...next.items.filter(({ id }) => !known.has(id))] };
      });
    } catch (failure) {
      if (isCurrent()) setError((failure instanceof Error && failure.message) || '内容暂时未能加载，请重试。');
    } finally {
      if (isCurrent()) setLoading(false);
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another question has another answer
  useEffect(() => {
    setPage(EMPTY);
    void load(0);
  }, [load, token, source, query]);

  return {
    ...page,
    loading,
    error,
    hasMore: page.nextOffset !== null,
    reload: () => void load(0),
    loadMore: () => void load(page.nextOffset ?? 0),
  };
}
