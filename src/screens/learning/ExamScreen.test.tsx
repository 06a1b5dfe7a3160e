/*
 * Drives the exam screen through its buttons and route parameters against a stubbed `fetch`, and
 * checks what it shows and which question batches it asks for. Each test adds its answers to
 * `answers` before the screen opens, and reads the posted bodies from `batches`. The key-value
 * store is shared by the tests, so it is emptied after each one and each has its own user id.
 */
import { CommonActions } from '@react-navigation/native';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ExamCatalogResponse } from '@/contracts/examCatalog';
import { set as coachAdvice } from '@/contracts/learning/testRecommendations';
import { practiceAnswerSync } from '@/exam/practiceAnswerSync';
import { lastPracticeScope } from '@/exam/practiceScope';
import { question } from '@/exam/testQuestions';
import { keyValue } from '@/native/keyValue';
import { navigationRef } from '@/navigation/navigationRef';
import type { RouteParams } from '@/navigation/routes';
import { lin, renderScreen } from '../testScreen';
import { ExamScreen } from './ExamScreen';

const unit = { id: 'u1', name: '第一单元', subjects: ['内科学', '外科学'], questionTypes: ['A1'] };
const catalog: ExamCatalogResponse = {
  exams: { physician: '执业医师' },
  examGroups: [],
  subjects: { physician: ['内科学', '外科学'] },
  questionTypes: { A1: '单句题' },
  structures: { physician: { units: [{ ...unit, totalQuestions: 3, durationMinutes: 30 }] } },
  poolQuestionTypes: {},
};
/**
 * The exam and the subject exist in the catalog above. No unit is named, so the screen has to find
 * it.
 */
const action = {
  version: 2,
  activityType: 'practice_questions',
  programId: 'p1',
  knowledgeNodeId: 'heart',
  nodeName: '心力衰竭',
  examType: 'physician',
  subject: '外科学',
  knowledgeCardId: null,
  recommendationId: 'r1',
  durationMinutes: 5,
  questionTarget: 6,
  retestQuestionTarget: 3,
  difficulty: 'easy',
};

/** What the server answers, by method and path; anything else is out of reach. */
let answers: Record<string, (body: unknown) => unknown>;
/**
 * Bodies posted for questions, in order; an empty list proves that no practice was started.
 */
let batches: Record<string, unknown>[];
/** An answer just read is used again, so each test has a person of its own. */
let people = 0;
/**
 * A function, because the number changes before each test. It serves as both token and account id.
 */
const me = () => `student${people}`;

beforeEach(() => {
  people += 1;
  batches = [];
  answers = {
    'GET /exam/catalog': () => catalog,
    'POST /exam/questions': (body) => {
      batches.push(body as Record<string, unknown>);
      return { questions: [question('q1'), question('q2')] };
    },
  };
  // A path without an answer throws a TypeError, as `fetch` does when the network fails, so
  // emptying `answers` takes the screen offline. The default body 'null' lets `JSON.parse` work
  // for requests without one.
  vi.stubGlobal('fetch', async (url: string, { method = 'GET', body = 'null' }: RequestInit = {}) => {
    const answer = answers[`${method} ${new URL(url, 'http://server').pathname}`];
    if (!answer) throw new TypeError('offline');
    return Response.json(answer(JSON.parse(String(body))));
  });
  practiceAnswerSync.activate(me(), me());
});
afterEach(async () => {
  // The sync ends while the stub still stands, before the store is emptied and the real `fetch`
  // returns.
  practiceAnswerSync.stop();
  await keyValue.removeMany(await keyValue.keys());
  vi.unstubAllGlobals();
});

const open = (params?: RouteParams) =>
  renderScreen(ExamScreen, { params, session: { token: me(), user: { ...lin, id: me() } } });
/**
 * Changes the parameters of the screen that is already mounted, the way another page hands over a
 * wish.
 */
const wish = (params: NonNullable<RouteParams>) =>
  act(async () => navigationRef.dispatch(CommonActions.setParams(params)));
const press = async (name: string | RegExp) => fireEvent.click(await screen.findByRole('button', { name }));

it('starts what another page asks for once the notice is accepted, and nothing when it is put aside', async () => {
  open({ learningActionQuick: { requestId: 1, action } });
  await screen.findByText('题目来源与使用提示');
  fireEvent.keyDown(document.body, { key: 'Escape' });
  await waitFor(() => expect(screen.queryByText('题目来源与使用提示')).toBeNull());
  expect(batches).toEqual([]);

  // Request 1 was put aside, so sending it again must start nothing; the new id 2 counts as a new
  // wish.
  await wish({ learningActionQuick: { requestId: 1, action } });
  await wish({ learningActionQuick: { requestId: 2, action } });
  await press('仅本次继续');
  await screen.findByText('q1？');
  // `questionTarget` 6 arrives as count 6, and the unit is the one in the catalog that lists 外科学.
  // The array must match in length too, so exactly one batch was asked for.
  expect(batches).toMatchObject([{ count: 6, subject: '外科学', difficulty: 'easy', unit: '第一单元', mode: 'daily' }]);
});

it('keeps wishes waiting until the home page is in front, and refuses a paper that has changed', async () => {
  open();
  // Opens the practice settings first, so that the home page isn't in front when the wish arrives.
  await press(/^日常刷题/u);
  // The plan counts 2 questions, while the catalog gives u1 3.
  const plan = {
    requestId: 'paper-1',
    examType: 'physician',
    unitId: 'u1',
    target: 2,
    sections: [{ questionType: 'A1', target: 2, subject: '内科学', difficulty: 'medium' }],
  };
  await wish({ mockExamQuick: plan });
  await screen.findByText('本次练习范围');
  // Checked while the settings are still open: the refusal may appear only after going back.
  expect(screen.queryByText('这份题组暂时不能打开')).toBeNull();
  await press('返回');
  await screen.findByText('这份题组暂时不能打开');
});

it('leaves the unit of last time for a weak subject that is not in it', async () => {
  // Unit u1 holds 内科学 and 外科学, so the suggested 儿科学 lies outside the stored scope.
  const scope = { examType: 'physician', unitId: 'u1', subject: '外科学', questionType: 'A1', difficulty: 'easy' };
  await lastPracticeScope(keyValue, me()).write({ mode: 'daily', ...scope, savedAt: 1 });
  answers['GET /exam/weakness'] = () => [{ examType: 'physician', subject: '儿科学', errorRate: 60 }];
  open();
  await press(/^基于错题的快捷建议：儿科学/u);
  await press('仅本次继续');
  await screen.findByText('q1？');
  expect(batches).toMatchObject([{ subject: '儿科学', questionType: 'A1' }]);
  // Needs its own check, because `toMatchObject` passes over properties it isn't given. The
  // question type A1 of last time is still kept.
  expect(batches[0].unit).toBeUndefined();
});

it('leaves the suggestion by wrong answers out once the coach has a next step', async () => {
  answers['GET /exam/weakness'] = () => [{ examType: 'physician', subject: '儿科学', errorRate: 60 }];
  answers['GET /learning/recommendations/next'] = () => coachAdvice;
  open();
  // Waits for the coach's step first; before anything has loaded, the suggestion would be missing
  // anyway.
  await screen.findByText('心力衰竭');
  expect(screen.queryByText(/^基于错题的快捷建议/u)).toBeNull();
});

it('stands without a network as it was left, and goes on with one press', async () => {
  const scope = { examType: 'physician', unitId: 'u1', subject: '外科学', questionType: 'A1', difficulty: 'easy' };
  await lastPracticeScope(keyValue, me()).write({ mode: 'daily', ...scope, savedAt: 1 });
  answers['GET /exam/stats'] = () => ({ total: 10, correct: 7, wrong: 3 });
  const { unmount } = open();
  await screen.findByText(/^日常刷题 · 执业医师 · 外科学$/u);
  // 7 right out of 10 make 70%.
  await screen.findByText('70%');
  // What was read is kept once the page has been drawn.
  await waitFor(async () =>
    expect((await keyValue.keys()).filter((key) => key.includes('screenSnapshot') && key.includes(me()))).toHaveLength(
      2,
    ),
  );
  unmount();

  // The user stays the same, so the second opening finds what the first one stored, while every
  // request now fails.
  answers = {};
  open();
  await screen.findByText(/^日常刷题 · 执业医师 · 外科学$/u);
  await screen.findByText('70%');
  await press(/^按当前范围开始练习/u);
  await press('已知晓，以后不再提示');
  // Questions themselves can't be had offline, so the start fails with a message, and the rest of
  // the screen must still work after it is closed.
  await screen.findByText('加载失败');
  await press('知道了');
  await press(/^错题本/u);
  await screen.findByText(/你的错题都在/u);
});
