/*
 * Holds conversations through the page and compares what it shows with the messages that the
 * server has stored. A test sends a line with say, and newestReply waits for the page before it
 * takes the reply's text from the server; that text then serves to find the message on the page,
 * so no test has to know a reply beforehand. The last test loads a long talk straight into the
 * server's data and measures typing on a slowed processor.
 */
import type { Locator, Page } from '@playwright/test';
import { TEST_KEYS } from '../server/ai/testProvider';
import type { AppServer } from '../tools/appServer';
import { longTalk } from '../tools/benchChat';
import { expect, openScreen, test } from './app';

const field = (page: Page) => page.getByRole('textbox', { name: '聊天输入框' });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function say(page: Page, text: string) {
  await field(page).fill(text);
  await press(page, '发送');
}

type Row = { id: string; role: string; content: string };
const history = async (server: AppServer): Promise<Row[]> =>
  server.call('GET', '/chat/messages', undefined, await server.me());

/** The reply that the server has given last, as the page shows it. */
async function newestReply(page: Page, server: AppServer): Promise<string> {
  // An empty field alone doesn't mean that the reply has come: it is also empty while the frozen
  // server below holds a message. Reading the history too early would miss the reply.
  await expect(field(page)).toHaveValue('');
  await expect(page.getByRole('button', { name: '发送', exact: true })).toHaveCount(0);
  return (await history(server)).at(-1)?.content ?? '';
}
/**
 * Climbs from the text to its nearest ancestor that contains a menu button, so the button found
 * belongs to that message and not to another in the list.
 */
const menuOf = (page: Page, text: string): Locator =>
  page
    .getByText(text, { exact: true })
    .first()
    .locator('xpath=ancestor::*[.//*[@aria-label="更多消息操作"]][1]')
    .getByRole('button', { name: '更多消息操作' });

test('a sentence becomes a plan once it is confirmed', async ({ page, server }) => {
  await openScreen(page, server, '聊天');
  await say(page, '明天下午三点提醒我交作业');
  const confirm = page.getByRole('button', { name: '确认提醒' });
  // Two quick presses must still give one task, which the count on the server proves.
  await confirm.dblclick();
  await expect(page.getByText('已完成', { exact: true })).toBeVisible();
  const tasks = await server.call('GET', '/tasks', undefined, await server.me());
  expect(tasks.filter((task: { description: string }) => task.description === '交作业')).toHaveLength(1);
});

/** One red point. */
const PICTURE = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8DwHwAFBQIAX8jx0gAAAABJRU5ErkJggg==',
  'base64',
);

test('a picture is talked about on a key of my own, and is still there after a new start', async ({ page, server }) => {
  await server.call('POST', '/auth/consents/ai', { authorized: true }, await server.me());
  await openScreen(page, server, 'AI密钥');
  await page.getByRole('radio', { name: /通义千问/u }).click();
  const key = TEST_KEYS.find(({ means }) => means === '正常回答')?.key ?? '';
  await page.getByRole('textbox', { name: 'API 密钥输入框' }).fill(key);
  await press(page, '获取可用模型');
  await page.getByRole('radio', { name: '选择模型 qwen-vl-plus' }).click();
  await press(page, '验证并保存');
  await press(page, '已妥善保管，继续');
  await press(page, '知道了');

  await openScreen(page, server, '聊天');
  await press(page, '添加资料或打开更多功能');
  // The wait has to start before the press that opens the chooser, and is awaited only after the
  // notice in between is dismissed.
  const choosing = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: /相册/u }).click();
  await press(page, '知道了');
  await (await choosing).setFiles({ name: '切片.png', mimeType: 'image/png', buffer: PICTURE });
  await say(page, '这是什么颜色？');
  await expect(page.getByText('珀珀看图')).toBeVisible();
  await newestReply(page, server);
  const [question, reply] = await history(server);
  expect(question.content).toContain('我的问题：这是什么颜色？');
  await expect(page.getByText(reply.content)).toBeVisible();

  await page.reload();
  await expect(page.getByText(reply.content)).toBeVisible();
  await expect(page.getByRole('button', { name: /图片/u }).first()).toBeVisible();
});

test('a reply is kept as a note, and its turn is deleted from the talk', async ({ page, server }) => {
  await openScreen(page, server, '聊天');
  await say(page, '今天好累');
  const reply = await newestReply(page, server);
  await menuOf(page, reply).click();
  await press(page, '保存到珀珀笔记');
  await page.getByRole('button', { name: /^保存/u }).last().click();
  await expect(page.getByText('已保存到珀珀笔记')).toBeVisible();

  await menuOf(page, reply).click();
  await press(page, '删除这一轮及之后');
  await press(page, '删除这一轮及之后');
  await expect(page.getByText('已删除 2 条聊天，后续上下文已同步更新')).toBeVisible();
  await expect(page.getByText('今天好累')).toHaveCount(0);
  expect(await history(server)).toEqual([]);

  await openScreen(page, server, '笔记');
  await expect(page.getByText(reply.slice(0, 12)).first()).toBeVisible();
});

test('what is said while the server dies is stored once and answered once', async ({ page, server }) => {
  await openScreen(page, server, '聊天');
  await say(page, '你好呀');
  await newestReply(page, server);
  // Frozen first, so that the message is on its way but unanswered when the server is killed.
  server.freeze();
  await say(page, '我今天背了五十个单词');
  await expect(field(page)).toHaveValue('');
  await server.kill();
  // The words are back where they can be sent again.
  await expect(field(page)).toHaveValue('我今天背了五十个单词');
  await server.start();
  await expect(async () => {
    // A failed send puts the words back in the field, so a round presses the button only if there
    // is something to send, and otherwise just checks again.
    if ((await field(page).inputValue()) !== '') await press(page, '发送');
    await expect(field(page)).toHaveValue('', { timeout: 3_000 });
  }).toPass();
  await newestReply(page, server);
  const said = (await history(server)).filter(({ content }) => content === '我今天背了五十个单词');
  expect(said).toHaveLength(1);
  // Two questions and two replies: the repeated sends added no extra turn.
  expect(await history(server)).toHaveLength(4);
});

test('five thousand messages open at their end, and typing stays quick', async ({ page, server }) => {
  await server.me();
  server.edit(longTalk);
  await openScreen(page, server, '聊天');
  await expect(page.getByText(/^第 2500 答/u)).toBeInViewport();
  // With 5,000 messages in the talk, fewer than 900 elements on the whole page means that only a
  // part of them is drawn.
  expect(await page.locator('*').count()).toBeLessThan(900);

  const phone = await page.context().newCDPSession(page);
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  const longest = await page.evaluate(async () => {
    const input = document.querySelector<HTMLInputElement>('[aria-label="聊天输入框"]');
    if (!input) throw new Error('no field');
    // The setter is taken from the prototype because React puts its own on the element to track
    // the value; set through that one, the event would look like no change.
    const set = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(input), 'value')?.set;
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
    const spent: number[] = [];
    for (let typed = 1; typed <= 20; typed++) {
      await frame();
      const from = performance.now();
      set?.call(input, '记'.repeat(typed));
      input.dispatchEvent(new Event('input', { bubbles: true }));
      // Lets work that the event queued as microtasks finish inside the measured time.
      await Promise.resolve();
      spent.push(performance.now() - from);
    }
    // Sorted by number, index 10 of 20 is the eleventh smallest time, so a few slow frames don't
    // decide the result.
    return spent.sort((a, b) => a - b)[10];
  });
  expect(longest).toBeLessThan(16);
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 1 });

  await say(page, '还在吗');
  await newestReply(page, server);
  // The 5,000 loaded messages plus the question and its reply.
  expect(await history(server)).toHaveLength(5_002);
});
