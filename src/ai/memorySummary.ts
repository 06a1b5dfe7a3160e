import type { AiEntryResolution } from '@/contracts/aiEntryAvailability';
import type { ChatTurnMessage } from '@/contracts/chat';
import type { MemorySummaryResult } from '@/contracts/memory';
import { isRecord } from '@/core/text';
import { BYOK_FEATURE_PATHS, runByokFeatureWithLocalKey } from './byokFeature';

/** A reply counts twice: with the line that it answers. */
const MEMORY_SUMMARY_MESSAGE_INTERVAL = 6;
export const MEMORY_SUMMARY_WINDOW = 8;

export const shouldSummarizeMemory = (count: number) => count >= MEMORY_SUMMARY_MESSAGE_INTERVAL;

/** What the chat announces of it. The items themselves are shown where the user looks after them. */
type Noticed = Pick<MemorySummaryResult, 'candidateItems' | 'proposedPetName'>;

function readSummary(json: unknown): Noticed {
  const { candidateItems, proposedPetName } = isRecord(json) ? json : {};
  return {
    candidateItems: Array.isArray(candidateItems) ? candidateItems : [],
    proposedPetName: typeof proposedPetName === 'string' && proposedPetName !== '' ? proposedPetName : null,
  };
}

type ChatTurnSummary = {
  /** Where the chat itself is answered. */
  action: AiEntryResolution['action'];
  token: string;
  userId: string | null;
  recentMessages: readonly ChatTurnMessage[];
  withPlatform(): Promise<unknown>;
};

/** Looks through the last lines for what the pet might remember, on the same road as the talk. */
export async function summarizeMemoryForChatTurn({
  action,
  token,
  userId,
  recentMessages,
  withPlatform,
}: ChatTurnSummary): Promise<Noticed> {
  if (action.kind !== 'run' || action.engine !== 'byok' || !userId) return readSummary(await withPlatform());
  const answer = await runByokFeatureWithLocalKey({
    token,
    userId,
    signal: new AbortController().signal,
    paths: BYOK_FEATURE_PATHS.memorySummary,
    request: { recentMessages },
    parseResult: readSummary,
  });
  if (!answer.ok) throw new Error(answer.message);
  return answer.result;
}
