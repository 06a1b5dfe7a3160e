/*
 * Checks the wait before a new code in two parts: turning the server's seconds into a deadline,
 * and the button that counts down to it. Time is fixed or faked throughout, so exact numbers can
 * be expected.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { CooldownSendButtonInner } from './VerificationCodeButton';
import { verificationCooldownUntil } from './VerificationCodeCooldown';

beforeEach(() => vi.useFakeTimers());

// 59.2 is rounded up to 60 seconds, so from 1000 the deadline is 61000. Values that aren't
// positive finite numbers give 0, the text '60' included.
test.each([
  [60, 60_000],
  [59.2, 60_000],
  [0, null],
  [-5, null],
  [undefined, null],
  ['60', null],
  [Number.POSITIVE_INFINITY, null],
])('the server asks to wait %j seconds', (seconds, wait) => {
  expect(verificationCooldownUntil(seconds, 1_000)).toBe(wait === null ? 0 : 1_000 + wait);
});

test('the button counts down, and is right at once after a while in the background', () => {
  const send = vi.fn();
  const button = (until: number) => (
    <CooldownSendButtonInner
      until={until}
      busy={false}
      onPress={send}
      idleLabel="获取验证码"
      accessibilityIdleLabel="获取短信验证码"
      accessibilityCooldownSuffix="短信验证码"
    />
  );
  const view = render(button(Date.now() + 60_000));
  fireEvent.click(screen.getByRole('button', { name: '60 秒后可重新发送短信验证码' }));
  expect(send).not.toHaveBeenCalled();
  act(() => void vi.advanceTimersByTime(18_000));
  expect(screen.getByText('42s')).toBeTruthy();

  // Time goes on, timers don't.
  vi.setSystemTime(Date.now() + 120_000);
  // The event alone must make the button read the clock again: 138 of its 60 seconds have passed.
  act(() => void document.dispatchEvent(new Event('visibilitychange')));
  fireEvent.click(screen.getByRole('button', { name: '获取短信验证码' }));
  expect(send).toHaveBeenCalledTimes(1);
  expect(vi.getTimerCount()).toBe(0);

  // One millisecond left still shows as a whole second, because of rounding up.
  view.rerender(button(Date.now() + 1));
  expect(screen.getByText('1s')).toBeTruthy();
  act(() => void vi.advanceTimersByTime(1_000));
  expect(screen.getByText('获取验证码')).toBeTruthy();
});
