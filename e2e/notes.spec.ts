/*
 * Tests that the note editor loses no text: without a network, between two devices or windows, and
 * while a word is still being composed. The tests write through the page, cut or restore its calls
 * by routes on the browser context, and then read the notes straight from the server. Those direct
 * calls do not pass through the page's routes, so they show the true state even while the page is
 * cut off. The last test measures how typing slows down as a note grows.
 */
import type { BrowserContext, Page, Request } from '@playwright/test';
import type { AppServer } from '../tools/appServer';
import { expect, openScreen, test } from './app';

const title = (page: Page) => page.getByRole('textbox', { name: '笔记标题' });
const body = (page: Page) => page.getByRole('textbox', { name: '笔记正文' });
const saved = (page: Page) => page.getByText('已保存', { exact: true });
const notSaved = (page: Page) => page.getByRole('button', { name: '重试保存' });

type Note = { id: string; title: string; body: string };
/**
 * The list serves only for the ids; each note is then fetched by itself to get its body.
 * Promise.all keeps the order of the list, on which the comparisons by position rely.
 */
async function notesOf(server: AppServer): Promise<Note[]> {
  const me = await server.me();
  const { notes } = await server.call('GET', '/notes/v2', undefined, me);
  const whole = await Promise.all(notes.map(({ id }: Note) => server.call('GET', `/notes/v2/${id}`, undefined, me)));
  return whole.map(({ note }) => note);
}

/** The page itself still loads, as an installed app does; nothing else gets through. */
const isCall = (request: Request) => request.resourceType() === 'fetch';
/**
 * Requests that are not fetch calls fall through, so documents and scripts still load. The route
 * sits on the context and therefore also covers pages opened later.
 */
async function loseNetwork(context: BrowserContext) {
  await context.route('**', (route) => (isCall(route.request()) ? route.abort() : route.fallback()));
}
/**
 * Drops all routes of the context, including one that a test has set itself. Aborted requests
 * leave the browser's own idea of its connection unchanged, so no online event would come by
 * itself; each open page is given one by hand.
 */
async function findNetwork(context: BrowserContext) {
  await context.unrouteAll();
  for (const page of context.pages()) await page.evaluate(() => dispatchEvent(new Event('online')));
}

test('what is written without a network is still there after the app was closed, and reaches the server once', async ({
  page,
  context,
  server,
}) => {
  await openScreen(page, server, '澄屿笔记编辑');
  await loseNetwork(context);
  await title(page).fill('心衰');
  await body(page).pressSequentially('先利尿，再扩血管');
  await expect(notSaved(page)).toBeVisible();
  await page.close();

  const later = await context.newPage();
  await openScreen(later, server, '澄屿笔记编辑');
  // The app says at its start that there is no server.
  await later.getByRole('button', { name: '返回当前页面' }).click();
  await expect(body(later)).toHaveValue('先利尿，再扩血管');
  await expect(notSaved(later)).toBeVisible();
  await findNetwork(context);
  await expect(saved(later)).toBeVisible();
  // One more letter shows that the recovered text goes on in the same note: the list must hold
  // exactly one entry, with the full stop in it.
  await body(later).press('End');
  await body(later).pressSequentially('。');
  await expect.poll(() => notesOf(server)).toMatchObject([{ title: '心衰', body: '先利尿，再扩血管。' }]);
});

test('nobody is held without a network: the second press leaves, and the text is sent later', async ({
  page,
  context,
  server,
}) => {
  await openScreen(page, server, '澄屿笔记编辑');
  await loseNetwork(context);
  await body(page).fill('在隧道里写的');
  const back = page.getByRole('button', { name: '返回' });
  // The first press tries to save and stays on the page with the failure shown; the second one
  // leaves.
  await back.click();
  await expect(notSaved(page)).toBeVisible();
  await back.click();
  await expect(body(page)).toBeHidden();
  expect(await notesOf(server)).toEqual([]);
  await openScreen(page, server, '笔记');
  await page.getByRole('button', { name: '返回当前页面' }).click();
  await page.getByRole('button', { name: '在隧道里写的' }).click();
  await page.getByRole('tab', { name: '编辑笔记' }).click();
  await expect(body(page)).toHaveValue('在隧道里写的');
  await back.click();
  await expect(notSaved(page)).toBeVisible();
  await back.click();
  await findNetwork(context);
  await openScreen(page, server, '笔记');
  await expect(page.getByRole('button', { name: /^打开笔记/u })).toHaveCount(1);
  await expect(page.getByText('联网后自动保存')).toBeHidden();
  expect(await notesOf(server)).toMatchObject([{ body: '在隧道里写的' }]);
});

test('a note that two devices change at once keeps both texts', async ({ page, browser, baseURL, server }) => {
  const me = await server.me();
  const { note } = await server.call('POST', '/notes/v2', { title: '心衰', body: '利尿' }, me);
  const tablet = await browser.newPage({ baseURL });
  // Both devices load the same version before either writes. If the second opened the note only
  // after the first had saved, it would start from the newer text and there would be no conflict.
  for (const device of [page, tablet]) {
    await openScreen(device, server, '澄屿笔记编辑', { noteId: note.id });
    await device.getByRole('tab', { name: '编辑笔记' }).click();
  }
  await body(tablet).fill('利尿，来自平板');
  await expect(saved(tablet)).toBeVisible();
  await body(page).fill('利尿，来自手机');
  await expect(page.getByText('云端有更新的版本')).toBeVisible();
  await page.getByRole('button', { name: '知道了' }).click();
  await body(page).fill('利尿，来自手机，接着写');
  // The copy is expected ahead of the original. The comparison also checks the length of the list,
  // so a third note would fail it.
  const both = [
    { title: '心衰（本机冲突副本）', body: '利尿，来自手机，接着写' },
    { title: '心衰', body: '利尿，来自平板' },
  ];
  await expect.poll(() => notesOf(server)).toMatchObject(both);
  await tablet.close();
});

test('a second window of the browser does not take the text out of the hand that writes it', async ({
  page,
  context,
  server,
}) => {
  const { note } = await server.call('POST', '/notes/v2', { title: '心衰', body: '利尿' }, await server.me());
  const isSave = (request: Request) => request.method() === 'PUT';
  // Only saves are cut off; reading still works, so the second window can load the note from the
  // server while the first holds unsaved text.
  await context.route('**/notes/v2/**', (route) => (isSave(route.request()) ? route.abort() : route.fallback()));
  const other = await context.newPage();
  for (const [window, text] of [
    [page, '利尿，第一扇窗'],
    [other, '利尿，第二扇窗'],
  ] as const) {
    await openScreen(window, server, '澄屿笔记编辑', { noteId: note.id });
    await window.getByRole('tab', { name: '编辑笔记' }).click();
    // The second window must start from the server's text and not from what the first one has
    // typed.
    await expect(body(window)).toHaveValue('利尿');
    await body(window).fill(text);
    await expect(notSaved(window)).toBeVisible();
  }
  await findNetwork(context);
  // Sorted, because it does not matter which of the two windows keeps the original note.
  const bodies = async () => (await notesOf(server)).map((one) => one.body).sort();
  await expect.poll(bodies).toEqual(['利尿，第一扇窗', '利尿，第二扇窗']);
});

const LINE = '先保命，再减负：**β 受体阻滞剂**降低猝死风险。\n';
/**
 * Repeats the line often enough and cuts it to the exact length: LINE has 27 letters, so a length
 * of 100 takes 4 repeats, 108 letters, cut to 100.
 */
const textOf = (length: number) => LINE.repeat(Math.ceil(length / LINE.length)).slice(0, length);
async function writeInto(page: Page, server: AppServer, text: string) {
  const { note } = await server.call('POST', '/notes/v2', { title: '', body: text }, await server.me());
  await openScreen(page, server, '澄屿笔记编辑', { noteId: note.id });
  await page.getByRole('tab', { name: '编辑笔记' }).click();
  await body(page).press('ControlOrMeta+End');
}

for (const length of [10, 100_000]) {
  test(`a save never breaks the word that is being composed in a note of ${length} letters`, async ({
    page,
    context,
    server,
  }) => {
    const text = textOf(length);
    await writeInto(page, server, text);
    const keyboard = await context.newCDPSession(page);
    // Each call replaces the word under composition, as an input method does while letters are
    // added, and leaves the cursor at its end.
    const compose = (word: string) =>
      keyboard.send('Input.imeSetComposition', { text: word, selectionStart: word.length, selectionEnd: word.length });
    // Compares just the last ten letters of the old text and what follows, which keeps a failure
    // readable for the long note.
    const arrived = (word: string) =>
      expect.poll(async () => (await notesOf(server))[0].body.slice(length - 10)).toBe(text.slice(length - 10) + word);
    // The second word is composed after the first has been saved. Had that save ended the
    // composition, "shuai" would stay in the text and the second word would be added behind it.
    for (const word of ['shuai', "shuai'jie"]) {
      await compose(word);
      await arrived(word);
    }
    await expect(saved(page)).toBeVisible();
    await keyboard.send('Input.insertText', { text: '衰竭' });
    await arrived('衰竭');
  });
}

test('a key costs the same in a note of 100,000 letters as in a short one', async ({ page, context, server }) => {
  const device = await context.newCDPSession(page);
  /** From a key to the end of the next frame, on a slow phone. */
  async function keyCost(length: number) {
    await writeInto(page, server, textOf(length));
    await page.evaluate(() => {
      const costs: number[] = [];
      Object.assign(globalThis, { costs });
      const measure = () => {
        const start = performance.now();
        // The frame callback runs before the browser paints; the timer set inside it runs
        // afterwards, so layout and painting are counted too.
        requestAnimationFrame(() => setTimeout(() => costs.push(performance.now() - start)));
      };
      // Listening in the capture phase on the document starts the clock before handlers further
      // down see the key.
      document.addEventListener('keydown', measure, true);
    });
    // Slowed down only for the typing, so that loading the long note does not take four times as
    // long.
    await device.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    await body(page).pressSequentially('abcdefghijklmnopqrstu', { delay: 60 });
    await device.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    const costs = await page.evaluate(() => (globalThis as unknown as { costs: number[] }).costs);
    // The median: 21 keys give 21 costs, and index 10 is the middle one, so a single slow frame
    // does not decide.
    return costs.toSorted((a, b) => a - b)[Math.floor(costs.length / 2)];
  }
  const short = await keyCost(100);
  // The 10 ms on top absorb noise when the short note is very fast: 20 ms there allow less than 50
  // ms here.
  expect(await keyCost(100_000)).toBeLessThan(2 * short + 10);
});
