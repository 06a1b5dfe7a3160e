/*
 * Runs the exercise of typing a word's missing letters, and makes the hint that goes with it. A
 * state is created from the word's mask, each typed or removed letter gives a new state, and the
 * cells, the completed word and the verdict are derived from word and state together. Both must
 * therefore belong to the same word, as the state holds only letters and no positions. The hint is
 * independent of the state.
 */
import type { WordCardPayload } from '@/contracts/flashcards';

/** The letters typed so far, one place for each that is missing. All before the cursor are filled, none after it. */
export type WordCompletionState = { letters: readonly string[]; cursor: number };

/**
 * One Chinese character is enough, also amid Latin text.
 */
export const containsChinese = (text: string) => /[\u3400-\u4dbf\u4e00-\u9fff\uf900-\ufaff]/u.test(text);

/**
 * Drops duplicates, fractions and places outside the word: for Apple, [3, 1, 1, -1, 2.5, 10]
 * becomes [1, 3]. The order is what ties the first typed letter to the leftmost gap.
 */
export const sanitizeMissingIndexes = (word: string, indexes: readonly number[]): number[] =>
  [...new Set(indexes)]
    .filter((index) => Number.isInteger(index) && index >= 0 && index < word.length)
    .sort((a, b) => a - b);

/**
 * The state and the cells both get their gaps here, so letter n of the state belongs to gap n.
 */
const missingIn = ({ word, mask }: WordCardPayload) => sanitizeMissingIndexes(word, mask.missingIndexes);

export const createWordCompletionState = (word: WordCardPayload): WordCompletionState => ({
  letters: missingIn(word).map(() => ''),
  cursor: 0,
});

const replaced = (letters: readonly string[], place: number, letter: string) =>
  letters.map((held, index) => (index === place ? letter : held));

export function appendWordCompletionLetter(state: WordCompletionState, letter: string): WordCompletionState {
  const { letters, cursor } = state;
  // Anything but a single letter from a to z is refused, and so is a letter when all gaps are
  // filled. The same object comes back then, which tells a caller that nothing changed.
  if (!/^[a-z]$/i.test(letter) || cursor >= letters.length) return state;
  return { letters: replaced(letters, cursor, letter.toLowerCase()), cursor: cursor + 1 };
}

export function removeWordCompletionLetter(state: WordCompletionState): WordCompletionState {
  const { letters, cursor } = state;
  return cursor === 0 ? state : { letters: replaced(letters, cursor - 1, ''), cursor: cursor - 1 };
}

/**
 * The key has the index in it because letters repeat, as the p in Apple. With all gaps filled the
 * cursor is past the last one and no cell is active.
 */
export type MaskedWordCell = { key: string; text: string; missing: boolean; active: boolean };

/** What stands at each place of the word: its own letter, a typed one, or none yet. */
export function maskedWordCells(word: WordCardPayload, { letters, cursor }: WordCompletionState): MaskedWordCell[] {
  const missing = missingIn(word);
  return [...word.word].map((character, index) => {
    const place = missing.indexOf(index);
    return {
      key: `${index}-${character}`,
      text: place < 0 ? character : letters[place] || ' ',
      missing: place >= 0,
      active: place >= 0 && place === cursor,
    };
  });
}

/**
 * A gap not yet filled adds nothing, so the result is shorter than the word: Apple without its
 * letters 1 and 3 gives "Ape".
 */
export function reconstructCompletedWord(word: WordCardPayload, { letters }: WordCompletionState): string {
  const missing = missingIn(word);
  return [...word.word]
    .map((character, index) => (missing.includes(index) ? (letters[missing.indexOf(index)] ?? '') : character))
    .join('');
}

/**
 * A word without gaps would rebuild to itself and pass as correct, hence the check that there are
 * letters at all.
 */
export const isWordCompletionCorrect = (word: WordCardPayload, state: WordCompletionState) =>
  state.letters.length > 0 &&
  state.letters.every(Boolean) &&
  reconstructCompletedWord(word, state).toLowerCase() === word.word.toLowerCase();

/** Finds the word where it stands by itself in a text. */
export const wholeWord = (word: string, flags: string) =>
  new RegExp(`\\b${word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')}\\b`, flags);

export type WordMeaningPromptDescriptor = { text: string; chinese: boolean };

/** What the word means, in Chinese where that is known, without giving the word itself away. */
export function wordMeaningPromptDescriptor(
  { word, meanings }: WordCardPayload,
  max = 56,
): WordMeaningPromptDescriptor | null {
  const itself = word.trim() ? wholeWord(word.trim(), 'giu') : null;
  const lines = (chosen: WordCardPayload['meanings']) =>
    chosen
      .map(({ partOfSpeech, definition }) => {
        const shown = definition.trim();
        return `${partOfSpeech.trim()} ${itself ? shown.replace(itself, '____') : shown}`.trim();
      })
      .filter(Boolean);
  // Chinese meanings push out the others, even when they are listed later.
  const inChinese = lines(meanings.filter(({ definition }) => containsChinese(definition)));
  const chinese = inChinese.length > 0;
  // Blank definitions go first, or a lone "n." would pass for a meaning. Two meanings at most are
  // joined.
  const text = (chinese ? inChinese : lines(meanings.filter(({ definition }) => definition.trim())))
    .slice(0, 2)
    .join('；');
  if (!text) return null;
  // Spreading splits by code point, so the cut can't halve a surrogate pair. The ellipsis takes
  // one of the places.
  const characters = [...text];
  return { text: characters.length > max ? `${characters.slice(0, Math.max(1, max - 1)).join('')}…` : text, chinese };
}

export const conciseWordMeaningPrompt = (word: WordCardPayload, max = 56) =>
  wordMeaningPromptDescriptor(word, max)?.text ?? null;
