/*
 * Plays whole question sessions through the rendered screens, with taps as input and shown texts,
 * stored values and sent requests as evidence. `answers` decides what the stubbed network replies
 * and `asked` records what went out; both are reset before each test, and a test fills `answers`
 * midway to bring the server back. Mock exams and memorising are opened by `open` through a
 * handoff, while `Daily` hosts the session engine itself. The answer queue runs as user `lin`, and
 * stored values are removed after each test so that no pending answer reaches the next one.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { allowAi } from '@/ai/testAiAccess';
import { useAppDialog } from '@/components/ui';
import type { ExamCatalog } from '@/contracts/examCatalog';
import type { ExamQuestion } from '@/contracts/examQuestion';
import type { PracticeAnswerSyncInput } from '@/contracts/practiceAnswer';
import type { ActiveLearningTask } from '@/exam/activeLearningTask';
import { practiceAnswerSync } from '@/exam/practiceAnswerSync';
import { type ExamSessionAction, type ExamSessionState, init, reducer } from '@/exam/session';
import { putExamSessionHandoff } from '@/exam/sessionHandoff';
import { examSaveKey } from '@/exam/sessionKeys';
import { question } from '@/exam/testQuestions';
import { keyValue } from '@/native/keyValue';
import { navigationRef } from '@/navigation/navigationRef';
import { renderScreen } from '../testScreen';
import { ExamSessionView } from './ExamSessionView';
import { MemorizeScreen } from './MemorizeScreen';
import { MockExamScreen } from './MockExamScreen';
import { useExamSessionHost } from './useExamSessionHost';

/** What the server answers, by method and path; anything else is out of reach. */
let answers: Record<string, (body: unknown) => unknown>;
/**
 * In the order of sending, failed requests included, because a request is recorded before its
 * answer is looked up.
 */
let asked: { path: string; body: unknown }[];
const askedFor = (path: string) => asked.filter((request) => request.path === path);

beforeEach(() => {
  answers = {};
  asked = [];
  // The route is looked up at the moment of the call, so a test can switch the server on halfway.
  // A missing route throws the TypeError with which `fetch` reports a lost network. The default
  // body 'null' lets a request without one pass through JSON.parse.
  vi.stubGlobal('fetch', async (url: string, { method = 'GET', body = 'null' }: RequestInit = {}) => {
    const { pathname } = new URL(url, 'http://server');
    const request = { path: pathname, body: JSON.parse(String(body)) };
    asked.push(request);
    const answer = answers[`${method} ${pathname}`];
    if (!answer) throw new TypeError('offline');
    return Response.json(await answer(request.body));
  });
  practiceAnswerSync.activate('lin', 'token');
});
afterEach(async () => {
  // The queue stops before the storage is emptied, so that it is not at work on the records being
  // removed.
  practiceAnswerSync.stop();
  await keyValue.removeMany(await keyValue.keys());
  vi.unstubAllGlobals();
});

const press = (name: string | RegExp) => fireEvent.click(screen.getByRole('button', { name }));
const choose = (at: number, role = 'radio') => fireEvent.click(screen.getAllByRole(role)[at]);
const shows = (text: string | RegExp) => screen.findByText(text);

const scope = {
  examType: 'physician',
  unitId: 'u1',
  subject: '内科学',
  chapter: '',
  questionType: 'A1',
  difficulty: 'easy',
};
const unit = { id: 'u1', name: '第一单元', subjects: ['内科学'], questionTypes: ['A1', 'X'] };
const catalog = {
  subjects: { physician: ['内科学'] },
  structures: { physician: { units: [{ ...unit, totalQuestions: 3, durationMinutes: 30 }] } },
  qtLabels: { A1: '单句题', X: '多选题' },
} as unknown as ExamCatalog;

function open(mode: 'exam' | 'memorize', questions: ExamQuestion[]) {
  // The handoff has to lie ready before the screen renders, under the same request id as in the
  // route parameters.
  putExamSessionHandoff({ requestId: 7, mode, config: scope, catalog, questions, disclaimer: '' });
  const Screen = mode === 'exam' ? MockExamScreen : MemorizeScreen;
  renderScreen(Screen, { route: mode === 'exam' ? '模拟考场' : '考点背诵', params: { requestId: 7 } });
}

type DailyProps = { questions: ExamQuestion[]; task?: ActiveLearningTask; retest?: () => ExamQuestion[] | null };

/** Daily practice as the learning tab hosts it. */
function Daily({ questions, task, retest }: DailyProps) {
  const dialog = useAppDialog();
  const start: ExamSessionAction[] = [
    { type: 'SET_CATALOG', catalog },
    { type: 'RESTORE_CONFIG', mode: 'daily', ...scope },
    { type: 'START_QUIZ', questions, disclaimer: '' },
  ];
  const { session, dispatch, activeLearningTaskRef } = useExamSessionHost({
    // The first state comes from the real reducer: catalog, then scope, then questions, as a
    // running session would get them.
    first: () => start.reduce<ExamSessionState>(reducer, init),
    dialog,
    loadWrong: () => undefined,
    async startQuiz() {
      // Without a next set this gives false, which sends the answer flow back to the result of the
      // learning task.
      const next = retest?.();
      if (next) dispatch({ type: 'START_QUIZ', questions: next, disclaimer: '' });
      return Boolean(next);
    },
  });
  // The task goes in while the ref is empty. Once the flow has put its retest task there, a redraw
  // leaves that one alone.
  const [given] = useState(task);
  if (given && !activeLearningTaskRef.current) activeLearningTaskRef.current = given;
  return (
    <>
      {session ? <ExamSessionView session={session} /> : null}
      {dialog.dialog}
    </>
  );
}

it('practises without a network: answers are kept, and the last question can be left or stayed with', async () => {
  renderScreen(() => <Daily questions={[question('q1'), question('q2', { answer: 1 })]} />);
  choose(0);
  // The choice alone reveals nothing; the verdict waits for the question of how sure the user is.
  expect(screen.queryByText('✓ 正确！')).toBeNull();
  press(/^很确定/u);
  await shows('✓ 正确！');
  press('下一题 ›');
  choose(0);
  press(/^跳过把握度/u);
  await shows('💡 正确答案：B. 乙');
  // Both answers are on the phone though the server took neither.
  expect(practiceAnswerSync.getSnapshot().pending).toBe(2);

  press('下一题 ›');
  await shows('暂时没能加载下一批');
  press('留在当前题');
  await waitFor(() => expect(screen.queryByText('暂时没能加载下一批')).toBeNull());
  // The batch repeats q2, which the session already holds, so the next question shown must be q3.
  answers['POST /exam/questions'] = () => ({ questions: [question('q2'), question('q3')] });
  press('下一题 ›');
  await shows('q3？');
  expect(askedFor('/exam/questions').at(-1)?.body).toMatchObject({
    excludeIds: ['q1', 'q2'],
    unit: '第一单元',
    count: 10,
  });
  press('结束');
  // q3 was seen but not answered, so it does not count: one right of two gives 50%. The next line
  // counts q1 alone, the right answer given with confidence.
  await shows('本次已答 2 题 · 答对 1 题 · 正确率 50%');
  expect(screen.getByText('真正有把握答对 1 题')).toBeTruthy();
});

it('lets an answer be given again that could not be kept', async () => {
  renderScreen(() => <Daily questions={[question('q1')]} />);
  // With the queue stopped, keeping the answer fails. The flow must then unmark the question, or
  // the second attempt below would be ignored as a repeat.
  practiceAnswerSync.stop();
  choose(0);
  press(/^跳过把握度/u);
  await shows('答案暂未保存');
  press('知道了');
  practiceAnswerSync.activate('lin', 'token');
  choose(0);
  press(/^跳过把握度/u);
  await shows('✓ 正确！');
  // One and not two: the failed attempt left nothing in the queue.
  expect(practiceAnswerSync.getSnapshot().pending).toBe(1);
});

it('goes from a learning task to its retest, and stays with the result while that cannot start', async () => {
  const task = {
    target: 1,
    durationMinutes: 15,
    recommendationId: 'r1',
    retestQuestionTarget: 3,
    phase: 'learning',
  } as const;
  // Read anew at each start of a retest: null makes the first attempt fail, and the questions set
  // later let the second succeed.
  let next: ExamQuestion[] | null = null;
  renderScreen(() => <Daily questions={[question('q1')]} task={task} retest={() => next} />);
  expect(screen.getByText(/15分钟学习任务/u)).toBeTruthy();
  const answer = async (onward: string) => {
    choose(0);
    press(/^跳过把握度/u);
    fireEvent.click(await screen.findByRole('button', { name: onward }));
  };
  await answer('完成本次任务');
  press('复测 3 题并更新安排');
  await waitFor(() => expect(screen.getByText('学习完成，下一步做一次复测')).toBeTruthy());
  next = [question('q2')];
  press('复测 3 题并更新安排');
  await shows('q2？');
  answers['POST /exam/answer/sync'] = () => ({ petMessage: '' });
  await answer('完成本次任务');
  // Either wording will do, since the answer may or may not have reached the server by the time
  // the result is drawn.
  await shows(/^复测(?:结果已交给学习教练|完成，等待同步到学习教练)$/u);
  await act(() => practiceAnswerSync.flush());
  await waitFor(() => expect(practiceAnswerSync.getSnapshot().pending).toBe(0));
  const phases = askedFor('/exam/answer/sync').map(({ body }) => (body as PracticeAnswerSyncInput).learningPhase);
  // The learning answer found no server at first and waited in the queue. Its failed attempts are
  // in `asked` too, so the last two requests are compared: the phase must be that of the time of
  // answering.
  expect(phases.slice(-2)).toEqual(['learning', 'retest']);
});

it('has a short answer graded, and keeps it while the server is silent', async () => {
  await allowAi({ platform: true });
  renderScreen(() => <Daily questions={[question('q1', { questionType: 'SA', options: [], answer: -1 })]} />);
  press('提交作答');
  await shows('先写点什么吧');
  press('知道了');
  fireEvent.change(screen.getByRole('textbox', { name: '我的作答' }), { target: { value: ' 吸氧，利尿 ' } });
  press('提交作答');
  await shows('判分没成功');
  press('知道了');
  // The score is rounded for display: 59.4 appears as 59%.
  answers['POST /exam/sa/answer'] = () => ({ scorePercent: 59.4, feedback: '还差一点' });
  press('提交作答');
  await shows('AI 判分：59%');
  // Spaces around the text are dropped for the request, yet the field further down still holds
  // them as typed.
  expect(askedFor('/exam/sa/answer').at(-1)?.body).toEqual({ questionId: 'q1', answerText: '吸氧，利尿' });
  press('✏️ 再答一次');
  expect(screen.getByRole('textbox', { name: '我的作答' })).toHaveProperty('value', ' 吸氧，利尿 ');
});

it('takes one judgement for each question, however often it is tapped', async () => {
  answers['POST /exam/answer/sync'] = () => ({ petMessage: '记下了' });
  // The answer is index 4, so 没记住 is sent as (4 + 1) % 5 = 0, the wrong choice expected below.
  open('memorize', [question('q1', { answer: 4 }), question('q2')]);
  press('没记住');
  // These taps come before the first judgement is kept, when the state does not show the question
  // as answered yet. The record of sent questions has to hold them back.
  press('没记住');
  press('记住了');
  await screen.findByRole('button', { name: '没记住，已标记' });
  press('下一题 ›');
  press('‹ 上一题');
  expect(screen.getByRole('button', { name: '记住了' })).toHaveProperty('disabled', true);
  await waitFor(() => expect(askedFor('/exam/answer/sync')).toHaveLength(1));
  expect(askedFor('/exam/answer/sync')[0].body).toMatchObject({ selectedAnswer: 0, mode: 'memorize' });
  press('结束');
  await shows(/本次背诵 1 个考点 · 其中 1 个标记为没记住/u);
});

it('closes at once when nobody has prepared a session', async () => {
  // Nothing was handed over under id 8, so the screen has no session to show and returns to the
  // tabs.
  renderScreen(MockExamScreen, { route: '模拟考场', params: { requestId: 8 } });
  await waitFor(() => expect(navigationRef.getCurrentRoute()?.name).toBe('Tabs'));
});

it('grades a paper that was handed in twice, a half-chosen question in a closed section left blank', async () => {
  // Two or more choices are needed here, so one ticked box is neither blank nor complete.
  const several: Partial<ExamQuestion> = { questionType: 'X', answerMode: 'multiple', correctAnswers: [0, 1] };
  open('exam', [question('q1', several), question('q2', several), question('q3')]);
  expect(screen.getByText(/^剩余 30:00/u)).toBeTruthy();
  choose(0, 'checkbox');
  press('下一题 ›');
  await shows('X 型题至少选择两项');
  press('知道了');
  // The answer sheet leads past it.
  press(/答题卡（0\/3/u);
  // Jumping from the sheet does not run the check of the next button, which leaves q1 half-chosen
  // behind.
  press('第 2 题，未答');
  press('下一题 ›');
  // The half-chosen q1 counts as unanswered along with the blank q2, hence two.
  await shows(/本题型还有 2 题未作答/u);
  press('确认进入');
  await shows('q3？');
  expect(screen.getByRole('button', { name: '‹ 上一题' })).toHaveProperty('disabled', true);
  choose(2);

  // While the clock runs, going back brings up a notice instead of leaving, and the progress is in
  // the storage afterwards.
  await act(async () => navigationRef.goBack());
  await shows('考试进行中');
  press('知道了');
  await waitFor(async () => expect(await keyValue.get(examSaveKey('lin'))).toContain('"q3":2'));

  press('交卷（1/3）');
  await shows('交卷失败');
  press('知道了');
  answers['POST /exam/mock/submit'] = () => ({ attemptId: 'a1' });
  // The attempt stays in grading until the test flips this, so the waiting state can be seen
  // first.
  let isGraded = false;
  answers['GET /exam/mock/attempt/a1'] = () =>
    isGraded
      ? { status: 'graded', score: 0, totalScore: 100, scoreBandMessage: '再来', correctCount: 0, answeredQuestions: 1 }
      : { status: 'grading' };
  answers['GET /exam/mock/attempt/a1/detail'] = () => ({ answers: [] });
  press('交卷（1/3）');
  await shows(/^试卷已提交/u);
  // q1 with its single tick is left out like the blank q2, while the total still counts three
  // questions.
  expect(askedFor('/exam/mock/submit').at(-1)?.body).toEqual({
    examType: 'physician',
    answers: [{ questionId: 'q3', selectedAnswer: 2, subject: '内科学' }],
    totalQuestions: 3,
  });
  // Going back while the paper is being graded must not lose the result, which appears once the
  // grading is done.
  await act(async () => navigationRef.goBack());
  isGraded = true;
  await shows('再来');
  // A paper that was handed in leaves no saved progress to resume, and the next step back really
  // leaves.
  expect(await keyValue.get(examSaveKey('lin'))).toBeNull();
  await act(async () => navigationRef.goBack());
  expect(navigationRef.getCurrentRoute()?.name).toBe('Tabs');
});
