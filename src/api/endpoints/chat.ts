import { call, seg } from '../call';

/** One turn as every way of answering gets it. The server may then ask questions with more than one right answer. */
const turn = (messages: readonly unknown[], petStatus: object, sceneHint?: string, inputContext?: object) => ({
  messages,
  petStatus,
  sceneHint,
  inputContext,
  capabilities: { practiceMultiAnswer: true },
});

export const chat = {
  /** Asks for what the user's own key has to answer. */
  chatSendByokPlan: (token: string, ...asked: Parameters<typeof turn>) =>
    call('POST', '/chat/send', token, { ...turn(...asked), byok: true }, { noFallback: true }),
  chatSendByokComplete: (token: string, completion: object) =>
    call('POST', '/chat/send/byok/complete', token, completion, { noFallback: true }),
  confirmChatAction: (token: string, confirmationToken: string) =>
    call('POST', '/chat/actions/confirm', token, { confirmationToken }),
  cancelChatAction: (token: string, confirmationToken: string) =>
    call('POST', '/chat/actions/cancel', token, { confirmationToken }),
  generateChatQuestions: (token: string, messages: readonly unknown[], count = 2) =>
    call('POST', '/chat/generate-questions', token, { messages, count }),
  getChatMessages: (token: string) => call('GET', '/chat/messages', token),
  deleteChatTurnAndAfter: (token: string, messageId: string, pendingConfirmationTokens: readonly unknown[] = []) =>
    call('DELETE', `/chat/messages/${seg(messageId)}`, token, { scope: 'turn_and_after', pendingConfirmationTokens }),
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
  getPreferences: (token: string) => call('GET', '/preferences/medical', token),
  savePreferences: (token: string, preferences: object) => call('POST', '/preferences/medical', token, preferences),
  preflightVisionByok: (token: string, preflight: object) =>
    call('POST', '/ai/vision/byok/preflight', token, preflight, { noFallback: true }),
  completeVisionByok: (token: string, completion: object) =>
    call('POST', '/ai/vision/byok/complete', token, completion, { noFallback: true }),

  analyzeVision: (
    token: string,
    imageDataUris: readonly string[],
    safetyText?: string,
    question?: string,
    purpose = 'describe',
    conversation: readonly unknown[] = [],
  ) =>
    call(
      'POST',
      '/ai/vision/analyze',
      token,
      {
        imageDataUris,
        safetyText,
        question,
        purpose,
        conversation: conversation.length > 0 ? conversation : undefined,
      },
      { hint: 120_000, noFallback: true },
    ),
};
