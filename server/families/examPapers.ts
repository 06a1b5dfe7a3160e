/*
 * Plans mock papers from exam units, hands out question groups, grades what comes back and keeps
 * each graded paper so that it can be opened again. Handing out opens an attempt for each question
 * served, and both grading and the later detail view look questions up through those attempts. A
 * hand-in runs in a fixed order: check the answers, grade and reward, add a task, then store the
 * paper. Units that cannot be planned yet may be wished for, and the wishes that have become
 * possible turn into tasks while the routes are being set up.
 */
import type { ExamUnit } from '@/contracts/examCatalog';
import {
  EXAM_QUESTION_GROUP_INVENTORY_UNAVAILABLE_CODE,
  parseExamQuestionGroupServingRequest,
} from '@/contracts/examQuestionGroups';
import type {
  MockExamAnswer,
  MockExamAnswerDetail,
  MockExamAttemptResult,
  MockExamWishResult,
} from '@/contracts/mockExam';
import { buildMockExamQuickLink, type MockExamQuickLinkPlan } from '@/contracts/mockExamLink';
import { cnDayKey } from '@/core/days';
import { isRecord, type JsonRecord } from '@/core/text';
import {
  correctAnswerIndexes,
  isCompleteSelection,
  isCorrectSelection,
  selectionIndexes,
} from '@/exam/answerSelection';
import { ApiFailure, badRequest, notFound } from '../errors';
import { createAnswers } from '../exam/answers';
import { createAttempts } from '../exam/attempts';
import { planSections, scorePaper } from '../exam/papers';
import { type BankQuestion, servedQuestion } from '../exam/questionBank';
import { serveGroups } from '../exam/questionGroups';
import { unitsOf } from '../exam/scope';
import type { Family } from '../family';
import { integer, text } from '../input';
import { gainExp } from '../pet/care';
import { createPets } from '../pet/record';
import { newId } from '../sessions';
import { createTasks } from '../tasks';

/**
 * `result` and `answers` hold JSON text, and `graded_on` holds the day key that the daily reward
 * count compares. Rows are inserted by position, so a changed column order has to be matched in
 * the INSERT statements below. The three-part key on wishes keeps one row per person and unit.
 */
const tables = `CREATE TABLE exam_papers (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    task_id TEXT NOT NULL,
    exam_type TEXT NOT NULL,
    graded_on TEXT NOT NULL,
    result TEXT NOT NULL,
    answers TEXT NOT NULL
  );
  CREATE INDEX exam_papers_by_day ON exam_papers (user_id, graded_on);
  CREATE TABLE exam_paper_wishes (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    exam_type TEXT NOT NULL,
    unit_id TEXT NOT NULL,
    PRIMARY KEY (user_id, exam_type, unit_id)
  ) WITHOUT ROWID;`;

/**
 * Caps the paper size a hand-in may state. The stated size in turn caps the number of answers, so
 * no hand-in carries more than 300.
 */
const MOST_QUESTIONS = 300;
/** So many papers a day bring coins and experience. */
const REWARDED_A_DAY = 3;
/** A hand-in that timed out is sent again, without a name of its own. */
const RESENT_MS = 60 * 60_000;

type Row = { id: string; result: string; answers: string };

/**
 * Gives undefined when the exam type has no unit with that id. The callers differ in what they
 * make of it: a not-found error, an "unavailable" plan, or a wish that is left waiting.
 */
function unitIn(examType: string | undefined, unitId: string | undefined): ExamUnit | undefined {
  return unitsOf(examType ?? '').find(({ id }) => id === unitId);
}

/**
 * Null means that no sections could be planned for the unit. Each successful call makes a new
 * request id, so two plans for the same unit are never identical.
 */
function planPaper(examType: string, unit: ExamUnit): MockExamQuickLinkPlan | null {
  const sections = planSections(examType, unit);
  const { id: unitId, totalQuestions: target } = unit;
  return sections && { requestId: newId('paper-plan-'), examType, unitId, target, sections };
}

/**
 * Turns whatever the contract parser throws into a bad request, so malformed input is answered as
 * the caller's mistake.
 */
function readGroupsRequest(body: JsonRecord) {
  try {
    return parseExamQuestionGroupServingRequest(body);
  } catch {
    throw badRequest();
  }
}

/**
 * Accepts between one and `most` answers, and a single malformed entry rejects the whole hand-in.
 * Unanswered questions may simply be missing from the list.
 */
function readAnswers(body: JsonRecord, most: number): MockExamAnswer[] {
  const { answers } = body;
  if (!Array.isArray(answers) || answers.length === 0 || answers.length > most) throw badRequest();
  const read = answers.map((answer: unknown) => {
    // An entry that is not an object is read as an empty one, which leaves `questionId` undefined
    // and fails the check below.
    const { questionId, selectedAnswer, subject = '', attemptId } = isRecord(answer) ? answer : {};
    if (typeof questionId !== 'string' || (attemptId !== undefined && typeof attemptId !== 'string')) {
      throw badRequest();
    }
    // The cast does not check `selectedAnswer`. Grading does that later, when it asks whether the
    // selection is complete for the question.
    return { questionId, selectedAnswer, subject, attemptId } as MockExamAnswer;
  });
  // A question may be answered once per paper, or one right answer could be counted several times.
  // For q1, q2, q1 the set holds 2 ids against 3 answers, so the hand-in is refused.
  if (new Set(read.map(({ questionId }) => questionId)).size < read.length) throw badRequest();
  return read;
}

/**
 * Joins a question with what was chosen, for looking at mistakes. `answer` and `correctAnswers`
 * are taken out of the served form so that the solution goes out only under the field names set
 * here. `selectedAnswers` is filled only when the question has `correctAnswers`, and an empty
 * selection gives null for `selectedAnswer`.
 */
function detailOf(question: BankQuestion, { selectedAnswer }: MockExamAnswer): MockExamAnswerDetail {
  const { id: questionId, answer, correctAnswers, ...shown } = servedQuestion(question);
  const selected = selectionIndexes(question, selectedAnswer);
  return {
    ...shown,
    questionId,
    isCorrect: isCorrectSelection(question, selectedAnswer),
    correctAnswer: correctAnswerIndexes(question)[0],
    correctAnswers,
    selectedAnswer: selected[0] ?? null,
    selectedAnswers: correctAnswers && selected,
  };
}

/** Mock exams: how a paper is put together, graded and looked at again. */
export default {
  name: 'exam papers',
  migrations: [tables],
  routes(route, { db, now }) {
    const attempts = createAttempts(db);
    const keepAnswer = createAnswers(db, now);
    const pets = createPets(db, now);
    const tasks = createTasks(db, now);
    const add = db.prepare('INSERT INTO exam_papers VALUES (?, ?, ?, ?, ?, ?, ?)');
    const byId = db.prepare('SELECT * FROM exam_papers WHERE user_id = ? AND id = ?');
    const byTask = db.prepare('SELECT * FROM exam_papers WHERE user_id = ? AND task_id = ?');
    const gradedOn = db.prepare('SELECT count(*) FROM exam_papers WHERE user_id = ? AND graded_on = ?').pluck();
    // Wishing again for the same unit hits the primary key and is ignored, so the route can answer
    // "recorded" each time.
    const wish = db.prepare('INSERT OR IGNORE INTO exam_paper_wishes VALUES (?, ?, ?)');
    const wishes = db.prepare(
      'SELECT user_id AS userId, exam_type AS examType, unit_id AS unitId FROM exam_paper_wishes',
    );
    const grant = db.prepare('DELETE FROM exam_paper_wishes WHERE user_id = ? AND exam_type = ? AND unit_id = ?');

    /** New questions come with a new version of the server, so its start is the time to look. */
    function grantWishes() {
      // `all()` reads every wish before the loop starts, so deleting rows inside it does not
      // disturb the reading.
      for (const { userId, examType, unitId } of wishes.all() as Record<string, string>[]) {
        const unit = unitIn(examType, unitId);
        const plan = unit && planPaper(examType, unit);
        // The wish stays in the table when its unit is gone or still has no plan, and is looked at
        // again the next time the routes are set up.
        if (!plan) continue;
        grant.run(userId, examType, unitId);
        tasks.offerOnce(userId, `paper ${examType} ${unitId}`, {
          description: `你想要的「${unit.name}」可以整卷模拟了`,
          category: 'question_supply_ready',
          link: buildMockExamQuickLink(plan),
        });
      }
    }
    // One transaction covers the whole pass: if anything throws halfway, the wishes already
    // deleted come back instead of being lost without a task.
    db.transaction(grantWishes)();

    route('GET', '/exam/mock/plan', ({ query }) => {
      const unit = unitIn(query.examType, query.unitId);
      const plan = unit ? planPaper(query.examType ?? '', unit) : null;
      return { status: plan ? 'ready' : 'unavailable', plan };
    });

    route('POST', '/exam/mock/wish', ({ userId, body }): MockExamWishResult => {
      const examType = text(body, 'examType', { max: 200 });
      const unit = unitIn(examType, text(body, 'unitId', { max: 200 }));
      if (!unit) throw notFound('这份试卷');
      // A unit that can be planned already needs no wish, so nothing is written.
      if (planSections(examType, unit)) return { status: 'ready', scheduledJobs: 0 };
      wish.run(userId, examType, unit.id);
      return { status: 'recorded', scheduledJobs: 0 };
    });

    route('POST', '/exam/mock/question-groups', ({ userId, body }) => {
      const asked = readGroupsRequest(body);
      // The callback opens an attempt in this person's name for a question being served, which is
      // what lets `grade` find it again.
      const served = serveGroups(asked, (question, order) => attempts.open(userId, question, order));
      if (!served) {
        throw new ApiFailure(409, '成组的题还不够这一部分。', EXAM_QUESTION_GROUP_INVENTORY_UNAVAILABLE_CODE);
      }
      return served;
    });

    // Counts the papers already stored for today, so it has to run before the current one is
    // inserted. With 0, 1 or 2 stored the paper is rewarded; from 3 on it earns nothing.
    function reward(userId: string, right: number) {
      const rewarded = (gradedOn.get(userId, cnDayKey(now())) as number) < REWARDED_A_DAY;
      // One experience point per right answer and half as many coins, rounded up: 7 right give 7
      // experience and 4 coins.
      const [expReward, coinReward] = rewarded ? [right, Math.ceil(right / 2)] : [0, 0];
      pets.change(userId, (pet) => {
        pet.coins += coinReward;
        gainExp(pet, expReward);
      });
      return { expReward, coinReward };
    }

    // Has lasting effects besides the score: it records the answers and pays the reward, so it
    // must run once per hand-in.
    function grade(userId: string, examType: string, given: MockExamAnswer[], totalQuestions: number) {
      const answered = given.flatMap((answer) => {
        const question = attempts.shown(userId, answer.questionId, answer.attemptId);
        // Answers to questions not found for this person, and incomplete selections, drop out
        // here. They are neither recorded nor counted as answered, yet the score is still worked
        // out against the full `totalQuestions`.
        if (!question || !isCompleteSelection(question, answer.selectedAnswer)) return [];
        return [{ question, right: isCorrectSelection(question, answer.selectedAnswer) }];
      });
      for (const answer of answered) keepAnswer(userId, { ...answer, examType });
      const correctCount = answered.filter(({ right }) => right).length;
      const result: MockExamAttemptResult = {
        ...scorePaper(correctCount, totalQuestions),
        correctCount,
        answeredQuestions: answered.length,
        totalQuestions,
        ...reward(userId, correctCount),
      };
      return result;
    }

    route(
      'POST',
      '/exam/mock/submit',
      ({ userId, body }) => {
        const examType = text(body, 'examType', { max: 100 });
        const totalQuestions = integer(body, 'totalQuestions', 1, MOST_QUESTIONS);
        // `totalQuestions` has to be read first because it is the limit for the list.
        const answers = readAnswers(body, totalQuestions);
        const result = grade(userId, examType, answers, totalQuestions);
        // The task comes before the paper because its id is stored in the row; the lookup by task
        // depends on that.
        const taskId = tasks.add(userId, {
          description: `模拟考试成绩出来了：${result.score} 分，点开看错题`,
          category: 'mock_exam_graded',
        });
        const attemptId = newId('paper-');
        const day = cnDayKey(now());
        // Keeps the answers as they were handed in, including those that grading left out.
        add.run(attemptId, userId, taskId, examType, day, JSON.stringify(result), JSON.stringify(answers));
        return { attemptId };
      },
      { sameBodyFor: RESENT_MS },
    );

    // Both lookups filter by user, so somebody else's paper gives the same not-found error as one
    // that does not exist.
    const known = (row: unknown): Row => {
      if (!row) throw notFound('这场考试');
      return row as Row;
    };
    const told = ({ id, result }: Row) => ({ status: 'graded', attemptId: id, ...JSON.parse(result) });

    route('GET', '/exam/mock/attempt/:id', ({ userId, params }) => told(known(byId.get(userId, params.id))));
    route('GET', '/exam/mock/attempt/task/:id', ({ userId, params }) => told(known(byTask.get(userId, params.id))));
    route('GET', '/exam/mock/attempt/:id/detail', ({ userId, params }) => {
      const answers = JSON.parse(known(byId.get(userId, params.id)).answers) as MockExamAnswer[];
      return {
        answers: answers.flatMap((answer) => {
          // Correctness is worked out anew from the stored answers, not read from the stored
          // result. Questions that can no longer be found are skipped, so the list may be shorter
          // than the hand-in.
          const question = attempts.shown(userId, answer.questionId, answer.attemptId);
          return question ? [detailOf(question, answer)] : [];
        }),
      };
    });
  },
} satisfies Family;
