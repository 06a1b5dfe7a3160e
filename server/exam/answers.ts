/*
 * Turns a judged answer into two records: a piece of learning evidence, then a change to the
 * review state of the question. Both stores are bound once to the same database and clock, and the
 * returned function takes the evidence's type, source and outcome from one table, chosen by mode.
 */
import type { PracticeAnswerSyncInput } from '@/contracts/practiceAnswer';
import type { Db } from '../database';
import { createEvidence, type Evidence } from '../learning/evidence';
import { createReviews } from '../learning/reviews';
import type { BankQuestion } from './questionBank';

/** When memorising, the choice stands for what the user says of their own memory. */
const EVIDENCE = {
  daily: { type: 'question_answered', sourceKind: 'exam_answer', right: 'correct', wrong: 'incorrect' },
  memorize: { type: 'memory_reviewed', sourceKind: 'memorize_answer', right: 'remembered', wrong: 'forgotten' },
} as const satisfies Record<PracticeAnswerSyncInput['mode'], object>;

/**
 * Any string but 'memorize' counts as daily, so an unknown mode still gets a source.
 */
export const evidenceSourceOf = (mode: string) => EVIDENCE[mode === 'memorize' ? 'memorize' : 'daily'].sourceKind;

type JudgedAnswer = {
  question: BankQuestion;
  right: boolean;
  examType: string;
  mode?: PracticeAnswerSyncInput['mode'];
} & Pick<Evidence, 'confidence' | 'recommendationId' | 'phase' | 'request'>;

/** What every judged answer leaves behind, whether it was practice or part of a paper. */
export function createAnswers(db: Db, now: () => number) {
  const evidence = createEvidence(db, now);
  const reviews = createReviews(db, now);
  return function keep(userId: string, { question, right, examType, mode = 'daily', ...more }: JudgedAnswer) {
    // What is left in `outcomes` is the pair of words for right and wrong: a wrong answer is
    // stored as 'forgotten' when memorising and as 'incorrect' in daily practice.
    const { type, sourceKind, ...outcomes } = EVIDENCE[mode];
    const outcome = outcomes[right ? 'right' : 'wrong'];
    evidence.add(userId, {
      type,
      sourceKind,
      outcome,
      itemId: question.id,
      examType,
      subject: question.subject,
      ...more,
    });
    if (right) reviews.solved(userId, question.id);
    else reviews.missed(userId, question.id, examType);
  };
}
