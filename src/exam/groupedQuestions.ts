/*
 * Keeps question groups whole between the served response, a saved session and a paper. Served
 * groups are flattened into plain questions that carry what their group shares, so the grouping
 * can later be rebuilt from the list alone. Restoring and selecting cut the list into units with
 * the same checks; selecting then picks units, not questions, to get near a target. The result map
 * looks at questions one by one, so it doesn't need a whole group.
 */
import type { ExamQuestion, ExamQuestionGroupPresentation } from '@/contracts/examQuestion';
import {
  EXAM_QUESTION_GROUP_LAYOUTS,
  EXAM_QUESTION_GROUP_MAX_ITEMS,
  EXAM_QUESTION_GROUP_MIN_ITEMS,
  EXAM_QUESTION_GROUP_TYPES,
  type ExamQuestionGroupServingResponse,
  type ExamQuestionGroupType,
  type ServedExamQuestionGroup,
} from '@/contracts/examQuestionGroups';
import { isIntegerIn } from '@/contracts/reading';
import { sameTexts } from '@/core/text';

/** Items of a group follow each other in a session, and only whole groups are taken. */
export const isGroupedExamQuestionType = (type: string): type is ExamQuestionGroupType =>
  (EXAM_QUESTION_GROUP_TYPES as readonly string[]).includes(type);

function presentationOf(group: ServedExamQuestionGroup, itemOrder: number): ExamQuestionGroupPresentation {
  const place = { groupId: group.groupId, itemOrder, itemCount: group.items.length };
  // B1 groups share their options and the other types a stem; the unused one is null, which
  // soundPresentation insists on.
  return group.questionType === 'B1'
    ? {
        ...place,
        questionType: group.questionType,
        layoutMode: group.layoutMode,
        sharedOptions: [...group.sharedOptions],
        sharedStem: null,
      }
    : {
        ...place,
        questionType: group.questionType,
        layoutMode: group.layoutMode,
        sharedOptions: null,
        sharedStem: group.sharedStem,
      };
}

export function flattenServedExamQuestionGroups({ groups }: ExamQuestionGroupServingResponse): ExamQuestion[] {
  return groups.flatMap((group) =>
    group.items.map(({ questionId, question, options, answer, explanation, difficulty, attemptId, itemOrder }) => {
      // An empty attempt id fails here too; continuesGroup would refuse the question later.
      if (!attemptId) throw new Error(`Grouped exam question ${questionId} is missing a shuffle attempt`);
      const { subject, questionType, examType } = group;
      return {
        id: questionId,
        question,
        options: [...options],
        answer,
        explanation,
        difficulty,
        subject,
        questionType,
        examType,
        attemptId,
        group: presentationOf(group, itemOrder),
      };
    }),
  );
}

/** The question's group when it is sound: saved sessions may hold anything. */
function soundPresentation({ group, options }: ExamQuestion): ExamQuestionGroupPresentation | null {
  if (!group || typeof group.groupId !== 'string' || !group.groupId) return null;
  if (!isIntegerIn(group.itemOrder, 0, Number.MAX_SAFE_INTEGER)) return null;
  if (!isIntegerIn(group.itemCount, EXAM_QUESTION_GROUP_MIN_ITEMS, EXAM_QUESTION_GROUP_MAX_ITEMS)) return null;
  // Has to come before the layout lookup, which needs a known type as its key.
  if (!isGroupedExamQuestionType(group.questionType)) return null;
  if (group.layoutMode !== EXAM_QUESTION_GROUP_LAYOUTS[group.questionType].layoutMode) return null;
  const { sharedOptions, sharedStem } = group;
  // The shared options of B1 must match the question's own, so a change to either breaks the item.
  // Other types need a stem that is more than spaces.
  const sharesItsPart =
    group.questionType === 'B1'
      ? sharedStem === null && Array.isArray(sharedOptions) && sameTexts(sharedOptions, options)
      : sharedOptions === null && typeof sharedStem === 'string' && sharedStem.trim() !== '';
  return sharesItsPart ? group : null;
}

/**
 * Compares an item with the first of its group. The order is its index in the slice, so a group
 * has to start at 0 and run without gaps.
 */
function continuesGroup(question: ExamQuestion, order: number, first: ExamQuestionGroupPresentation): boolean {
  const group = soundPresentation(question);
  return (
    group !== null &&
    group.groupId === first.groupId &&
    group.questionType === first.questionType &&
    group.itemCount === first.itemCount &&
    group.itemOrder === order &&
    group.sharedStem === first.sharedStem &&
    sameTexts(group.sharedOptions ?? [], first.sharedOptions ?? []) &&
    question.questionType === first.questionType &&
    typeof question.attemptId === 'string' &&
    question.attemptId !== ''
  );
}

/** Single questions and whole groups, in their order; null when a group is broken, mixed up or there twice. */
function cutIntoUnits(questions: readonly ExamQuestion[]): ExamQuestion[][] | null {
  const units: ExamQuestion[][] = [];
  const opened = new Set<string>();
  // The step is the length of the unit just pushed. It also runs after continue, so a pass that
  // goes on must have pushed one.
  for (let at = 0; at < questions.length; at += units[units.length - 1].length) {
    const question = questions[at];
    // Just undefined means a single question; a null group goes on to the check below and fails
    // the sequence.
    if (question.group === undefined) {
      units.push([question]);
      continue;
    }
    const first = soundPresentation(question);
    if (!first || opened.has(first.groupId)) return null;
    const unit = questions.slice(at, at + first.itemCount);
    // A slice at the end of the list can be short, and its items could still pass one by one,
    // hence the length check.
    if (unit.length < first.itemCount || !unit.every((item, order) => continuesGroup(item, order, first))) return null;
    opened.add(first.groupId);
    units.push(unit);
  }
  return units;
}

export const isRestorableGroupedQuestionSequence = (questions: readonly ExamQuestion[]) =>
  cutIntoUnits(questions) !== null;

/** The units that come closest to the target without passing it. Of several choices the first stands. */
export function unitsUpTo<T>(units: readonly T[][], target: number): T[][] {
  /** For each total that can be reached, the first units that reached it. */
  const chosenFor: (T[][] | undefined)[] = [[]];
  for (const unit of units) {
    // Totals run downwards so that a unit is used once: the entry written lies above those still
    // to be read. Upwards, a unit of 2 would reach 2, then build 4 out of itself.
    for (let total = target - unit.length; total >= 0; total -= 1) {
      const chosen = chosenFor[total];
      if (chosen) chosenFor[total + unit.length] ??= [...chosen, unit];
    }
  }
  // The highest index filled is the best total. Totals that nothing reached are holes, which
  // findLast visits as undefined.
  return chosenFor.findLast((chosen) => chosen !== undefined) ?? [];
}

/** As many questions as whole units allow, up to the target. */
export function selectAtomicExamQuestions(questions: readonly ExamQuestion[], target: number): ExamQuestion[] {
  // Targets such as 2.5 or −1 give an empty selection, not an error.
  if (!isIntegerIn(target, 0, Number.MAX_SAFE_INTEGER)) return [];
  const units = cutIntoUnits(questions);
  if (!units) throw new Error('Cannot select from a malformed grouped exam sequence');
  // Capping the target at the list's length keeps the search small when the target is huge.
  return unitsUpTo(units, Math.min(target, questions.length)).flat();
}

/** By question id, for result screens that show an answer beside what its group shared. */
export function groupedQuestionPresentationMap(
  questions: readonly ExamQuestion[],
): Map<string, ExamQuestionGroupPresentation> {
  return new Map(
    questions.flatMap((question) => {
      // Broken groups and ids that aren't strings are left out, so one bad saved item doesn't
      // spoil the rest.
      const group = typeof question.id === 'string' ? soundPresentation(question) : null;
      return group ? [[question.id, group] as const] : [];
    }),
  );
}
