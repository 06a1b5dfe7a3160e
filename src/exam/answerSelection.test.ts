import { describe, expect, it } from 'vitest';
import {
  isCompleteSelection,
  isCorrectSelection,
  normalizeAnswerIndexes,
  normalizeQuestionSelection,
  normalizeSavedAnswerMaps,
  toggleMultipleSelection,
} from './answerSelection';
import { question } from './testQuestions';

const single = question('single', { answer: 2 });
const multiple = question('multiple', { questionType: 'X', correctAnswers: [2, 0] });

it('stores only options that exist, each once and in order', () => {
  expect(normalizeAnswerIndexes([3, 1, 1, 7, 1.5, -1, '2', null], 5)).toEqual([1, 3]);
  expect(normalizeQuestionSelection(single, [2])).toBe(2);
  expect(normalizeQuestionSelection(single, [1, 2])).toBeUndefined();
  expect(normalizeQuestionSelection(multiple, 1)).toEqual([1]);
  expect(toggleMultipleSelection([3], 1, 5)).toEqual([1, 3]);
  expect(toggleMultipleSelection([3, 1], 3, 5)).toEqual([1]);
  expect(toggleMultipleSelection([3, 1], 5, 5)).toEqual([1, 3]);
});

it.each([
  [single, 2, true, true],
  [single, 1, true, false],
  [single, undefined, false, false],
  [question('unknown', { answer: -1 }), 0, true, false],
  [multiple, [0], false, false],
  [multiple, [0, 1, 2], true, false],
  [multiple, [0, 2], true, true],
])('judges $id with %j', (asked, choice, complete, correct) => {
  expect(isCompleteSelection(asked, choice)).toBe(complete);
  expect(isCorrectSelection(asked, choice)).toBe(correct);
});

describe('the answers of a saved session', () => {
  const questions = [single, multiple];
  const answers = { single: [2], multiple: [4, 1], gone: 1 };
  const read = { single: 2, multiple: [1, 4] };

  it.each<[string, unknown, string, object]>([
    ['without a word on what was submitted', undefined, 'daily', { single: true }],
    ['without that word, in an exam', undefined, 'exam', {}],
    ['with nothing submitted', null, 'daily', {}],
    ['with its own marks', { multiple: true, single: 1, gone: true }, 'daily', { multiple: true }],
  ])('are rebuilt %s', (_case, submitted, mode, submittedAnswers) => {
    expect(normalizeSavedAnswerMaps(questions, answers, submitted, mode)).toEqual({ answers: read, submittedAnswers });
  });

  it('are missing when they are no record', () => {
    expect(normalizeSavedAnswerMaps(questions, [1], {}, 'daily')).toBeNull();
  });
});
