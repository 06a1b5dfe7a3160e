import type { WordCardPayload } from '@/contracts/flashcards';
import type { WordbookScope } from '@/contracts/words';
import { readContent } from '../content';

type Word = { id: string; front: string; back: string; hint?: string; payload: WordCardPayload };
export type Wordbook = { id: string; scope: WordbookScope; title: string; entryCount: number; words: readonly Word[] };

/** Common words come first; new ones are learned in this order. */
export const WORDBOOKS: readonly Wordbook[] = ['cet4', 'cet6', 'postgraduate', 'medical'].map((name) => {
  const { wordbook, entries } = readContent<{ wordbook: Omit<Wordbook, 'words'>; entries: Word[] }>(`wordbook-${name}`);
  return { ...wordbook, words: entries };
});

const places = new Map(WORDBOOKS.flatMap((book) => book.words.map((word) => [word.id, { book, word }])));

/** A word by the id of its card. */
export const findWord = (id: string) => places.get(id);
