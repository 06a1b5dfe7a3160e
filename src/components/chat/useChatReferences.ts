/*
 * Loads the user's own footprints, collections or notes as drafts that can be quoted in the chat.
 * A change of kind, search or account starts a new round; the matching source fetches rows, which
 * are turned into drafts and put into state.
 */
import { useEffect, useState } from 'react';
import { api } from '@/api';
import { createChatUserReferenceDraft } from '@/chat/chatReferences';
import type { ChatUserReferenceDraft } from '@/contracts/chatContext';
import { useGeneration } from '@/core/generation';

type Kind = ChatUserReferenceDraft['kind'];
type Draft = Parameters<typeof createChatUserReferenceDraft>[0];

/**
 * Footprints and collections send this limit to the server; notes are cut to it after filtering.
 */
const LIMIT = 50;
/** Typing on makes one request, not one for each key. */
const SEARCH_DELAY_MS = 260;

type FootprintRow = { id: string; title?: string; content?: string; updatedAt?: number; createdAt?: number };

const sources: Record<Kind, (token: string, search: string) => Promise<Omit<Draft, 'kind'>[]>> = {
  async footprint(token, q) {
    const answer = await api.getFootprints(token, { limit: LIMIT, compactImages: true, q });
    return (answer as { footprints: FootprintRow[] }).footprints.map(
      ({ id, title, content, updatedAt, createdAt }) => ({
        id,
        title: title || content || '一条足迹',
        excerpt: content || title,
        updatedAt: updatedAt || createdAt,
      }),
    );
  },
  async collection(token, q) {
    const { items } = await api.getCollections(token, { q, limit: LIMIT });
    return items.map(({ id, title, summary, detail, updatedAt }) => ({
      id,
      title,
      excerpt: summary || detail || undefined,
      updatedAt,
    }));
  },
  /** The server lists all notes; they are searched here. */
  async note(token, search) {
    const { notes } = await api.listNotes(token);
    // An empty search becomes '', which every text includes, so the first 50 notes are returned.
    const wanted = search.trim().toLowerCase();
    return notes
      .filter(({ title, excerpt }) => [title, excerpt].some((text) => text.toLowerCase().includes(wanted)))
      .slice(0, LIMIT)
      .map(({ id, title, excerpt, updatedAt }) => ({ id, title, excerpt: excerpt || title, updatedAt }));
  },
};

type Found = { items: ChatUserReferenceDraft[]; loading: boolean; error: string | null };
/**
 * Spreading this into each final state also sets loading back to false.
 */
const NOTHING: Found = { items: [], loading: false, error: null };

type Asked = { visible: boolean; kind: Kind; search: string; token: string | null; accountId: string | null };

/** What the user can quote. Only the answer to the latest question counts. */
export function useChatReferences({ visible, kind, search, token, accountId }: Asked): Found {
  const [found, setFound] = useState(NOTHING);
  const rounds = useGeneration();
  useEffect(() => {
    // While hidden nothing is asked, and what was found last stays in state.
    if (!visible) return;
    // Taken before the delay, so an older request that answers during the wait is already out of
    // date.
    const isCurrent = rounds.next();
    async function load() {
      if (!token || !accountId) {
        setFound({ ...NOTHING, error: '登录后才能引用自己的内容。' });
        return;
      }
      // The old items stay while the new ones load, so the list does not flash empty.
      setFound((held) => ({ ...held, loading: true, error: null }));
      try {
        const rows = await sources[kind](token, search);
        // A row for which no draft is made falls back to an empty array, which flatMap drops.
        const items = rows.flatMap((row) => createChatUserReferenceDraft({ kind, ...row }) ?? []);
        if (isCurrent()) setFound({ ...NOTHING, items });
      } catch {
        if (isCurrent()) setFound({ ...NOTHING, error: '这部分内容暂时没加载出来，稍后再试一次。' });
      }
    }
    if (!search) {
      void load();
      return;
    }
    // Typing "a" and then "ab" within 260 ms clears the first timer, so only "ab" is sent. An
    // empty search has no such wait.
    const timer = setTimeout(load, SEARCH_DELAY_MS);
    return () => clearTimeout(timer);
  }, [visible, kind, search, token, accountId, rounds]);
  return found;
}
