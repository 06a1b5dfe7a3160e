/*
 * Checks the quizzes made from word cards: four different options, a stable order, and prompts
 * that hide the answer. The cards use their word as id, so a question's id leads back to the word
 * it asks for.
 */
import { expect, it } from 'vitest';
import { resolveEnglishTopic } from './englishTopics';
import { testWordCard } from './testWords';
import { createWordQuizQuestions, WORD_QUIZ_KINDS } from './wordQuiz';

const cards = ['apple', 'bridge', 'candle', 'desert', 'engine', 'forest'].map((word) => testWordCard(word));
const answers = (questions: ReturnType<typeof createWordQuizQuestions>) =>
  questions.map(({ options, correctIndex }) => options[correctIndex]);

it.each(WORD_QUIZ_KINDS)('asks %s with one right answer among four', (kind) => {
  // The default count is 8, but six cards give no more than six questions.
  const questions = createWordQuizQuestions(cards, kind);
  expect(questions).toHaveLength(6);
  expect(createWordQuizQuestions(cards, kind)).toEqual(questions);
  for (const { id, options, correctIndex, speechText } of questions) {
    // The id is the kind, a colon and the card's id.
    const word = id.split(':')[1];
    expect(new Set(options).size).toBe(4);
    expect(options[correctIndex]).toBe(kind === 'word_to_meaning' ? `n. ${word}的意思` : word);
    expect(speechText).toBe(kind === 'audio_to_word' ? word : null);
  }
});

it('asks about the given words only, and takes wrong answers from all', () => {
  // An id without a card is passed over. The one question still gets its wrong options from the
  // other five cards.
  const questions = createWordQuizQuestions(cards, 'meaning_to_word', 8, ['bridge', 'gone']);
  expect(answers(questions)).toEqual(['bridge']);
  // Counts below 1 are raised to 1, and 2.9 is rounded down to 2.
  expect([0, -3, 2.9].map((count) => createWordQuizQuestions(cards, 'meaning_to_word', count).length)).toEqual([
    1, 1, 2,
  ]);
});

it('makes no question that has too few different answers', () => {
  // The first two meanings are equal once trimmed, which leaves two wrong answers where three are
  // needed.
  const alike = [testWordCard('a', '水'), testWordCard('b', '水 '), testWordCard('c', '火'), testWordCard('d', '土')];
  expect(createWordQuizQuestions(alike, 'word_to_meaning')).toEqual([]);
  // The blank word is no word card, so just three words remain.
  expect(createWordQuizQuestions([...cards.slice(0, 3), testWordCard(' ')], 'meaning_to_word')).toEqual([]);
});

// Only the first match is blanked, in either case, and a hyphen ends a word. "Running" doesn't
// contain "run" as a word, and there is no word boundary after a final plus sign, so those
// sentences are kept whole behind a blank. A blank sentence gives way to the meaning.
it.each([
  ['ran', 'He ran RUN-ning, then ran.', 'He _____ RUN-ning, then ran.'],
  ['run', 'He ran RUN-ning.', 'He ran _____-ning.'],
  ['run', 'Running late.', '请补全：_____。Running late.'],
  ['C++', 'She wrote C++', '请补全：_____。She wrote C++'],
  ['run', ' ', '请补全：_____（n. 跑）'],
])('leaves out %s in "%s"', (word, sentence, prompt) => {
  // Asking by id makes this card the only one that can be chosen, and the others supply the wrong
  // options.
  const asked = testWordCard(word, '跑', sentence);
  expect(createWordQuizQuestions([asked, ...cards], 'sentence_cloze', 1, [word])[0].prompt).toBe(prompt);
});

it('offers each exam topics of its own', () => {
  expect(resolveEnglishTopic('medical_english', '校园生活')).toBe('综合英语');
  expect(resolveEnglishTopic('cet4', '日常交流')).toBe('日常交流');
});
