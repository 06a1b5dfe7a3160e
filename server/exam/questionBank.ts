import type { ExamQuestion } from '@/contracts/examQuestion';
import { readContent } from '../content';

/**
 * A question as it is kept: with what the app is told only when it asks. `isCorrectSelection` judges it, in this order of
 * the options.
 */
export type BankQuestion = ExamQuestion & {
  chapter: string;
  detail: { detailExplanation: string; commonMistake: string; memoryTip?: string };
  /** For short answers. `match` is a regular expression that finds the point in an answer; the scores add up to 100. */
  gradingPoints?: { point: string; score: number; match: string }[];
};

const collections = ['exam-internal', 'exam-surgery'].map((name) =>
  readContent<{ disclaimer: string; questions: BankQuestion[] }>(name),
);

/** Goes with every batch of questions. */
export const QUESTION_DISCLAIMER = collections[0].disclaimer;

/** Every question; the items of a group stand in a row, in their order. */
export const bankQuestions: readonly BankQuestion[] = collections.flatMap(({ questions }) => questions);

const byId = new Map(bankQuestions.map((question) => [question.id, question]));
export const findQuestion = (id: string): BankQuestion | undefined => byId.get(id);

/** What the app gets of a question that is served with its whole group, or has none. */
export function servedQuestion(question: BankQuestion): ExamQuestion {
  const { chapter, detail, gradingPoints, ...served } = question;
  return served;
}

/** The same for a place that shows one question at a time: the case that its group shares comes first. */
export function servedAlone(question: BankQuestion): ExamQuestion {
  const { group, ...served } = servedQuestion(question);
  return group?.sharedStem ? { ...served, question: `${group.sharedStem}\n\n${served.question}` } : served;
}
