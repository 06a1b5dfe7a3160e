import { type SetStateAction, useEffect, useMemo, useRef, useState } from 'react';
import { accessChatSessionDraft, type ChatSessionDraft } from '@/chat/draft';

type Access = ReturnType<typeof accessChatSessionDraft>;

/**
 * The account's draft as the chat holds it. Only a new account or a draft that was cleared gives another accessor, so
 * what an operation was given when it began still tells it whether its chat is the current one.
 */
function useKeptAccess(userId: string | null): Access {
  const fresh = accessChatSessionDraft(userId);
  const [kept, setKept] = useState({ userId, access: fresh });
  const outdated = kept.userId !== userId || (!kept.access.current() && fresh.current());
  if (!outdated) return kept.access;
  setKept({ userId, access: fresh });
  return fresh;
}

/** Everything of the draft but its text, which the composer follows by itself. */
export function useChatSessionDraft(userId: string | null) {
  const access = useKeptAccess(userId);
  const mounted = useRef(false);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);

  const [seen, setSeen] = useState(() => ({ access, draft: access.read() }));
  // A draft that was read for another account is never shown.
  const { images, reference, toolContext } = useMemo(
    () => (seen.access === access ? seen.draft : access.read()),
    [seen, access],
  );
  useEffect(() => {
    const read = () => setSeen({ access, draft: access.read() });
    const stop = access.subscribe('context', read);
    read();
    return stop;
  }, [access]);

  const operations = useMemo(() => {
    const isCurrent = () => mounted.current && access.current();
    const setter =
      <Key extends keyof ChatSessionDraft>(key: Key) =>
      (next: SetStateAction<ChatSessionDraft[Key]>) => {
        if (!isCurrent()) return;
        access.patch({ [key]: typeof next === 'function' ? next(access.read()[key]) : next });
      };
    return {
      access,
      /** Every operation asks after each wait: the same account, its draft not cleared since, the chat still open. */
      isCurrent,
      setImages: setter('images'),
      setReference: setter('reference'),
      setToolContext: setter('toolContext'),
      acknowledgeImages: access.acknowledgeImages,
      acknowledgeReference: access.acknowledgeReference,
    };
  }, [access]);
  return { ...operations, images, reference, toolContext };
}

export type ChatDraft = ReturnType<typeof useChatSessionDraft>;
