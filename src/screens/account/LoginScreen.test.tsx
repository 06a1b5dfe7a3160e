/*
 * Plays whole visits to the login screen: registering by phone code, registering by email and
 * password, signing in with a remembered account, and replacing a forgotten password. Session
 * actions go in as mocks through show, while the server calls of api are spied on, so a test can
 * compare both what is read on screen and the exact arguments sent out. What should outlast a
 * visit is checked in keyValue, which is emptied after each test.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { api } from '@/api';
import { ApiError } from '@/api/errors';
import type { AuthCapabilities } from '@/contracts/account';
import { keyValue } from '@/native/keyValue';
import type { AuthContextValue } from '@/session/authContext';
import { renderInSession } from '../testScreen';
import { LoginScreen } from './LoginScreen';

/** By what stands on it or by its name; looking for roles takes seconds on a screen of this size. */
const press = (name: string) =>
  fireEvent.click(screen.queryByLabelText(name, { selector: '[role]' }) ?? screen.getByText(name));
/**
 * Looks only inside tabs, because a word such as 密码 can stand elsewhere on the screen too.
 */
const chooseTab = (name: string) => fireEvent.click(screen.getByText(name, { selector: '[role=tab] *' }));
const field = (placeholder: string) => screen.getByPlaceholderText(placeholder) as HTMLInputElement;
/**
 * Replaces the whole value in one change event, as a paste would, so nothing here depends on
 * single keystrokes.
 */
const type = (placeholder: string, text: string) => fireEvent.change(field(placeholder), { target: { value: text } });
/**
 * Starts without token and user. The test's own session values are spread last and win over these.
 */
const show = (session: Partial<AuthContextValue>) =>
  renderInSession(<LoginScreen />, { token: null, user: null, ...session });

/**
 * The code travels in the details, the fourth argument; the message is what the tests later look
 * for on screen.
 */
const refusal = (code: string, message = '不行') => new ApiError(400, message, undefined, { code });

/**
 * Leaves the consent for third-party AI alone, which is why the expected consents say
 * thirdPartyAi: false. The picked 2001年 and 4月 come out as the numbers 2001 and 4.
 */
function giveConsents() {
  press('选择出生年月');
  fireEvent.click(screen.getByText('2001年'));
  fireEvent.click(screen.getByText('4月'));
  press('确定');
  press('我已阅读并同意《用户协议》《隐私政策》');
  press('我已年满 18 周岁');
}

beforeEach(() => {
  // Both ways are open by default, and one misspelt domain is known, so that a correction can be
  // offered.
  vi.spyOn(api, 'getAuthCapabilities').mockResolvedValue({
    phoneSms: { available: true },
    email: { available: true, required: true, domainCorrections: { 'qq.con': 'qq.com' } },
  });
});
afterEach(async () => {
  // Otherwise a remembered account or a stayLoggedIn choice would change how the next test starts.
  await keyValue.removeMany(await keyValue.keys());
});

test('a new phone number becomes an account; a proof that has run out asks for a new code', async () => {
  // Only the first attempt is refused, so the same form has to be sent twice.
  const registerWithPhone = vi
    .fn()
    .mockRejectedValueOnce(refusal('phone_registration_ticket_expired', '验证已过期，请重新获取验证码。'))
    .mockResolvedValue(undefined);
  const requestPhoneSmsCode = vi.fn().mockResolvedValue({ maskedPhone: '138****5678', retryAfterSeconds: 60 });
  const verifyPhoneSmsCode = vi.fn().mockResolvedValue({ needsRegistration: true, registrationToken: 'ticket' });
  show({ requestPhoneSmsCode, verifyPhoneSmsCode, registerWithPhone });

  await screen.findByPlaceholderText('中国大陆手机号');
  // Ten digits, one short of a mobile number. It is refused on the spot: the request mock later
  // shows just the call for the full number.
  type('中国大陆手机号', '1381234567');
  press('获取短信验证码');
  expect(screen.getByText('请输入有效的中国大陆手机号')).toBeTruthy();
  // Country code and spaces are dropped before sending, which leaves 13812345678.
  type('中国大陆手机号', '+86 138 1234 5678');
  press('获取短信验证码');
  await screen.findByText('验证码已发送到 138****5678，5 分钟内有效。');
  expect(requestPhoneSmsCode.mock.calls).toEqual([['13812345678']]);
  // A code pasted with a blank and a hyphen still counts as six digits.
  type('6 位验证码', '12 34-56');
  press('验证并继续');

  // The answer named no masked number.
  await screen.findByText('13812345678');
  press('创建账号');
  expect(screen.getByText('请填写昵称')).toBeTruthy();
  // Typing takes the complaint away at once. The blanks around the name are gone in the details
  // expected below.
  type('珀珀以后怎么称呼你', ' 小雨 ');
  expect(screen.queryByText('请填写昵称')).toBeNull();
  giveConsents();
  press('创建账号');

  await screen.findByText('验证已过期，请重新获取验证码。');
  // The refused proof empties the code, but the 60 seconds since the first message still run, so
  // no new one can be asked for yet.
  expect(field('6 位验证码').value).toBe('');
  expect(screen.getByRole('button', { name: /秒后可重新发送短信验证码/ })).toBeTruthy();
  type('6 位验证码', '654321');
  press('验证并继续');
  await screen.findByText('手机号已验证');
  // Name and consents were kept through the second proof, so the button works without filling them
  // in again.
  press('创建账号');
  await waitFor(async () => expect(await keyValue.get('zounpet.stayLoggedIn')).toBe('true'));
  const details = {
    displayName: '小雨',
    agreedToTerms: true,
    consents: { thirdPartyAi: false, adult: true },
    birthYear: 2001,
    birthMonth: 4,
  };
  // Both calls carry the same ticket because the verifying mock hands out the same one each time.
  expect(registerWithPhone.mock.calls).toEqual([
    ['ticket', details],
    ['ticket', details],
  ]);

  // Another number: what was sent to the first one counts no more.
  press('← 更换手机号');
  type('中国大陆手机号', '13912345678');
  expect(field('6 位验证码').value).toBe('');
  expect(screen.getByRole('button', { name: '获取短信验证码' })).toBeTruthy();
});

test('registration with a password goes back to where the refused code was typed', async () => {
  const register = vi.fn().mockRejectedValue(refusal('code_expired', '验证码已过期，请重新获取。'));
  // Answers the request for a sign-in code and the one for a registration code alike.
  vi.spyOn(api, 'requestEmailCode').mockResolvedValue({ maskedEmail: 'xi***@qq.com', retryAfterSeconds: 60 });
  show({ register });
  await screen.findByPlaceholderText('中国大陆手机号');
  // A code for signing in is none for a new account: here another one can be asked for at once.
  chooseTab('邮箱');
  type('邮箱', 'old@qq.com');
  press('获取邮箱登录验证码');
  await screen.findByText(/^验证码已发送到 xi\*\*\*@qq.com/);
  chooseTab('密码');
  press('没有账号？去创建');
  expect(screen.getByText('获取验证码')).toBeTruthy();

  type('邮箱', 'XiaoYu@qq.con');
  press('改成 xiaoyu@qq.com');
  press('获取验证码');
  await screen.findByText(/^已发到 xi\*\*\*@qq.com/);
  // Unlike the name, a password keeps its outer blanks all the way into the register call.
  type('密码', ' quiet pond ');
  type('珀珀以后怎么称呼你（以后可改）', '小雨');
  press('继续');
  expect(screen.getByText('请填写发到邮箱里的 6 位验证码')).toBeTruthy();
  type('邮件里的 6 位数字', '123456');
  press('继续');
  // The back key leads through the steps, not out of them.
  fireEvent.keyDown(document.body, { key: 'Escape' });
  expect(field('邮件里的 6 位数字').value).toBe('123456');
  press('继续');
  giveConsents();
  press('创建账号');

  await screen.findByText('验证码已过期，请重新获取。');
  // The refusal came at the consents, yet the screen is back at the step with the code field, now
  // empty.
  expect(field('邮件里的 6 位数字').value).toBe('');
  const consents = { thirdPartyAi: false, adult: true };
  expect(register.mock.calls).toEqual([['xiaoyu@qq.com', ' quiet pond ', '小雨', true, consents, 2001, 4, '123456']]);
});

test('the remembered account comes back, and what is asked of the device never moves a screen in use', async () => {
  await keyValue.set('zounpet.savedEmail', 'xiaoyu@qq.com');
  await keyValue.set('zounpet.savedPassword', 'from an early version');
  // Holds the resolver of the pending answer, so the test decides when the capabilities arrive:
  // after typing has begun.
  let answer: (capabilities: AuthCapabilities) => void = () => {};
  vi.spyOn(api, 'getAuthCapabilities').mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const login = vi.fn().mockResolvedValue(undefined);
  show({ login });
  await waitFor(() => expect(field('手机号、邮箱或用户名').value).toBe('xiaoyu@qq.com'));
  // A password left in the store is removed when the screen starts, not filled in.
  expect(await keyValue.get('zounpet.savedPassword')).toBeNull();

  // Typed before the answer arrives. If the answer then switched to the phone tab, this field
  // would be gone and Enter below would find nothing.
  type('密码', 'quiet pond');
  answer({ phoneSms: { available: true }, email: { available: true } });
  await waitFor(() =>
    expect(screen.getByRole('tab', { name: '手机号' }).getAttribute('aria-disabled')).not.toBe('true'),
  );
  // The choice starts switched on, so one press turns it off; signing in then forgets the saved
  // address and stores 'false'.
  press('保持登录状态');
  fireEvent.keyDown(field('密码'), { key: 'Enter' });
  await waitFor(async () => expect(await keyValue.get('zounpet.savedEmail')).toBeNull());
  expect(await keyValue.get('zounpet.stayLoggedIn')).toBe('false');
  expect(login.mock.calls).toEqual([['xiaoyu@qq.com', 'quiet pond']]);
});

test('a forgotten password is replaced, and fills the form', async () => {
  const requestCode = vi
    .spyOn(api, 'requestEmailCode')
    .mockResolvedValue({ maskedEmail: 'Xi***@qq.com', retryAfterSeconds: 60 });
  const reset = vi.spyOn(api, 'resetPasswordWithEmailCode').mockResolvedValue({ emailVerifiedByThisReset: true });
  show({});
  await screen.findByPlaceholderText('中国大陆手机号');
  chooseTab('密码');
  // A phone number in the account field does not count as an address in the recovery form, hence
  // the complaint below.
  type('手机号、邮箱或用户名', '13812345678');
  press('忘记密码？');
  press('获取验证码');
  expect(screen.getByText('请先填写注册时用的邮箱，再获取验证码。')).toBeTruthy();
  type('注册时用的邮箱', ' XiaoYu@qq.com ');
  press('获取验证码');
  await screen.findByText(/^如果 Xi\*\*\*@qq.com/);
  // The blanks are trimmed, but the capitals stay as typed.
  expect(requestCode.mock.calls).toEqual([['XiaoYu@qq.com', 'reset_password']]);

  type('6 位验证码', '123456');
  type('新密码（至少 8 位）', 'calm water');
  // Differs from the first entry by one extra blank inside, enough for a mismatch. The single
  // reset call below shows that this attempt was not sent.
  type('再次输入新密码', 'calm  water');
  press('用邮箱验证码重置');
  expect(screen.getByText('两次输入的新密码不一致。')).toBeTruthy();
  type('再次输入新密码', 'calm water');
  press('用邮箱验证码重置');

  expect(await screen.findByText(/已经记为已验证/)).toBeTruthy();
  expect(reset.mock.calls).toEqual([['XiaoYu@qq.com', '123456', 'calm water']]);
  expect(field('手机号、邮箱或用户名').value).toBe('XiaoYu@qq.com');
  expect(field('密码').value).toBe('calm water');
});
