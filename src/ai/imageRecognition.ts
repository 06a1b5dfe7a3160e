/*
 * Takes chosen images from compression to recognised text, through the platform or the user's own
 * vision model. The user confirms a plan first, and the current plan is compared with it before
 * compression and again before sending. Files are prepared one by one, then go out in a single
 * request; on the own-key road the server is asked for permission before the model sees the
 * images, and receives the model's text afterwards. The optional assertCurrent callback runs
 * between the slow steps and stops the work by throwing.
 */
import { api } from '@/api';
import type { AiProviderId } from '@/contracts/aiProviderCatalog';
import { takeUnits } from '@/core/text';
import { imageTools } from '@/native/imageTools';
import { getAiEntryRuntime } from './aiEntries';
import { isByokFeatureInterceptedError } from './byokFeatureHttp';
import { sendByokVisionCompletion } from './byokTransport';
import {
  buildImageRecognitionSystemPrompt,
  buildImageRecognitionUserQuestion,
  type ImageRecognitionPlan,
  type ImageRecognitionPurpose,
  type ImageVisionMessage,
  imageRecognitionOutputFailure,
  imageRecognitionPlanKey,
  parseImageVisionConversation,
  resolveImageRecognitionPlan,
  VISION_QUESTION_MAX_CHARS,
} from './imageRecognitionPlan';

/** No image was read. The message is a sentence for the user. */
export class ImageRecognitionError extends Error {
  override name = 'ImageRecognitionError';
}

/**
 * The asserts return type lets callers go on with a narrowed value: after demand(token, …) the
 * token is a string. An empty string fails like null.
 */
function demand(ok: unknown, problem: string): asserts ok {
  if (!ok) throw new ImageRecognitionError(problem);
}

export const isImageRecognitionInterceptedError = isByokFeatureInterceptedError;

/** Where images would go if they were sent now. */
export const currentImageRecognitionPlan = (purpose: ImageRecognitionPurpose): ImageRecognitionPlan =>
  resolveImageRecognitionPlan({ purpose, runtime: getAiEntryRuntime() });

type Request = {
  /** What the user has confirmed. Images go nowhere else: when the settings have changed since, nothing is sent. */
  plan: ImageRecognitionPlan;
  /**
   * Checked when files are turned into images and once more before the request, since
   * requestPreparedImageVision can also be called by itself.
   */
  imageConsent: boolean;
  token: string | null;
  /**
   * Needed for the user's own model alone; the platform road does not ask for it.
   */
  userId?: string | null;
  question?: string;
  /** Earlier turns of a chat, for "describe" only. */
  conversation?: readonly ImageVisionMessage[];
  /** Throws when the caller's page or account is no longer there; asked between the steps. */
  assertCurrent?(): void | Promise<void>;
  /** For a caller without the app's stores. */
  resolveCurrentPlan?(): ImageRecognitionPlan | Promise<ImageRecognitionPlan>;
};

/**
 * Compares keys, not objects, so a plan that was rebuilt with the same purpose, engine and model
 * still counts as the confirmed one.
 */
async function demandSamePlan({ plan, resolveCurrentPlan }: Request, problem: string) {
  const current = resolveCurrentPlan ? await resolveCurrentPlan() : currentImageRecognitionPlan(plan.purpose);
  demand(imageRecognitionPlanKey(current) === imageRecognitionPlanKey(plan), problem);
}

// ── Compression ──────────────────────────────────────────────────────────────────────────────────────────────────────

export const CHAT_VISION_MAX_IMAGE_BASE64_CHARS = 700_000;

/**
 * Tried in this order, and the first result that fits is used, so the sizes must go from the
 * largest down to keep as much detail as possible.
 */
const TRIES = [
  { width: 1200, quality: 0.6 },
  { width: 900, quality: 0.5 },
  { width: 720, quality: 0.4 },
];

/** A JPEG that is small enough to send. */
export async function compressChatVisionImage(uri: string): Promise<{ uri: string; base64: string }> {
  // One oversized result decides the error, even among failed encodings: null, too large, null
  // ends as image_too_large.
  let tooLarge = false;
  for (const size of TRIES) {
    const image = await imageTools.convert(uri, { ...size, format: 'jpeg', base64: true });
    // A conversion without data is no reason to stop, as a smaller size may still work.
    if (!image.base64) continue;
    if (image.base64.length <= CHAT_VISION_MAX_IMAGE_BASE64_CHARS) return { uri: image.uri, base64: image.base64 };
    tooLarge = true;
  }
  throw new Error(tooLarge ? 'image_too_large' : 'image_encode_failed');
}

// ── One request for images that are ready ────────────────────────────────────────────────────────────────────────────

const CHANGED = '识别设置已经变化，请重新确认图片去向。';

/**
 * Checks that cost nothing come first: blocked plan, consent, whether the page and plan are
 * current, then sign-in. Nothing reaches the server or a provider until they have passed.
 */
export async function requestPreparedImageVision(request: Request & { images: readonly string[] }) {
  const { plan, images, imageConsent, token, userId, question, assertCurrent, resolveCurrentPlan } = request;
  if (plan.kind === 'blocked') throw new ImageRecognitionError(plan.message);
  demand(imageConsent, '请先确认图片识别方式与图片去向。');
  await assertCurrent?.();
  await demandSamePlan(request, CHANGED);
  demand(token, '请先登录后使用图片识别。');

  const { purpose } = plan;
  // A missing conversation becomes an empty list, which suits all purposes, while an invalid one
  // becomes null and is refused. Earlier turns with a purpose other than "describe" are refused
  // too.
  const conversation = parseImageVisionConversation(request.conversation);
  demand(conversation && (conversation.length === 0 || purpose === 'describe'), '本次对话已达上限，请重新截图开始。');
  // A blank question becomes undefined, so it counts as not asked at all.
  const asked = takeUnits(question?.trim() ?? '', VISION_QUESTION_MAX_CHARS) || undefined;

  if (plan.engine === 'platform') {
    await assertCurrent?.();
    return api.analyzeVision(token, images, undefined, asked, purpose, conversation);
  }

  demand(userId, '请先登录后使用你自己的视觉模型。');
  // Shared by the permission request and the final report, so the server sees the same question
  // and conversation both times. The images are not part of it.
  const common = { purpose, question: asked, ...(conversation.length > 0 && { conversation }) };
  const { allowed } = await api.preflightVisionByok(token, common);
  demand(allowed === true, '图片识别暂未获得授权。');
  // The permission request took time, so the page and, with a caller's own resolver, the plan are
  // checked again just before the images leave.
  await assertCurrent?.();
  if (resolveCurrentPlan) await demandSamePlan(request, CHANGED);
  const { providerId, modelId } = plan;
  const toProvider = { userId, providerId, modelId, imageDataUris: images, purpose, question: asked, conversation };
  const answer = await requestByokVision(toProvider);
  // Has to run before the report to the server, so that a cut or empty answer is not passed on as
  // a result.
  const failure = imageRecognitionOutputFailure(answer.text, answer.finishReason);
  demand(failure !== 'truncated', '这次识别没有完整返回，请减少图片或裁切重点后重试。');
  demand(failure !== 'empty', '图片识别没有返回内容，请换一张更清晰的图片重试。');
  await assertCurrent?.();
  // The caller receives the server's reply to the model's text, not that text directly.
  return api.completeVisionByok(token, { ...common, text: answer.text });
}

/** Asks the user's own vision model, without the server. */
export const requestByokVision = ({
  userId,
  providerId,
  modelId,
  imageDataUris,
  purpose = 'describe',
  question,
  conversation,
}: {
  userId: string;
  providerId: AiProviderId;
  modelId: string;
  imageDataUris: readonly string[];
  purpose?: ImageRecognitionPurpose;
  question?: string;
  conversation?: readonly ImageVisionMessage[];
}) =>
  sendByokVisionCompletion(userId, {
    providerId,
    modelId,
    conversation,
    systemPrompt: buildImageRecognitionSystemPrompt(purpose),
    message: {
      text: buildImageRecognitionUserQuestion(purpose, question),
      images: imageDataUris.map((dataUri) => ({ dataUri })),
    },
    maxTokens: 900,
  });

// ── From chosen files to their text ──────────────────────────────────────────────────────────────────────────────────

export type RecognizedImages = { source: 'vision'; text: string; failedImageIndexes: number[] };

/**
 * Leaves preparing and sending to its two callbacks, so it needs neither the server nor the image
 * converter itself. It repeats the check for a blocked plan because it can be called without
 * recognizeSelectedImages.
 */
export async function executeImageRecognition({
  plan,
  uris,
  imageConsent,
  prepareImage,
  requestVision,
}: Pick<Request, 'plan' | 'imageConsent'> & {
  uris: readonly string[];
  prepareImage(uri: string): Promise<{ base64: string | null }>;
  requestVision(dataUris: string[]): Promise<{ text?: string }>;
}): Promise<RecognizedImages> {
  if (plan.kind === 'blocked') throw new ImageRecognitionError(plan.message);
  demand(uris.length >= 1 && uris.length <= 9, '请选择 1 到 9 张图片。');
  demand(imageConsent, '请先确认将这些图片交给 AI 识别。');
  const images: string[] = [];
  // One after another: a phone has no memory for nine photos at once.
  for (const uri of uris) {
    const { base64 } = await prepareImage(uri);
    // One image that can't be prepared ends the whole run before anything is sent. This is why
    // failedImageIndexes is empty in a successful result.
    demand(base64, '图片处理失败，请重新选择图片。');
    images.push(`data:image/jpeg;base64,${base64}`);
  }
  const text = (await requestVision(images)).text?.trim();
  // Text that is missing or consists of whitespace fails here, so a returned result has readable
  // text.
  demand(text, '这次没有得到可用的识别结果，请重试。');
  return { source: 'vision', text, failedImageIndexes: [] };
}

/** Reads the images that the user has chosen, under the plan that the user has confirmed. */
export async function recognizeSelectedImages({
  uris,
  ...request
}: Request & { uris: readonly string[] }): Promise<RecognizedImages> {
  const { plan, imageConsent, assertCurrent } = request;
  await assertCurrent?.();
  // Checked before compression so that no work is done for an outdated plan;
  // requestPreparedImageVision checks again because compression takes time.
  await demandSamePlan(request, '识别设置已经变化，请重新选择识别方式并确认图片去向。');
  return executeImageRecognition({
    plan,
    uris,
    imageConsent,
    async prepareImage(uri) {
      await assertCurrent?.();
      const image = await compressChatVisionImage(uri);
      // Asked on both sides of the conversion, since the user may leave or switch accounts while
      // it runs.
      await assertCurrent?.();
      return image;
    },
    // The rest of the request travels along unchanged, so the inner checks use the same plan,
    // consent and callbacks.
    requestVision: (images) => requestPreparedImageVision({ ...request, images }),
  });
}
