import type { AnswerSelection, ExamQuestion } from '@/contracts/examQuestion';
import { isRecord, ownEntry } from '@/core/text';

/** The one judge of choices, for the app and its server. What is stored or received may be anything. */
export const MIN_MULTIPLE_SELECTIONS = 2;

type Choices = Pick<ExamQuestion, 'questionType' | 'answerMode' | 'options'>;
type Answered = Choices & Pick<ExamQuestion, 'answer' | 'correctAnswers'>;

const isOption = (index: unknown, optionCount: number): index is number =>
  Number.isInteger(index) && (index as number) >= 0 && (index as number) < optionCount;

const sortedSet = (indexes: readonly number[]) => [...new Set(indexes)].sort((a, b) => a - b);

export const isMultipleAnswerQuestion = ({ questionType, answerMode }: Pick<Choices, 'questionType' | 'answerMode'>) =>
  questionType === 'X' || answerMode === 'multiple';

export function normalizeAnswerIndexes(value: unknown, optionCount: number): number[] {
  const given: unknown[] = Array.isArray(value) ? value : [value];
  return sortedSet(given.filter((index) => isOption(index, optionCount)));
}

export const selectionIndexes = (question: Pick<Choices, 'options'>, value: unknown) =>
  normalizeAnswerIndexes(value, question.options.length);

/** What is stored for a choice; nothing when there is none. */
export function normalizeQuestionSelection(question: Choices, value: unknown): AnswerSelection | undefined {
  const indexes = selectionIndexes(question, value);
  if (isMultipleAnswerQuestion(question)) return indexes.length > 0 ? indexes : undefined;
  return indexes.length === 1 ? indexes[0] : undefined;
}

export function toggleMultipleSelection(value: unknown, index: number, optionCount: number): number[] {
  const held = normalizeAnswerIndexes(value, optionCount);
  if (!isOption(index, optionCount)) return held;
  return held.includes(index) ? held.filter((other) => other !== index) : sortedSet([...held, index]);
}

export const correctAnswerIndexes = (question: Answered) =>
  selectionIndexes(question, isMultipleAnswerQuestion(question) ? question.correctAnswers : question.answer);

export function isCompleteSelection(question: Choices, value: unknown): boolean {
  const count = selectionIndexes(question, value).length;
  return isMultipleAnswerQuestion(question) ? count >= MIN_MULTIPLE_SELECTIONS : count === 1;
}

export function answerSelectionsEqual(a: readonly number[], b: readonly number[]): boolean {
  const [first, second] = [sortedSet(a), sortedSet(b)];
  return first.length === second.length && first.every((index, at) => index === second[at]);
}

/** All the right options and no other. */
export function isCorrectSelection(question: Answered, value: unknown): boolean {
  const correct = correctAnswerIndexes(question);
  return correct.length > 0 && answerSelectionsEqual(correct, selectionIndexes(question, value));
}

/** The server is still completing the answer, so no choice may be called wrong. */
export function isAnswerPending({
  questionType,
  completenessTier,
  answer,
}: Pick<ExamQuestion, 'questionType' | 'completenessTier' | 'answer'>): boolean {
  if (questionType === 'SA' || !completenessTier || completenessTier === 'full') return false;
  return completenessTier === 'material' || answer < 0;
}

export type AnswerMaps = {
  answers: Record<string, AnswerSelection>;
  submittedAnswers: Record<string, true>;
};

/**
 * The answers of a saved session, without what its questions don't know; null when there are none to read. Early
 * sessions did not say which answers were submitted: outside an exam, one choice was as good as its answer.
 */
export function normalizeSavedAnswerMaps(
  questions: readonly ExamQuestion[],
  answers: unknown,
  submittedAnswers: unknown,
  mode: string,
): AnswerMaps | null {
  if (!isRecord(answers)) return null;
  const submitted = isRecord(submittedAnswers) ? submittedAnswers : {};
  const answered = questions.flatMap((question) => {
    const selection =
      typeof question.id === 'string'
        ? normalizeQuestionSelection(question, ownEntry(answers, question.id))
        : undefined;
    return selection === undefined ? [] : [{ question, selection }];
  });
  const wasSubmitted = (question: ExamQuestion) =>
    ownEntry(submitted, question.id) === true ||
    (submittedAnswers === undefined && mode !== 'exam' && !isMultipleAnswerQuestion(question));
  return {
    answers: Object.fromEntries(answered.map(({ question, selection }) => [question.id, selection])),
    submittedAnswers: Object.fromEntries(
      answered.filter(({ question }) => wasSubmitted(question)).map(({ question }) => [question.id, true]),
    ),
  };
}
