import { call } from '../call';

export const vision = {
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
