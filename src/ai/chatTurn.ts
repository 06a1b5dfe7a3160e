/*
 * Runs a chat turn in up to three steps: the server plans, the user's model answers, and the
 * server turns that answer into the reply. Either server call may return a finished reply instead
 * of an envelope, and then the turn ends there. Expected failures come back as ok: false with a
 * sentence for the user, whereas a cancelled model call and errors thrown by the server calls
 * reject.
 */
import { api } from '@/api';
import {
  BYOK_EXECUTION_SCHEMA_VERSION,
  type ByokExecutionPlan,
  isByokFeatureEnvelope,
  parseByokFeatureResponse,
} from '@/contracts/byokExecution';
import type { ChatPetStatus, ChatSendResponse, ChatTurnMessage } from '@/contracts/chat';
import type { ChatInputContext } from '@/contracts/chatContext';
import { parseChatMedicalSafetyFeedback } from '@/contracts/medicalSafetyFeedback';
import { BYOK_KEY_MISSING_MESSAGE } from './byokFeature';
import { getByokProfile } from './byokRuntime';
import { describeByokError, sendByokCompletion } from './byokTransport';

export type ChatTurn = {
  messages: readonly ChatTurnMessage[];
  petStatus: ChatPetStatus;
  sceneHint: string;
  inputContext?: ChatInputContext;
};

/** A turn on the user's own key gave no reply. The message is a sentence for the user. */
export class ByokChatTurnError extends Error {
  override name = 'ByokChatTurnError';
}

export type ByokChatTurnResult = { ok: true; response: ChatSendResponse } | { ok: false; message: string };

const failed = (message: string): ByokChatTurnResult => ({ ok: false, message });

/**
 * Takes the server's reply as it is, except for the safety feedback, which is parsed again.
 * Feedback that parses to null becomes undefined, so readers have one form of "none" to handle.
 */
function answered(answer: unknown): ByokChatTurnResult {
  const response = answer as ChatSendResponse;
  const medicalSafetyFeedback = parseChatMedicalSafetyFeedback(response.medicalSafetyFeedback) ?? undefined;
  return { ok: true, response: { ...response, medicalSafetyFeedback } };
}

/**
 * One turn of the chat on the user's own key: the server plans the question, the phone asks the user's model, the server
 * makes the reply of its answer. Whatever needs no model, such as help in a crisis, comes back at once.
 */
export async function sendChatTurnWithLocalKey({
  token,
  userId,
  messages,
  petStatus,
  sceneHint,
  inputContext,
}: ChatTurn & { token: string; userId: string }): Promise<ByokChatTurnResult> {
  // Read once, before the first await, so the model that is asked and the model reported to the
  // server are the same even if the settings change during the turn.
  const profile = getByokProfile();
  if (!profile) return failed(BYOK_KEY_MISSING_MESSAGE);
  const { providerId, modelId } = profile;

  const planned = await api.chatSendByokPlan(token, messages, petStatus, sceneHint, inputContext);
  // No envelope means that the server has already answered and no model has to be asked.
  if (!isByokFeatureEnvelope(planned)) return answered(planned);
  const envelope = parseByokFeatureResponse(planned, (json) => json);
  if (envelope.outcome === 'failed') return failed(envelope.safeMessage);
  // A ready envelope carries no plan to run at this stage. Returning here also narrows the type,
  // so that plan exists below.
  if (envelope.outcome === 'ready') return failed('这次没能准备好对话内容，再说一次试试。');

  const { plan } = envelope;
  const output = await ask(userId, { providerId, modelId }, plan);
  if ('message' in output) return failed(output.message);
  // The conversation is sent a second time, with the same values as for the plan, and planToken
  // goes back beside the model's text.
  const completed = await api.chatSendByokComplete(token, {
    messages,
    petStatus,
    sceneHint,
    inputContext,
    byokSubmission: {
      schemaVersion: BYOK_EXECUTION_SCHEMA_VERSION,
      planToken: plan.planToken,
      outputText: output.text,
      finishReason: 'unknown',
      providerId,
      modelId,
      inputTokens: output.usage.inputTokens,
      outputTokens: output.usage.outputTokens,
    },
  });
  if (!isByokFeatureEnvelope(completed)) return answered(completed);
  const end = parseByokFeatureResponse(completed, (json) => json);
  return failed(end.outcome === 'failed' ? end.safeMessage : '这次没能回上话，再说一次试试。');
}

type Model = Pick<Parameters<typeof sendByokCompletion>[1], 'providerId' | 'modelId'>;

/**
 * Gives either the completion or an object with a message, and the caller tells them apart by that
 * key.
 */
async function ask(userId: string, model: Model, plan: ByokExecutionPlan) {
  const { messages, maxOutputTokens: maxTokens, jsonMode, temperature } = plan;
  try {
    return await sendByokCompletion(userId, {
      ...model,
      messages,
      maxTokens,
      jsonMode,
      temperature: temperature ?? undefined,
    });
  } catch (error) {
    // A cancelled request must reach the caller as an abort; described like other errors, it would
    // show up as a failed turn.
    if (error instanceof Error && error.name === 'AbortError') throw error;
    return { message: describeByokError(error) };
  }
}
