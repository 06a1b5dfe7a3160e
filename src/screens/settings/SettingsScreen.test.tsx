/*
 * Runs the settings screen against a stubbed API and checks what happens when things repeat, fail
 * or arrive late. Links are played through route parameters, and sheets are found by their
 * headings as a person would find them. The cases cover reopening a group, requests to prove or
 * add an email, a failed account refresh, a double tap on a paid action and a late answer to an
 * abandoned step.
 */
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { api } from '@/api';
import { NetworkError } from '@/api/errors';
import { navigationRef } from '@/navigation/navigationRef';
import { lin, renderScreen } from '@/screens/testScreen';
import { SettingsScreen } from './SettingsScreen';

const email = { available: true, supportsBindMissingEmail: true, supportsEmailChange: true };

// The screen holds back email requests until the capabilities are known, so without this answer
// the tests with a focus parameter would wait in vain.
beforeEach(() => {
  vi.spyOn(api, 'getAuthCapabilities').mockResolvedValue({ phoneSms: { available: true }, email });
});
// Unmounts first, while the stubs are still in place, and restores the real API afterwards.
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

/**
 * These helpers wait for their element, so a test can go on to the next step without waiting for a
 * sheet to appear.
 */
const press = async (name: string | RegExp) => fireEvent.click(await screen.findByRole('button', { name }));
const fill = async (name: string, value: string) =>
  fireEvent.change(await screen.findByLabelText(name), { target: { value } });
const heading = (name: string) => screen.findByRole('heading', { name });

// The first pass opens the group through the initial parameters, the second through the setParams
// at the end of the first. It would fail if the screen kept the parameter, since setting the same
// value again changes nothing.
test('the same link opens its group each time', async () => {
  renderScreen(SettingsScreen, { route: '设置', params: { section: 'learning' } });
  for (const _ of [1, 2]) {
    await heading('学习与提醒');
    await press('关闭');
    await waitFor(() => expect(screen.queryByRole('heading', { name: '学习与提醒' })).toBeNull());
    act(() => navigationRef.setParams({ section: 'learning' } as never));
  }
});

// A null title means that the request no longer applies: the address is already verified, or there
// is already one when binding is asked for.
test.each([
  ['emailVerify', { email: 'lin@qq.com' }, '验证邮箱'],
  ['emailVerify', { email: 'lin@qq.com', emailVerified: true }, null],
  ['emailBind', {}, '补填邮箱'],
  ['emailBind', { email: 'lin@qq.com' }, null],
])('asked for %s with %j it opens %s, once', async (focus, contact, title) => {
  const session = { user: { ...lin, ...contact } };
  renderScreen(SettingsScreen, { route: '设置', params: { focus }, session });
  // Waits until the request has been consumed. Looking for a dialog earlier could pass just
  // because nothing had happened yet.
  await waitFor(() => expect(navigationRef.getCurrentRoute()?.params).toEqual({ focus: undefined }));
  if (title) await heading(title);
  else expect(screen.queryByRole('dialog')).toBeNull();
});

test('a proven address counts although the account cannot be read again, which the next visit makes up for', async () => {
  vi.spyOn(api, 'verifyAccountEmail').mockResolvedValue({ alreadyVerified: false });
  // Fails once and succeeds from then on, so the second call can come from nothing but the return
  // to the screen.
  const refreshSession = vi.fn().mockRejectedValueOnce(new NetworkError()).mockResolvedValue(undefined);
  const session = { user: { ...lin, email: 'lin@qq.com' }, refreshSession };
  renderScreen(SettingsScreen, { route: '设置', params: { focus: 'emailVerify' }, session });
  await fill('邮件里的 6 位数字', '123456');
  await press('确认验证');
  await heading('邮箱已验证');
  expect(refreshSession).toHaveBeenCalledTimes(1);
  // Leaves the screen and comes back, which counts as the next visit.
  act(() => navigationRef.navigate('关于'));
  act(() => navigationRef.goBack());
  await waitFor(() => expect(refreshSession).toHaveBeenCalledTimes(2));
});

test('two quick taps pay for one new name', async () => {
  // The reply names 阿福 while 糯米 is typed, and the message expected below has the typed name.
  const rename = vi.spyOn(api, 'setPetName').mockResolvedValue({ petName: '阿福', charged: 20 });
  renderScreen(SettingsScreen, { route: '设置', params: { section: 'companion' } });
  await press(/^给搭子取名/u);
  await fill('搭子名字', '糯米');
  const confirm = await screen.findByRole('button', { name: '取好了' });
  // Both clicks run in one synchronous block, before any reply can arrive, so whatever stops the
  // second has to take effect with the first press.
  act(() => {
    confirm.click();
    confirm.click();
  });
  await screen.findByText('以后就叫它「糯米」啦～（扣了 20 金币）');
  expect(rename).toHaveBeenCalledTimes(1);
});

test('a change of number that was begun anew is not moved on by the answer to the earlier one', async () => {
  const sent = { maskedPhone: '139****9000', retryAfterSeconds: 60 };
  vi.spyOn(api, 'verifyCurrentPhoneForRebind').mockResolvedValue({ rebindToken: 'proof' });
  // Replaced by the promise's resolve once the code is requested, which lets the test decide when
  // the reply comes.
  let answer = (_: typeof sent) => {};
  vi.spyOn(api, 'requestNewPhoneRebindCode').mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const session = { user: { ...lin, phoneVerified: true, phoneMasked: '138****8000' } };
  renderScreen(SettingsScreen, { route: '设置', params: { section: 'account' }, session });
  await press(/^已绑定/u);
  await fill('6 位验证码', '123456');
  await press('验证并继续');
  await fill('新的中国大陆手机号', '13900139000');
  await press('发送到新手机号');
  await press('返回重新验证当前手机号');
  // The reply arrives after the person has gone back. The async act lets everything that waits for
  // it run before the checks, which then expect step 1 of 3 and a field that can be edited.
  await act(async () => answer(sent));
  await screen.findByText('第 1 步，共 3 步');
  await waitFor(() => expect(screen.getByLabelText('6 位验证码')).toHaveProperty('readOnly', false));
});
