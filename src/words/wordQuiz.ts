import type { MemoryCard, WordCardPayload } from '@/contracts/flashcards';
import { stableHash } from '@/core/random';
import { containsChinese, wholeWord } from './wordCompletion';

export const WORD_QUIZ_KINDS = ['word_to_meaning', 'meaning_to_word', 'sentence_cloze', 'audio_to_word'] as const;
export type WordQuizKind = (typeof WORD_QUIZ_KINDS)[number];

export type WordQuizQuestion = {
  id: string;
  kind: WordQuizKind;
  prompt: string;
  options: string[];
  correctIndex: number;
  explanation: string;
  /** What is to be heard, in a question that is listened to. */
  speechText: string | null;
};

type WordCard = MemoryCard & { word: WordCardPayload };

const MOST_QUESTIONS = 20;
const WRONG_OPTIONS = 3;

/** A new list in an order that follows from the seed and the items alone. */
export function shuffled<T>(list: readonly T[], seed: string, textOf: (item: T) => string = String): T[] {
  return list
    .map((item, index) => ({ item, rank: stableHash(`${seed}:${index}:${textOf(item)}`) }))
    .sort((a, b) => a.rank - b.rank)
    .map(({ item }) => item);
}

/** What the word means, in Chinese where that is known. */
function primaryMeaning({ word, back }: WordCard): string {
  const meaning = word.meanings.find(({ definition }) => containsChinese(definition)) ?? word.meanings[0];
  return meaning ? [meaning.partOfSpeech, meaning.definition].filter(Boolean).join(' ') : back.trim();
}

/** The right answer among three wrong ones; null where there are not as many. */
function buildOptions(answer: string, pool: readonly string[], seed: string) {
  const correct = answer.trim();
  if (!correct) return null;
  const seen = new Set([correct.toLowerCase()]);
  const wrong: string[] = [];
  for (const text of shuffled(pool, seed)) {
    const key = text.trim().toLowerCase();
    if (!key || seen.has(key)) continue;
    seen.add(key);
    wrong.push(text);
    if (wrong.length === WRONG_OPTIONS) break;
  }
  if (wrong.length < WRONG_OPTIONS) return null;
  const options = shuffled([correct, ...wrong], `${seed}:options`);
  return { options, correctIndex: options.indexOf(correct) };
}

function clozePrompt(card: WordCard): string {
  const { word, examples } = card.word;
  const sentence = examples.find((example) => example.sentence.trim())?.sentence.trim();
  if (!sentence) return `请补全：_____（${primaryMeaning(card)}）`;
  const place = wholeWord(word, 'i');
  return place.test(sentence) ? sentence.replace(place, '_____') : `请补全：_____。${sentence}`;
}

function promptOf(card: WordCard, kind: WordQuizKind): string {
  switch (kind) {
    case 'word_to_meaning':
      return card.word.word.trim();
    case 'meaning_to_word':
      return primaryMeaning(card);
    case 'sentence_cloze':
      return clozePrompt(card);
    case 'audio_to_word':
      return '听读音，选择对应单词';
  }
}

function explanationFor(card: WordCard): string {
  const { word, examples } = card.word;
  const { sentence = '', translation = '' } = examples[0] ?? {};
  return [`${word}：${primaryMeaning(card)}`, sentence, translation].filter(Boolean).join('\n');
}

const isWordCard = (card: MemoryCard): card is WordCard => card.kind === 'word' && !!card.word?.word.trim();

/**
 * A quiz made on the phone: the same cards give the same questions. It asks about the cards with the given ids, or about
 * all of them; wrong options come from all.
 */
export function createWordQuizQuestions(
  cards: readonly MemoryCard[],
  kind: WordQuizKind,
  count = 8,
  cardIds: readonly string[] = [],
): WordQuizQuestion[] {
  const known = cards.filter(isWordCard);
  const asked = cardIds.length > 0 ? known.filter(({ id }) => cardIds.includes(id)) : known;
  const most = Math.min(MOST_QUESTIONS, Math.max(1, Math.floor(count)));
  const answerOf = (card: WordCard) => (kind === 'word_to_meaning' ? primaryMeaning(card) : card.word.word.trim());
  return shuffled(asked, `word-quiz:${kind}`, ({ id }) => id)
    .slice(0, most)
    .flatMap((card) => {
      const others = known.filter((other) => other !== card).map(answerOf);
      const id = `${kind}:${card.id}`;
      const choice = buildOptions(answerOf(card), others, id);
      if (!choice) return [];
      const speechText = kind === 'audio_to_word' ? card.word.word.trim() : null;
      return [{ id, kind, prompt: promptOf(card, kind), ...choice, explanation: explanationFor(card), speechText }];
    });
}
