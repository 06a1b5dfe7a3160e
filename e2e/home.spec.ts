/*
 * Checks the home screen against the server: caring for the pet, finding and pinning features, and
 * what happens when answers are lost, late or out of date. Several tests change the pet through
 * server.call for the same account, behind the back of the open page, and then watch how the page
 * catches up. The last one measures a reload, counting requests and layout shifts while the
 * answers are delayed.
 */
import type { Page } from '@playwright/test';
import { expect, openScreen, test } from './app';

/**
 * The button names go on after a full-width comma. Anchoring at the start and including that comma
 * keeps 打工 from matching 结束打工.
 */
const care = (page: Page, name: string) =>
  page.getByRole('toolbar', { name: '照料珀珀' }).getByRole('button', { name: new RegExp(`^${name}，`, 'u') });

test('the pet is fed once for two quick presses and a lost answer, then earns its coins', async ({ page, server }) => {
  const me = await server.me();
  const pet = () => server.call('GET', '/pet', undefined, me);
  // Adds up the counts of all foods, so the check does not depend on which one was eaten.
  const meals = async () => Object.values<number>((await pet()).foods).reduce((sum, count) => sum + count, 0);
  const before = await meals();
  let sent = 0;
  // The meal is carried out on the server, but no answer gets back to the page. The gain shown
  // afterwards must therefore be learned in some other way than from this request.
  await page.route('**/pet/feed', async (route) => {
    sent++;
    await route.fetch();
    await route.abort();
  });
  await openScreen(page, server, 'Tabs', undefined, me);
  await care(page, '喂食').click();
  await page.getByRole('button', { name: '喂食小饼干' }).dblclick();
  await expect(page.getByRole('heading', { name: '给珀珀吃点什么' })).toBeHidden();
  await expect(page.getByText(/\+\d+ 饱腹/u)).toBeVisible();
  // One request for two presses, and one meal less: neither the double click nor the lost answer
  // led to a second feeding.
  expect(sent).toBe(1);
  expect(await meals()).toBe(before - 1);

  await care(page, '打工').click();
  await page.getByRole('button', { name: /^整理小屋/u }).click();
  await expect(care(page, '结束打工')).toBeVisible();
  await expect(care(page, '学习')).toBeDisabled();
  server.advance(11 * 60_000);
  // The server has moved on by 11 minutes, and the browser must agree with it on the time.
  // setSystemTime changes the date without firing timers.
  await page.clock.setSystemTime(server.now());
  await expect(page.getByRole('button', { name: /珀珀带着小金币袋回来啦！\+27 金币/u })).toBeVisible();
  await expect(care(page, '打工')).toBeEnabled();
});

test('a window that has missed what the pet does is refused, and then shows it', async ({ page, server }) => {
  const me = await server.me();
  await openScreen(page, server, 'Tabs', undefined, me);
  // The list of jobs is opened first, so it still shows the pet as free when the server starts the
  // same job below.
  await care(page, '打工').click();
  const { coins } = await server.call('POST', '/pet/work/start', { jobId: 'chores' }, me);
  await page.getByRole('button', { name: /^整理小屋/u }).click();
  await page.getByRole('button', { name: '知道了' }).click();
  // Long before it would have asked again by itself.
  await expect(care(page, '结束打工')).toBeVisible();
  // The coins are compared with those returned by the first start, so the refused press must not
  // have changed them.
  expect((await server.call('GET', '/pet', undefined, me)).coins).toBe(coins);
});

test('a game that the pet has no time for leads to what keeps it busy', async ({ page, server }) => {
  const me = await server.me();
  await server.call('POST', '/pet/rest/start', {}, me);
  await openScreen(page, server, '小游戏', { gameId: 'judge', gameName: '七秒判断' }, me);
  await page.getByRole('dialog').getByRole('button', { name: '查看当前活动' }).click();
  await page.getByRole('button', { name: '叫醒' }).click();
  await expect(page.getByRole('button', { name: '开始休息' })).toBeVisible();
});

test('features are found by other names, kept at hand and opened', async ({ page, server }) => {
  await openScreen(page, server, 'Tabs');
  // A whole sentence is typed, not the name of a feature, and 课程表 still has to be found in it.
  await page.getByRole('textbox', { name: '问珀珀找功能' }).fill('我要看课程表');
  await expect(page.getByRole('button', { name: /^打开课程表/u })).toBeVisible();
  await page.getByRole('button', { name: '清空' }).first().click();

  await page.getByRole('button', { name: '编辑常用工具' }).click();
  for (const tool of ['珀珀笔记', '计划日历', '趣味学习']) {
    await page.getByRole('button', { name: `${tool}，未选` }).click();
  }
  await expect(page.getByText(/已经选满 3 个了/u)).toBeVisible();
  // With three chosen there is no room left, so 珀珀笔记 is given up before 收藏夹 can take its place.
  await page.getByRole('button', { name: /^珀珀笔记，已选为/u }).click();
  await page.getByRole('button', { name: '收藏夹，未选' }).click();
  await page.getByRole('button', { name: '完成' }).click();
  await page.getByRole('button', { name: '打开收藏夹', exact: true }).click();
  await expect(page.getByRole('heading', { name: '收藏夹' })).toBeVisible();

  await page.getByRole('button', { name: '返回' }).click();
  await page.getByRole('button', { name: '打开全部功能' }).click();
  await page
    .getByRole('searchbox', { name: '搜索功能' })
    .or(page.getByRole('textbox', { name: '搜索功能' }))
    .fill('小屋');
  await page.getByRole('button', { name: /^珀珀小屋，/u }).click();
  await expect(page.getByRole('heading', { name: '珀珀', exact: true }).last()).toBeVisible();
});

test('a start asks for nothing twice, and nothing moves while a slow server answers', async ({ page, server }) => {
  const me = await server.me();
  const look = { kind: 'course', color: '#2f8a68' };
  const { book } = await server.call('POST', '/schedule/books', { ...look, name: '大三' }, me);
  const startAt = server.now() + 60 * 60_000;
  const lesson = { ...look, bookId: book.id, title: '药理学', startAt, endAt: startAt + 60 * 60_000, reminders: [] };
  // A cycle of 60 days with only day 0 active lets the lesson occur once in that span, so it is
  // the next item and does not crowd the days after it.
  const once = { repeatMode: 'rotation', recurrence: { cycleLengthDays: 60, activeCycleDays: [0] } };
  await server.call('POST', '/schedule/events', { ...lesson, ...once }, me);
  await openScreen(page, server, 'Tabs', undefined, me);
  await expect(page.getByRole('button', { name: /^下一项日程.*药理学/u })).toBeVisible();
  // The first load must be over before requests are recorded, or its calls would be counted as
  // repeats of those after the reload.
  await page.waitForLoadState('networkidle');

  const asked: string[] = [];
  await page.route('**/*', async (route) => {
    const request = route.request();
    if (request.resourceType() === 'fetch') {
      if (request.method() === 'GET') asked.push(new URL(request.url()).pathname);
      // The wait follows the number of GET requests so far: 300 ms after the first, then 400, 500,
      // 200 and round again. Answers thus arrive spread out, which would show up content that
      // pushes other content aside.
      await new Promise((resolve) => setTimeout(resolve, 200 + 100 * (asked.length % 4)));
    }
    await route.continue();
  });
  // An init script runs before the page's own scripts on the next load, so it has to be added
  // ahead of the reload. It keeps the text of what moved, which makes a failure readable.
  await page.addInitScript(() => {
    const moved: string[] = [];
    Object.assign(globalThis, { moved });
    new PerformanceObserver((list) => {
      for (const { sources } of list.getEntries() as (PerformanceEntry & { sources: { node?: Node }[] })[]) {
        moved.push(...sources.map(({ node }) => node?.textContent ?? ''));
      }
    }).observe({ type: 'layout-shift', buffered: true });
  });
  await page.reload();
  await expect
    .poll(() => asked)
    .toEqual(expect.arrayContaining(['/schedule/next', '/features/trending', '/reminder/prefs']));
  await page.waitForLoadState('networkidle');
  // Keeps a path only where it has occurred earlier: from /a, /b, /a the last one remains. Query
  // strings were cut off, so the same path with other parameters counts as a repeat too.
  expect(asked.filter((path, at) => asked.indexOf(path) < at)).toEqual([]);
  expect(await page.evaluate(() => (globalThis as unknown as { moved: string[] }).moved)).toEqual([]);
});
