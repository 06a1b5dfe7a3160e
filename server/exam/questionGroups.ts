/*
 * Serves whole question groups for one section of a paper. `serveGroups` gathers the groups in
 * scope, drops those already used, picks a set that fills the section exactly and takes this
 * request's batch from it. The batch is then laid out, with shuffled options if the app can handle
 * them, and turned into the response. The caller passes in `layOut`, which applies an order of
 * options to a question.
 */
import {
  EXAM_QUESTION_GROUP_INVENTORY_POLICY_VERSION,
  EXAM_QUESTION_GROUP_LAYOUTS,
  EXAM_QUESTION_GROUP_SERVING_SCHEMA_VERSION,
  type ExamQuestionGroupServingRequest,
  type ExamQuestionGroupServingResponse,
  type ServedExamQuestionGroup,
} from '@/contracts/examQuestionGroups';
import { shuffled } from '@/core/lists';
import { unitsUpTo } from '@/exam/groupedQuestions';
import { random } from '../random';
import type { BankQuestion } from './questionBank';
import { inUnits, questionsIn } from './scope';

type LayOut = (question: BankQuestion, order: number[]) => BankQuestion;

/**
 * Shuffles the option indexes, not the options, so that `layOut` can apply the same order to
 * several items.
 */
const anyOrder = ({ options }: BankQuestion) => shuffled([...options.keys()], random);

/** Where items share their options, these keep one order, so that each letter means the same throughout. */
function laidOutAlike(items: BankQuestion[], layOut: LayOut): BankQuestion[] {
  const shared = items[0].group?.sharedOptions ? anyOrder(items[0]) : undefined;
  return items.map((question) => layOut(question, shared ?? anyOrder(question)));
}

type Place = Pick<ServedExamQuestionGroup, 'examType' | 'subject' | 'unit'>;

function servedGroup(items: BankQuestion[], place: Place): ServedExamQuestionGroup {
  // A question without an exam type of its own is reported under the one that was asked for.
  const [{ group, examType: sourceExamType = place.examType, subject: sourceSubject }] = items;
  if (!group) throw new Error(`${items[0].id} has no group`);
  const { groupId, questionType, sharedOptions, sharedStem } = group;
  return {
    groupId,
    ...place,
    sourceExamType,
    sourceSubject,
    questionType,
    ...EXAM_QUESTION_GROUP_LAYOUTS[questionType],
    sharedOptions,
    sharedStem,
    items: items.map(({ id, question, options, answer, explanation, difficulty, attemptId = null }, itemOrder) => ({
      questionId: id,
      itemOrder,
      question,
      options,
      answerMode: 'single',
      answer,
      explanation,
      difficulty,
      attemptId,
    })),
  } as ServedExamQuestionGroup;
}

/** Whole groups for a section, or nothing when the bank can't fill it to the end. */
export function serveGroups(
  asked: ExamQuestionGroupServingRequest,
  layOut: LayOut,
): ExamQuestionGroupServingResponse | null {
  const { examType, subject, unit, questionType, difficulty, itemCount, sectionItemCount } = asked;
  const excluded = new Set(asked.excludeQuestionIds);
  const scope = { examType, subject, unit: unit ?? undefined, questionType, difficulty };
  // One excluded item rules out its whole group, since a group is never served in part.
  const groups = inUnits(questionsIn(scope)).filter((items) => !items.some(({ id }) => excluded.has(id)));
  // A part of groups that fill the section exactly, so that what is left is never too small for one.
  const section = unitsUpTo(shuffled(groups, random), sectionItemCount);
  // The section must come out exact: if the chosen groups hold 48 items and 50 are wanted, the
  // batch stays empty and the caller gets null, although groups were found.
  const batch = section.flat().length === sectionItemCount ? unitsUpTo(section, itemCount) : [];
  if (batch.length === 0) return null;
  // Without shuffle support the items keep the bank's order of options and `layOut` is not called
  // at all.
  const shown = asked.supportsOptionShuffle ? batch.map((items) => laidOutAlike(items, layOut)) : batch;
  return {
    schemaVersion: EXAM_QUESTION_GROUP_SERVING_SCHEMA_VERSION,
    inventoryPolicyVersion: EXAM_QUESTION_GROUP_INVENTORY_POLICY_VERSION,
    answerIndexSpace: 'display',
    optionShuffleRequested: asked.supportsOptionShuffle,
    target: { examType, subject, unit, questionType, difficulty },
    requestedItemCount: itemCount,
    sectionItemCount,
    returnedItemCount: batch.flat().length,
    groups: shown.map((items) => servedGroup(items, { examType, subject, unit })),
  };
}
