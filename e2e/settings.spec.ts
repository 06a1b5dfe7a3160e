/*
 * Walks through changes to an account in the settings: phone number, email address, password and
 * deletion. Codes are read from the server under the number or address they were meant for, then
 * typed into the open sheet. The `person` that opened the page is kept for direct calls, which
 * show whether that earlier sign-in still holds. Taps are limited to a sheet where needed, as
 * labels recur, and a notice is closed before the journey goes on.
 */
import type { Locator, Page } from '@playwright/test';
import type { AppServer } from '../tools/appServer';
import { createAccount, expect, openScreen, provePhone, test } from './app';

/**
 * Playwright ignores `exact` for a pattern, so it is set for plain strings and a pattern brings
 * its own anchors.
 */
const press = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: typeof name === 'string' }).click();
/**
 * A locator is looked up anew at each use, so a sheet may be named here before it is open.
 */
const sheet = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true });
const fill = (place: Locator, name: string, text: string) => place.getByRole('textbox', { name }).fill(text);

/**
 * Waiting for the notice to go keeps the next tap from falling on it while it closes.
 */
async function told(page: Page, title: string) {
  await expect(page.getByRole('heading', { name: title })).toBeVisible();
  await press(page, '知道了');
  await expect(page.getByRole('heading', { name: title })).toBeHidden();
}

/** Waits until the button counts down, which it does once the code is on its way. */
async function sentCode(place: Locator, server: AppServer, target: string) {
  await expect(place.getByText(/^\d+s$/u)).toBeVisible();
  return server.codeFor(target);
}

test('the phone number changes in three steps', async ({ page, server }) => {
  const person = await server.newPerson();
  await openScreen(page, server, '设置', { section: 'account' }, person);
  const phone = sheet(page, '更换手机号');
  await press(page, /^已绑定 137/u);
  await press(phone, '获取验证码');
  // Arguments are evaluated first, so the countdown has been seen and the code fetched before
  // anything is typed.
  await fill(phone, '6 位验证码', await sentCode(phone, server, person.phone));
  await press(phone, '验证并继续');
  // The number is typed with country code and spaces, yet its code is looked up under the bare
  // 13900139000, so the app has to bring it to that form.
  await fill(phone, '新的中国大陆手机号', '+86 139 0013 9000');
  await press(phone, '发送到新手机号');
  // The third step shows that the request went through, so the code for the new number can be
  // read.
  await expect(phone.getByText('第 3 步，共 3 步')).toBeVisible();
  await fill(phone, '6 位验证码', await server.codeFor('13900139000'));
  await press(phone, '确认换绑');
  await told(page, '手机号已换好');
  await expect(page.getByRole('button', { name: '已绑定 139****9000' })).toBeVisible();
});

test('an address is bound and changed, and who was signed in elsewhere is so no more', async ({ page, server }) => {
  const person = await server.newPerson();
  await openScreen(page, server, '设置', { section: 'account' }, person);
  const bind = sheet(page, '补填邮箱');
  await press(page, '补填邮箱');
  // An unfinished domain brings up a suggestion, and tapping that fills in the rest of the
  // address.
  await fill(bind, '邮箱地址', 'xiaoman@q');
  await press(bind, '使用 xiaoman@qq.com');
  await press(bind, '获取验证码');
  await fill(bind, '邮件里的 6 位数字', await sentCode(bind, server, 'xiaoman@qq.com'));
  await press(bind, '确认绑定');
  await told(page, '邮箱已绑定');

  const change = sheet(page, '邮箱与账号找回');
  await press(page, '邮箱与账号找回');
  await press(change, '发送到当前邮箱');
  await fill(change, '当前邮箱收到的 6 位数字', await sentCode(change, server, 'xiaoman@qq.com'));
  await press(change, '验证并继续');
  // Typed with a capital, but the code is kept under the lower-case address and the settings show
  // it so.
  await fill(change, '邮箱地址', 'Xiaoman@163.com');
  await press(change, '发送到新邮箱');
  await expect(change.getByText('第 3 步，共 3 步')).toBeVisible();
  await fill(change, '新邮箱收到的 6 位数字', await server.codeFor('xiaoman@163.com'));
  await press(change, '确认更换邮箱');
  await told(page, '邮箱已更换');
  await expect(page.getByText('xiaoman@163.com · 已验证 · 可更换')).toBeVisible();
  // The page goes on working after the change, while the sign-in held by `person` is refused with
  // 401.
  await expect(server.call('GET', '/auth/me', undefined, person)).rejects.toThrow('401');
});

test('an account without a password sets one, which signs out elsewhere, and then is deleted with it', async ({
  page,
  server,
}) => {
  const person = await server.newPerson();
  const email = 'xiaoman@qq.com';
  // Written straight into the database, to get an account that has an address but has not yet set
  // a password.
  server.edit(`UPDATE users SET email = '${email}', auth_provider = 'email_code' WHERE id = '${person.id}'`);
  await openScreen(page, server, '设置', { section: 'account' }, person);
  await press(page, '永久注销账号');
  // With no password to confirm by, the deletion sheet leads to setting one first.
  await press(sheet(page, '注销账号'), '设置登录密码');
  const password = sheet(page, '修改登录密码');
  await press(password, '获取验证码');
  await fill(password, '邮箱验证码', await sentCode(password, server, email));
  // The label of the second box, 再次输入新密码, contains this one's. The `fill` helper would match both
  // and fail, hence the exact name.
  await password.getByRole('textbox', { name: '新密码', exact: true }).fill('quiet-pond');
  await fill(password, '再次输入新密码', 'quiet-pond');
  await press(password, '确认修改');
  await told(page, '密码已修改');
  await expect(server.call('GET', '/auth/me', undefined, person)).rejects.toThrow('401');

  const deletion = sheet(page, '注销账号');
  await press(page, '永久注销账号');
  // A wrong password is refused and leaves the sheet open, so the right one is filled in over it
  // and sent from the same place.
  await fill(deletion, '登录密码', 'loud-pond');
  await press(deletion, '永久注销');
  await told(page, '注销失败');
  await fill(deletion, '登录密码', 'quiet-pond');
  await press(deletion, '永久注销');
  await told(page, '账号已注销');
  await expect(page.getByRole('tab', { name: '密码' })).toBeVisible();
});

test('a deleted account leaves nothing behind, and its number can begin anew', async ({ page, server }) => {
  const person = await server.newPerson('林鹿鸣');
  await openScreen(page, server, '设置', undefined, person);
  await press(page, /^我的搭子/u);
  const naming = sheet(page, '给搭子取个名字');
  await press(page, '给搭子取名');
  await fill(naming, '搭子名字', '糯米');
  await press(naming, '取好了');
  await told(page, '改好啦');
  await press(sheet(page, '我的搭子'), '关闭');

  const traces = [person.id, person.phone, '林鹿鸣', '糯米'];
  // All four must be found beforehand, or their absence after the deletion would prove nothing.
  // `filter` keeps the order, so the lists can be compared whole.
  expect(traces.filter((trace) => server.holds(trace))).toEqual(traces);
  await press(page, /^账号与个人资料/u);
  await press(page, '永久注销账号');
  const deletion = sheet(page, '注销账号');
  await press(deletion, '获取验证码');
  await told(page, '验证码已发送');
  await fill(deletion, '6 位验证码', await server.codeFor(person.phone));
  await press(deletion, '永久注销');
  await told(page, '账号已注销');

  // The id alone stays, with the proof that its owner had agreed.
  expect(traces.filter((trace) => server.holds(trace))).toEqual([person.id]);
  // Cookies, local storage and IndexedDB are searched as one string. Unlike the server, the
  // browser may not keep even the id.
  const onThePhone = JSON.stringify(await page.context().storageState({ indexedDB: true }));
  expect(traces.filter((trace) => onThePhone.includes(trace))).toEqual([]);

  // Signing up again with the same number works only if nothing still ties it to the deleted
  // account.
  await provePhone(page, server, person.phone);
  await createAccount(page);
  await expect(page.getByRole('button', { name: '先看看搭子主页' })).toBeVisible();
});
