/*
 * Tests a round of flashcards through the screen, with a mocked save function, and three of its
 * helpers directly. The screen tests press buttons by their accessible names and wait for texts,
 * so a changed label breaks them too. They cover saving and retrying a grade, the final count and
 * the spelling of a word; the others cover swipes, request ids and speech.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import type { MemoryCard } from '@/contracts/flashcards';
import { renderScreen } from '@/screens/testScreen';
import { cardSpeechSegments } from './cardSpeech';
import { FlashcardSession } from './FlashcardSession';
import { swipedAssessment } from './useCardMotion';
import { createFlashcardClientRequestId } from './useFlashcardRound';

/**
 * A plain memory card whose texts derive from its id, so that 甲 and 乙 can be told apart on screen.
 */
const card = (id: string, more: Partial<MemoryCard> = {}): MemoryCard => ({
  id,
  deckId: 'deck',
  kind: 'memory',
  front: `${id}的问题`,
  back: `${id}的答案`,
  nextReviewAt: 0,
  ...more,
});
const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }));
const seen = (text: string) => screen.findByText(text);

/**
 * Renders a session and returns its save function, so that a test can look at the calls.
 */
function open(cards: readonly MemoryCard[], onAssess = vi.fn().mockResolvedValue({})) {
  renderScreen(() => (
    <FlashcardSession title="今天的卡片" cards={cards} loading={false} onAssess={onAssess} onExit={() => undefined} />
  ));
  return onAssess;
}

it('saves one grade for two presses, sends a lost one again under its id, and counts what was said', async () => {
  const onAssess = open(
    [card('甲'), card('乙')],
    vi.fn().mockRejectedValueOnce(new Error()).mockResolvedValue({ queuedOffline: true }),
  );
  await press('想好了，看答案');
  await seen('甲的答案');
  await press('有点模糊 · 2天后');
  await seen('这次自评还没保存');
  await press('知道了');
  // The failed save leaves the card open for another grade. Two clicks in a row then stand for a
  // hasty double press.
  const again = await screen.findByRole('button', { name: '有点模糊 · 2天后' });
  fireEvent.click(again);
  fireEvent.click(again);
  await seen('已保存在本机，联网后自动同步');
  await seen('乙的问题');
  // One failed call and one that saved: the second click of the pair adds none. Equal arguments
  // show that the retry carries the same request id.
  expect(onAssess).toHaveBeenCalledTimes(2);
  const [first, second] = onAssess.mock.calls;
  expect(second).toEqual(first);

  await press('想好了，看答案');
  await press('记住了 · 拉长间隔');
  await seen('这一轮结束');
  expect(screen.getByText(/记住 1 · 模糊 1 · 忘记 0/u).textContent).toContain('2 条自评待联网同步');
});

it('turns a word over once its letters are right', async () => {
  // Indexes 1 and 3 of Heart hide the letters e and r.
  const word = {
    word: 'Heart',
    phonetics: ['/hɑːt/'],
    meanings: [{ partOfSpeech: 'n.', definition: '心脏' }],
    examples: [],
    morphology: [],
    confusions: ['hurt'],
    mask: { missingIndexes: [1, 3] },
  };
  open([card('heart', { kind: 'word', word })]);
  await seen('n. 心脏');
  // With E alone one gap is left, so the check fails and the card stays on its question. Adding R
  // completes the word, and the capital keys match its small letters.
  await press('字母 E');
  await press('检查补全');
  await seen('还差一点，再看看缺失的位置。');
  await press('字母 R');
  await press('检查补全');
  await seen('易混辨析');
  await waitFor(() => expect(screen.queryByText('补全单词')).toBeNull());
});

it.each([
  [90, -20, 'remembered'],
  [-90, -20, 'forgotten'],
  [30, -100, 'fuzzy'],
  [-100, -90, 'forgotten'],
  [50, -50, null],
])('a swipe by %i and %i says %s', (dx, dy, assessment) => {
  expect(swipedAssessment(dx, dy)).toBe(assessment);
});

it('names each grade after its card', () => {
  expect(createFlashcardClientRequestId('ab:c/d')).toMatch(/^fc_abcd_[a-z0-9]+_[a-z0-9]+$/);
  // Nothing of ':/' is left in the id, so 'card' takes its place.
  expect(createFlashcardClientRequestId(':/')).toMatch(/^fc_card_/);
});

it('reads each text of a word in its own language', () => {
  const example = (sentence: string, translation: string) => ({ sentence, translation });
  const segments = cardSpeechSegments(
    card('heart', {
      kind: 'word',
      word: {
        word: 'heart',
        phonetics: [],
        meanings: [
          { partOfSpeech: 'n.', definition: '心脏' },
          { partOfSpeech: 'n.', definition: 'an organ' },
        ],
        examples: [example('It beats.', '它在跳。'), example('Take heart.', ''), example('Third.', '第三句')],
        morphology: [],
        confusions: [],
        mask: { missingIndexes: [] },
      },
    }),
  );
  // The part of speech is not spoken, a definition written in English is read in English, an empty
  // translation adds nothing and the third example is left out.
  expect(segments.map(({ text, language }) => `${language} ${text}`)).toEqual([
    'en-US heart',
    'zh-CN 心脏',
    'en-US an organ',
    'en-US It beats.',
    'zh-CN 它在跳。',
    'en-US Take heart.',
  ]);
});
