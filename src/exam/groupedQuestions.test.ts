/*
 * Checks that groups of questions stay whole on their way through a session: when served, when a
 * saved sequence is taken up again and when a paper is filled.
 */
import { expect, it } from 'vitest';
import type { ExamQuestion } from '@/contracts/examQuestion';
import { parseExamQuestionGroupServingResponse } from '@/contracts/examQuestionGroups';
import {
  flattenServedExamQuestionGroups,
  groupedQuestionPresentationMap,
  isRestorableGroupedQuestionSequence,
  selectAtomicExamQuestions,
} from './groupedQuestions';
import { groupOf, question } from './testQuestions';

/**
 * Shared by the cases below, which reorder, repeat or copy these items instead of changing them.
 */
const [a, b, c] = groupOf('g', 3);

it.each<[string, ExamQuestion[], boolean]>([
  ['single questions', [question('1'), question('2')], true],
  ['a whole group among them', [question('1'), a, b, c, question('2')], true],
  ['half a group', [a, b], false],
  ['a group that begins late', [b, c, question('1')], false],
  ['a group in another order', [b, a, c], false],
  ['a group twice', [a, b, c, a, b, c], false],
  ['a changed option', [a, { ...b, options: ['甲', '乙', '丙', '丁', '己'] }, c], false],
  ['an item without its attempt', [a, { ...b, attemptId: undefined }, c], false],
  ['an empty group', [{ ...question('1'), group: null as never }], false],
])('takes up %s again: %s', (_what, questions, restorable) => {
  expect(isRestorableGroupedQuestionSequence(questions)).toBe(restorable);
});

// Sizes [2, 1, 4] with target 6 show that taking units in turn is not enough: u0 and u1 make 3 and
// leave no room for u2, while u0 and u2 make 6. With [3, 1, 1, 1] both u0 and the three singles
// make 3, and the earlier find stays.
it.each<[number[], number, string]>([
  [[3, 1, 1, 1], 3, 'u0'],
  [[1, 1, 3], 3, 'u2'],
  [[2, 2], 3, 'u0'],
  [[2, 1, 4], 6, 'u0 u2'],
  [[1, 2], 99, 'u0 u1'],
  [[1, 2], 0, ''],
  [[1, 2], 2.5, ''],
])('fills a paper from units of %j questions up to %d', (sizes, target, units) => {
  const questions = sizes.flatMap((size, at) => (size > 1 ? groupOf(`u${at}`, size) : [question(`u${at}`)]));
  // Items of one group share the id part before the dash, so the set below folds them into one
  // unit name.
  const chosen = selectAtomicExamQuestions(questions, target).map(({ id }) => id.split('-')[0]);
  expect([...new Set(chosen)].join(' ')).toBe(units);
});

it('turns served groups into questions that can be restored', () => {
  const scope = { examType: 'physician', subject: '内科学', unit: null };
  const item = (itemOrder: number, attemptId: string | null) => ({
    questionId: `q-${itemOrder}`,
    itemOrder,
    question: '下一步检查',
    options: ['胸片', 'CT'],
    answerMode: 'single',
    answer: 1,
    explanation: '',
    difficulty: 'hard',
    attemptId,
  });
  // The items are listed as 1, 0 while the questions are expected as 0, 1. Flattening keeps the
  // order it is given, so the parser has to do the sorting.
  const served = (shuffled: boolean) =>
    parseExamQuestionGroupServingResponse({
      schemaVersion: 2,
      inventoryPolicyVersion: 'exam-group-full-section-v1-2026-07-27',
      answerIndexSpace: 'display',
      optionShuffleRequested: shuffled,
      target: { ...scope, questionType: 'A3A4', difficulty: 'hard' },
      requestedItemCount: 2,
      sectionItemCount: 2,
      returnedItemCount: 2,
      groups: [
        {
          ...scope,
          groupId: 'case-1',
          sourceExamType: 'postgraduate',
          sourceSubject: '诊断学',
          questionType: 'A3A4',
          layoutMode: 'shared_stem',
          optionMappingMode: 'per_item',
          sharedOptions: null,
          sharedStem: '患者女，34岁，发热三天。',
          items: [item(1, shuffled ? 'try-1' : null), item(0, shuffled ? 'try-0' : null)],
        },
      ],
    });
  const questions = flattenServedExamQuestionGroups(served(true));
  // The exam type and subject are those of the target scope, not sourceExamType and sourceSubject.
  expect(questions.map(({ id, examType, subject }) => [id, examType, subject])).toEqual([
    ['q-0', 'physician', '内科学'],
    ['q-1', 'physician', '内科学'],
  ]);
  expect(isRestorableGroupedQuestionSequence(questions)).toBe(true);
  expect(groupedQuestionPresentationMap(questions).get('q-1')).toMatchObject({ itemOrder: 1, itemCount: 2 });
  // Without a shuffle the attempt ids are null, and one such item fails the whole call.
  expect(() => flattenServedExamQuestionGroups(served(false))).toThrow(
    'Grouped exam question q-0 is missing a shuffle attempt',
  );
});
