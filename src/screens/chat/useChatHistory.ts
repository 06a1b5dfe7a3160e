/*
 * Polls the server for the conversation and folds each answer into the rows on screen, with a
 * stored snapshot of the last rows standing in until the first answer. Both routes pass through
 * the sentImages projection before they reach setMessages. The `answered` ref settles which one
 * wins: once a poll has projected its rows, a slow snapshot read no longer touches the screen.
 */
import { useEffect, useRef } from 'react';
import { api } from '@/api';
import { readScreenSnapshot, writeScreenSnapshot } from '@/cache/screenSnapshots';
import type { ChatMessage } from '@/contracts/chat';
import { useForegroundPolling } from '@/navigation/useForegroundPolling';
import {
  CHAT_SNAPSHOT_ROWS,
  CHAT_SNAPSHOT_VERSION,
  isGreeting,
  isLocalRow,
  mergedHistory,
  plainRows,
} from './chatScreenShared';
import type { ChatRoom } from './useChatRoom';

const EVERY_MS = 15_000;
const SNAPSHOT = 'chat-history';

export function keepChatSnapshot(userId: string, rows: readonly ChatMessage[]) {
  const last = rows.slice(-CHAT_SNAPSHOT_ROWS);
  writeScreenSnapshot(userId, SNAPSHOT, CHAT_SNAPSHOT_VERSION, last).catch(() => undefined);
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
      // Only a screen holding nothing but the greeting takes the snapshot, so rows added during
      // the read stay.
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
      // These checks are taken before the request, so they compare its late answer with the moment
      // it started.
      const isLatest = histories.next();
      const countsForImages = room.sentImages().captureHistoryRead();
      const applies = () => countsForImages() && isCurrent() && isLatest() && !working.current;
      const server = plainRows(await api.getChatMessages(token));
      if (!applies()) return;
      const projected = await room.sentImages().project(server, true, applies);
      answered.current = true;
      // Projecting waits too, and a send or deletion may have begun meanwhile, so the question is
      // put again before anything is written.
      if (!applies()) return;
      if (accountId) keepChatSnapshot(accountId, server);
      takeInHistory(room, projected);
    },
  });
}

/** Rows that another phone has deleted take with them what was known of them. */
export function takeInHistory({ rows, setMessages, forgetAllBut, draft }: ChatRoom, server: readonly ChatMessage[]) {
  // A failed question exists only while the very last row is an error.
  const failed = rows.current.at(-1)?.isError ? rows.current.findLast(({ role }) => role === 'user') : undefined;
  const there = new Set(server.map(({ id }) => id));
  const isGone = (row: ChatMessage) => !there.has(row.id) && !isGreeting(row) && !isLocalRow(row) && !row.isError;
  // Must run before the merge: afterwards the deleted rows can no longer be found. The later reads
  // of rows.current need the merged rows.
  const hasGone = rows.current.some(isGone);
  setMessages((held) => mergedHistory(held, server));
  if (hasGone) forgetAllBut(rows.current);
  // It was answered after all, so its words need not wait in the composer to be sent again.
  const isAnswered = failed && rows.current.every(({ id }) => id !== failed.id);
  if (isAnswered && draft.access.read().text.trim() === failed.content) draft.access.patch({ text: '' });
}
