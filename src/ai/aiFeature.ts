import { userFacingErrorMessage } from '@/api/userFacingError';
import type { AiEntryKey } from '@/contracts/aiEntryAvailability';
import { getAiEntry } from './aiEntries';
import { type ByokFeaturePaths, runByokFeatureWithLocalKey } from './byokFeature';
import { isByokFeatureInterceptedError } from './byokFeatureHttp';
import { ByokKeyStoreError } from './byokKeyStore';
import { ByokTransportError, describeByokError } from './byokTransport';

/** An AI feature gave no result. The message is a sentence for the user. */
export class AiFeatureError extends Error {
  override name = 'AiFeatureError';
}

export type AiFeature<T> = {
  entry: AiEntryKey;
  userId: string;
  token: string;
  signal: AbortSignal;
  /** Asks the server, which answers with a model or rules of its own. */
  platform(): Promise<T>;
  /** The same for the user's own key: the pair of paths, the request, and the reader of the result. */
  paths: ByokFeaturePaths;
  request: unknown;
  parseResult(json: unknown): T;
};

/** Runs a feature where its entry says at this moment. Whatever it fails with, `aiFailureText` has the words. */
export async function runAiFeature<T>({ entry, platform, ...ownKey }: AiFeature<T>): Promise<T> {
  const { action } = getAiEntry(entry);
  if (action.kind === 'guide') throw new AiFeatureError(action.notice.message);
  if (action.engine !== 'byok') return platform();
  const answer = await runByokFeatureWithLocalKey(ownKey);
  if (!answer.ok) throw new AiFeatureError(answer.message);
  return answer.result;
}

/** What to tell of a failure on any road to a model; null when the app has already shown what is needed. */
export function aiFailureText(error: unknown, fallback: string): string | null {
  if (isByokFeatureInterceptedError(error)) return null;
  if (error instanceof ByokTransportError || error instanceof ByokKeyStoreError) return describeByokError(error);
  return userFacingErrorMessage(error, fallback);
}
