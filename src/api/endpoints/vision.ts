/*
 * Sends images or prepared vision requests to the server, either in the two steps of the `byok`
 * calls or in one `analyzeVision` call. All three set `noFallback`, so none is sent to a second
 * address.
 */
import { call } from '../call';

/** The text that the images were found to hold. */
type Recognized = { text?: string };

export const vision = {
  preflightVisionByok: (token: string, preflight: object) =>
    call<{ allowed?: boolean }>('POST', '/ai/vision/byok/preflight', token, preflight, { noFallback: true }),
  completeVisionByok: (token: string, completion: object) =>
    call<Recognized>('POST', '/ai/vision/byok/complete', token, completion, { noFallback: true }),
  // The purpose is 'describe' unless given. An empty conversation is sent as undefined, so the
  // body is the same whether the caller passes `[]` or nothing.
  analyzeVision: (
    token: string,
    imageDataUris: readonly string[],
    safetyText?: string,
    question?: string,
    purpose = 'describe',
    conversation: readonly unknown[] = [],
  ) =>
    call<Recognized>(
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
