import type { CareerProfile } from '@/contracts/career';
import type { PracticeAnswerSyncResult } from '@/contracts/practiceAnswer';
import { readContent } from '../content';
import type { Db } from '../database';
import { createPreference } from '../preferences';
import { type BankQuestion, findQuestion } from './questionBank';

type Rank = { title: string; levelRequired: number; border: string };
type Role = { role: string; specialties: string[]; ranks: Rank[] };

/** Who somebody can be, and the titles on the way up; the first is there from the start. */
export const { roles: ROLES } = readContent<{ roles: Role[] }>('careers');

const TOP_LEVEL = 100;
/** What it takes to leave a level. */
const levelExp = (level: number) => 20 + level * 5;

const POINTS = { right: 5, wrong: 1 };
const WEIGHT: Record<BankQuestion['difficulty'], number> = { easy: 0.5, medium: 1, hard: 2 };
const pointsFor = (questionId: string, right: boolean) =>
  POINTS[right ? 'right' : 'wrong'] * WEIGHT[findQuestion(questionId)?.difficulty ?? 'medium'];

/** Where a number of points has led on a ladder of titles. */
function standing(ranks: readonly Rank[], points: number): Omit<CareerProfile, 'role' | 'specialty'> {
  const exp = Math.floor(points);
  let level = 1;
  let left = exp;
  while (level < TOP_LEVEL && left >= levelExp(level)) {
    left -= levelExp(level);
    level++;
  }
  const nextLevelExp = levelExp(level);
  const currentExp = Math.min(left, nextLevelExp);
  const next = ranks.find(({ levelRequired }) => levelRequired > level);
  const { title, border } = ranks.findLast(({ levelRequired }) => levelRequired <= level) ?? ranks[0];
  return {
    exp,
    level,
    title: { title, border },
    nextTitle: next ? { title: next.title, levelRequired: next.levelRequired } : null,
    levelProgress: { currentExp, nextLevelExp, progressPercent: Math.floor((currentExp / nextLevelExp) * 100) },
  };
}

/** Counted from the first answer to each question, so that nothing is earned twice. */
export function createCareers(db: Db, now: () => number) {
  const choices = createPreference(db, now, 'career', () => ({ role: ROLES[0].role, specialty: '' }));
  const firstAnswers = db.prepare(
    `SELECT item_id AS questionId, outcome FROM learning_evidence WHERE id IN
       (SELECT min(id) FROM learning_evidence WHERE user_id = ? AND source_kind = 'exam_answer' GROUP BY item_id)`,
  );

  function pointsOf(userId: string): number {
    const answers = firstAnswers.all(userId) as { questionId: string; outcome: string }[];
    return answers.reduce((sum, { questionId, outcome }) => sum + pointsFor(questionId, outcome === 'correct'), 0);
  }
  const ladderOf = ({ role }: { role: string }) => (ROLES.find((known) => known.role === role) ?? ROLES[0]).ranks;

  return {
    of(userId: string): CareerProfile {
      const choice = choices.read(userId).value;
      return { ...choice, ...standing(ladderOf(choice), pointsOf(userId)) };
    },
    /** How many titles were reached after the first. */
    promotions(userId: string): number {
      const ladder = ladderOf(choices.read(userId).value);
      const { level } = standing(ladder, pointsOf(userId));
      return Math.max(0, ladder.filter(({ levelRequired }) => levelRequired <= level).length - 1);
    },
    choose: (userId: string, role: string, specialty: string) => choices.write(userId, { role, specialty }),
    /** The new title when the first answer to a question, which is not kept yet, brings one. */
    promotionBy(userId: string, questionId: string, right: boolean): PracticeAnswerSyncResult['career'] {
      const ladder = ladderOf(choices.read(userId).value);
      const points = pointsOf(userId);
      const { title } = standing(ladder, points + pointsFor(questionId, right));
      if (title.title === standing(ladder, points).title.title) return undefined;
      return { rankedUp: true, newTitle: title.title, newBorder: title.border };
    },
  };
}
