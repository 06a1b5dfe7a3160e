/*
 * Breaks the connection, the server or single files while the app runs, and checks what the person
 * is told and how the app gets going again. Apart from the sign-in test, which begins at the front
 * door, each test opens the home tab on a working server before anything fails. Faults come from
 * the server itself or from page.route, where abort plays a dead line and fallback lets a request
 * pass. Where waiting would take long, the page's clock is run by hand.
 */
import type { Request } from '@playwright/test';
import { expect, openScreen, passFirstPages, quickLink, signIn, tab, test } from './app';

/**
 * Only the page's own fetches count as calls, so documents, scripts and pictures still load when
 * calls are cut off.
 */
const isCall = (request: Request) => request.resourceType() === 'fetch';
const EXAM_FILE = /\/web\/ExamScreen-/u;

test('the app waits for a server that dies and comes back', async ({ page, server }) => {
  await openScreen(page, server, '宠物');
  await server.kill();
  // Plays the person coming back to the app, so that it asks the server without anything being
  // pressed.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(page.getByRole('heading', { name: '珀珀暂时没连上服务器' })).toBeVisible();
  await server.start();
  await page.getByRole('button', { name: '重新检查服务器状态' }).click();
  await expect(page.getByRole('heading', { name: '珀珀暂时没连上服务器' })).toBeHidden();
  await expect(tab(page, '搭子')).toBeVisible();
});

test('a wardrobe that could only be looked at can be used once the server is back', async ({ page, server }) => {
  await openScreen(page, server, '宠物');
  await page.getByRole('button', { name: '衣柜' }).click();
  await page.getByRole('button', { name: '选择装扮来源' }).waitFor();
  await page.getByRole('button', { name: '返回' }).click();
  // The line breaks after the pet's own record has come.
  const isLost = (request: Request) => isCall(request) && new URL(request.url()).pathname !== '/pet';
  // A call for /pet still gets through, so the app has the pet but no fresh catalogue, and what it
  // can show is the copy from the visit above.
  await page.route('**', (route) => (isLost(route.request()) ? route.abort() : route.fallback()));
  await page.getByRole('button', { name: '衣柜' }).click();
  const check = page.getByRole('button', { name: '重新检查服务器状态' });
  await expect(check).toBeVisible();
  const onlyToLookAt = page.getByText(/^当前展示上次同步的目录/u);
  await expect(onlyToLookAt).toBeVisible();
  await page.unroute('**');
  await check.click();
  await expect(onlyToLookAt).toBeHidden();
});

test('an app opened without a network is left in peace, and finds its way home once there is one', async ({
  page,
  server,
}) => {
  await openScreen(page, server, '宠物');
  await page.route('**', (route) => (isCall(route.request()) ? route.abort() : route.fallback()));
  // Installed before the reload, so that runFor can drive the timers that the new page sets.
  await page.clock.install();
  await page.reload();
  await page.getByRole('button', { name: '返回当前页面' }).click();
  const notice = page.getByRole('heading', { name: '珀珀暂时没连上服务器' });
  await expect(notice).toBeHidden();
  for (let seconds = 0; seconds < 25; seconds += 5) {
    // The wait is set up before the clock moves, since the request may go out while it runs. Five
    // rounds of five seconds show that the app keeps asking, with the notice still hidden after 25
    // seconds.
    const asked = page.waitForRequest(isCall);
    await page.clock.runFor(5_000);
    await asked;
  }
  await expect(tab(page, '搭子')).toBeVisible();
  await expect(notice).toBeHidden();
  await page.unroute('**');
  await page.clock.runFor(5_000);
  await expect(page.getByRole('heading', { name: '珀珀', exact: true })).toBeVisible();
});

test('a start over a hanging line says what it waits for', async ({ page, server }) => {
  await openScreen(page, server, '宠物');
  await page.clock.install();
  // Requests for data get no answer; the page itself does.
  await page.route('**', (route) => (route.request().resourceType() === 'fetch' ? undefined : route.fallback()));
  await page.reload();
  await expect(page.getByLabel('正在打开', { exact: true })).toBeVisible();
  await page.clock.runFor(5_000);
  await expect(page.getByText(/^网络有点慢/u)).toBeVisible();
});

test('an answer that never comes is given up, and the same press works later', async ({ page, server }) => {
  const { name, password } = await server.signUp();
  await page.clock.install();
  await page.goto('/');
  await passFirstPages(page);
  await page.getByRole('tab', { name: '密码' }).waitFor();
  // Frozen only now, because the first pages and the sign-in form have to load from a live server.
  server.freeze();
  await signIn(page, name, password);
  // Three waits run out one after another: the request, the maintenance notice, and whether the service is well.
  await expect(async () => {
    // Each try moves the page's clock five seconds and looks for a tenth of a second, with no
    // pause between tries, so long timeouts pass in little real time.
    await page.clock.runFor(5_000);
    await expect(page.getByText(/^连接服务器超时。当前没有确认到维护公告/u)).toBeVisible({ timeout: 100 });
  }).toPass({ intervals: [0] });
  server.thaw();
  await page.getByRole('button', { name: '重新检查服务器状态' }).click();
  await expect(page.getByRole('alert')).toHaveText('连接服务器超时，请稍后重试。');
  // The form still holds the name and password, so pressing the button again is enough.
  await page.getByRole('button', { name: '登录', exact: true }).click();
  await expect(page.getByRole('heading', { name: '给账号留一条回家的路' })).toBeVisible();
});

test('a maintenance is announced and can be waited out with what works offline', async ({ page, server }) => {
  await openScreen(page, server, '宠物');
  await server.switch('maintenance', true);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(page.getByRole('heading', { name: '珀珀正在守护服务恢复' })).toBeVisible();
  // An app that starts now has no more than its stored session.
  await page.reload();
  await page.getByRole('button', { name: '继续使用离线内容' }).click();
  await expect(tab(page, '搭子')).toBeVisible();
  await tab(page, '计划').click();
  await expect(tab(page, '计划')).toHaveAttribute('aria-selected', 'true');
});

test('a page that cannot be drawn leads to a fresh start, and the link that opened it does not open it again', async ({
  page,
  server,
}) => {
  await openScreen(page, server, '宠物');
  const body = 'export const ExamScreen = () => { throw new Error("broken"); }';
  // The file arrives properly and fails only when it is drawn, unlike the aborted download in the
  // next test.
  await page.route(EXAM_FILE, (route) => route.fulfill({ contentType: 'text/javascript', body }));
  await page.goto(quickLink('study'));
  await expect(page.getByRole('heading', { name: '我这边卡住了' })).toBeVisible();
  await page.getByRole('button', { name: '重新来过' }).click();
  await expect(tab(page, '搭子')).toHaveAttribute('aria-selected', 'true');
});

test('a page whose file cannot be fetched says so in its own place, and comes when it can', async ({
  page,
  server,
}) => {
  await openScreen(page, server, '宠物');
  await page.route(EXAM_FILE, (route) => route.abort());
  await tab(page, '学习').click();
  const again = page.getByRole('button', { name: '重新加载' });
  await again.waitFor();
  const failedAgain = page.waitForEvent('requestfailed', (request) => EXAM_FILE.test(request.url()));
  await again.click();
  // Without this, the check below could pass on the button as it was before the new attempt
  // failed.
  await failedAgain;
  await expect(again).toBeVisible();
  await expect(tab(page, '搭子')).toBeVisible();
  await page.unroute(EXAM_FILE);
  await again.click();
  await expect(page.getByRole('heading', { name: '学习', exact: true })).toBeVisible();

  // A new build has taken the place of the one that runs here.
  await page.route(/\/web\/TasksScreen-/u, (route) => route.fulfill({ status: 404 }));
  await tab(page, '计划').click();
  const isPage = (url: URL) => url.pathname === '/';
  // When the running page fetches '/' itself, it gets a document naming another script, the sign
  // of a new build. A real navigation still gets the true page, so the reload that follows works.
  await page.route(isPage, (route) =>
    route.request().isNavigationRequest() ? route.fallback() : route.fulfill({ body: '<script src="/web/new.js">' }),
  );
  const opened = page.waitForEvent('domcontentloaded');
  await again.click();
  await opened;
  await expect(tab(page, '搭子')).toHaveAttribute('aria-selected', 'true');
});

test('a version that the server no longer serves is told to update, also when it has just been started', async ({
  page,
  server,
}) => {
  await openScreen(page, server, '宠物');
  await server.switch('forcedUpdate', true);
  await page.reload();
  await expect(page.getByRole('heading', { name: '澄屿有新版本啦' })).toBeVisible();
  // Escape must not close the notice, so its button is looked for after the press.
  await page.keyboard.press('Escape');
  await expect(page.getByRole('button', { name: '前往澄屿官网下载页' })).toBeVisible();
});
