/*
 * Reads and edits stored memories, and settles candidates by confirming or deleting them. The
 * typed answers differ in kind: adding or deleting a memory gives a list, updating gives the one
 * item.
 */
import type { ChatTurnMessage } from '@/contracts/chat';
import type { MemoryCandidate, MemoryItem, MemorySummaryResult } from '@/contracts/memory';
import { call, seg } from '../call';

/**
 * Settling a candidate answers with a candidate list; confirming adds the new `item` to it.
 */
type Remaining = { candidates: MemoryCandidate[] };

export const memory = {
  getMemory: (token: string) => call<MemoryItem[]>('GET', '/memory', token),
  addMemory: (token: string, content: string) => call<MemoryItem[]>('POST', '/memory', token, { content }),
  // The type asks for at least one of `pinned` and `content`.
  updateMemory: (token: string, memoryId: string, changes: { pinned: boolean } | { content: string }) =>
    call<MemoryItem>('PATCH', `/memory/${seg(memoryId)}`, token, changes),
  deleteMemory: (token: string, memoryId: string) => call<MemoryItem[]>('DELETE', `/memory/${seg(memoryId)}`, token),
  getMemoryCandidates: (token: string) => call<MemoryCandidate[]>('GET', '/memory/candidates', token),
  confirmMemoryCandidate: (token: string, candidateId: string) =>
    call<Remaining & { item: MemoryItem }>('POST', `/memory/candidates/${seg(candidateId)}/confirm`, token, {}),
  deleteMemoryCandidate: (token: string, candidateId: string) =>
    call<Remaining>('DELETE', `/memory/candidates/${seg(candidateId)}`, token),
  // An empty query is still sent: purpose `home` alone gives `?purpose=home&query=&limit=4`.
  getMemoryHighlights: (token: string, purpose: string, query = '', limit = 4) =>
    call('GET', `/memory/highlights?purpose=${seg(purpose)}&query=${seg(query)}&limit=${seg(limit)}`, token),
  // `Partial` means any field of the summary may be missing.
  summarizeMemory: (token: string, recentMessages: readonly ChatTurnMessage[]) =>
    call<Partial<MemorySummaryResult>>('POST', '/memory/summarize', token, { recentMessages }),
};
