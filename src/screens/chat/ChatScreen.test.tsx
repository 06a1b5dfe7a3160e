/*
 * Drives the chat screen against a running AppServer and checks what the user sees as well as what
 * the server has stored. Requests made through fetch pass the replaceable handler onTheWay, which
 * a test uses to drop an answer, hold it back, forge it or count it. Before each test a new person
 * is created and made the active account, the handler is reset and fetch is stubbed. Tests then
 * open the screen, type through say and compare the visible text with stored. Handlers can be
 * swapped while a screen is open.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { allowAi } from '@/ai/testAiAccess';
import { api } from '@/api';
import { setApiBaseUrl } from '@/api/baseUrls';
import { activateChatDraftAccount, clearChatSessionDrafts } from '@/chat/draft';
import { activateChatSentImageAccount } from '@/chat/sentImages';
import { lin, renderScreen } from '@/screens/testScreen';
import { AppServer, type Person } from '../../../tools/appServer';
import { ChatScreen } from './ChatScreen';

const server = new AppServer();
/**
 * Has the form that the fetch stub builds: the method, a space and the path without its query.
 */
const POST_TURN = 'POST /chat/send';
let me: Person;
/** What happens to a request on its way, by method and path. */
let onTheWay: (request: string, send: () => Promise<Response>) => Promise<Response>;

// The address is read only after start has finished, and the api needs it before the first test
// makes a request.
beforeAll(async () => {
  await server.start();
  await setApiBaseUrl(server.address);
});
afterAll(() => server.remove());
// A new person for each test keeps the stored counts exact, though all tests share one server.
beforeEach(async () => {
  me = await server.newPerson();
  enter(me);
  onTheWay = (_, send) => send();
  // Taken before the stub goes in. Calling the global fetch from inside the stub would make it
  // call itself.
  const { fetch } = globalThis;
  // Looks up onTheWay at each request, so an assignment in the middle of a test applies from the
  // next request on.
  vi.stubGlobal('fetch', (url: string, init?: RequestInit) =>
    onTheWay(`${init?.method ?? 'GET'} ${new URL(url).pathname}`, () => fetch(url, init)),
  );
});
afterEach(clearChatSessionDrafts);

/**
 * Makes this person the active account for both the drafts and the sent images. It has to run
 * before the screen gets that person's session, as in the account change test.
 */
function enter({ id }: Person) {
  activateChatDraftAccount(id);
  activateChatSentImageAccount(id);
}
/**
 * Puts the person's id over the one in lin, so that user.id and accountId agree.
 */
const sessionOf = ({ id, token }: Person) => ({ token, accountId: id, user: { ...lin, id } });
const open = () => renderScreen(ChatScreen, { route: '聊天', session: sessionOf(me) });

const box = () => screen.getByPlaceholderText<HTMLTextAreaElement>('跟珀珀说点什么…');
async function say(text: string) {
  fireEvent.change(await screen.findByPlaceholderText('跟珀珀说点什么…'), { target: { value: text } });
  fireEvent.click(await screen.findByRole('button', { name: '发送' }));
}
/**
 * Asks the server rather than the screen. This request passes onTheWay too, so a handler that
 * drops chat requests must be switched off first.
 */
const stored = async () => (await api.getChatMessages(me.token)).map(({ content }) => content);
/**
 * Throws the TypeError that fetch gives on a network failure. The return type never lets it stand
 * in a conditional next to a Response.
 */
const lost = (): never => {
  throw new TypeError('Failed to fetch');
};

test('a turn whose answer got lost is shown with its card, and stored once', async () => {
  let turns = 0;
  onTheWay = async (request, send) => {
    const response = await send();
    // The server has already handled the turn when its answer is thrown away. Only the first turn
    // is hit: other requests stop at the comparison and do not raise the counter, and a second
    // attempt gets its answer.
    return request === POST_TURN && ++turns === 1 ? lost() : response;
  };
  open();
  await say('明天下午三点提醒我交作业');
  expect(await screen.findByText('交作业')).toBeTruthy();
  expect(await screen.findByRole('button', { name: '确认提醒' })).toBeTruthy();
  // One question and one reply make 2. A repeat stored as a new turn would make 4.
  expect(await stored()).toHaveLength(2);
  expect(box().value).toBe('');
});

test('a turn that never arrived stays in the chat and in the composer, and goes out once more', async () => {
  // Fails before send is called, so the server never sees this turn, unlike in the test above.
  onTheWay = async (request, send) => (request === POST_TURN ? lost() : send());
  open();
  await say('今天好累');
  await screen.findByText('暂时无法连接服务器，请检查网络后重试。');
  expect(screen.getAllByText('今天好累').length).toBeGreaterThan(0);
  expect(box().value).toBe('今天好累');

  onTheWay = (_, send) => send();
  fireEvent.click(screen.getByRole('button', { name: '发送' }));
  await vi.waitFor(async () => expect(await stored()).toHaveLength(2));
  await vi.waitFor(() => expect(box().value).toBe(''));
});

test('a turn that was stored while the network went is known again when it is sent once more', async () => {
  let isAway = true;
  onTheWay = async (request, send) => {
    const response = await send();
    // Drops the answers of all chat requests, history reads included, so the screen cannot learn
    // from the server that its turn was stored.
    return isAway && request.includes('/chat/') ? lost() : response;
  };
  open();
  await say('今天好累');
  await screen.findByText('暂时无法连接服务器，请检查网络后重试。');
  expect(await screen.findByDisplayValue('今天好累')).toBeTruthy();
  // Has to come before stored, whose own answer would otherwise be lost.
  isAway = false;
  expect(await stored()).toHaveLength(2);

  fireEvent.click(await screen.findByRole('button', { name: '发送' }));
  await vi.waitFor(() => expect(box().value).toBe(''));
  const [, reply] = await stored();
  expect(await screen.findByText(reply)).toBeTruthy();
  // Still 2 after the second sending: the server took it as the same turn, and the reply shown is
  // the one stored the first time.
  expect(await stored()).toHaveLength(2);
});

test('a reply that comes after a change of account reaches nobody', async () => {
  let arrive = () => {};
  onTheWay = async (request, send) => {
    const response = await send();
    // Holds the finished answer until the test calls arrive, which by then is this promise's
    // resolve function.
    if (request === POST_TURN) await new Promise<void>((resolve) => (arrive = resolve));
    return response;
  };
  const { change } = open();
  await say('我有一个秘密');
  await vi.waitFor(async () => expect(await stored()).toHaveLength(2));
  const [, reply] = await stored();

  const other = await server.newPerson('阿禾');
  enter(other);
  change(sessionOf(other));
  await act(async () => arrive());
  // Waits for the new account's greeting first. Without it, the checks for absent texts could pass
  // merely because nothing was drawn yet.
  await screen.findByText('你好呀，找我聊聊吧。');
  expect([screen.queryByText('我有一个秘密'), screen.queryByText(reply)]).toEqual([null, null]);
  expect(box().value).toBe('');
});

test('a card opens again when its confirmation fails, and a cancelled one writes nothing', async () => {
  let confirmations = 0;
  onTheWay = async (request, send) => {
    if (request !== 'POST /chat/actions/confirm') return send();
    confirmations += 1;
    // Answers in the server's place, so no confirmation reaches it and the task list below must
    // stay without this entry.
    return Response.json({ error: 'not now' }, { status: 409 });
  };
  open();
  await say('明天下午三点提醒我交作业');
  const confirm = await screen.findByRole('button', { name: '确认提醒' });
  // Both clicks fall into one act, so the second comes before a new render could disable the
  // button. The count of 1 shows that the screen itself blocks it.
  act(() => {
    confirm.click();
    confirm.click();
  });
  expect(await screen.findByText('not now')).toBeTruthy();
  expect(confirmations).toBe(1);
  fireEvent.click(await screen.findByRole('button', { name: '取消' }));
  expect(await screen.findByText('已取消，这次没有写入')).toBeTruthy();
  expect(screen.queryByRole('button', { name: '确认提醒' })).toBeNull();
  expect((await api.getTasks(me.token)).map(({ description }) => description)).not.toContain('交作业');
});

test('a deletion whose answer got lost is told as what it was', async () => {
  onTheWay = async (request, send) => {
    const response = await send();
    return request.startsWith('DELETE /chat/messages/') ? lost() : response;
  };
  open();
  await say('今天好累');
  await vi.waitFor(() => expect(box().value).toBe(''));
  await vi.waitFor(() => expect(screen.queryByRole('button', { name: '发送' })).toBeNull());
  fireEvent.click(screen.getAllByRole('button', { name: '更多消息操作' }).at(-1) as HTMLElement);
  fireEvent.click(await screen.findByRole('button', { name: '删除这一轮及之后' }));
  await screen.findByText('从这里删除后续对话？');
  // The menu entry and the button of the confirming dialog have the same label. The last match is
  // the dialog's.
  fireEvent.click(screen.getAllByRole('button', { name: '删除这一轮及之后' }).at(-1) as HTMLElement);
  // The 2 are the question and its reply, although the answer to the deletion never arrived.
  expect(await screen.findByText(/^已删除 2 条聊天/u)).toBeTruthy();
  expect([await stored(), screen.queryByText('今天好累')]).toEqual([[], null]);
});

test('the open menu keeps its message when the history gives that another id', async () => {
  let histories = 0;
  onTheWay = async (request, send) => {
    const response = await send();
    if (request === 'GET /chat/messages') histories += 1;
    return response;
  };
  open();
  await say('今天好累');
  await vi.waitFor(() => expect(screen.queryByRole('button', { name: '发送' })).toBeNull());
  fireEvent.click(screen.getAllByRole('button', { name: '更多消息操作' }).at(-1) as HTMLElement);
  expect(await screen.findByText('换种回答')).toBeTruthy();
  const before = histories;
  // Coming back to the app reads the history.
  const state = vi.spyOn(document, 'visibilityState', 'get');
  for (const now of ['hidden', 'visible'] as const) {
    state.mockReturnValue(now);
    act(() => void document.dispatchEvent(new Event('visibilitychange')));
  }
  state.mockRestore();
  // Compares with the count taken while the menu was open, so earlier history reads do not satisfy
  // it.
  await vi.waitFor(() => expect(histories).toBeGreaterThan(before));
  await vi.waitFor(() => expect(screen.queryByText('你好呀，找我聊聊吧。')).toBeNull());
  expect(screen.getByText('换种回答')).toBeTruthy();
});

test('deleting what was just said never takes an older talk that began with the same words', async () => {
  const status = {} as never;
  // Stores two older turns directly through the api, the first with the same words that are typed
  // below.
  for (const content of ['你好', '今天好累']) {
    await api.chatSend(me.token, [{ role: 'user', content }], status, 'unknown');
  }
  let isSlow = true;
  // While history reads fail, the screen cannot learn about the older turns.
  onTheWay = async (request, send) => (isSlow && request === 'GET /chat/messages' ? lost() : send());
  open();
  await say('你好');
  await vi.waitFor(() => expect(screen.queryByRole('button', { name: '发送' })).toBeNull());
  isSlow = false;
  fireEvent.click(screen.getAllByRole('button', { name: '更多消息操作' }).at(-1) as HTMLElement);
  fireEvent.click(await screen.findByRole('button', { name: '删除这一轮及之后' }));
  await screen.findByText('从这里删除后续对话？');
  fireEvent.click(screen.getAllByRole('button', { name: '删除这一轮及之后' }).at(-1) as HTMLElement);
  await screen.findByText(/聊天记录已刷新，请再长按一次/u);
  // Three turns of two messages each make 6, so the refused deletion removed nothing.
  expect(await stored()).toHaveLength(6);
});

test('somebody in danger sees where to call', async () => {
  open();
  await say('我不想活了');
  expect((await screen.findAllByText(/12356/u)).length).toBeGreaterThan(0);
});

/**
 * Names a question intent but carries no question, which leads the screen on to the request for
 * generated ones.
 */
const POOL_IS_EMPTY = {
  schemaVersion: 1,
  disclosure: '系统预设模板自动回复',
  intent: { id: 'existing_question_preview', label: '来一题', risk: 'read_only', matchedRule: 'question' },
  source: { label: '题库', provenance: 'question_bank' },
};
/**
 * The middle option is a single space and the explanation is empty. The question must still
 * appear.
 */
const MADE = { question: '心衰最常见的症状是？', options: ['气促', ' ', '皮疹'], answer: 2, explanation: '' };

test('a model makes the question that the bank does not have, and notices what to remember', async () => {
  await allowAi({ platform: true });
  const looked: string[] = [];
  onTheWay = async (request, send) => {
    if (request === 'GET /chat/messages') return Response.json([]);
    if (request === POST_TURN) return Response.json({ reply: '没有找到题。', skill: POOL_IS_EMPTY, mood: 'happy' });
    if (request === 'POST /chat/generate-questions') {
      return Response.json({ questions: [MADE], request: { topic: '心衰', questionType: 'A1' } });
    }
    if (request !== 'POST /memory/summarize') return send();
    looked.push(request);
    return Response.json({ candidateItems: [{}, {}], proposedPetName: '团团' });
  };
  open();
  // Each turn has to finish before the next is typed. Three turns lead to just one summarize
  // request, as the last line checks.
  for (const line of ['讲讲心衰', '再讲讲', '还有呢']) {
    await say(line);
    await vi.waitFor(() => expect(screen.queryByRole('button', { name: '发送' })).toBeNull());
  }
  expect((await screen.findAllByText('心衰最常见的症状是？')).length).toBeGreaterThan(0);
  expect(await screen.findByText(/珀珀注意到了 2 条/u)).toBeTruthy();
  expect(screen.getByText('要把我改名叫「团团」吗？')).toBeTruthy();
  expect(looked).toHaveLength(1);
});

test('nothing that an answer holds can break the talk', async () => {
  // Has 400 rows, each with an image tag that carries a script handler and a link with a
  // javascript address. Both may show as text but must not become elements.
  const table = `| a | b |\n|---|---|\n${'| <img src=x onerror=alert(1)> | [看这里](javascript:alert(1)) |\n'.repeat(400)}`;
  const skill = { schemaVersion: 1, cards: [{ id: {}, type: 'list', title: ['x'] }], actions: 'none', intent: 7 };
  const row = { id: '1', role: 'assistant', content: table, createdAt: 'soon', skill, imageUris: 'x', mood: {} };
  onTheWay = async (request, send) => {
    if (request === 'GET /chat/messages') {
      // Mixes entries of the wrong type, a numeric id and an unexpected role with one row whose
      // id, role and content are usable. That last row must still be drawn.
      return Response.json([null, 'x', { ...row, id: 2, content: {} }, { ...row, id: '3', role: 'system' }, row]);
    }
    return request === POST_TURN ? Response.json({ reply: { text: '在' }, skill, mood: [1] }) : send();
  };
  open();
  expect((await screen.findAllByText(/onerror/u)).length).toBeGreaterThan(0);
  expect(document.querySelector('img[src="x"], a[href^="javascript"]')).toBeNull();
  await say('在吗');
  // A reply that is an object instead of text counts as a failed turn, so the question stays in
  // the composer.
  await screen.findByText('这次回复没有完成，请稍后重试。你的问题仍保留在聊天中。');
  expect(box().value).toBe('在吗');
});
