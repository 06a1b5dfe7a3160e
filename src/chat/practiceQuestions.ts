/*
 * Settles whether a question takes one answer or several, and judges a selection by that. Toggling
 * and judging both go through `practiceAnswerMode`, so they agree on the kind of question.
 */
import type { ChatGeneratedQuestion } from '@/contracts/chat';

/* How the practice questions of the chat are answered and judged. */

export type PracticeQuestion = Pick<ChatGeneratedQuestion, 'options' | 'answer' | 'correctAnswers' | 'questionType'> & {
  answerMode: string;
};

/**
 * One sign of three is enough, so a question marked single still counts as multiple when it lists
 * two correct answers.
 */
export const practiceAnswerMode = ({ answerMode, questionType, correctAnswers }: PracticeQuestion) =>
  answerMode === 'multiple' || questionType?.toUpperCase() === 'X' || (correctAnswers?.length ?? 0) > 1
    ? 'multiple'
    : 'single';

export const practiceTypeLabel = (question: PracticeQuestion) =>
  practiceAnswerMode(question) === 'multiple' ? '多选题' : '单选题';

/**
 * Without the comparer, numbers would sort as text, with 10 before 2.
 */
const ascending = (indexes: Iterable<number>) => [...new Set(indexes)].sort((a, b) => a - b);

export function practiceCorrectAnswers(question: PracticeQuestion): number[] {
  const { options, answer, correctAnswers = [] } = question;
  const right = practiceAnswerMode(question) === 'multiple' ? correctAnswers : [answer];
  return ascending(right.filter((index) => Number.isInteger(index) && index >= 0 && index < options.length));
}

export function togglePracticeSelection(question: PracticeQuestion, selected: readonly number[], option: number) {
  // An unknown option leaves the selection as it was, in a new array.
  if (!(option in question.options)) return [...selected];
  if (practiceAnswerMode(question) === 'single') return [option];
  return selected.includes(option) ? selected.filter((other) => other !== option) : ascending([...selected, option]);
}

export function isPracticeSelectionCorrect(question: PracticeQuestion, selection: readonly number[]): boolean {
  const right = practiceCorrectAnswers(question);
  // Order and repeats do not count, but a partial choice fails. Without the length check, an empty
  // selection would pass where no valid answer exists.
  return right.length > 0 && right.join() === ascending(selection).join();
}
