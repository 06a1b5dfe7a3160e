/*
 * Serves wordbooks with their daily goal, card sessions with recall, and English quizzes. The
 * routes turn bodies and query strings into checked values and pass them to words and quizzes,
 * which do the work on the database. Goals are the one input with rules across fields: pace
 * decides whether a target date or a daily number is required. Both quiz routes read their wish
 * through readQuiz and take the next set from the same source.
 */
import {
  LEARNING_QUESTION_KINDS,
  LEARNING_WORDBOOK_SCOPES,
  WORDBOOK_GOAL_CUSTOM_LABEL_MAX,
  WORDBOOK_GOAL_PACES,
  WORDBOOK_GOAL_TARGET_KINDS,
  type WordbookGoalDraft,
} from '@/contracts/words';
import { cnDayKey, isCalendarDay } from '@/core/days';
import type { JsonRecord } from '@/core/text';
import { MAX_DAILY_NEW_WORDS, MIN_DAILY_NEW_WORDS } from '@/words/goalPlan';
import { ApiFailure, badRequest } from '../errors';
import type { Family } from '../family';
import { choice, integer, optional, text, time } from '../input';
import { createEnglishQuizzes, quizTables } from '../learning/englishQuizzes';
import { createWords } from '../learning/words';

/**
 * Used when the query names no limit; a given limit may be from 1 to 100.
 */
const SESSION_CARDS = 20;
/** A request that was judged before may come again with another choice. */
const OWN_RECEIPTS = { ownReceipts: true };

/** Words to learn day by day, and questions in English. */
export default {
  name: 'words',
  migrations: [quizTables],
  routes(route, { db, now }) {
    const words = createWords(db, now);
    const quizzes = createEnglishQuizzes(db, now);

    // Turns the body into a complete draft: fields left out become null, so saveGoal is given a
    // value for each of them.
    function readGoal(body: JsonRecord): WordbookGoalDraft {
      const pace = choice(body, 'pace', WORDBOOK_GOAL_PACES);
      const targetDate = optional(body, 'targetDate', () => text(body, 'targetDate', { max: 10 })) ?? null;
      // A date that is sent has to be a real calendar day under every pace, even where it is not
      // required.
      if (targetDate && !isCalendarDay(targetDate)) throw badRequest('目标日期不对。');
      // Day keys compare as text, year first. Today in China is still allowed and yesterday is
      // refused.
      if (pace === 'target_date' && (!targetDate || targetDate < cnDayKey(now()))) {
        throw badRequest('请选择今天或以后的目标日期。');
      }
      // With the pace 'target_date' the daily number is null and one sent along is ignored. Every
      // other pace requires it within the shared limits.
      return {
        pace,
        targetDate,
        targetKind: choice(body, 'targetKind', WORDBOOK_GOAL_TARGET_KINDS),
        customLabel:
          optional(body, 'customLabel', () => text(body, 'customLabel', { max: WORDBOOK_GOAL_CUSTOM_LABEL_MAX })) ??
          null,
        dailyNewWords:
          pace === 'target_date' ? null : integer(body, 'dailyNewWords', MIN_DAILY_NEW_WORDS, MAX_DAILY_NEW_WORDS),
        wordbookId: optional(body, 'wordbookId', () => text(body, 'wordbookId', { max: 100 })) ?? null,
      };
    }

    route('GET', '/learning/wordbooks', ({ userId }) => words.overview(userId));
    route('PUT', '/learning/wordbook-goal', ({ userId, body }) => ({ goal: words.saveGoal(userId, readGoal(body)) }));
    route('POST', '/learning/wordbooks/:id/enroll', ({ userId, params }) => words.enroll(userId, params.id));
    route('GET', '/learning/card-session', ({ userId, query }) => {
      // Query values arrive as strings: only '1' turns reviewOnly on, and a limit that is no
      // number becomes NaN before integer checks it.
      const { wordbookId, reviewOnly, limit = SESSION_CARDS } = query;
      return words.session(userId, {
        wordbookId,
        reviewOnly: reviewOnly === '1',
        limit: integer({ limit: Number(limit) }, 'limit', 1, 100),
      });
    });
    route(
      'POST',
      '/learning/cards/:id/recall',
      ({ userId, params, body }) => {
        // assessedAt may be earlier than the request, for a card judged before it could be sent;
        // without it the server's time counts.
        return words.recall(userId, params.id, {
          requestId: text(body, 'clientRequestId', { max: 300 }),
          assessment: choice(body, 'assessment', ['remembered', 'fuzzy', 'forgotten']),
          assessedAt: optional(body, 'assessedAt', () => time(body, 'assessedAt')) ?? now(),
        });
      },
      OWN_RECEIPTS,
    );

    // Takes a query or a body alike, since both are records with the same four fields.
    const readQuiz = (wish: JsonRecord) => ({
      domain: choice(wish, 'domain', ['medical_english', 'general_english']),
      level: choice(wish, 'level', LEARNING_WORDBOOK_SCOPES),
      kind: choice(wish, 'kind', LEARNING_QUESTION_KINDS),
      topic: text(wish, 'topic', { max: 100 }),
    });
    // Having no set is a normal reply here, while generate-or-reuse turns it into an error.
    route('GET', '/learning/quizzes/session', ({ userId, query }) => ({ set: quizzes.next(userId, readQuiz(query)) }));
    route('POST', '/learning/quizzes/generate-or-reuse', ({ userId, body }) => {
      // Only ready sets are checked well enough to be judged by.
      const set = quizzes.next(userId, readQuiz(body));
      // Nothing is generated on demand, so a topic without a ready set ends in 503 and a success
      // is reported as 'reused'.
      if (!set) throw new ApiFailure(503, '这个主题暂时没有练习，换一个主题试试。', 'learning_quiz_provider_failed');
      return { set, source: 'reused' };
    });
    route(
      'POST',
      '/learning/quizzes/:id/answer',
      ({ userId, params, body }) =>
        quizzes.answer(userId, params.id, text(body, 'questionItemId', { max: 200 }), integer(body, 'answer', 0, 25)),
      OWN_RECEIPTS,
    );
  },
} satisfies Family;
