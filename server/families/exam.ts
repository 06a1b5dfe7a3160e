/*
 * Serves questions from the bank and judges the answers to them. A request is narrowed to a scope,
 * filtered by what the client can show, grouped into units and split into ready and resting ones
 * by the evidence of recent practice. An answer goes through takeAnswer, which judges it, works
 * out the rewards and stores the reply with the evidence. That evidence in turn decides what rests
 * in the next request and what a repeated answer gets back.
 */
import { randomInt } from 'node:crypto';
import type {
  ExamQuestionsResponse,
  PracticeChapterCatalog,
  PracticeScopeInventory,
  QuestionDetail,
} from '@/contracts/practice';
import {
  PRACTICE_ANSWER_SYNC_PATH,
  type PracticeAnswerSyncInput,
  type PracticeAnswerSyncResult,
  parsePracticeAnswerSyncInput,
} from '@/contracts/practiceAnswer';
import { shuffled } from '@/core/lists';
import type { JsonRecord } from '@/core/text';
import { isCorrectSelection, isMultipleAnswerQuestion } from '@/exam/answerSelection';
import { unitsUpTo } from '@/exam/groupedQuestions';
import { ApiFailure, badRequest, notFound } from '../errors';
import { createAnswers, evidenceSourceOf } from '../exam/answers';
import { attemptTables, createAttempts } from '../exam/attempts';
import { createCareers } from '../exam/careers';
import { petMessage } from '../exam/petMessages';
import { type BankQuestion, QUESTION_DISCLAIMER, servedQuestion } from '../exam/questionBank';
import { chaptersOf, EXAM_CATALOG, inUnits, isOpen, questionsIn, type Scope } from '../exam/scope';
import type { Call, Family } from '../family';
import { choice, integer, optional, text } from '../input';
import { createEvidence, evidenceTables } from '../learning/evidence';
import { reviewDeckTables, reviewTables } from '../learning/reviews';
import { createPets } from '../pet/record';
import { random } from '../random';
import { bodyHash, requestConflict } from '../receipts';

const HOUR = 60 * 60_000;
/** A question that was just practised rests for so long. */
const REST_MS = 48 * HOUR;
/**
 * The most questions that one request may ask for.
 */
const LARGEST_BATCH = 50;
const MOST_EXCLUDED = 10_000;
/**
 * One chance in this many, rolled by dropCoins.
 */
const LUCKY_ONE_IN = 20;

/**
 * Whatever the shared parser throws becomes a plain 400.
 */
function readAnswer(body: JsonRecord): PracticeAnswerSyncInput {
  try {
    return parsePracticeAnswerSyncInput(body);
  } catch {
    throw badRequest();
  }
}

/**
 * unitId goes before unit, and because of ?? an empty unitId still wins over a filled unit. Only
 * examType is required.
 */
function readScope(asked: JsonRecord): Scope {
  const part = (key: string) => optional(asked, key, () => text(asked, key, { min: 0, max: 200 }));
  return {
    examType: text(asked, 'examType', { max: 200 }),
    unit: part('unitId') ?? part('unit'),
    subject: part('subject'),
    chapter: part('chapter'),
    questionType: part('questionType'),
    difficulty: part('difficulty'),
  };
}

/**
 * A missing list is an empty set. A list that is too long or holds anything but strings is refused
 * as a whole.
 */
function readIds(body: JsonRecord, key: string): Set<string> {
  const ids = body[key] ?? [];
  if (!Array.isArray(ids) || ids.length > MOST_EXCLUDED || !ids.every((id) => typeof id === 'string'))
    throw badRequest();
  return new Set(ids);
}

/** Some places can't show every kind of question. */
const canShow = (asked: JsonRecord) => (question: BankQuestion) =>
  (asked.supportsMultipleAnswer === true || !isMultipleAnswerQuestion(question)) &&
  (asked.supportsShortAnswer === true || question.questionType !== 'SA') &&
  (asked.excludeQuestionGroupItems !== true || !question.group);

/** Questions, how many there are, and what becomes of the answers. */
export default {
  name: 'exam',
  migrations: [evidenceTables, reviewTables, attemptTables, reviewDeckTables],
  routes(route, { db, now }) {
    const evidence = createEvidence(db, now);
    const keepAnswer = createAnswers(db, now);
    const attempts = createAttempts(db);
    const careers = createCareers(db, now);
    const pets = createPets(db, now);
    // Asks by source kind, so practice in a mode of another kind does not make a question rest.
    const practisedSince = db
      .prepare(
        'SELECT DISTINCT item_id FROM learning_evidence WHERE user_id = ? AND occurred_at > ? AND source_kind = ?',
      )
      .pluck();

    /** Those that may come again now, and those that rest. A group rests with any of its items. */
    function rested(userId: string, questions: readonly BankQuestion[], mode: unknown) {
      // The inventory routes pass the mode from the query unchecked, hence the String.
      const resting = new Set(practisedSince.all(userId, now() - REST_MS, evidenceSourceOf(String(mode))));
      const units = inUnits(questions);
      // One practised item is enough: of a group of four with one answered yesterday, all four
      // rest.
      const rests = (unit: BankQuestion[]) => unit.some(({ id }) => resting.has(id));
      return { ready: units.filter((unit) => !rests(unit)), resting: units.filter(rests) };
    }

    const inventory = (userId: string, scope: Scope, mode: unknown) => {
      const questions = questionsIn(scope);
      // flat turns units back into questions, so a ready group of four adds 4 and the number can
      // be compared with eligibleCount.
      const availableNow = rested(userId, questions, mode).ready.flat().length;
      return { availableNow, eligibleCount: questions.length };
    };

    route('GET', '/exam/catalog', () => EXAM_CATALOG);

    route('POST', '/exam/questions', ({ userId, body }): ExamQuestionsResponse => {
      const scope = readScope(body);
      const mode = choice(body, 'mode', ['daily', 'memorize', 'exam']);
      const count = integer(body, 'count', 1, LARGEST_BATCH);
      const excluded = readIds(body, 'excludeIds');
      // What the client cannot show is removed before grouping, so it counts neither as ready nor
      // for the status below.
      const eligible = questionsIn(scope).filter(canShow(body));
      const { ready, resting } = rested(userId, eligible, mode);
      // A paper may ask again what was practised yesterday, but rather not.
      const offered = [...shuffled(ready, random), ...(mode === 'exam' ? shuffled(resting, random) : [])];
      // A unit falls out if a single one of its items is excluded, so a group is never served in
      // part for that reason.
      const unseen = offered.filter((unit) => !unit.some(({ id }) => excluded.has(id)));
      // Works on whole units, so groups stay together. Grouped questions are then opened as
      // attempts for this user, and the detail and answer routes look them up by the attempt id.
      const questions = unitsUpTo(unseen, count)
        .flat()
        .map((question) => (question.group ? attempts.open(userId, question) : question))
        .map((question) => ({ ...servedQuestion(question), examType: scope.examType }));
      // Matters only when nothing is served: questions that exist but rest or were excluded give
      // session_exhausted, a scope without any gives inventory_only. The client sees it only if it
      // said that it supports supply.
      const status = eligible.length > 0 ? 'session_exhausted' : 'inventory_only';
      return {
        questions,
        disclaimer: QUESTION_DISCLAIMER,
        ...(questions.length === 0 && body.supportsQuestionSupply === true && { supply: { status } }),
      };
    });

    route('GET', '/exam/practice-inventory', ({ userId, query }): PracticeScopeInventory => {
      const scope = readScope(query);
      const { availableNow, eligibleCount } = inventory(userId, scope, query.mode);
      // With 30 eligible and 22 available, 8 count as recently practised. That includes items that
      // rest only because of another one in their group.
      return {
        aggregate: !scope.subject || isOpen(scope.questionType) || isOpen(scope.difficulty),
        availableNow,
        eligibleCount,
        recentlyPracticedCount: eligibleCount - availableNow,
      };
    });

    route('GET', '/exam/practice-chapters', ({ userId, query }): PracticeChapterCatalog => {
      const scope = readScope(query);
      // Each chapter is counted as its own scope with the other filters kept, and chapters without
      // a matching question are left out.
      const chapters = chaptersOf(scope.subject ?? '')
        .map((chapter) => ({ ...chapter, ...inventory(userId, { ...scope, chapter: chapter.id }, query.mode) }))
        .filter(({ eligibleCount }) => eligibleCount > 0);
      return { chapters };
    });

    /** Written with the question, so it is always ready. */
    const detail = ({ userId, params, query }: Call): QuestionDetail => {
      // Goes by user and attempt as well as by question id, as takeAnswer does, so both see the
      // same form of the question.
      const question = attempts.shown(userId, params.id, query.attemptId);
      if (!question) throw notFound('这道题');
      return { status: 'ready', ...question.detail, explanationLayout: question.explanationLayout };
    };
    route('GET', '/exam/question/:id/detail', detail);
    route('POST', '/exam/question/:id/detail', detail);

    route('POST', '/exam/generate-typed', () => {
      throw new ApiFailure(409, '现场出题还没有开放，先用已有的题练练吧。', 'live_ai_disabled');
    });

    /** Now and then a question answered rightly at the first try holds a few coins. */
    function dropCoins(userId: string): PracticeAnswerSyncResult['luckyDrop'] {
      // randomInt(20) gives 0 to 19 and only 0 goes on, which is one time in twenty.
      if (randomInt(LUCKY_ONE_IN) > 0) return undefined;
      // The upper bound is exclusive, so the drop is 2 to 5 coins.
      const coins = randomInt(2, 6);
      pets.change(userId, (pet) => {
        pet.coins += coins;
      });
      return { coins };
    }

    /** Judged here, whatever the phone believes. A phone may send it again after weeks and gets the same reply. */
    function takeAnswer(userId: string, body: JsonRecord): PracticeAnswerSyncResult {
      const answer = readAnswer(body);
      // Taken from the parsed answer rather than the raw body, and stored with the reply for later
      // comparison.
      const hash = bodyHash(answer);
      const earlier = evidence.replyTo(userId, answer.clientRequestId);
      // The same request id with other content is a conflict. With the same content the stored
      // reply goes back and nothing below runs, so coins and promotions are not given twice.
      if (earlier && earlier.hash !== hash) throw requestConflict();
      if (earlier) return earlier.reply as PracticeAnswerSyncResult;

      const question = attempts.shown(userId, answer.questionId, answer.attemptId);
      if (!question) throw notFound('这道题');
      const right = isCorrectSelection(question, answer.selectedAnswer);
      // This answer is not stored yet, hence the + 1: after four right ones a fifth gives 5. A
      // wrong one gives 0.
      const run = right ? evidence.rightInARow(userId) + 1 : 0;
      // Has to be asked before keepAnswer, which would make this answer count as an earlier one.
      // Only the daily mode can earn coins or a promotion.
      const isFirst = answer.mode === 'daily' && !evidence.hasAnswered(userId, question.id);
      const reply: PracticeAnswerSyncResult = {
        petMessage: petMessage({ right, unsure: answer.answerConfidence === 'unsure', run }),
        luckyDrop: isFirst && right ? dropCoins(userId) : undefined,
        career: isFirst ? careers.promotionBy(userId, question.id, right) : undefined,
      };
      // Comes last because the finished reply is stored with the answer; a repeat is served from
      // it.
      keepAnswer(userId, {
        question,
        right,
        examType: answer.examType,
        mode: answer.mode,
        confidence: answer.answerConfidence,
        recommendationId: answer.learningRecommendationId,
        phase: answer.learningPhase,
        request: { id: answer.clientRequestId, hash, reply },
      });
      return reply;
    }

    // takeAnswer recognises repeats by itself, so the route is registered with ownReceipts.
    route('POST', PRACTICE_ANSWER_SYNC_PATH, ({ userId, body }) => takeAnswer(userId, body), { ownReceipts: true });
  },
} satisfies Family;
