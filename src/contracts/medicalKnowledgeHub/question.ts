/*
 * Supplies the members that records about a question have in common, and a reader that fits them
 * to the value at hand. The reader counts the options in the raw value first, because the
 * permitted answer indexes depend on that count, and then builds the record's members from it.
 * Callers choose the record around these members and can pass answerFirst to have the answer key
 * checked early.
 */
import { isRecord } from '@/core/text';
import { identifier, integer, isCleanText } from '../exactRecords';
import { allDifferent, type Check, listOf, nullable, oneOf, type Reader, rule } from '../reading';

/** A text exactly as it was sent. */
const filled = (max: number) =>
  rule<string>(`non-empty text(0-${max})`, (value) => isCleanText(value, max) && value.trim() !== '', '');
export const maybeEmpty = (max: number) => rule<string>(`text(0-${max})`, (value) => isCleanText(value, max), '');

const MAX_OPTIONS = 20;

/** The members of a question. Answers are indexes of its options, so how many of these there are sets their bounds. */
const questionMembers = (optionCount: number) => {
  // Three options give the range 0-2. With no options the upper bound stays at 0 instead of
  // falling to -1; the options member reports the missing options itself.
  const option = integer(0, Math.max(0, optionCount - 1));
  return {
    questionId: identifier(),
    examType: filled(120),
    subject: filled(240),
    questionType: filled(40),
    question: filled(20_000),
    options: listOf(filled(5000), { min: 2, max: MAX_OPTIONS, expected: `array(2-${MAX_OPTIONS})` }),
    answerMode: oneOf(['single', 'multiple']),
    answer: option,
    correctAnswers: listOf(option),
    explanation: maybeEmpty(30_000),
    mnemonic: nullable(maybeEmpty(20_000)),
    detailExplanation: nullable(maybeEmpty(30_000)),
    commonMistake: nullable(maybeEmpty(20_000)),
  };
};

type AnswerKey = { answerMode: 'single' | 'multiple'; answer: number; correctAnswers: number[] };

const checkAnswerKey: Check<AnswerKey> = ({ answerMode, answer, correctAnswers }, expect) => {
  // A single answer must be listed once and agree with `answer`: 2 goes with [2], not with [1].
  // Multiple answers need at least two different indexes, so [2] and [0, 0] both fail.
  const fits =
    answerMode === 'single'
      ? correctAnswers.length === 1 && correctAnswers[0] === answer
      : correctAnswers.length >= 2 && allDifferent(correctAnswers);
  expect(fits, '.correctAnswers', `valid ${answerMode} answer indexes`, correctAnswers);
};

/**
 * The check comes last because it compares members that are listed before it.
 */
export const answerFirst = ['options', 'answerMode', 'answer', 'correctAnswers', checkAnswerKey] as const;

/** Reads a record that begins with the members of a question. */
export function questionReader<T>(readerOf: (members: ReturnType<typeof questionMembers>) => Reader<T>): Reader<T> {
  return (value, path, issues) => {
    // The value is still unread here, so its shape is tested before counting. The count is capped
    // below: 21 options still give the index range 0-19.
    const options = isRecord(value) && Array.isArray(value.options) ? value.options.length : 0;
    return readerOf(questionMembers(Math.min(options, MAX_OPTIONS)))(value, path, issues);
  };
}
