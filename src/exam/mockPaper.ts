/*
 * Builds a mock exam section by section, then cuts it to a size that can be offered. Gathering
 * follows the order of the question types and sends grouped types to the group loader and others
 * to a loop for single questions. Sections load one after another because each must exclude the
 * ids already in the paper. A section whose questions can't be fetched leaves the paper shorter
 * instead of failing it; picking then looks for a size that whole groups can make up.
 */
import type { ExamUnit } from '@/contracts/examCatalog';
import type { ExamQuestion } from '@/contracts/examQuestion';
import { buildMockExamSectionTargets, type MockExamQuickLinkPlan } from '@/contracts/mockExamLink';
import type { ExamQuestionsResponse } from '@/contracts/practice';
import { isGroupedExamQuestionType, selectAtomicExamQuestions } from './groupedQuestions';
import { freshOf, loadCompatibleGroupedQuestionSection } from './groupedSection';

/** What one section is filled with. */
export type SectionScope = { subject: string; difficulty: string; questionType: string };

type PaperPorts = {
  /** Drawn anew for each section that no plan speaks of. */
  draw(): Pick<SectionScope, 'subject' | 'difficulty'>;
  fetchStandalone(
    scope: SectionScope,
    wish: { count: number; excludeIds: string[]; excludeQuestionGroupItems?: true },
  ): Promise<ExamQuestionsResponse>;
  fetchGrouped(
    scope: SectionScope,
    wish: { itemCount: number; sectionItemCount: number; excludeQuestionIds: string[] },
  ): Promise<ExamQuestion[]>;
};

/** Sizes of smaller papers, for when a whole one can't be filled. */
export const MINI_TEST_SIZES = [50, 20];
const BATCH = 10;
const EMPTY_PASSES = 2;

/** One section for each question type, in the order of the paper. */
function sectionsOf(types: readonly string[], total: number): { questionType: string; target: number }[] {
  const split = buildMockExamSectionTargets(types, total);
  if (split) return split;
  const each = Math.floor(total / types.length);
  // The remainder goes to the first sections: 7 questions over 2 types become 4 and 3.
  return types.map((questionType, at) => ({ questionType, target: each + (at < total % types.length ? 1 : 0) }));
}

/** Gathers a mock exam. A section that can't be filled stays short. */
export async function gatherMockPaper(
  unit: ExamUnit,
  types: readonly string[],
  plan: MockExamQuickLinkPlan | null,
  { draw, fetchStandalone, fetchGrouped }: PaperPorts,
): Promise<{ questions: ExamQuestion[]; disclaimer: string }> {
  const paper: ExamQuestion[] = [];
  let disclaimer = '';
  for (const [at, { questionType, target }] of sectionsOf(types, unit.totalQuestions).entries()) {
    // Plan sections are matched by position, so they must be in the order of the sections here.
    const planned = plan?.sections.at(at);
    const { subject, difficulty } = planned ?? draw();
    const scope = { subject, difficulty, questionType };
    const excludeIds = paper.map(({ id }) => id);
    // An error in the group loader drops the whole section, while standaloneSection keeps what it
    // has when a fetch fails.
    const section = isGroupedExamQuestionType(questionType)
      ? await loadCompatibleGroupedQuestionSection({
          sectionItemCount: target,
          excludeQuestionIds: excludeIds,
          initialMode: planned?.mode === 'legacy_standalone' ? 'legacy_standalone' : undefined,
          fetchGroupedBatch: (wish) => fetchGrouped(scope, wish),
          // Renames the exclusion list for the standalone call and passes the count and the flag
          // on as they are.
          fetchLegacyBatch: ({ excludeQuestionIds, ...wish }) =>
            fetchStandalone(scope, { ...wish, excludeIds: excludeQuestionIds }),
        }).catch(() => null)
      : await standaloneSection(target, excludeIds, (wish) => fetchStandalone(scope, wish));
    paper.push(...(section?.questions ?? []));
    // A section without a disclaimer keeps the one from before.
    disclaimer = section?.disclaimer || disclaimer;
  }
  return { questions: paper, disclaimer };
}

async function standaloneSection(
  target: number,
  taken: readonly string[],
  fetch: (wish: { count: number; excludeIds: string[] }) => Promise<ExamQuestionsResponse>,
) {
  const questions: ExamQuestion[] = [];
  let disclaimer = '';
  let emptyPasses = 0;
  while (questions.length < target && emptyPasses < EMPTY_PASSES) {
    const excludeIds = [...taken, ...questions.map(({ id }) => id)];
    const count = Math.min(BATCH, target - questions.length);
    // A failed fetch counts as an empty pass, so a single failure leaves room for another try.
    const batch = await fetch({ count, excludeIds }).catch(() => ({ questions: [], disclaimer: '' }));
    const fresh = freshOf(batch.questions, excludeIds);
    questions.push(...fresh);
    disclaimer = batch.disclaimer || disclaimer;
    emptyPasses = fresh.length > 0 ? 0 : emptyPasses + 1;
  }
  return { questions, disclaimer };
}

/** The whole paper, or the largest smaller one that whole groups make up exactly. */
export function pickAtomicExamQuestions(gathered: readonly ExamQuestion[], size: number): ExamQuestion[] {
  // Sizes stand from large to small, so the first that works is the largest. A size of 100 with 60
  // gathered leaves 50 and 20.
  const sizes = [size, ...MINI_TEST_SIZES.filter((mini) => mini < size)].filter((wanted) => wanted <= gathered.length);
  for (const wanted of sizes) {
    const questions = selectAtomicExamQuestions(gathered, wanted);
    // Groups may not add up to the size: units of 3 can't make 20, so a shorter selection is
    // passed over.
    if (questions.length === wanted) return questions;
  }
  // An empty list tells that none of the sizes could be made up.
  return [];
}
