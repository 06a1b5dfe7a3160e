/*
 * Tests what follows a tap on a task in the rendered `TasksScreen`: a result dialog, a question
 * answered again, or a move to another page. `fetch` is replaced by a stub that looks up `answers`
 * and notes each request in `asked`. `beforeEach` resets both, a test adds the answers it needs,
 * and then `open` renders the screen and `press` clicks buttons by their names.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Task } from '@/contracts/task';
import { practiceAnswerSync } from '@/exam/practiceAnswerSync';
import { question } from '@/exam/testQuestions';
import { keyValue } from '@/native/keyValue';
import { navigationRef } from '@/navigation/navigationRef';
import { lin, renderScreen } from '../testScreen';
import { TasksScreen } from './TasksScreen';

const task = (id: string, category: string, description: string): Task => ({
  id,
  category,
  description,
  repeat: 'none',
  done: false,
  createdAt: Date.now(),
  remindedCount: 0,
});

/** What the server answers, by method and path; anything else is out of reach. */
let answers: Record<string, () => unknown>;
/**
 * Requests in their order, such as 'POST /tasks/t1/toggle'. Failed ones are in here too, as the
 * stub notes a request before it throws.
 */
let asked: string[];
/** A list just read is used again, so each test has a person of its own. */
let people = 0;
const me = () => `student${people}`;
const open = (...tasks: Task[]) => {
  answers['GET /tasks'] = () => tasks;
  // The list comes back unchanged, with `done` still false, so a test that wants to see the toggle
  // looks for the request in `asked`.
  for (const { id } of tasks) answers[`POST /tasks/${id}/toggle`] = () => tasks;
  renderScreen(TasksScreen, { session: { token: me(), user: { ...lin, id: me() } } });
};
/**
 * Waits until the button is there, so a test can press what appears only after a request.
 */
const press = async (name: string | RegExp) => fireEvent.click(await screen.findByRole('button', { name }));

beforeEach(() => {
  // Raised before anything else, because `me()` reads it when the sync is activated below and when
  // `open` makes the session.
  people += 1;
  answers = { 'GET /calendar/holidays': () => ({ year: 2026, days: {} }) };
  asked = [];
  vi.stubGlobal('fetch', async (url: string, { method = 'GET' }: RequestInit = {}) => {
    // The base is there for relative addresses, and `pathname` drops a query, so the keys of
    // `answers` are written without one.
    const path = `${method} ${new URL(url, 'http://server').pathname}`;
    asked.push(path);
    // Real `fetch` also rejects with a `TypeError` when the network fails.
    if (!answers[path]) throw new TypeError('offline');
    return Response.json(answers[path]());
  });
  practiceAnswerSync.activate(me(), me());
});
afterEach(async () => {
  practiceAnswerSync.stop();
  await keyValue.removeMany(await keyValue.keys());
  vi.unstubAllGlobals();
});

it('shows the grade of a mock exam, whatever becomes of its answers, and counts it as read', async () => {
  answers['GET /exam/mock/attempt/task/t1'] = () => ({ status: 'grading' });
  open(task('t1', 'mock_exam_graded', '模拟考试成绩出来了'));
  await press(/成绩出来了/u);
  await screen.findByText('结果暂时无法加载，请稍后重试。');
  const result = { status: 'graded', attemptId: 'a1', score: 60, totalScore: 100, scoreBandMessage: '过了' };
  // The stub looks the answer up anew for each request, so the reload gets the grade where the
  // first try got 'grading'.
  answers['GET /exam/mock/attempt/task/t1'] = () => result;
  await press('重新加载');
  await screen.findByText('过了');
  expect(asked).toContain('POST /tasks/t1/toggle');
  await press('关闭');
  await waitFor(() => expect(screen.queryByText('过了')).toBeNull());
});

it('has a wrong question answered once, unless the answer could not be kept', async () => {
  answers['GET /exam/review/task/t1'] = () => question('q1', { answer: 1 });
  open(task('t1', 'study_review', '📚 复习提醒 重做一道题'));
  await press(/重做一道题/u);
  await screen.findByRole('button', { name: 'A，甲' });
  // Just the next write fails; later ones reach the real store again, so the second answer can be
  // kept.
  vi.spyOn(keyValue, 'set').mockRejectedValueOnce(new Error('full'));
  await press('A，甲');
  await screen.findByText('答案暂未保存');
  await press('知道了');
  await press('B，乙');
  await screen.findByText('✓ 答对了！这道题已移出错题本');
  // `answer: 1` counts from 0, so B was right. This further tap must add nothing: one answer is
  // pending, the one for B, because A was never stored and the stub has no reply to a request that
  // would send it.
  await press('A，甲');
  expect(practiceAnswerSync.getSnapshot().pending).toBe(1);
});

it('goes on to the page of a finished job', async () => {
  answers['GET /learning/async-task/t1'] = () => ({ kind: 'knowledge_tree', treeId: 'tree-1' });
  open(task('t1', 'knowledge_tree_ready', '知识树整理好了'));
  await press(/知识树整理好了/u);
  await waitFor(() => expect(navigationRef.getCurrentRoute()?.name).toBe('知识树'));
  expect(navigationRef.getCurrentRoute()?.params).toEqual({ openTreeId: 'tree-1' });
});
