/*
 * Follows a mock exam from its paper to its result: the order and size of the sections, the
 * problems reported, what a repaired draft keeps, the grade and the clock. Questions are addressed
 * by the set id and the item id, joined with a colon.
 */
import { expect, it } from 'vitest';
import {
  answersForLearningMockExam,
  createLearningMockExamDraft,
  flattenLearningMockExam,
  formatExamRemaining,
  gradeLearningMockExam,
  normalizeLearningMockExamDraft,
  validateLearningMockExamBundle,
} from './learningMockExam';
import { testPaper, testQuizSet } from './testWords';

const STARTED = Date.UTC(2026, 0, 1);

it('orders the sections and leaves out what a set has too many of', () => {
  // The sections come in reverse and one set holds ten items where eight count, so the result
  // shows both the sorting and the cut.
  const paper = testPaper(['reading', 'cloze', 'single_choice']);
  paper.sections[2].set = testQuizSet('single_choice', 10);
  const items = flattenLearningMockExam(paper);
  expect(items.map(({ kind }) => kind[0]).join('')).toBe('sssssssscccccrrrr');
  // The first question after the eight of single choice. Its ordinal starts again at 0.
  expect(items[8]).toMatchObject({
    key: 'set-cloze:q1',
    sectionIndex: 1,
    ordinal: 0,
    passage: 'The passage for cloze.',
  });
});

it('says what is wrong with a paper', () => {
  const problem = (paper = testPaper()) => validateLearningMockExamBundle(paper);
  expect(problem()).toBe(null);
  expect(problem(testPaper(['single_choice']))).toBe('missing_cloze');
  const short = testPaper();
  short.sections[0].set = testQuizSet('single_choice', 7);
  expect(problem(short)).toBe('insufficient_single_choice');
  // Each kind is there and full, but the second reading section makes the paper longer than 17.
  expect(problem(testPaper(['single_choice', 'cloze', 'reading', 'reading']))).toBe('invalid_total');
});

it('gives every answer an id that stays the same, and drops what does not belong to the paper', () => {
  const draft = createLearningMockExamDraft(testPaper(), STARTED);
  expect(draft.deadlineAt - STARTED).toBe(1_500_000);
  // Made of the tail of the paper's id, the place of the question (16 is the last of 17) and the
  // start time in base 36.
  expect(draft.requestIds['set-reading:q4']).toBe('learning_mock_nglish_cet4_mjuohs00_16_mjuohs00');

  // The damage is an index past the end, an option above 3, a fraction, a key foreign to the paper
  // and a request id that is too short.
  const damaged = {
    ...draft,
    currentIndex: 99,
    answers: { 'set-cloze:q1': 3, 'set-cloze:q2': 4, 'set-cloze:q3': 1.5, gone: 1 },
    requestIds: { ...draft.requestIds, 'set-cloze:q1': 'short' },
  };
  const mended = normalizeLearningMockExamDraft(damaged);
  expect(mended).toMatchObject({ currentIndex: 16, answers: { 'set-cloze:q1': 3 } });
  expect(Object.keys(mended.answers)).toHaveLength(1);
  // The one answer that was kept has lost its request id, so it cannot be handed in.
  expect(answersForLearningMockExam(mended)).toEqual([]);
  expect(
    [-3, 2.7, Number.NaN].map(
      (currentIndex) => normalizeLearningMockExamDraft({ ...draft, currentIndex }).currentIndex,
    ),
  ).toEqual([0, 2, 0]);
});

it('grades by what the server has said', () => {
  // The reading question has an answer but no reply, so it counts as answered and not as correct.
  // 1 of 17 is 5.88 percent, rounded to 6.
  const answers = { 'set-single_choice:q1': 0, 'set-cloze:q1': 2, 'set-reading:q1': 1 };
  const replies = { 'set-single_choice:q1': { correct: true }, 'set-cloze:q1': { correct: false, correctAnswer: 1 } };
  const grade = gradeLearningMockExam(testPaper(), answers, replies);
  expect(grade).toMatchObject({ total: 17, answered: 3, correct: 1, percent: 6 });
  expect(grade.byKind).toEqual({
    single_choice: { total: 8, correct: 1 },
    cloze: { total: 5, correct: 0 },
    reading: { total: 4, correct: 0 },
  });
});

// A begun second counts as a whole one: 299,001 ms become 300 seconds.
it.each([
  [1_500_000, '25:00'],
  [299_001, '05:00'],
  [1, '00:01'],
  [-5, '00:00'],
])('tells %i ms as %s', (ms, text) => {
  expect(formatExamRemaining(ms)).toBe(text);
});
