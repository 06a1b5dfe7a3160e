/*
 * Checks the gate that asks an account for a proven email or phone number, together with the hook
 * that decides whether it blocks. Root shows the gate or the word home, so letting the user
 * through is visible as text. Server calls are spied on through api, session actions are mocks,
 * and Server stands in for the provider that reports a server's return.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { api } from '@/api';
import { ApiError, NetworkError } from '@/api/errors';
import { ServerAvailabilityContext, type ServerAvailabilityExperience } from '@/components/serverAvailability';
import { lin, renderInSession } from '../testScreen';
import { MissingEmailGate } from './MissingEmailGate';
import { useMissingEmailGate } from './useMissingEmailGate';

function Root() {
  return useMissingEmailGate().blocked ? <MissingEmailGate /> : 'home';
}

/**
 * Filled in when Server renders, so a test may call it only after that. It moves the sequence from
 * 0 to 1, which is the signal that the server is back.
 */
let recover = () => {};
function Server() {
  const [recoverySequence, setRecoverySequence] = useState(0);
  recover = () => setRecoverySequence(1);
  return (
    <ServerAvailabilityContext value={{ recoverySequence } as ServerAvailabilityExperience}>
      <Root />
    </ServerAvailabilityContext>
  );
}

const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
const type = (placeholder: string, text: string) =>
  fireEvent.change(screen.getByPlaceholderText(placeholder), { target: { value: text } });

// Without SMS the gate opens on email. The phone tests replace this answer before they render.
beforeEach(() => {
  vi.spyOn(api, 'getAuthCapabilities').mockResolvedValue({
    phoneSms: { available: false },
    email: { available: true, supportsBindMissingEmail: true, domainCorrections: { 'qq.con': 'qq.com' } },
  });
});

test('an account gets an address; a code that was taken is not asked for again when the network fails after it', async () => {
  const requestCode = vi
    .spyOn(api, 'requestEmailCode')
    .mockResolvedValue({ maskedEmail: 'l***@qq.com', retryAfterSeconds: 60 });
  const bind = vi.spyOn(api, 'bindAccountEmail').mockResolvedValue({ email: 'lin@qq.com' });
  // The first refresh fails after the address was bound; the second puts the address into the
  // session. It may use view, declared further down, because it runs only once a button was
  // pressed.
  const refreshSession = vi
    .fn()
    .mockRejectedValueOnce(new NetworkError('网络断开了，请重试。'))
    .mockImplementation(async () => view.change({ user: { ...lin, email: 'lin@qq.com', emailVerified: true } }));
  const view = renderInSession(<Root />, { refreshSession });

  await screen.findByText('邮箱地址');
  type('xiaoyu@qq.com', 'lin@qq.con');
  press('获取验证码');
  await screen.findByText('60s');
  // Another address ends the wait of the first one: the next request goes out although 60 seconds
  // have not passed.
  press('改成 lin@qq.com');
  press('获取验证码');
  await screen.findByText('60s');

  // Five digits are refused without a call to bind.
  type('6 位数字', '12345');
  press('验证邮箱并继续');
  expect(await screen.findByText('请填写邮件里的 6 位验证码。')).toBeTruthy();
  type('6 位数字', '123456');
  press('验证邮箱并继续');
  expect(await screen.findByText('网络断开了，请重试。')).toBeTruthy();
  // Waits until the button is no longer busy, since a press during the failed attempt would not
  // count.
  fireEvent.click(await screen.findByRole('button', { name: '验证邮箱并继续', busy: false }));

  // The good news is read before the gate goes.
  expect(await screen.findByText('已经留好啦')).toBeTruthy();
  // Two submissions but one bind: the second goes straight on to the refresh, because a used code
  // could not be taken again.
  expect(bind.mock.calls).toEqual([['token', 'lin@qq.com', '123456']]);
  expect(requestCode.mock.calls.map(([email]) => email)).toEqual(['lin@qq.con', 'lin@qq.com']);
  press('知道了');
  await waitFor(() => expect(screen.getByText('home')).toBeTruthy());
});

test('a number is taken as it was pasted; a refusal says when to try again, and another number starts afresh', async () => {
  vi.spyOn(api, 'getAuthCapabilities').mockResolvedValue({ phoneSms: { available: true } });
  // The 42 seconds in the details of the refusal start the same countdown that a successful
  // request starts with 60.
  const requestPhoneBindCode = vi
    .fn()
    .mockRejectedValueOnce(new ApiError(429, '请 42 秒后再试。', undefined, { retryAfterSeconds: 42 }))
    .mockResolvedValue({ maskedPhone: '139****8000', retryAfterSeconds: 60 });
  renderInSession(<Root />, { requestPhoneBindCode });
  await screen.findByRole('button', { name: '验证手机号并继续' });
  type('中国大陆手机号', '+86 137 0013 8000');
  press('获取验证码');
  expect(await screen.findByText('42s')).toBeTruthy();
  type('6 位数字', '123456');
  // Changing the number empties the code and ends the 42 seconds, so a request for the new number
  // is possible at once.
  type('中国大陆手机号', '13900138000');
  expect(screen.getByPlaceholderText('6 位数字')).toHaveProperty('value', '');
  press('获取验证码');
  expect(await screen.findByText('60s')).toBeTruthy();
  expect(requestPhoneBindCode.mock.calls).toEqual([['13700138000'], ['13900138000']]);
});

test('the ways to prove a contact are asked for again once the server is back', async () => {
  // The first question fails and leaves no way open. Only the changed sequence brings the second,
  // successful one.
  vi.spyOn(api, 'getAuthCapabilities')
    .mockRejectedValueOnce(new NetworkError())
    .mockResolvedValue({ phoneSms: { available: true } });
  renderInSession(<Server />);
  await screen.findByText(/^这条验证通道暂时不可用/u);
  act(recover);
  await screen.findByRole('button', { name: '验证手机号并继续' });
});
