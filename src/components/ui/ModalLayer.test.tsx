/*
 * Checks how stacked layers close and where the focus goes, in a DOM with real focus and `inert`
 * attributes. `Opener` and `TwoSteps` hold the open state, `press` and `pressEscape` act as the
 * user, and the assertions read `document.activeElement` and the dialogs present.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { Pressable, Text, TextInput } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ModalLayer } from './ModalLayer';

/**
 * Children are drawn inside the layer, so one `Opener` within another gives a stack of two.
 */
function Opener({ name, field, children }: { name: string; field?: boolean; children?: ReactNode }) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <Pressable accessibilityRole="button" onPress={() => setOpen(true)}>
        <Text>{`打开${name}`}</Text>
      </Pressable>
      <ModalLayer visible={open} onRequestClose={() => setOpen(false)} label={name} backdropLabel={`关闭${name}`}>
        {field ? <TextInput autoFocus accessibilityLabel={`${name}输入`} /> : null}
        {children}
      </ModalLayer>
    </>
  );
}

const button = (name: string) => screen.getByRole('button', { name });

/**
 * `fireEvent.click` does not move the focus as a real click can, and the layer must find the
 * opener focused to return there.
 */
function press(name: string) {
  button(name).focus();
  fireEvent.click(button(name));
}

// Only `Date` is faked: the clock stands still between two presses until a test moves it, while
// timers run as usual.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

const pressEscape = (init?: KeyboardEventInit) =>
  fireEvent.keyDown(document.activeElement ?? document.body, { key: 'Escape', ...init });

test('Escape closes only the top layer, and the focus goes back the way it came', () => {
  const { container } = render(
    <Opener name="甲">
      <Opener name="乙" field />
    </Opener>,
  );
  press('打开甲');
  expect(document.activeElement).toBe(screen.getByRole('dialog', { name: '甲' }));
  expect(container.hasAttribute('inert')).toBe(true);

  press('打开乙');
  expect(document.activeElement).toBe(screen.getByRole('textbox'));
  // The second dialog is nested in React but drawn through a portal into the body, so making the
  // first inert does not reach it.
  expect(screen.getByRole('dialog', { name: '甲' }).hasAttribute('inert')).toBe(true);

  // This Escape belongs to the input method and must leave both layers open.
  pressEscape({ isComposing: true });
  expect(screen.getAllByRole('dialog')).toHaveLength(2);
  pressEscape();
  expect(screen.getAllByRole('dialog')).toHaveLength(1);
  expect(document.activeElement).toBe(button('打开乙'));

  // Without this step the press on the backdrop would count as the second of two quick taps, which
  // the next test shows being ignored.
  vi.setSystemTime(Date.now() + 1000);
  fireEvent.click(button('关闭甲'));
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(document.activeElement).toBe(button('打开甲'));
  expect(container.hasAttribute('inert')).toBe(false);
});

test('the second of two quick taps does not close what the first has opened', () => {
  render(<Opener name="甲" />);
  press('打开甲');
  fireEvent.click(button('关闭甲'));
  expect(screen.queryByRole('dialog')).not.toBeNull();
});

/**
 * One update closes the first layer and opens the second. The button focused at that moment goes
 * away with the first layer, so the way back must skip it and reach the one on the page.
 */
function TwoSteps() {
  const [step, setStep] = useState(0);
  return (
    <>
      <ModalLayer visible={step === 2} onRequestClose={() => setStep(0)}>
        <Text>第二步</Text>
      </ModalLayer>
      <Pressable accessibilityRole="button" aria-label="开始" onPress={() => setStep(1)} />
      <ModalLayer visible={step === 1} onRequestClose={() => {}}>
        <Pressable accessibilityRole="button" aria-label="下一步" onPress={() => setStep(2)} />
      </ModalLayer>
    </>
  );
}

test('a layer that takes the place of another returns the focus to what opened the first', () => {
  render(<TwoSteps />);
  press('开始');
  press('下一步');
  expect(screen.getByRole('dialog').textContent).toBe('第二步');
  pressEscape();
  expect(document.activeElement).toBe(button('开始'));
});

test('a layer that opens again while it is leaving can still be closed', () => {
  const layer = (visible: boolean) => (
    <ModalLayer visible={visible} onRequestClose={() => {}} label="公告">
      <Pressable accessibilityRole="button" aria-label="知道了" />
    </ModalLayer>
  );
  // The stub's `onfinish` is never called, so a leaving layer stays mounted instead of going at
  // once.
  const animate = vi.fn(() => ({}));
  Object.assign(Element.prototype, { animate });
  const { rerender } = render(layer(true));
  button('知道了').focus();
  // It ends on its way out after being reopened; `hidden: true` is needed below because such a
  // layer is `aria-hidden`.
  for (const visible of [false, true, false]) rerender(layer(visible));
  expect(screen.getByRole('dialog', { hidden: true }).contains(document.activeElement)).toBe(false);
  Reflect.deleteProperty(Element.prototype, 'animate');
});
