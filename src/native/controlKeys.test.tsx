/*
 * Checks the key handler against a checkbox and three radios, by sending key events and reading
 * focus and aria-checked afterwards. The handler listens on the whole document, so the test
 * installs it first and removes it at its end.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { expect, test } from 'vitest';
import { answerControlKeys } from './controlKeys.web';

function Controls() {
  const [agreed, setAgreed] = useState(false);
  const [month, setMonth] = useState(1);
  return (
    <>
      <Pressable role="checkbox" aria-checked={agreed} onPress={() => setAgreed(!agreed)} />
      <View role="radiogroup">
        {[1, 2, 3].map((value) => (
          <Pressable key={value} role="radio" aria-checked={value === month} onPress={() => setMonth(value)} />
        ))}
      </View>
    </>
  );
}

test('space ticks a box, and arrows choose among radios as far as there are any', () => {
  const stop = answerControlKeys();
  render(<Controls />);
  const box = screen.getByRole('checkbox');
  box.focus();
  fireEvent.keyDown(box, { key: ' ' });
  expect(box.getAttribute('aria-checked')).toBe('true');

  const radios = screen.getAllByRole('radio');
  radios[0].focus();
  // Goes to whatever has the focus now, because each handled arrow moves the focus to another
  // radio.
  const press = (key: string) => fireEvent.keyDown(document.activeElement as Element, { key });
  press('ArrowDown');
  press('ArrowRight');
  // The month went from 1 to 2 to 3; this third press finds no radio after the last and changes
  // nothing.
  press('ArrowDown');
  expect(document.activeElement).toBe(radios[2]);
  press('ArrowUp');
  expect(radios.map((radio) => radio.getAttribute('aria-checked'))).toEqual(['false', 'true', 'false']);
  stop();
});
