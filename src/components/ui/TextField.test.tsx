/*
 * Tests the text field in a browser document, above all how it gets along with input methods and
 * with owners that answer late or change the text. `Owner` plays the parent that holds the value.
 * The tests type through DOM events and move a fake clock, then compare the text in the field with
 * the text the owner holds.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { TextField, type TextFieldProps } from './TextField';

beforeEach(() => void vi.useFakeTimers());

/**
 * Not reset in this file, so the counts in the first test rely on no submission before it.
 */
const submitted = vi.fn();
/**
 * The owner's text as of its last render, and its setter, for tests that change the text from
 * outside.
 */
let held = '';
let replace: (text: string) => void;

/** An owner that keeps the text after `lag` milliseconds and may change it on the way. */
function Owner({
  lag = 0,
  keep = (text) => text,
  ...field
}: Partial<TextFieldProps> & { lag?: number; keep?(text: string): string }) {
  const [text, setText] = useState('');
  held = text;
  replace = setText;
  const hear = (next: string) => (lag ? setTimeout(() => setText(keep(next)), lag) : setText(keep(next)));
  return <TextField value={text} onChangeText={hear} onSubmitEditing={submitted} label="昵称" {...field} />;
}

const field = () => screen.getByRole<HTMLInputElement>('textbox', { name: '昵称' });
const type = (value: string) => fireEvent.change(field(), { target: { value } });
/**
 * `act` lets React finish the updates that the timers set off before the next check.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));

test('Enter that confirms a word submits nothing', () => {
  render(<Owner />);
  fireEvent.compositionStart(field());
  type('zhu');
  // Browsers mark a key that the input method takes either by `isComposing` or by the key code
  // 229; each alone must hold the submission back.
  fireEvent.keyDown(field(), { key: 'Enter', isComposing: true });
  fireEvent.keyDown(field(), { key: 'Enter', keyCode: 229 });
  type('珠');
  fireEvent.compositionEnd(field());
  expect(submitted).not.toHaveBeenCalled();
  fireEvent.keyDown(field(), { key: 'Enter', keyCode: 13 });
  expect(submitted).toHaveBeenCalledOnce();
});

test('an owner that lags behind neither breaks the word nor loses text', () => {
  render(<Owner lag={20} />);
  fireEvent.compositionStart(field());
  // With a key every 8 ms and a lag of 20 ms, the answer to “n” arrives when “ni h” already stands
  // in the field, and must not replace it.
  for (const text of ['n', 'ni', 'ni h', 'ni hao']) {
    type(text);
    wait(8);
    expect(field().value).toBe(text);
  }
  wait(500);
  expect([field().value, held]).toEqual(['ni hao', 'ni hao']);
  type('你好');
  fireEvent.compositionEnd(field());
  expect(field().value).toBe('你好');
  wait(500);
  expect([field().value, held]).toEqual(['你好', '你好']);
});

test('the owner has the last word: it may clear, correct and refuse', () => {
  render(<Owner keep={(text) => text.replace(/\D/g, '')} />);
  type('12a');
  expect(field().value).toBe('12');
  // The owner turns “12b” into the “12” it already has, so no new value arrives. The field returns
  // to “12” only when its wait of 100 ms is over.
  type('12b');
  wait(100);
  expect(field().value).toBe('12');
  act(() => replace(''));
  expect(field().value).toBe('');
});

test('the longest length cuts a finished word, never one being composed', () => {
  render(<Owner maxLength={3} />);
  type('珀');
  fireEvent.compositionStart(field());
  type('珀shouhu');
  wait(2000);
  // While composing, the owner gets the text cut to three units, but the field keeps all of it,
  // however long the pause.
  expect([field().value, held]).toEqual(['珀shouhu', '珀sh']);
  type('珀守护者');
  fireEvent.compositionEnd(field());
  wait(100);
  expect([field().value, held]).toEqual(['珀守护', '珀守护']);
});

test('a wrong password can be looked at, and what is wrong is told', () => {
  render(<Owner secureTextEntry error="密码至少 8 位" hint="字母和数字" />);
  // A password input has no textbox role, so `field()` would not find it.
  const input = screen.getByLabelText<HTMLInputElement>('昵称');
  expect(input.type).toBe('password');
  fireEvent.click(screen.getByRole('button', { name: '显示密码' }));
  expect(input.type).toBe('text');
  expect(input.getAttribute('aria-invalid')).toBe('true');
  expect(document.getElementById(input.getAttribute('aria-describedby') ?? '')?.textContent).toBe('密码至少 8 位');
  expect(screen.queryByText('字母和数字')).toBeNull();
});
