/*
 * Drives the schedule screen against a running AppServer, with the api module pointed at its
 * address. The server is shared by the tests, while each test signs up its own student and so
 * begins with an empty schedule. One test follows a reminder into a lesson's detail, the other
 * saves a prefilled form over a connection that fails once. What was stored is checked by asking
 * the server, not the screen.
 */
import { CommonActions } from '@react-navigation/native';
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { api } from '@/api';
import { setApiBaseUrl } from '@/api/baseUrls';
import { navigationRef } from '@/navigation/navigationRef';
import type { RouteParams } from '@/navigation/routes';
import { eventBody, formFor } from '@/schedule/scheduleForm';
import { lin, renderScreen } from '@/screens/testScreen';
import { AppServer } from '../../../tools/appServer';
import { ScheduleScreen } from './ScheduleScreen';

const server = new AppServer();
/**
 * Counts up because the server outlives each test, and a name may be signed up just once per run.
 */
let people = 0;
let token: string;

beforeAll(async () => {
  // The server must be running before its address can be handed to the api.
  await server.start();
  await setApiBaseUrl(server.address);
});
afterAll(() => server.remove());
beforeEach(async () => {
  people += 1;
  ({ token } = await server.signUp(`student${people}`));
});

const press = async (name: string | RegExp) => fireEvent.click(await screen.findByRole('button', { name }));
/**
 * The token serves as the user's id too, so the tests do not share one id.
 */
const open = (params?: RouteParams) =>
  renderScreen(ScheduleScreen, { route: '珀珀日程', params, session: { token, user: { ...lin, id: token } } });
const events = async () => (await api.getScheduleEvents(token)).events;

async function addCourse() {
  const { book } = await api.createScheduleBook(token, { kind: 'course', name: '大三', color: '#4F7CAC' });
  const form = { ...formFor('course', [book]), title: '病理学' };
  await api.createScheduleEvent(token, eventBody(form, book, book.color));
  const [{ id, startAt }] = await events();
  // Ten weeks after the first lesson, far from the period that the screen opens on. The course has
  // to repeat that long for the reminder to find a lesson.
  return { eventId: id, occurrenceStartAt: startAt + 10 * 7 * 24 * 60 * 60_000 };
}

test('a reminder opens its lesson, months away, each time that it is followed', async () => {
  const reminder = await addCourse();
  open(reminder);
  // The first pass uses the params that the screen was opened with. The second sets the same ones
  // again on the mounted screen.
  for (const follow of [null, reminder]) {
    if (follow) act(() => navigationRef.dispatch(CommonActions.setParams(follow)));
    const card = await screen.findByRole('dialog', { name: '病理学' });
    const day = new Date(reminder.occurrenceStartAt);
    expect(within(card).getByText(new RegExp(`${day.getMonth() + 1}月${day.getDate()}日`))).toBeTruthy();
    // The screen must clear the id once it has acted on it, or the second pass would change
    // nothing that it could notice.
    expect(navigationRef.getCurrentRoute()?.params).toMatchObject({ eventId: undefined });
    fireEvent.click(within(card).getByRole('button', { name: '关闭' }));
    // Without this wait the next pass could find the old card still closing.
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  }
});

test('what another page has begun is saved once, though its first answer got lost', async () => {
  open({ createKind: 'custom', createDate: '2027-02-03', createTitle: ' 观察 ', createNote: '睡得好吗' });
  const title = await screen.findByRole<HTMLInputElement>('textbox', { name: '日程名称' });
  expect(title.value).toBe('观察');
  expect(await screen.findByRole('button', { name: '开始日期：2月3日' })).toBeTruthy();

  // Kept before the stub goes in, since the stub itself still has to reach the network.
  const send = globalThis.fetch;
  let lost = 0;
  vi.stubGlobal('fetch', async (...call: Parameters<typeof fetch>) => {
    const response = await send(...call);
    // The first POST does reach the server and is carried out; only its answer is dropped.
    // Everything else passes through.
    if (call[1]?.method !== 'POST' || lost > 0) return response;
    lost += 1;
    throw new TypeError('Failed to fetch');
  });
  await press('保存');
  await screen.findByText('保存失败');
  await press('知道了');
  await press('保存');
  await waitFor(() => expect(screen.queryByRole('textbox', { name: '日程名称' })).toBeNull());
  // Exactly one row proves that the second save did not add a second event.
  expect((await events()).map((event) => [event.title, event.note])).toEqual([['观察', '睡得好吗']]);
});
