import type { Db } from '../database';
import { newId } from '../sessions';
import { type BankQuestion, findQuestion } from './questionBank';

/** How the options of a question were laid out for somebody. An answer that names it is read in that order. */
export const attemptTables = `CREATE TABLE exam_attempts (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    question_id TEXT NOT NULL,
    option_order TEXT NOT NULL,
    UNIQUE (user_id, question_id, option_order)
  ) WITHOUT ROWID;`;

/** The question with its options in another order, and with them all that counts in that order. */
export function laidOut(question: BankQuestion, order: readonly number[]): BankQuestion {
  const { explanationLayout: layout, group, correctAnswers } = question;
  const inOrder = <T>(list: readonly T[]) => order.map((index) => list[index]);
  return {
    ...question,
    options: inOrder(question.options),
    answer: order.indexOf(question.answer),
    ...(correctAnswers && {
      correctAnswers: correctAnswers.map((index) => order.indexOf(index)).sort((a, b) => a - b),
    }),
    ...(layout && {
      explanationLayout: {
        ...layout,
        optionReasons: inOrder(layout.optionReasons),
        detailOptionReasons: inOrder(layout.detailOptionReasons),
      },
    }),
    ...(group?.questionType === 'B1' && { group: { ...group, sharedOptions: inOrder(group.sharedOptions) } }),
  };
}

export function createAttempts(db: Db) {
  const add = db.prepare('INSERT OR IGNORE INTO exam_attempts VALUES (?, ?, ?, ?)');
  const named = db
    .prepare('SELECT id FROM exam_attempts WHERE user_id = ? AND question_id = ? AND option_order = ?')
    .pluck();
  const orderOf = db
    .prepare('SELECT option_order FROM exam_attempts WHERE user_id = ? AND question_id = ? AND id = ?')
    .pluck();
  return {
    /** Lays a question out for somebody, under a name that comes back with the answer. */
    open(userId: string, question: BankQuestion, order = question.options.map((_, index) => index)): BankQuestion {
      const row = [userId, question.id, JSON.stringify(order)];
      add.run(newId('attempt-'), ...row);
      return { ...laidOut(question, order), attemptId: named.get(...row) as string };
    },
    /** The question as it was shown. Nothing when it is gone, or when the attempt is not this account's. */
    shown(userId: string, questionId: string, attemptId?: string): BankQuestion | undefined {
      const question = findQuestion(questionId);
      if (!question || !attemptId) return question;
      const order = orderOf.get(userId, questionId, attemptId) as string | undefined;
      return order ? { ...laidOut(question, JSON.parse(order)), attemptId } : undefined;
    },
  };
}
