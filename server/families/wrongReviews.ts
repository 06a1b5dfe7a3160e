/*
 * Serves the review of a user's wrong questions: today's queue, the assessment of one question,
 * mastering, archiving, deletion and restore, and a reward for clearing the queue. The schedule
 * sits in `review_items`, reached through `createReviews` and through statements prepared here,
 * while the question text is looked up in the bank by id for each answer. Graded assessments leave
 * evidence rows, and the completion route counts today's rows before it pays, so a review has to
 * be recorded before the reward can be claimed.
 */
import type {
  MemoryReviewAssessed,
  MemoryReviewCompletion,
  MemoryReviewItem,
  MemoryReviewLifecycleItem,
  MemoryReviewToday,
} from '@/contracts/memoryReview';
import { cnDayKey } from '@/core/days';
import { correctAnswerIndexes, isMultipleAnswerQuestion } from '@/exam/answerSelection';
import { optionLabel } from '@/exam/optionLabels';
import { notDeletedYet, notFound } from '../errors';
import { type BankQuestion, findQuestion, servedAlone } from '../exam/questionBank';
import type { Family } from '../family';
import { choice, text } from '../input';
import { createEvidence, EVIDENCE_DAY } from '../learning/evidence';
import { createReviews, dueIn, IN_REVIEW, WRONG_COUNT } from '../learning/reviews';
import { gainAffection, gainExp } from '../pet/care';
import { createPets } from '../pet/record';
import { createPreference } from '../preferences';

const KIND = 'wrong_question';
const BATCH = 20;
const REWARD = { coins: 10, exp: 10, affection: 1 };
/** An end that is told again so soon has lost its answer. */
const AGAIN_MS = 2 * 60_000;

/** The page can mark one option. Where several are right, or none is there, the answer opens the explanation. */
function toReview(question: BankQuestion, wrongCount: number): MemoryReviewItem {
  const { detailExplanation, commonMistake, memoryTip } = question.detail;
  // A missing mnemonic falls back to the tip in `detail`, and a missing explanation becomes an
  // empty string, because the branches below paste it into a template that would otherwise print
  // "undefined".
  const { subject, explanation = '', explanationLayout, mnemonic = memoryTip, options } = question;
  const shown = {
    id: question.id,
    subject,
    wrongCount,
    question: servedAlone(question).question,
    detailExplanation,
    commonMistake,
    mnemonic,
  };
  // With `options` empty there is nothing to mark, so the choices move into the question text and
  // the right labels, joined by 、, go in front of the explanation. No `answer` is sent in this
  // shape.
  if (isMultipleAnswerQuestion(question)) {
    const listed = options.map((option, index) => `${optionLabel(index)}. ${option}`).join('\n');
    const right = correctAnswerIndexes(question).map(optionLabel).join('、');
    return {
      ...shown,
      question: `${shown.question}\n\n${listed}`,
      options: [],
      explanation: `正确答案：${right}\n${explanation}`,
    };
  }
  if (options.length === 0) {
    return { ...shown, options, explanation: `参考答案：${question.referenceAnswer}\n${explanation}` };
  }
  // This shape alone carries `answer` and `explanationLayout`; here the explanation is passed on
  // without a line added in front.
  return { ...shown, options, answer: question.answer, explanation, explanationLayout };
}

/** Wrong questions that come back until they are mastered. */
export default {
  name: 'wrong reviews',
  routes(route, { db, now }) {
    const reviews = createReviews(db, now);
    const evidence = createEvidence(db, now);
    const pets = createPets(db, now);
    // The stored value stays an empty object. What counts is `updatedAt`, which tells when the
    // reward was last paid.
    const rewards = createPreference(db, now, 'review reward', () => ({}));
    // The user id is the first placeholder, so statements built on this take it first. `KIND` is
    // pasted into the SQL text and must stay a constant without quotes.
    const MINE = `FROM review_items WHERE user_id = ? AND kind = '${KIND}'`;
    const due = db.prepare(
      `SELECT item_id AS id, ${WRONG_COUNT} AS wrongCount ${MINE} AND ${IN_REVIEW} AND due_at <= ? ORDER BY due_at, item_id`,
    );
    const repeated = db.prepare(`SELECT count(*) ${MINE} AND ${IN_REVIEW} AND ${WRONG_COUNT} > 1`).pluck();
    const putAway = db.prepare(
      `SELECT item_id AS id, purge_after AS purgeAfter ${MINE} AND lifecycle = ? ORDER BY purge_after DESC, item_id`,
    );
    const reviewedOn = db
      .prepare(
        `SELECT count(*) FROM learning_evidence
         WHERE user_id = ? AND source_kind = 'memory_review' AND ${EVIDENCE_DAY} = ?`,
      )
      .pluck();

    // Gives the same not-found error whether the bank lacks the question or the user has no such
    // review item. The routes that change a single item call it before they touch anything.
    function known(userId: string, id: string) {
      const question = findQuestion(id);
      if (!question || !reviews.isKnown(userId, { kind: KIND, id })) throw notFound('这道错题');
      return { question, item: { kind: KIND, id } as const };
    }

    route('GET', '/exam/review/today', ({ userId }): MemoryReviewToday => {
      const rows = due.all(userId, now()) as { id: string; wrongCount: number }[];
      const waiting = reviews.waiting(userId).filter(({ kind }) => kind === KIND);
      // Without a status it adds up the counts of all rows: with 3 mastered and 5 others, `sum()`
      // is 8 and `sum('mastered')` is 3.
      const sum = (status?: string) =>
        waiting.reduce((total, row) => total + (status && row.status !== status ? 0 : row.count), 0);
      return {
        queue: rows
          .flatMap(({ id, wrongCount }) => {
            // Ids the bank no longer knows drop out before the cut to `BATCH`, so they take no
            // place in the queue: of 25 due rows with 2 unknown, 20 of the remaining 23 are
            // served.
            const question = findQuestion(id);
            return question ? [toReview(question, wrongCount)] : [];
          })
          .slice(0, BATCH),
        stats: {
          total: sum(),
          mastered: sum('mastered'),
          repeatedWrong: repeated.get(userId) as number,
          todayDue: dueIn(waiting),
        },
      };
    });

    // `reviewedOn` counts rows by the source kind written here, so the two strings have to change
    // together or the reward stops being paid.
    const keep = (
      userId: string,
      { id, subject, examType }: BankQuestion,
      outcome: Parameters<typeof evidence.add>[1]['outcome'],
    ) =>
      evidence.add(userId, {
        type: 'memory_reviewed',
        sourceKind: 'memory_review',
        outcome,
        itemId: id,
        examType,
        subject,
      });

    route('POST', '/exam/review/assess', ({ userId, body }): MemoryReviewAssessed => {
      const { question, item } = known(userId, text(body, 'questionId', { max: 200 }));
      const assessment = choice(body, 'assessment', ['remembered', 'fuzzy', 'forgotten']);
      const { dueAt, status, graded } = reviews.assess(userId, item, assessment);
      // An ungraded assessment leaves no evidence and so does not help towards today's reward. The
      // route wraps the write in one transaction, so the schedule and the evidence are stored
      // together.
      if (graded) keep(userId, question, assessment);
      return { nextReviewAt: dueAt, status };
    });

    route('POST', '/exam/review/status', ({ userId, body }) => {
      const { question, item } = known(userId, text(body, 'questionId', { max: 200 }));
      // Archiving records nothing as learned, while mastering counts as a remembered review if it
      // was graded.
      if (choice(body, 'status', ['mastered', 'archived']) === 'archived') reviews.act(userId, item, 'archive');
      else if (reviews.master(userId, item).graded) keep(userId, question, 'remembered');
    });

    route('POST', '/exam/review/complete', ({ userId }): MemoryReviewCompletion => {
      const remainingDue = dueIn(reviews.waiting(userId), KIND);
      const completed = remainingDue === 0;
      const today = cnDayKey(now());
      const { updatedAt } = rewards.read(userId);
      const gotToday = updatedAt !== null && cnDayKey(updatedAt) === today;
      // Nothing is paid here. A repeated call soon after the payment still reports the reward, so
      // a lost answer can be asked for again: paid at 10:00:00, a call at 10:01:30 says true and
      // one at 10:03:00 says false.
      if (gotToday) return { completed, remainingDue, rewarded: completed && now() - updatedAt < AGAIN_MS };
      // An empty queue is not enough; at least one review must have been recorded today, so a user
      // with nothing to review earns nothing.
      const rewarded = completed && (reviewedOn.get(userId, today) as number) > 0;
      if (rewarded) {
        // Moves `updatedAt` to now, which closes the day. It shares the route's transaction with
        // the change to the pet, so a failure there also undoes the mark.
        rewards.write(userId, {});
        pets.change(userId, (pet) => {
          pet.coins += REWARD.coins;
          gainExp(pet, REWARD.exp);
          gainAffection(pet, REWARD.affection);
        });
      }
      return { completed, remainingDue, rewarded };
    });

    route('GET', '/exam/review/lifecycle', ({ userId, query }) => {
      const state = choice(query, 'state', ['archived', 'recently_deleted']);
      const rows = putAway.all(userId, state) as { id: string; purgeAfter: number | null }[];
      const items = rows.flatMap(({ id, purgeAfter }): MemoryReviewLifecycleItem[] => {
        const question = findQuestion(id);
        return question
          ? [{ id, subject: question.subject, question: servedAlone(question).question, purgeAfter }]
          : [];
      });
      return { items };
    });

    route('POST', '/exam/review/:id/restore', ({ userId, params }) => {
      reviews.act(userId, known(userId, params.id).item, 'restore');
    });

    route('DELETE', '/exam/review/:id', ({ userId, params, query }) => {
      const { item } = known(userId, params.id);
      // Deletion takes two steps: a plain call moves the item to the trash, and `permanent=true`
      // purges it. A purge that reports no success becomes an error, which also rolls the
      // transaction back.
      if (query.permanent !== 'true') reviews.act(userId, item, 'trash');
      else if (!reviews.act(userId, item, 'purge')) throw notDeletedYet();
    });
  },
} satisfies Family;
