/*
 * Reports on practice from two sources: learning evidence gives totals, practice days and weak
 * subjects, while review items give the wrong book. Nearly everything is computed by SQL on
 * request, so no running figures are kept here. The exam countdown is the one thing these routes
 * write, and its remaining days are worked out at each reading.
 */
import type { ExamCountdown, ExamStats, ExamStreak, ExamWeakness } from '@/contracts/examProgress';
import type { WrongQuestion } from '@/contracts/examQuestion';
import { cnDayKey, isCalendarDay } from '@/core/days';
import { isMultipleAnswerQuestion } from '@/exam/answerSelection';
import { badRequest } from '../errors';
import { createCountdowns } from '../exam/countdowns';
import { findQuestion, servedAlone } from '../exam/questionBank';
import type { Family } from '../family';
import { text } from '../input';
import { EVIDENCE_DAY } from '../learning/evidence';
import { WRONG_COUNT } from '../learning/reviews';

const DAY_MS = 24 * 60 * 60_000;
/**
 * Wider than the other figures: memorizing counts towards practice days, while totals, today's
 * count and weakness take exam answers alone.
 */
const PRACTICE = "source_kind IN ('exam_answer', 'memorize_answer')";
/**
 * Shared by the count and the list so that both mean the same rows. It ends inside the WHERE
 * clause, so an ORDER BY can follow directly, and it expects the user id as its one parameter.
 */
const IN_WRONG_BOOK = `FROM review_items
  WHERE user_id = ? AND kind = 'wrong_question' AND in_wrong_book = 1 AND lifecycle = 'active'`;

const MOST_WRONG_SHOWN = 50;
/** Fewer answers say nothing about a subject. */
const FEWEST_ANSWERS = 3;

/** How practice is going: the wrong book, the figures, and the days until the exam. */
export default {
  name: 'exam progress',
  routes(route, { db, now }) {
    const countdowns = createCountdowns(db, now);
    // `sum` over no rows is NULL in SQL, so `coalesce` gives somebody without answers 0 instead.
    const totals = db.prepare(
      `SELECT count(*) AS total, coalesce(sum(outcome = 'correct'), 0) AS correct
       FROM learning_evidence WHERE user_id = ? AND source_kind = 'exam_answer'`,
    );
    const waiting = db.prepare(`SELECT count(*) ${IN_WRONG_BOOK}`).pluck();
    // A day counts once, however many answers it holds.
    const days = db.prepare(
      `SELECT count(DISTINCT ${EVIDENCE_DAY}) FROM learning_evidence WHERE user_id = ? AND ${PRACTICE}`,
    );
    const onDay = db.prepare(
      `SELECT count(*) FROM learning_evidence WHERE user_id = ? AND source_kind = 'exam_answer' AND ${EVIDENCE_DAY} = ?`,
    );
    // Only the latest answer to a question tells how it stands now.
    const weakness = db.prepare(
      `SELECT exam_type AS examType, subject, round(100.0 * sum(outcome = 'incorrect') / count(*)) AS errorRate
       FROM learning_evidence WHERE id IN
         (SELECT max(id) FROM learning_evidence WHERE user_id = ? AND source_kind = 'exam_answer' GROUP BY item_id)
       GROUP BY exam_type, subject HAVING count(*) >= ${FEWEST_ANSWERS} AND errorRate > 0 ORDER BY errorRate DESC`,
    );
    // Earliest due first; the item id settles ties so that the order stays stable between
    // requests.
    const wrongBook = db.prepare(
      `SELECT item_id AS questionId, exam_type AS examType, ${WRONG_COUNT} AS wrongCount
       ${IN_WRONG_BOOK} ORDER BY due_at, item_id`,
    );

    route('GET', '/exam/stats', ({ userId }): ExamStats => {
      const { total, correct } = totals.get(userId) as Pick<ExamStats, 'total' | 'correct'>;
      // `wrong` is the present size of the wrong book, not `total` minus `correct`, so the three
      // figures need not add up.
      return { total, correct, wrong: waiting.get(userId) as number };
    });

    route('GET', '/exam/streak', ({ userId }): ExamStreak => {
      return {
        streak: days.pluck().get(userId) as number,
        questionsToday: onDay.pluck().get(userId, cnDayKey(now())) as number,
      };
    });

    // `errorRate` is a rounded percentage of the questions whose latest answer was wrong: 1 of 3
    // gives 33. Subjects with fewer than 3 answered questions, or with no wrong one, are absent.
    route('GET', '/exam/weakness', ({ userId }) => weakness.all(userId) as ExamWeakness[]);

    route('GET', '/exam/wrong', ({ userId, query }): WrongQuestion[] => {
      const rows = wrongBook.all(userId) as { questionId: string; examType: string; wrongCount: number }[];
      return rows
        .flatMap(({ questionId, ...more }) => {
          const question = findQuestion(questionId);
          // Questions missing from the bank are dropped, and those with several answers are shown
          // only to a client that says it supports them. The limit is applied after this filter,
          // so hidden questions take no places.
          const shown = question && (query.supportsMultipleAnswer || !isMultipleAnswerQuestion(question));
          return shown ? [{ ...servedAlone(question), ...more }] : [];
        })
        .slice(0, MOST_WRONG_SHOWN);
    });

    function countdownOf(userId: string): ExamCountdown | null {
      const { countdown } = countdowns.read(userId).value;
      const today = Date.parse(cnDayKey(now()));
      // Both sides are parsed from a day, not a time of day, so the hour of the request does not
      // matter: an exam on the 10th seen on the 7th gives 3. Once the day has passed the number is
      // negative. Without a countdown the result is null.
      return countdown && { ...countdown, daysLeft: (Date.parse(countdown.examDate) - today) / DAY_MS };
    }

    route('GET', '/exam/countdown', ({ userId }) => ({ countdown: countdownOf(userId) }));

    route('POST', '/exam/countdown', ({ userId, body }) => {
      const examType = text(body, 'examType', { max: 200 });
      const examDate = text(body, 'examDate', { max: 10 });
      const label = text(body, 'label', { max: 30, pattern: /^[^\r\n]+$/ });
      // The length limit alone would let through text that is no date, and `daysLeft` could not be
      // computed from it.
      if (!isCalendarDay(examDate)) throw badRequest('请选择一个有效的日期。');
      countdowns.write(userId, { countdown: { examType, examDate, label } });
      // Reads the countdown back so that the answer has the same shape as the GET route,
      // `daysLeft` included.
      return { countdown: countdownOf(userId) };
    });

    route('DELETE', '/exam/countdown', ({ userId }) => {
      countdowns.forget(userId);
      return { countdown: null };
    });
  },
} satisfies Family;
