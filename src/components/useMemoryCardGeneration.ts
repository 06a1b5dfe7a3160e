import { runAiFeature } from '@/ai/aiFeature';
import { BYOK_FEATURE_PATHS } from '@/ai/byokFeature';
import { api } from '@/api';
import type { AppDialogApi } from '@/components/ui';
import { isRecord } from '@/core/text';
import { useAuth } from '@/session/authContext';
import { useAiFeature } from './useAiFeature';

type MemoryCardRequest = {
  /** The same for each try with the same text. */
  clientRequestId: string;
  requestText: string;
  sourceKind?: string;
  sourceId?: string;
};

/** A deck that is there already, or the job that is making it. */
export type MemoryCardGenerationResult = { deckId: string | null; jobId: string | null };

type OwnKeyDeck = MemoryCardGenerationResult & { needsClassification?: boolean };

function parseCardsResult(json: unknown): OwnKeyDeck {
  if (!isRecord(json) || typeof json.deckId !== 'string' || !json.deckId) throw new Error('memory_card_deck_missing');
  return { deckId: json.deckId, jobId: null, needsClassification: json.needsClassification === true };
}

/** Makes memory cards of a wish in the learner's own words, or of a knowledge card. */
export function useMemoryCardGeneration(dialog: AppDialogApi) {
  const { token, accountId } = useAuth();
  const feature = useAiFeature('word_memorize', dialog);

  /** The server sorts the new deck into a subject. It is a deck without that, too. */
  function classify(deckId: string) {
    if (!token || !accountId) return;
    runAiFeature({
      entry: 'word_memorize',
      token,
      userId: accountId,
      signal: new AbortController().signal,
      paths: BYOK_FEATURE_PATHS.memoryCards,
      request: { stage: 'classify', deckId },
      parseResult: () => null,
      platform: async () => null,
    }).catch(() => undefined);
  }

  async function generate(
    request: MemoryCardRequest,
    failed = { title: '没有提交成功', fallback: '请检查网络后重试。' },
  ): Promise<MemoryCardGenerationResult | undefined> {
    const { requestText, sourceKind, sourceId } = request;
    const result = await feature.start<OwnKeyDeck>({
      platform: async (own) => {
        const { jobId } = await api.generateMemoryCards(own, requestText, { sourceKind, sourceId });
        if (!jobId) throw new Error('memory_card_job_missing');
        return { deckId: null, jobId };
      },
      paths: BYOK_FEATURE_PATHS.memoryCards,
      request: { stage: 'cards', ...request },
      parseResult: parseCardsResult,
      failed,
    });
    if (result?.deckId && result.needsClassification) classify(result.deckId);
    return result && { deckId: result.deckId, jobId: result.jobId };
  }
  return { busy: feature.busy, resolution: feature.resolution, explain: feature.explain, generate };
}
