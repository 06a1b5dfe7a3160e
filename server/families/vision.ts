/*
 * Has pictures described or read by the model, and checks the same exchange when the app asks a
 * provider with the user's own key. The server's own road goes from admission through readAsked
 * and readPictures to the model, and the answer is admitted again before usable trims it. The
 * own-key road is split in two: preflight checks the question before the app asks, and complete
 * checks the text that came back. Both roads end in usable, so they report unusable output in the
 * same way.
 */
import {
  buildImageRecognitionSystemPrompt,
  buildImageRecognitionUserQuestion,
  imageRecognitionOutputFailure,
  normalizeVisionQuestion,
  parseImageRecognitionPurpose,
  parseImageVisionConversation,
} from '@/ai/imageRecognitionPlan';
import type { JsonRecord } from '@/core/text';
import { aiTables, createAi } from '../ai';
import { ApiFailure, badRequest } from '../errors';
import type { Family } from '../family';
import { optional, text } from '../input';

/**
 * Only JPEG data URIs pass. Web addresses do not match, so none is handed on to the model.
 */
const PICTURE = /^data:image\/jpeg;base64,[A-Za-z0-9+/]+={0,2}$/;
const MAX_PICTURES = 9;
/**
 * Counts characters of the whole data URI. Base64 turns 3 bytes into 4 characters, so this is
 * about 525,000 bytes of picture.
 */
const LONGEST_PICTURE = 700_100;

/**
 * The keys are the failure names that usable looks up.
 */
const UNUSABLE = {
  empty: '图片识别没有返回内容，请换一张更清晰的图片重试。',
  truncated: '这次识别没有完整返回，请减少图片或裁切重点后重试。',
};

function readPictures({ imageDataUris: pictures }: JsonRecord): string[] {
  // The length is tested before the pattern, so an oversized string is refused without being
  // scanned.
  const isPicture = (one: unknown) => typeof one === 'string' && one.length <= LONGEST_PICTURE && PICTURE.test(one);
  if (!Array.isArray(pictures) || pictures.length < 1 || pictures.length > MAX_PICTURES || !pictures.every(isPicture)) {
    throw badRequest('请选择 1 到 9 张图片。');
  }
  return pictures;
}

function readAsked(body: JsonRecord) {
  const purpose = parseImageRecognitionPurpose(body.purpose);
  const conversation = parseImageVisionConversation(body.conversation);
  const question = optional(body, 'question', () => text(body, 'question', { min: 0, max: 200 }));
  // Earlier turns are accepted only with the purpose 'describe'; the other purposes take a single
  // question.
  if (!purpose || !conversation || (conversation.length > 0 && purpose !== 'describe')) throw badRequest();
  return { purpose, conversation, question };
}

function usable(answer: string, finishReason?: string | null) {
  const failure = imageRecognitionOutputFailure(answer, finishReason);
  // Unusable output is an error with a message for the user, not an empty success.
  if (failure) throw new ApiFailure(422, UNUSABLE[failure], 'ai_output_invalid');
  return { text: answer.trim() };
}

/** Reads pictures. With an own key the app asks the provider itself: the pictures never come here. */
export default {
  name: 'vision',
  migrations: aiTables,
  routes(route, services) {
    const ai = createAi(services);

    route(
      'POST',
      '/ai/vision/analyze',
      async ({ userId, body }) => {
        ai.admit(userId, [body.question, body.safetyText]);
        const { purpose, conversation, question } = readAsked(body);
        const pictures = readPictures(body);
        const asked =
          purpose === 'describe'
            ? normalizeVisionQuestion(question)
            : buildImageRecognitionUserQuestion(purpose, question);
        const { text: answer, finishReason } = await ai.ask(userId, {
          messages: [
            { role: 'system', content: buildImageRecognitionSystemPrompt(purpose) },
            ...conversation,
            {
              role: 'user',
              content: [
                { type: 'text', text: asked },
                ...pictures.map((url) => ({ type: 'image_url' as const, image_url: { url } })),
              ],
            },
          ],
          maxOutputTokens: 900,
        });
        // The model's answer passes the same admission as the question before anything of it is
        // returned.
        ai.admit(userId, answer);
        return usable(answer, finishReason);
      },
      { waits: true },
    );

    route('POST', '/ai/vision/byok/preflight', ({ userId, body }) => {
      ai.admit(userId, body.question);
      // Called only for its checks; the values it returns are not needed here.
      readAsked(body);
      return { allowed: true };
    });

    route('POST', '/ai/vision/byok/complete', ({ userId, body }) => {
      ai.admit(userId, [body.question, body.text]);
      readAsked(body);
      // min: 0 lets an empty answer through to usable, which judges the output, instead of failing
      // as bad input. No finish reason is known on this road.
      return usable(text(body, 'text', { trim: false, min: 0, max: 40_000 }));
    });
  },
} satisfies Family;
