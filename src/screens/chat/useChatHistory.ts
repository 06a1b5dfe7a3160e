import { useEffect, useRef } from 'react';
import { api } from '@/api';
import { readScreenSnapshot, writeScreenSnapshot } from '@/cache/screenSnapshots';
import type { ChatMessage } from '@/contracts/chat';
import { isRecord } from '@/core/text';
import { useForegroundPolling } from '@/navigation/useForegroundPolling';
import {
  CHAT_SNAPSHOT_ROWS,
  CHAT_SNAPSHOT_VERSION,
  greetingRow,
  isGreeting,
  isLocalRow,
  isSameChatRow,
  isSameProjectedChatHistory,
  pairChatRows,
  reconcileAuthoritativeChatHistory,
} from './chatScreenShared';
import type { ChatRoom } from './useChatRoom';

const EVERY_MS = 15_000;
const SNAPSHOT = 'chat-history';

/** The server's rows, of which only the text is taken: a card that nobody has checked could break the list. */
export const plainRows = (answer: unknown): ChatMessage[] =>
  (Array.isArray(answer) ? answer : []).filter(isRecord).flatMap((row): ChatMessage[] => {
    const { id, role, content, createdAt, aiGenerated, isCrisis } = row;
    if (typeof id !== 'string' || typeof content !== 'string' || (role !== 'user' && role !== 'assistant')) return [];
    return [
      {
        id,
        role,
        content,
        createdAt: typeof createdAt === 'number' ? createdAt : 0,
        ...(typeof aiGenerated === 'boolean' && { aiGenerated }),
        ...(isCrisis === true && { isCrisis }),
      },
    ];
  });

export function keepChatSnapshot(userId: string, rows: readonly ChatMessage[]) {
  const last = rows.slice(-CHAT_SNAPSHOT_ROWS);
  writeScreenSnapshot(userId, SNAPSHOT, CHAT_SNAPSHOT_VERSION, last).catch(() => undefined);
}

/**
 * The last question that went wrong, with what was said about it: the user is told that it is still there. If the server
 * has it after all, its reply is there, too.
 */
function lastFailure(local: readonly ChatMessage[], server: readonly ChatMessage[]): ChatMessage[] {
  const [question, error] = local.slice(-2);
  if (!error?.isError) return [];
  const isStored = [...pairChatRows(local, server).values()].includes(question);
  return isStored ? [] : [question, error];
}

/** The list once the server's whole history is known, with the photos that are kept on this phone. */
export function mergedHistory(held: readonly ChatMessage[], server: readonly ChatMessage[]): readonly ChatMessage[] {
  const before = new Map(held.map((row) => [row.id, row]));
  const photos = new Map(server.map(({ id, imageUris }) => [id, imageUris]));
  const merged = reconcileAuthoritativeChatHistory(held, server).map((row) => {
    const { imageUris: _, ...rest } = row;
    const imageUris = photos.get(row.id);
    const next = imageUris ? { ...rest, imageUris } : rest;
    const known = before.get(row.id);
    // What has not changed isn't drawn anew.
    return known && isSameChatRow(known, next) ? known : next;
  });
  const next = [...merged, ...lastFailure(held, server)];
  if (next.length === 0) return held.length === 1 && isGreeting(held[0]) ? held : [greetingRow()];
  return isSameProjectedChatHistory(held, next) ? held : next;
}

/** Keeps the conversation as the server has it, and shows the last rows known until it has answered. */
export function useChatHistory(room: ChatRoom) {
  const { token, accountId, histories, working, setMessages } = room;
  const answered = useRef(false);

  useEffect(() => {
    let current = true;
    async function recall() {
      const stored = plainRows(await readScreenSnapshot(accountId, SNAPSHOT, CHAT_SNAPSHOT_VERSION));
      if (stored.length === 0) return;
      const known = await room.sentImages().project(stored, false);
      if (!current || answered.current) return;
      setMessages((held) => (held.length === 1 && isGreeting(held[0]) ? known : held));
    }
    if (accountId) recall().catch(() => undefined);
    return () => {
      current = false;
    };
  }, [accountId, room.sentImages, setMessages]);

  useForegroundPolling({
    enabled: token !== null,
    intervalMs: EVERY_MS,
    async poll({ isCurrent }) {
      if (!token || working.current) return;
      const isLatest = histories.next();
      const countsForImages = room.sentImages().captureHistoryRead();
      const applies = () => countsForImages() && isCurrent() && isLatest() && !working.current;
      const server = plainRows(await api.getChatMessages(token));
      if (!applies()) return;
      const projected = await room.sentImages().project(server, true, applies);
      answered.current = true;
      if (!applies()) return;
      if (accountId) keepChatSnapshot(accountId, server);
      takeInHistory(room, projected);
    },
  });
}

/** Rows that another phone has deleted take with them what was known of them. */
export function takeInHistory({ rows, setMessages, forgetAllBut }: ChatRoom, server: readonly ChatMessage[]) {
  const there = new Set(server.map(({ id }) => id));
  const isGone = (row: ChatMessage) => !there.has(row.id) && !isGreeting(row) && !isLocalRow(row) && !row.isError;
  const hasGone = rows.current.some(isGone);
  setMessages((held) => mergedHistory(held, server));
  if (hasGone) forgetAllBut(rows.current);
}
