/*
 * Checks the content of the question bank itself, along with the two functions that cut a question
 * down for the app. The first two tests collect the ids of offending questions and compare them
 * with an empty list, so a failure names them.
 */
import { expect, it } from 'vitest';
import { correctAnswerIndexes } from '@/exam/answerSelection';
import { readContent } from '../content';
import { type BankQuestion, bankQuestions, findQuestion, servedAlone, servedQuestion } from './questionBank';

const ids = (questions: readonly BankQuestion[]) => questions.map(({ id }) => id);

it('holds questions that can be asked, judged and explained', () => {
  const { subjects, chapters } = readContent<{
    subjects: Record<string, string[]>;
    chapters: Record<string, { id: string }[]>;
  }>('exam-catalog');
  const broken = bankQuestions.filter((question) => {
    const { id, questionType, options, subject, chapter, examType = '', gradingPoints, explanationLayout } = question;
    const right = correctAnswerIndexes(question).length;
    // A short answer needs grading points, type X at least two right options, and the other types
    // exactly one.
    const judged = questionType === 'SA' ? gradingPoints !== undefined : questionType === 'X' ? right > 1 : right === 1;
    const placed = subjects[examType]?.includes(subject) && chapters[subject]?.some((known) => known.id === chapter);
    const explained = !explanationLayout || explanationLayout.optionReasons.length === options.length;
    // The lookup by id also finds duplicates: the map keeps the last question with an id, so an
    // earlier one would not get itself back.
    return !(judged && placed && explained && findQuestion(id) === question);
  });
  expect(ids(broken)).toEqual([]);
});

it('keeps the items of a group in a row', () => {
  const strays = bankQuestions.filter(({ group }, index) => {
    // Steps back by the item's own order to where its group should begin: an item with order 2 at
    // index 7 expects order 0 of the same group at index 5.
    const first = group && bankQuestions[index - group.itemOrder]?.group;
    return group && (first?.groupId !== group.groupId || first.itemOrder !== 0);
  });
  expect(ids(strays)).toEqual([]);
});

it('hands out no more than the app is to know, and tells the case where an item stands alone', () => {
  const item = bankQuestions.find(({ group }) => group?.sharedStem && group.itemOrder > 0);
  if (!item?.group) throw new Error('no case in the bank');
  const kept = ['chapter', 'detail', 'gradingPoints'];
  expect(Object.keys(servedQuestion(item)).filter((key) => kept.includes(key))).toEqual([]);
  expect(servedAlone(item)).not.toHaveProperty('group');
  expect(servedAlone(item).question).toBe(`${item.group.sharedStem}\n\n${item.question}`);
});
