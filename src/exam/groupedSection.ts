/*
 * Loads one section of an exam in batches until it reaches its target or nothing new comes. Unless
 * told otherwise it asks for groups first, and switches for good to single questions when it is
 * refused for lack of groups. The batch functions are passed in, and each call is told the ids
 * already used in the paper and in the section. Other failures go to the caller.
 */
import type { ExamQuestion } from '@/contracts/examQuestion';
import {
  EXAM_QUESTION_GROUP_INVENTORY_UNAVAILABLE_CODE,
  EXAM_QUESTION_GROUP_SERVING_MAX_ITEMS,
} from '@/contracts/examQuestionGroups';
import { isRecord } from '@/core/text';

export type SectionMode = 'grouped' | 'legacy_standalone';

type SectionRequest = {
  sectionItemCount: number;
  /** Already elsewhere in the paper. */
  excludeQuestionIds: readonly string[];
  /**
   * Overrides the choice by size; legacy_standalone skips the grouped attempt.
   */
  initialMode?: SectionMode;
  fetchGroupedBatch(batch: {
    itemCount: number;
    sectionItemCount: number;
    excludeQuestionIds: string[];
  }): Promise<ExamQuestion[]>;
  fetchLegacyBatch(batch: {
    count: number;
    excludeQuestionIds: string[];
    excludeQuestionGroupItems: true;
  }): Promise<{ questions: ExamQuestion[]; disclaimer?: string }>;
};

export type LoadedSection = { questions: ExamQuestion[]; mode: SectionMode; disclaimer: string };

const STANDALONE_BATCH = 10;
/**
 * Two passes in a row without a new question end the section, which may then stay short.
 */
const EMPTY_PASSES = 2;

export const isGroupedQuestionInventoryUnavailable = (error: unknown): boolean =>
  isRecord(error) && error.status === 409 && error.code === EXAM_QUESTION_GROUP_INVENTORY_UNAVAILABLE_CODE;

/**
 * A section of questions that come in groups. Where there are not enough whole groups, it is filled anew with single
 * questions: a section never mixes both.
 */
export async function loadCompatibleGroupedQuestionSection({
  sectionItemCount,
  excludeQuestionIds,
  initialMode,
  fetchGroupedBatch,
  fetchLegacyBatch,
}: SectionRequest): Promise<LoadedSection> {
  const target = Math.max(0, Math.floor(sectionItemCount));
  // Unless told otherwise, a section of 0 or 1 starts with single questions.
  let mode = initialMode ?? (target >= 2 ? 'grouped' : 'legacy_standalone');
  let questions: ExamQuestion[] = [];
  let disclaimer = '';
  let emptyPasses = 0;
  const taken = () => [...excludeQuestionIds, ...questions.map(({ id }) => id)];

  while (questions.length < target && emptyPasses < EMPTY_PASSES) {
    const remaining = target - questions.length;
    const excluded = taken();
    if (mode === 'grouped') {
      const itemCount = Math.min(EXAM_QUESTION_GROUP_SERVING_MAX_ITEMS, remaining);
      const wish = { itemCount, sectionItemCount: remaining, excludeQuestionIds: excluded };
      // Just the refusal for too few groups becomes null and leads to the fallback; other errors
      // end the load.
      const batch = await fetchGroupedBatch(wish).catch((error) => {
        if (!isGroupedQuestionInventoryUnavailable(error)) throw error;
        return null;
      });
      if (batch === null) {
        mode = 'legacy_standalone';
        // Groups gathered so far go too. With a target of 5 and 2 items in hand, all 5 are fetched
        // anew, and the 2 are no longer excluded.
        questions = [];
        continue;
      }
      // An empty batch would leave the count as it is, and the loop would ask again without end,
      // since empty passes are not counted in this mode.
      if (batch.length === 0) throw new Error('grouped section gate returned an empty successful batch');
      if (batch.length > remaining) throw new Error('grouped section batch exceeded its remaining item count');
      if (batch.some(({ id }) => excluded.includes(id))) {
        throw new Error('grouped section batch repeated an excluded question');
      }
      questions.push(...batch);
    } else {
      const count = Math.min(STANDALONE_BATCH, remaining);
      const wish = { count, excludeQuestionIds: excluded, excludeQuestionGroupItems: true } as const;
      const batch = await fetchLegacyBatch(wish);
      const fresh = freshOf(batch.questions, excluded);
      questions.push(...fresh);
      disclaimer = batch.disclaimer || disclaimer;
      // Repeats don't count as progress; one new question resets the count.
      emptyPasses = fresh.length > 0 ? 0 : emptyPasses + 1;
    }
  }
  return { questions, mode, disclaimer };
}

/** Those that are not there yet, each once. */
export function freshOf(questions: readonly ExamQuestion[], taken: readonly string[]): ExamQuestion[] {
  // Adding while filtering also drops repeats within the list; add returns the set, which is
  // truthy.
  const known = new Set(taken);
  return questions.filter(({ id }) => !known.has(id) && known.add(id));
}
