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
};
