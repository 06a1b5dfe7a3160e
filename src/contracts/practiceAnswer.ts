/*
 * Defines which practice answers may be stored and sent, and brings them into one normal form.
 * Small readers check the single fields, and a final step checks the rules that join two fields.
 * Problems are gathered in a list, and the exported parser turns a list that isn't empty into one
 * error.
 */
import type { ContractIssue } from './issues';
import { checked, isIntegerIn, listOf, mapped, oneOf, optional, type Reader, recordIn, rule } from './reading';

export const PRACTICE_ANSWER_SYNC_PATH = '/exam/answer/sync';

/**
 * One letter or digit and 15 to 127 more characters make 16 to 128 in all; a UUID has 36.
 */
const REQUEST_ID = /^[A-Za-z0-9][A-Za-z0-9._:-]{15,127}$/;
export const isPracticeAnswerRequestId = (value: unknown): value is string =>
  typeof value === 'string' && REQUEST_ID.test(value);

const text = (min: number, max: number) =>
  rule(
    `${min} to ${max} characters`,
    (value) => typeof value === 'string' && value.length >= min && value.length <= max,
    '',
  );
const optionIndex = rule('option index', (value) => isIntegerIn(value, 0, Number.MAX_SAFE_INTEGER), 0);
/**
 * Choices picked in another order, or twice, end up as the same list. The comparator is needed
 * because the default sort compares as text and puts 10 before 2.
 */
const optionIndexes = mapped(listOf(optionIndex, { max: 20 }), (list) => [...new Set(list)].sort((a, b) => a - b));

/**
 * A single choice stays a number and a list stays a list, even with one entry.
 */
const selection: Reader<number | number[]> = (value, path, issues) =>
  (Array.isArray(value) ? optionIndexes : optionIndex)(value, path, issues);

const record = recordIn();
const readAnswer = checked(
  record({
    clientRequestId: rule('request id', isPracticeAnswerRequestId, ''),
    questionId: text(1, 300),
    selectedAnswer: selection,
    examType: text(1, 100),
    subject: text(0, 200),
    mode: oneOf(['daily', 'memorize']),
    attemptId: optional(text(1, 128)),
    answerConfidence: optional(oneOf(['unsure', 'somewhat_sure', 'sure'])),
    learningRecommendationId: optional(text(1, 300)),
    learningPhase: optional(oneOf(['learning', 'retest'])),
  }),
  ({ selectedAnswer, mode, learningRecommendationId, learningPhase }, expect) => {
    // A single index always counts as a choice, 0 included; only an empty list doesn't.
    const chosen = !Array.isArray(selectedAnswer) || selectedAnswer.length > 0;
    expect(chosen || mode === 'memorize', '.selectedAnswer', 'a choice', selectedAnswer);
    // True when both are absent or both are present.
    const paired = (learningRecommendationId === undefined) === (learningPhase === undefined);
    expect(paired, '.learningPhase', 'present with learningRecommendationId', learningPhase);
  },
);

/** One practice answer as it is kept on the phone and sent to the server. */
export type PracticeAnswerSyncInput = ReturnType<typeof readAnswer>;

/** The normalised copy, or "invalid_practice_record". */
export function parsePracticeAnswerSyncInput(value: unknown): PracticeAnswerSyncInput {
  const issues: ContractIssue[] = [];
  const answer = readAnswer(value, '$', issues);
  // Must come before the return: what the reader hands back is only an answer if no issue was
  // noted.
  if (issues.length > 0) throw new Error('invalid_practice_record');
  return answer;
}

/** What the server says to an answer. */
export type PracticeAnswerSyncResult = {
  petMessage: string;
  luckyDrop?: { coins: number };
  career?: { rankedUp: boolean; newTitle: string; newBorder: string; badge?: string };
};
