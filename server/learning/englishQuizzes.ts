/*
 * Serves quiz sets from content loaded at start and stores how each question was answered. `next`
 * picks a set by the times of earlier answers, and `answer` writes the rows that those times come
 * from, so each answer moves its set towards the back of the queue.
 */
import type { LearningQuizAnswerResult, LearningQuizItem, LearningQuizQuery, LearningQuizSet } from '@/contracts/words';
import { cnDayKey } from '@/core/days';
import { readContent } from '../content';
import type { Db } from '../database';
import { notFound } from '../errors';

type Set = Omit<LearningQuizSet, 'items'> &
  Pick<LearningQuizQuery, 'level'> & { topics: string[]; items: (LearningQuizItem & { answer: number })[] };

/**
 * Sections of papers join the same list as the quizzes, so `next` and `answer` treat both alike.
 */
const SETS: readonly Set[] = [
  ...readContent<{ sets: Set[] }>('english-quizzes').sets,
  ...readContent<{ papers: { sections: { set: Set }[] }[] }>('english-papers').papers.flatMap(({ sections }) =>
    sections.map(({ set }) => set),
  ),
];

/** The last answer of a day to each question counts. */
export const quizTables = `CREATE TABLE quiz_answers (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    item_id TEXT NOT NULL,
    day TEXT NOT NULL,
    set_id TEXT NOT NULL,
    correct INTEGER NOT NULL,
    answered_at INTEGER NOT NULL,
    PRIMARY KEY (user_id, item_id, day)
  ) WITHOUT ROWID;`;

/** Ready sets of questions in English. Nobody sees an answer before giving one. */
export function createEnglishQuizzes(db: Db, now: () => number) {
  const answered = db.prepare(
    'SELECT set_id AS id, max(answered_at) AS at FROM quiz_answers WHERE user_id = ? GROUP BY set_id',
  );
  const put = db.prepare('INSERT OR REPLACE INTO quiz_answers VALUES (?, ?, ?, ?, ?, ?)');
  // Copies each item without `answer`, and leaves `level` and `topics` out of the set.
  const shown = ({ id, kind, passage, items }: Set): LearningQuizSet => ({
    id,
    kind,
    passage,
    items: items.map(({ answer: _, ...item }) => item),
  });
  return {
    /** A set that is new to the learner, or else the one that was answered longest ago. */
    next(userId: string, { level, kind, topic }: LearningQuizQuery): LearningQuizSet | null {
      const times = new Map((answered.all(userId) as { id: string; at: number }[]).map(({ id, at }) => [id, at]));
      // A set without answers counts as 0, which sorts before any real time. If A was answered at
      // 500, C at 300 and B never, B comes first, then C. Sorting is stable, so new sets keep the
      // order of `SETS`.
      const since = ({ id }: Set) => times.get(id) ?? 0;
      const fitting = SETS.filter((set) => set.level === level && set.kind === kind && set.topics.includes(topic));
      const first = fitting.toSorted((a, b) => since(a) - since(b)).at(0);
      return first ? shown(first) : null;
    },
    answer(userId: string, setId: string, itemId: string, answer: number): LearningQuizAnswerResult {
      const item = SETS.find(({ id }) => id === setId)?.items.find(({ id }) => id === itemId);
      if (!item) throw notFound('这道题');
      const correct = item.answer === answer;
      // The key holds user, question and day: wrong in the morning and right in the evening leave
      // one row with 1, while an answer on the next day adds a second row.
      put.run(userId, itemId, cnDayKey(now()), setId, correct ? 1 : 0, now());
      return { correct, correctAnswer: item.answer, explanation: item.explanation };
    },
  };
}
