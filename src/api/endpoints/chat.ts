/*
 * Sends chat turns and handles what follows from them: confirming or cancelling actions, practice
 * questions, history, deletion and safety feedback. Both the ordinary send and the plan for a
 * user's own key build their body with `turn`, so a field added there reaches both. Medical safety
 * feedback is checked in both directions, parsed on the way in and validated on the way out.
 */
import type {
  ChatActionAnswer,
  ChatDeletion,
  ChatMessage,
  ChatPetStatus,
  ChatQuestionsAnswer,
  ChatSendResponse,
  ChatTurnMessage,
} from '@/contracts/chat';
import type { ChatInputContext } from '@/contracts/chatContext';
import {
  isMedicalSafetyFeedbackRequest,
  type MedicalSafetyFeedbackRequest,
  parseChatMedicalSafetyFeedback,
} from '@/contracts/medicalSafetyFeedback';
import { call, seg } from '../call';

/** One turn as every way of answering gets it. The server may then ask questions with more than one right answer. */
const turn = (
  messages: readonly ChatTurnMessage[],
  petStatus: ChatPetStatus,
  sceneHint?: string,
  inputContext?: ChatInputContext,
) => ({
  messages,
  petStatus,
  sceneHint,
  inputContext,
  capabilities: { practiceMultiAnswer: true },
});

export const chat = {
  // The parsed feedback overwrites the raw field, so it must come after the spread. When the
  // parser gives null the field becomes `undefined`, and the rest of the answer is kept.
  async chatSend(token: string, ...asked: Parameters<typeof turn>): Promise<ChatSendResponse> {
    const answer = await call<ChatSendResponse>('POST', '/chat/send', token, turn(...asked));
    const medicalSafetyFeedback = parseChatMedicalSafetyFeedback(answer.medicalSafetyFeedback) ?? undefined;
    return { ...answer, medicalSafetyFeedback };
  },
  /** Asks for what the user's own key has to answer. */
  chatSendByokPlan: (token: string, ...asked: Parameters<typeof turn>) =>
    call('POST', '/chat/send', token, { ...turn(...asked), byok: true }, { noFallback: true }),
  // Like the plan, this sets `noFallback`; the ordinary send doesn't.
  chatSendByokComplete: (token: string, completion: object) =>
    call('POST', '/chat/send/byok/complete', token, completion, { noFallback: true }),
  // The confirmation token names the action, and cancelling takes the same one.
  confirmChatAction: (token: string, confirmationToken: string) =>
    call<ChatActionAnswer>('POST', '/chat/actions/confirm', token, { confirmationToken }),
  cancelChatAction: (token: string, confirmationToken: string) =>
    call('POST', '/chat/actions/cancel', token, { confirmationToken }),
  generateChatQuestions: (token: string, messages: readonly ChatTurnMessage[], count = 2) =>
    call<ChatQuestionsAnswer>('POST', '/chat/generate-questions', token, { messages, count }),
  getChatMessages: (token: string) => call<ChatMessage[]>('GET', '/chat/messages', token),
  // Deletes more than the one message: the scope covers its turn and what follows. Tokens of
  // unconfirmed actions go along in the body, as an empty list by default.
  deleteChatTurnAndAfter: (token: string, messageId: string, pendingConfirmationTokens: readonly string[] = []) =>
    call<ChatDeletion>('DELETE', `/chat/messages/${seg(messageId)}`, token, {
      scope: 'turn_and_after',
      pendingConfirmationTokens,
    }),
  // Being async, it reports an invalid request as a rejected promise, before anything is sent.
  async submitMedicalSafetyFeedback(token: string, feedback: MedicalSafetyFeedbackRequest): Promise<void> {
    if (!isMedicalSafetyFeedbackRequest(feedback)) throw new Error('invalid_medical_safety_feedback_request');
    await call('POST', '/medical-safety/feedback', token, feedback);
  },
};
