/*
 * Plays through filling the gaps of a word and checks the hints to its meaning. The state is
 * passed from call to call, and comparing with toBe shows that a refused key gives back the very
 * same object.
 */
import { expect, it } from 'vitest';
import type { WordCardPayload } from '@/contracts/flashcards';
import {
  createWordCompletionState,
  isWordCompletionCorrect,
  maskedWordCells,
  removeWordCompletionLetter,
  sanitizeMissingIndexes,
  appendWordCompletionLetter as type,
  wordMeaningPromptDescriptor,
} from './wordCompletion';

/**
 * Of these indexes only 1 and 3 are usable in the five letters of Apple: the first p and the l.
 */
const card = (more: Partial<WordCardPayload> = {}): WordCardPayload => ({
  word: 'Apple',
  phonetics: [],
  meanings: [],
  examples: [],
  morphology: [],
  confusions: [],
  mask: { missingIndexes: [3, 1, 1, -1, 2.5, 10] },
  ...more,
});

it('fills the missing letters in, one after the other', () => {
  const word = card();
  expect(sanitizeMissingIndexes(word.word, word.mask.missingIndexes)).toEqual([1, 3]);
  const empty = createWordCompletionState(word);
  expect(removeWordCompletionLetter(empty)).toBe(empty);
  expect(type(empty, '1')).toBe(empty);
  const half = type(empty, 'P');
  // The typed P shows in lower case, and the underscore marks the gap that comes next.
  expect(maskedWordCells(word, half).map(({ text, active }) => (active ? '_' : text))).toEqual([
    'A',
    'p',
    'p',
    '_',
    'e',
  ]);
  expect(isWordCompletionCorrect(word, half)).toBe(false);
  const full = type(half, 'L');
  expect(type(full, 'X')).toBe(full);
  expect(isWordCompletionCorrect(word, full)).toBe(true);
  // Taking back the l and typing X gives "Appxe".
  expect(isWordCompletionCorrect(word, type(removeWordCompletionLetter(full), 'X'))).toBe(false);
});

it('a word without a gap can only be looked at', () => {
  // Index 99 is outside the word, so no gap remains and there is nothing to get right.
  const word = card({ mask: { missingIndexes: [99] } });
  expect(isWordCompletionCorrect(word, createWordCompletionState(word))).toBe(false);
});

it('hints at the meaning, in Chinese where it can, and never with the word', () => {
  const meaning = (...definitions: string[]) =>
    wordMeaningPromptDescriptor(
      card({ meanings: definitions.map((definition) => ({ partOfSpeech: 'n.', definition })) }),
    );
  expect(meaning('an apple a day', '苹果')).toEqual({ text: 'n. 苹果', chinese: true });
  // The word is blanked in either case, but not inside pineapple, where no word boundary comes
  // before it.
  expect(meaning('a round fruit', 'an Apple tree, not pineapple')?.text).toBe(
    'n. a round fruit；n. an ____ tree, not pineapple',
  );
  expect(meaning(' ')).toBeNull();
  // "n. " and 60 characters make 63, so 55 are kept and the ellipsis is the 56th.
  expect([...(meaning('果'.repeat(60))?.text ?? '')]).toHaveLength(56);
  // The plus signs must be escaped, or building the pattern would throw.
  expect(
    wordMeaningPromptDescriptor(card({ word: 'c++', meanings: [{ partOfSpeech: '', definition: 'a (b' }] }))?.text,
  ).toBe('a (b');
});
