/*
 * Builds small valid objects for the tests of words, cards, wordbooks, goals, quiz sets and
 * papers. A test names only what it is about. Where a builder takes "more", those fields are
 * spread last and win over the defaults.
 */
import type { MemoryCard, WordCardPayload } from '@/contracts/flashcards';
import type {
  LearningCard,
  LearningQuestionKind,
  LearningQuizSet,
  LearningWordbook,
  WordbookGoal,
} from '@/contracts/words';
import { LEARNING_QUESTION_COUNTS, LEARNING_QUESTION_KINDS } from '@/contracts/words';
import type { LearningMockExamBundle } from './learningMockExam';

/**
 * The default sentence holds the word by itself, so a cloze question can blank it out. The gap is
 * at the second letter.
 */
export const testPayload = (
  word: string,
  definition: string,
  sentence = `She said ${word} twice.`,
): WordCardPayload => ({
  word,
  phonetics: [],
  meanings: [{ partOfSpeech: 'n.', definition }],
  examples: [{ sentence, translation: '' }],
  morphology: [],
  confusions: [],
  mask: { missingIndexes: [1] },
});

/**
 * By default the card was never reviewed, so it counts as new and not as due, though its time is
 * 0. The payload follows the id, not a front or back given in "more".
 */
export const testCard = (id: string, more: Partial<LearningCard> = {}): LearningCard => ({
  id,
  deckId: 'deck-cet4',
  front: id,
  back: `${id}的意思`,
  nextReviewAt: 0,
  reviewCount: 0,
  status: 'learning',
  payload: testPayload(id, `${id}的意思`),
  ...more,
});

export const testWordCard = (word: string, definition = `${word}的意思`, sentence?: string): MemoryCard => ({
  id: word,
  deckId: 'deck-cet4',
  kind: 'word',
  front: word,
  back: definition,
  nextReviewAt: 0,
  word: testPayload(word, definition, sentence),
});

/**
 * It has neither a deck id nor progress, so its counts are zero until a test adds one of them.
 */
export const testWordbook = (id: string, more: Partial<LearningWordbook> = {}): LearningWordbook => ({
  id,
  scope: 'cet4',
  title: `${id}词书`,
  entryCount: 320,
  enrolled: true,
  ...more,
});

export const testGoal = (more: Partial<WordbookGoal> = {}): WordbookGoal => ({
  targetKind: 'cet4',
  customLabel: null,
  pace: 'daily_words',
  dailyNewWords: 20,
  targetDate: null,
  wordbookId: null,
  version: 1,
  ...more,
});

/**
 * Only a single_choice set has no passage: spreading false adds no field.
 */
export const testQuizSet = (kind: LearningQuestionKind, count = LEARNING_QUESTION_COUNTS[kind]): LearningQuizSet => ({
  id: `set-${kind}`,
  kind,
  ...(kind !== 'single_choice' && { passage: `The passage for ${kind}.` }),
  items: Array.from({ length: count }, (_, at) => ({
    id: `q${at + 1}`,
    prompt: `${kind} question ${at + 1}`,
    options: ['first', 'second', 'third', 'fourth'],
    explanation: `why ${at + 1}`,
  })),
});

/**
 * One section for each kind, in the order given.
 */
export const testPaper = (
  kinds: readonly LearningQuestionKind[] = LEARNING_QUESTION_KINDS,
): LearningMockExamBundle => ({
  id: 'english_cet4_mjuohs00',
  title: '大学英语四级模拟考',
  scope: 'cet4',
  topic: '综合英语',
  durationMinutes: 25,
  sections: kinds.map((kind) => ({ kind, set: testQuizSet(kind), source: 'cache' })),
});
