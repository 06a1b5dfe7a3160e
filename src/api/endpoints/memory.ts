import { call, seg } from '../call';

export const memory = {
  getMemory: (token: string) => call('GET', '/memory', token),
  addMemory: (token: string, content: string) => call('POST', '/memory', token, { content }),
  updateMemory: (token: string, memoryId: string, changes: object) =>
    call('PATCH', `/memory/${seg(memoryId)}`, token, changes),
  deleteMemory: (token: string, memoryId: string) => call('DELETE', `/memory/${seg(memoryId)}`, token),
  getMemoryCandidates: (token: string) => call('GET', '/memory/candidates', token),
  confirmMemoryCandidate: (token: string, candidateId: string) =>
    call('POST', `/memory/candidates/${seg(candidateId)}/confirm`, token, {}),
  deleteMemoryCandidate: (token: string, candidateId: string) =>
    call('DELETE', `/memory/candidates/${seg(candidateId)}`, token),
  getMemoryHighlights: (token: string, purpose: string, query = '', limit = 4) =>
    call('GET', `/memory/highlights?purpose=${seg(purpose)}&query=${seg(query)}&limit=${seg(limit)}`, token),
  summarizeMemory: (token: string, recentMessages: readonly unknown[]) =>
    call('POST', '/memory/summarize', token, { recentMessages }),
};
