/*
 * Renders the kit's controls and presses them as a user would, finding each by its accessible role
 * and name. Most tests pass a fixed value and a mock callback, so they see what a control asks of
 * its owner and what it shows while the owner has not answered. The toast test runs on fake timers
 * instead, because there time itself is what changes the screen.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { AppHeader } from './AppHeader';
import { ChipRow } from './ChipRow';
import { NavRow } from './NavRow';
import { StepperRow } from './StepperRow';
import { SwitchRow } from './SwitchRow';
import { Tabs } from './Tabs';
import { useToast } from './useToast';

test('tabs and chips tell which one is chosen, and what cannot be had is not', () => {
  const onChoose = vi.fn();
  const choices = [
    { value: 'phone', label: '手机号' },
    { value: 'email', label: '邮箱', available: false },
    { value: 'password', label: '密码' },
  ];
  render(
    <>
      <Tabs choices={choices} chosen="phone" onChoose={onChoose} />
      <ChipRow label="方式" choices={choices} chosen="password" onChoose={onChoose} />
    </>,
  );
  expect(screen.getByRole('tab', { selected: true }).textContent).toBe('手机号');
  // A choice with `available: false` must swallow the press: only the two other presses may show
  // up in the calls below.
  fireEvent.click(screen.getByRole('tab', { name: '邮箱' }));
  fireEvent.click(screen.getByRole('tab', { name: '密码' }));
  expect(screen.getByRole('radio', { checked: true }).textContent).toBe('密码');
  fireEvent.click(screen.getByRole('radio', { name: '手机号' }));
  expect(onChoose.mock.calls).toEqual([['password'], ['phone']]);
});

test('a switch asks for the other state and shows the old one until its owner agrees', () => {
  const onValueChange = vi.fn();
  render(<SwitchRow title="智能服务授权" value={false} onValueChange={onValueChange} />);
  const control = screen.getByRole('switch', { name: '智能服务授权' });
  fireEvent.click(control);
  expect(onValueChange.mock.calls).toEqual([[true]]);
  expect(control.getAttribute('aria-checked')).toBe('false');
});

test('a stepper stops at its ends', () => {
  const onStep = vi.fn();
  // With `atLeast` set the value is at its lower end, so the press on less asks for nothing and
  // only the `1` of the other press arrives.
  render(<StepperRow title="每天最多" value="3 次" atLeast onStep={onStep} />);
  fireEvent.click(screen.getByRole('button', { name: '减少每天最多' }));
  fireEvent.click(screen.getByRole('button', { name: '增加每天最多' }));
  expect(onStep.mock.calls).toEqual([[1]]);
});

/** Says what its buttons are named. */
function Speaker() {
  // The buttons carry their words as a label and not as text, so `queryByText` can only find the
  // toast.
  const { showToast, toast } = useToast();
  return (
    <>
      {['第一句', '第二句'].map((text) => (
        <button key={text} type="button" aria-label={text} onClick={() => showToast(text)} />
      ))}
      {toast}
    </>
  );
}

test('a toast goes by itself, and the next one has its whole time', () => {
  vi.useFakeTimers();
  render(<Speaker />);
  fireEvent.click(screen.getByLabelText('第一句'));
  act(() => vi.advanceTimersByTime(2000));
  fireEvent.click(screen.getByLabelText('第二句'));
  act(() => vi.advanceTimersByTime(2000));
  expect([screen.queryByText('第一句'), screen.queryByText('第二句')?.textContent]).toEqual([null, '第二句']);
  // The second toast came at 2000 and is now 2400 old. At 4000 it still stood; a timer left over
  // from the first toast would have taken it away by then.
  act(() => vi.advanceTimersByTime(400));
  expect(screen.queryByText('第二句')).toBeNull();
});

test('two quick taps go back once, and two that are meant go back twice', () => {
  const onBack = vi.fn();
  render(<AppHeader title="设置" onBack={onBack} />);
  // `detail` is the browser's count of clicks in quick succession: 2 marks the second half of a
  // double tap, 1 a tap that starts anew.
  const tap = (detail: number) => fireEvent.click(screen.getByRole('button', { name: '返回' }), { detail });
  tap(1);
  tap(2);
  expect(onBack).toHaveBeenCalledTimes(1);
  tap(1);
  expect(onBack).toHaveBeenCalledTimes(2);
});

test('a row is known by its title, and its subtitle can be heard too', () => {
  render(
    <>
      <NavRow title="APP 备案" subtitle="备案号待公布" onPress={vi.fn()} />
      <SwitchRow title="桌面图标" subtitle="跟随装扮" value onValueChange={vi.fn()} />
    </>,
  );
  // `getByRole` throws when nothing fits, so these bare calls are the assertions. A subtitle that
  // ran into the name would fail them.
  screen.getByRole('button', { name: 'APP 备案', description: '备案号待公布' });
  screen.getByRole('switch', { name: '桌面图标', description: '跟随装扮' });
});
