/*
 * Runs the plans screen against a real app server and checks what the student sees as well as what
 * the server holds. Each test signs up a new student, so plans from one test cannot show up in
 * another. Some tests change plans through the api behind the screen's back, as a second phone
 * would. Lost answers are played by a wrapped fetch, steered by a flag that outlives a test, so a
 * test that raises it must lower it again.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { api } from '@/api';
import { setApiBaseUrl } from '@/api/baseUrls';
import type { RouteParams } from '@/navigation/routes';
import { lin, renderScreen } from '@/screens/testScreen';
import { AppServer } from '../../../tools/appServer';
import { TasksScreen } from './TasksScreen';

const server = new AppServer();
let people = 0;
let token: string;
/** The next plan reaches the server, but its answer gets lost. */
let loseAnswer = false;

beforeAll(async () => {
  await server.start();
  await setApiBaseUrl(server.address);
});
afterAll(() => server.remove());
beforeEach(async () => {
  people += 1;
  ({ token } = await server.signUp(`student${people}`));
  // Without it, a page about permissions opens some time after a plan was saved.
  vi.stubGlobal('Notification', { permission: 'granted' });
  // Taken before the stub goes in, otherwise the wrapper would call itself.
  const send = globalThis.fetch;
  vi.stubGlobal('fetch', async (...call: Parameters<typeof fetch>) => {
    // The request is sent and answered first, so the server has acted by the time the error is
    // thrown.
    const response = await send(...call);
    // While the flag is up this hits every POST, not just the saving of a plan; other methods get
    // their answer.
    if (!loseAnswer || call[1]?.method !== 'POST') return response;
    throw new TypeError('Failed to fetch');
  });
});

/**
 * The token doubles as the user id, giving each test a different user.
 */
const open = (params?: RouteParams) =>
  renderScreen(TasksScreen, { params, session: { token, user: { ...lin, id: token } } });
const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }));
const descriptions = async () => (await api.getTasks(token)).map(({ description }) => description);

// The first two checks run right after drawing, before the plans can have arrived.
test('the day is called done only once the plans are known', async () => {
  open();
  expect(screen.getByText('展开为月')).toBeTruthy();
  expect(screen.queryByText(/没有待完成|都完成啦/u)).toBeNull();
  await screen.findByText('没有待完成');
});

// The first save is already stored when its answer is lost. A list with exactly one entry shows
// that the second save did not add a copy.
test('a plan whose answer got lost is there once after another try', async () => {
  open({ createPlanRequestId: 7 });
  fireEvent.change(await screen.findByPlaceholderText('要做什么？'), { target: { value: '背单词' } });
  fireEvent.change(screen.getByPlaceholderText('留空 = 不设时间'), { target: { value: '' } });
  loseAnswer = true;
  await press('保存');
  await press('回去重试');
  loseAnswer = false;
  expect(await screen.findByDisplayValue('背单词')).toBeTruthy();
  await press('保存');
  await screen.findByRole('checkbox', { name: '标记完成' });
  expect(await descriptions()).toEqual(['背单词']);
});

// The first save is still failing while the second plan is being typed. The failure must not
// replace the new text; the first plan comes back once the second is saved.
test('a plan that could not be saved waits until the next one is written', async () => {
  const write = (text: string) =>
    fireEvent.change(screen.getByPlaceholderText('要做什么？'), { target: { value: text } });
  const logged = vi.spyOn(console, 'error');
  open({ createPlanRequestId: 8 });
  await screen.findByPlaceholderText('要做什么？');
  write('背单词');
  loseAnswer = true;
  await press('保存');
  await press('新建计划、倒数日或纪念日');
  write('还书');
  // The first answer is given up.
  await vi.waitFor(() => expect(logged).toHaveBeenCalledWith('add task failed', expect.anything()), 10_000);
  expect(screen.getByDisplayValue('还书')).toBeTruthy();
  loseAnswer = false;
  await press('保存');
  await press('回去重试');
  expect(await screen.findByDisplayValue('背单词')).toBeTruthy();
  await press('保存');
  // Sorted because the order in which the server lists them does not matter here.
  await vi.waitFor(async () => expect((await descriptions()).sort()).toEqual(['背单词', '还书']));
});

test('two quick ticks move a repeating plan on once', async () => {
  const day = 24 * 60 * 60_000;
  const dueAt = Date.now() + 60_000;
  await api.addTask(token, '喝水', dueAt, 'daily', 'manual_task', false, 'none');
  open();
  const box = await screen.findByRole('checkbox', { name: '标记完成' });
  // Both clicks fall into one act, so the second arrives before the screen is redrawn.
  act(() => {
    box.click();
    box.click();
  });
  await vi.waitFor(async () => expect((await api.getTasks(token))[0].dueAt).not.toBe(dueAt));
  // Two moves would have given dueAt plus two days.
  expect((await api.getTasks(token))[0].dueAt).toBe(dueAt + day);
});

test('a tapped reminder opens its plan', async () => {
  const [{ id }] = await api.addTask(token, '交实验报告');
  open({ openTaskId: id, notificationRequestId: 'n1' });
  await screen.findByRole('dialog', { name: '我的计划' });
  await press('知道了');
  await vi.waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
});

test('a plan that another phone has changed is right again on a return to the app', async () => {
  const [{ id }] = await api.addTask(token, '交报告');
  open();
  await screen.findByText('交报告');
  await api.editTask(token, id, { description: '交两份报告' });
  fireEvent(document, new Event('visibilitychange'));
  await screen.findByText('交两份报告');
});

// The row is still on screen when the plan goes, so the tick meets a plan the server no longer
// has.
test('a plan that another phone has deleted leaves the list once it is ticked', async () => {
  const [{ id }] = await api.addTask(token, '退课');
  open();
  const box = await screen.findByRole('checkbox', { name: '标记完成' });
  await api.deleteTask(token, id);
  fireEvent.click(box);
  await press('知道了');
  await vi.waitFor(() => expect(screen.queryByText('退课')).toBeNull());
});
