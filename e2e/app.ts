import { test as base, expect, type Page } from '@playwright/test';
import type { RootRouteName, RouteParams } from '../src/navigation/routes';
import { AppServer, type Person } from '../tools/appServer';

export { expect };

/**
 * The build that the server hands out. Users get "web". "journeys" is the same with a door to every page, which
 * `openScreen` and the kit need; the journeys that begin at the front door walk through what users get.
 */
type Build = 'journeys' | 'web';

export const test = base.extend<{ server: AppServer; build: Build }>({
  build: ['journeys', { option: true }],
  server: async ({ build }, use) => {
    const server = new AppServer(`dist/${build}`);
    await server.start();
    await use(server);
    await server.remove();
  },
  baseURL: async ({ server }, use) => use(server.address),
  page: async ({ page }, use) => {
    // What the page's policy holds back is missing without a word.
    const heldBack: string[] = [];
    page.on('console', (message) => {
      if (message.text().includes('Content Security Policy')) heldBack.push(message.text());
    });
    await use(page);
    expect(heldBack).toEqual([]);
  },
});

/**
 * Opens any page or tab by its route name, signed in and past everything that a new account is asked. The home tab,
 * 宠物, lies below a page. `server.me()` is the person, unless another is given. A reload opens the same page again.
 */
export async function openScreen(
  page: Page,
  server: AppServer,
  screen: RootRouteName,
  params?: RouteParams,
  person?: Person,
) {
  const as = person ?? (await server.me());
  const query = { screen, params: JSON.stringify(params ?? null), as: JSON.stringify(as) };
  // The phone's clock goes with the server's.
  if (server.ahead !== 0) await page.clock.setSystemTime(server.now());
  await page.goto(`/?${new URLSearchParams(query)}`);
  await page.locator('html[data-route]').waitFor();
}

/** Says yes to the privacy notice and reads the letter, as every new installation asks. */
export async function passFirstPages(page: Page) {
  await page.getByRole('button', { name: '同意并继续' }).click();
  await page.getByRole('button', { name: '开始使用澄屿' }).click();
}

/** Proves a phone number with the code that was sent to it. */
export async function provePhone(page: Page, server: AppServer, phone: string) {
  await page.getByRole('textbox', { name: '手机号' }).fill(phone);
  await page.getByRole('button', { name: '获取短信验证码' }).click();
  await expect(page.getByRole('button', { name: /\d+ ?[s秒]/u })).toBeVisible();
  await page.getByRole('textbox', { name: '短信验证码' }).fill(await server.codeFor(phone));
  await page.getByRole('button', { name: '验证并继续' }).click();
}

export async function chooseBirthMonth(page: Page) {
  await page.getByRole('button', { name: '选择出生年月' }).click();
  await page.getByRole('radio', { name: '2001年' }).click();
  await page.getByRole('button', { name: '确定' }).click();
}

/** Fills in what a new account needs and creates it. */
export async function createAccount(page: Page) {
  await page.getByRole('textbox', { name: '昵称' }).fill('小满');
  await agreeAndCreate(page);
}

export async function agreeAndCreate(page: Page) {
  await chooseBirthMonth(page);
  // The line holds links too; its box is at the start.
  await page.getByRole('checkbox', { name: /我已阅读并同意/u }).click({ position: { x: 10, y: 10 } });
  await page.getByRole('checkbox', { name: '我已年满 18 周岁' }).click();
  await page.getByRole('button', { name: '创建账号' }).click();
}

export const tab = (page: Page, name: string) => page.getByRole('tab', { name: new RegExp(`^${name}`, 'u') });

/** From a fresh installation to the home tab, as a new person. */
export async function arrive(page: Page, server: AppServer, phone = '13800138000') {
  await page.goto('/');
  await passFirstPages(page);
  await provePhone(page, server, phone);
  await createAccount(page);
  await page.getByRole('button', { name: '先看看搭子主页' }).click();
  await expect(tab(page, '搭子')).toHaveAttribute('aria-selected', 'true');
}

export async function signIn(page: Page, name: string, password: string) {
  await page.getByRole('tab', { name: '密码' }).click();
  await page.getByRole('textbox', { name: /^账号/u }).fill(name);
  await page.getByRole('textbox', { name: '密码' }).fill(password);
  await page.getByRole('button', { name: '登录', exact: true }).click();
}

export const quickLink = (action: string) => `/?open=${encodeURIComponent(`exp+zounpet-mobile://quick/${action}`)}`;
