/*
 * Tests the exam side of the server through its HTTP routes, as the app would use it. Before a
 * test starts, a fresh server and account are set up and the clock is put back, and `time` can
 * then be moved on to let hours or days pass. The helpers build on one another: `questions`
 * fetches a batch, `answer` sends a right or wrong reply to one of its questions, and `paperFor`
 * follows a mock exam plan until the paper is full. Where the app has a parser for a response,
 * some tests run it on the server's output.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest';
import type { ExamQuestion } from '@/contracts/examQuestion';
import {
  EXAM_QUESTION_GROUP_INVENTORY_UNAVAILABLE_CODE,
  parseExamQuestionGroupServingResponse,
} from '@/contracts/examQuestionGroups';
import type { MockExamAnswer } from '@/contracts/mockExam';
import { type MockExamPlanSection, parseMockExamQuickLink, parseMockExamQuickLinkPlan } from '@/contracts/mockExamLink';
import type { ExamQuestionsRequest } from '@/contracts/practice';
import { PRACTICE_ANSWER_SYNC_PATH } from '@/contracts/practiceAnswer';
import { form } from '@/core/query';
import { correctAnswerIndexes, isMultipleAnswerQuestion } from '@/exam/answerSelection';
import { flattenServedExamQuestionGroups, isRestorableGroupedQuestionSequence } from '@/exam/groupedQuestions';
import { startTestServer } from '../testing';
import { EXAM_CATALOG } from './scope';

const HOUR = 60 * 60_000;
let time: number;
let server: Awaited<ReturnType<typeof startTestServer>>;
let token: string;
beforeEach(async () => {
  time = Date.parse('2026-09-20T12:00:00Z');
  server = await startTestServer({ now: () => time });
  ({ token } = await server.signUp());
});
afterEach(() => server.close());

/**
 * The default for `as` is evaluated at the call, so it is the token of the account made for the
 * running test.
 */
const get = async (path: string, as = token) => (await server.call('GET', path, undefined, as)).body;
const post = (path: string, body: object, as = token) => server.call('POST', path, body, as);

/**
 * A request that succeeds as it stands. Tests spread their own fields over it, so a case names
 * just what it is about.
 */
const wish = {
  examType: 'physician',
  subject: '内科学',
  questionType: 'A1',
  difficulty: 'random',
  count: 10,
  excludeIds: [] as string[],
  mode: 'daily',
  supportsMultipleAnswer: true,
  supportsShortAnswer: true,
  supportsQuestionSupply: true,
};
async function questions(more: Partial<ExamQuestionsRequest> = {}): Promise<ExamQuestion[]> {
  return (await post('/exam/questions', { ...wish, ...more })).body.questions;
}

/**
 * Counts on across the tests in this file, so two answers never share a request id and none is
 * taken for a repeat of another.
 */
let answers = 0;
/**
 * A wrong single choice is the option after the right one, wrapping round at the end: index 4 of 5
 * becomes 0. For a multiple-answer question it is the first five options together, which is a
 * mistake as long as these are not exactly the right ones.
 */
const selection = (question: ExamQuestion, right: boolean) => {
  const correct = correctAnswerIndexes(question);
  if (isMultipleAnswerQuestion(question)) return right ? correct : [...question.options.keys()].slice(0, 5);
  return right ? correct[0] : (correct[0] + 1) % question.options.length;
};
const answer = (question: ExamQuestion, right: boolean, more: object = {}, as = token) =>
  post(
    PRACTICE_ANSWER_SYNC_PATH,
    {
      clientRequestId: `serving-test-answer-${++answers}`,
      questionId: question.id,
      selectedAnswer: selection(question, right),
      examType: 'physician',
      subject: question.subject,
      mode: 'daily',
      attemptId: question.attemptId,
      ...more,
    },
    as,
  );

// The second column is spread over `wish`; the third is what the questions of the batch must
// match.
test.each<[string, object, Partial<ExamQuestion>]>([
  ['a subject', {}, { subject: '内科学', questionType: 'A1' }],
  [
    'a unit by its name, without a subject',
    { subject: '', unit: '基础小卷', questionType: 'X' },
    { questionType: 'X' },
  ],
  ['a chapter', { chapter: '循环系统疾病' }, { subject: '内科学' }],
  ['a difficulty', { difficulty: 'hard', questionType: 'A2' }, { difficulty: 'hard', questionType: 'A2' }],
  ['a type that only comes on request', { questionType: 'TF' }, { questionType: 'TF' }],
  ['another exam that has the subject', { examType: 'postgraduate' }, { examType: 'postgraduate' }],
])('a batch, its number and its chapters go by %s', async (_, scope, expected) => {
  const asked = { ...wish, ...scope };
  const batch = await questions(scope);
  // An empty batch would pass the loop below without checking anything.
  expect(batch.length).toBeGreaterThan(0);
  for (const question of batch) expect(question).toMatchObject(expected);
  const { examType, subject, questionType, difficulty, mode } = asked;
  const { unit, chapter } = { unit: undefined, chapter: undefined, ...scope };
  const filter = form({ examType, unitId: unit, subject, chapter, questionType, difficulty, mode });
  const inventory = await get(`/exam/practice-inventory?${filter}`);
  const everything = await questions({ ...scope, count: 50 });
  // A batch is asked for with at most 50 questions while the inventory counts them all: 73 in
  // stock must give 50, and 12 must give 12.
  expect(Math.min(50, inventory.availableNow)).toBe(everything.length);
  // The chapters of a subject have to add up to its inventory. With a chapter chosen, or no
  // subject, there is no such sum to compare.
  if (!chapter && subject) {
    const { chapters } = await get(`/exam/practice-chapters?${filter}`);
    const sum = chapters.reduce((total: number, { availableNow }: { availableNow: number }) => total + availableNow, 0);
    expect(sum).toBe(inventory.availableNow);
  }
});

test('what was just practised rests for two days, and an empty batch says why', async () => {
  const scope = { subject: '诊断学', difficulty: 'medium', count: 50 };
  // The comparisons below need `all` to be the whole scope, so it must hold no more than the 50
  // questions asked for.
  const all = await questions(scope);
  await answer(all[0], true);
  // Sorted on both sides, because the order of a batch is not what is tested here.
  expect((await questions(scope)).map(({ id }) => id).sort()).toEqual(
    all
      .slice(1)
      .map(({ id }) => id)
      .sort(),
  );
  // The rest applies to the daily mode: an exam and memorizing still get the question that was
  // just answered.
  expect(await questions({ ...scope, mode: 'exam' })).toHaveLength(all.length);
  expect(await questions({ ...scope, mode: 'memorize' })).toHaveLength(all.length);
  // Exactly 48 hours later the question is back, which fixes the end of the rest as well as its
  // length.
  time += 48 * HOUR;
  expect(await questions(scope)).toHaveLength(all.length);

  const supply = async (more: object) => (await post('/exam/questions', { ...wish, ...scope, ...more })).body.supply;
  // Two kinds of empty batch: here the session has used up questions that do exist, and below the
  // bank has none for the chapter.
  expect(await supply({ excludeIds: all.map(({ id }) => id) })).toEqual({ status: 'session_exhausted' });
  expect(await supply({ chapter: '没有这一章' })).toEqual({ status: 'inventory_only' });
});

test('items of a group come whole and in order, also in daily batches', async () => {
  for (const questionType of ['B1', 'A3A4']) {
    const batch = await questions({ subject: '', questionType, count: 10 });
    // Whole groups need not add up to the 10 asked for, so a somewhat shorter batch is accepted.
    expect(batch.length).toBeGreaterThan(7);
    expect(isRestorableGroupedQuestionSequence(batch)).toBe(true);
  }
  expect(await questions({ questionType: 'B1', excludeQuestionGroupItems: true })).toEqual([]);
});

/** Puts a paper together as the app does. */
async function paperFor(examType: string, unitId: string): Promise<ExamQuestion[]> {
  const { status, plan } = await get(`/exam/mock/plan?${form({ examType, unitId })}`);
  // The app's own parser must return the plan unchanged, so the server sends nothing that it would
  // reject or drop.
  expect([status, parseMockExamQuickLinkPlan(plan)]).toEqual(['ready', plan]);
  const unit = EXAM_CATALOG.structures[examType].units.find(({ id }) => id === unitId)?.name;
  const sections = plan.sections as MockExamPlanSection[];
  const paper: ExamQuestion[] = [];
  for (const { questionType, subject, difficulty, target, mode } of sections) {
    // The length the paper must have when this section is done. A section may take several
    // requests, and `missing` shrinks with each batch.
    const full = paper.length + target;
    while (paper.length < full) {
      const missing = full - paper.length;
      const scope = { examType, subject, unit, questionType, difficulty };
      // What is already on the paper is excluded, across sections too, so that no question appears
      // twice.
      const ids = paper.map(({ id }) => id);
      if (mode === 'grouped') {
        const { status: served, body } = await post('/exam/mock/question-groups', {
          ...scope,
          schemaVersion: 2,
          supportsQuestionGroups: true,
          supportsOptionShuffle: true,
          itemCount: Math.max(2, Math.min(3, missing)),
          sectionItemCount: missing,
          excludeQuestionIds: ids,
        });
        expect(served).toBe(200);
        paper.push(...flattenServedExamQuestionGroups(parseExamQuestionGroupServingResponse(body)));
      } else {
        const more = await questions({ ...scope, count: missing, excludeIds: ids, mode: 'exam' });
        // An empty batch would leave `missing` as it is and the loop would never end, so the test
        // fails here instead.
        expect(more.length).toBeGreaterThan(0);
        paper.push(...more);
      }
    }
  }
  return paper;
}

test.each([
  ['physician', 'physician-clinical-short', 25],
  ['physician', 'physician-basic-short', 20],
  ['postgraduate', 'postgraduate-short', 25],
])('the small paper %s %s can be filled whole', async (examType, unitId, size) => {
  const paper = await paperFor(examType, unitId);
  // Counting distinct ids shows that the paper has its full size without relying on repeated
  // questions.
  expect(new Set(paper.map(({ id }) => id)).size).toBe(size);
  expect(isRestorableGroupedQuestionSequence(paper)).toBe(true);
});

test('a full-length paper is not promised; the wish for it is kept', async () => {
  const unit = { examType: 'physician', unitId: 'physician-1' };
  expect(await get(`/exam/mock/plan?${form(unit)}`)).toEqual({ status: 'unavailable', plan: null });
  const { body } = await post('/exam/mock/wish', { ...unit, unitName: '全长卷一', target: 150 });
  expect(body).toEqual({ status: 'recorded', scheduledJobs: 0 });
  // The same limit seen from the groups: 50 items of one type can't be filled exactly, so the
  // request is refused as a whole and no partial batch comes back.
  const groups = await post('/exam/mock/question-groups', {
    schemaVersion: 2,
    supportsQuestionGroups: true,
    supportsOptionShuffle: true,
    examType: 'physician',
    subject: '内科学',
    unit: null,
    questionType: 'B1',
    difficulty: 'medium',
    itemCount: 30,
    sectionItemCount: 50,
    excludeQuestionIds: [],
  });
  expect([groups.status, groups.body.code]).toEqual([409, EXAM_QUESTION_GROUP_INVENTORY_UNAVAILABLE_CODE]);
});

test('whoever wished for a paper is told once it can be filled', async () => {
  // The directory outlives the servers, so what one of them stores is found by the next.
  const dataDir = mkdtempSync(join(tmpdir(), 'norvane-papers-'));
  onTestFinished(() => rmSync(dataDir, { recursive: true }));
  const before = await startTestServer({ dataDir });
  const wisher = await before.signUp();
  // As if the questions for it had come since.
  const row = [wisher.user.id, 'physician', 'physician-basic-short'];
  before.db.prepare('INSERT INTO exam_paper_wishes VALUES (?, ?, ?)').run(row);
  await before.close();
  // The first start has to create the task and the second must not add another, so `more` is empty
  // both times.
  for (const _ of ['the new version', 'any later start']) {
    const later = await startTestServer({ dataDir });
    const [task, ...more] = (await later.call('GET', '/tasks', undefined, wisher.token)).body;
    expect([parseMockExamQuickLink(task.link)?.unitId, more]).toEqual(['physician-basic-short', []]);
    await later.close();
  }
});

test('a paper is graded here, in the order shown, and counts once however often it is handed in', async () => {
  const paper = await paperFor('physician', 'physician-clinical-short');
  // 24 of the 25 questions are answered and the first four wrongly. That makes 20 right, and the
  // score is 20 / 25 = 80 because the unanswered one still counts in the total.
  const given: MockExamAnswer[] = paper.slice(0, 24).map((question, at) => ({
    questionId: question.id,
    selectedAnswer: selection(question, at >= 4),
    subject: question.subject,
    attemptId: question.attemptId,
  }));
  const coins = async () => (await get('/pet')).coins as number;
  const before = await coins();
  const handIn = (as = token) =>
    post('/exam/mock/submit', { examType: 'physician', answers: given, totalQuestions: 25 }, as);
  // The awaits inside the array run one after the other, so the second hand-in starts when the
  // first is finished.
  const [first, second] = [await handIn(), await handIn()];
  expect(second.body).toEqual(first.body);

  const { attemptId } = first.body;
  const result = await get(`/exam/mock/attempt/${attemptId}`);
  expect(result).toMatchObject({
    status: 'graded',
    score: 80,
    correctCount: 20,
    answeredQuestions: 24,
    coinReward: 10,
  });
  // The first answers bring achievements as well.
  const paid = await coins();
  expect(paid).toBeGreaterThanOrEqual(before + 10);
  await handIn();
  expect(await coins()).toBe(paid);
  const { answers: detail } = await get(`/exam/mock/attempt/${attemptId}/detail`);
  // The detail has to show the options as they stood on the paper. The shuffled layouts must
  // therefore be kept with the attempts, or the selected indexes would point at other options.
  expect(detail.map(({ options }: ExamQuestion) => options)).toEqual(paper.slice(0, 24).map(({ options }) => options));
  expect(await get('/exam/stats')).toEqual({ total: 24, correct: 20, wrong: 4 });
  const tasks = (await get('/tasks')).filter(({ category }: { category?: string }) => category === 'mock_exam_graded');
  // Three hand-ins so far and still one task.
  expect(tasks).toHaveLength(1);
  expect(await get(`/exam/mock/attempt/task/${tasks[0].id}`)).toEqual(result);

  // Somebody else's layouts say nothing about the own answers, and the paper is nobody else's.
  const other = await server.signUp();
  const theirs = (await handIn(other.token)).body.attemptId;
  // The same 24 answers are sent under another account, with attempt ids issued to the first one.
  // Only 14 of them count there, and the attempt is a separate one.
  expect(await get(`/exam/mock/attempt/${theirs}`, other.token)).toMatchObject({ answeredQuestions: 14 });
  expect((await server.call('GET', `/exam/mock/attempt/${attemptId}`, undefined, other.token)).status).toBe(404);
});

test('the wrong book fills with mistakes and empties with right answers', async () => {
  const [single] = await questions();
  const [grouped] = await questions({ subject: '', questionType: 'A3A4' });
  await answer(single, false);
  // The second mistake on the same question raises its count to 2 but adds no second entry to the
  // book.
  await answer(single, false);
  await answer(grouped, false);
  // An attempt id that was never issued is refused, and the totals below show that the answer was
  // not counted.
  expect((await answer(grouped, false, { attemptId: 'attempt-of-nobody' })).status).toBe(404);
  const book = await get('/exam/wrong?supportsMultipleAnswer=1');
  expect(book).toHaveLength(2);
  expect(book).toContainEqual(expect.objectContaining({ id: single.id, wrongCount: 2, examType: 'physician' }));
  expect(isRestorableGroupedQuestionSequence(book)).toBe(true);
  for (const question of book) await answer(question, true);
  expect(await get('/exam/wrong')).toEqual([]);
  // Three wrong answers and two right ones make the total of 5. `wrong` is 0 because it follows
  // the mistakes still open, not those ever made.
  expect(await get('/exam/stats')).toEqual({ total: 5, correct: 2, wrong: 0 });
  // Counts answers rather than questions: just two different questions were answered here.
  expect(await get('/exam/streak')).toEqual({ streak: 1, questionsToday: 5 });
  const detail = await get(`/exam/question/${grouped.id}/detail?attemptId=${grouped.attemptId}`);
  expect(detail).toMatchObject({ status: 'ready', detailExplanation: expect.any(String) });
});

test('only the first answer to a question counts for the career, and a new title is told once', async () => {
  const medium = await questions({ subject: '', difficulty: 'medium', count: 20 });
  expect(await get('/career')).toMatchObject({ exp: 0, level: 1, nextTitle: { levelRequired: 3 } });
  await answer(medium[0], false);
  await answer(medium[0], true);
  await answer(medium[1], true, { mode: 'memorize' });
  // Three answers have been sent, yet `exp` stands at 1, so they do not bring a point each.
  expect(await get('/career')).toMatchObject({ exp: 1, levelProgress: { currentExp: 1 } });
  const told = [];
  for (const question of medium.slice(2, 16)) told.push((await answer(question, true)).body.career);
  // Fourteen right answers to new questions lead past one title. The reply to the answer that
  // reaches it carries the news, and the others leave `career` empty.
  expect(told.filter(Boolean)).toEqual([
    { rankedUp: true, newTitle: expect.any(String), newBorder: expect.stringMatching(/^#[0-9a-f]{6}$/) },
  ]);
  const { achievements } = await get('/achievements');
  const promoted = achievements.find(({ id }: { id: string }) => id === 'career_first_promotion');
  expect(promoted).toMatchObject({ unlocked: true });
  expect((await post('/career/set', { role: '医师', specialty: '儿科' })).body).toMatchObject({ specialty: '儿科' });
  // The role is the same as above, so it is the specialty that is refused: it has to fit the role.
  expect((await post('/career/set', { role: '医师', specialty: '临床药学' })).status).toBe(400);
});

test('a short answer is graded by its points', async () => {
  await post('/auth/consents/ai', { authorized: true });
  const [question] = await questions({ questionType: 'SA' });
  const grade = (answerText: string) => post('/exam/sa/answer', { questionId: question.id, answerText });
  // The question's own reference answer must hit all its points, which also tests the patterns
  // kept in the bank.
  expect((await grade(question.referenceAnswer ?? '')).body).toMatchObject({ scorePercent: 100, keyPointsMissed: [] });
  expect((await grade('不知道')).body).toMatchObject({ scorePercent: 0, keyPointsHit: [] });
});

test('the countdown counts days in China', async () => {
  const { body } = await post('/exam/countdown', { examType: 'physician', examDate: '2026-09-21', label: '期末' });
  expect(body.countdown).toMatchObject({ label: '期末', daysLeft: 1 });
  // The clock starts at 12:00 UTC, which is 20:00 in China on the eve of the exam. Five hours
  // later it is 01:00 on the exam day there but still the day before in UTC, so counting in UTC
  // would leave 1.
  time += 5 * HOUR;
  expect((await get('/exam/countdown')).countdown.daysLeft).toBe(0);
  await server.call('DELETE', '/exam/countdown', undefined, token);
  expect(await get('/exam/countdown')).toEqual({ countdown: null });
});

test('knowledge cards come with their links, and join the reviews when they are first assessed', async () => {
  const { cards, edges } = await get(`/exam/graph?${form({ examType: 'physician', subject: '内科学' })}`);
  const ids = new Set(cards.map(({ id }: { id: string }) => id));
  expect(ids.size).toBe(26);
  // A link to a card that is not in the response would leave the app with an end it can't draw.
  expect(edges.every((edge: { fromId: string; toId: string }) => ids.has(edge.fromId) && ids.has(edge.toId))).toBe(
    true,
  );
  const recall = (assessment: string) => post(`/exam/cards/${cards[0].id}/recall`, { assessment });
  expect((await recall('remembered')).body.card.nextReviewAt).toBe(time + 24 * HOUR);
  // The clock has not moved, so remembering the card again at once must not push its next date
  // further away.
  expect((await recall('remembered')).body.card.nextReviewAt).toBe(time + 24 * HOUR);
});
