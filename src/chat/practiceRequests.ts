import type { ChatMessage, PracticeAnswerState } from '@/contracts/chat';

/* Tells a wish for questions, and an answer meant for a card, from ordinary talk. */

const packed = (text: string) => text.normalize('NFKC').replace(/\s/gu, '');

const REQUEST =
  /^(?:请|麻烦)?(?:珀珀)?[,:，：]*(?:帮我|给我|替我|让我)?(?:再|继续)?(?:出|生成|来|抽|考我|考考我).{0,48}(?:题|quiz)/iu;

/** "再出两道题" is one, "这道题怎么做" is none. */
export const isExplicitPracticeRequest = (text: string): boolean => REQUEST.test(packed(text));

export function requestedPracticeCount(text: string): 1 | 2 | 3 {
  const asked = packed(text);
  if (/[三3][道个]?(?:练习)?题/u.test(asked)) return 3;
  return /[两二2几][道个]?(?:练习)?题/u.test(asked) ? 2 : 1;
}

const OPTION = /^我?(?:选择?|答案是?|答)?[A-E](?:选项)?[。.!！]?$/u;

export const isStandaloneOptionReply = (text: string): boolean => OPTION.test(packed(text).toUpperCase());

type Answers = Readonly<Record<string, PracticeAnswerState>>;

/** The letter is meant for a card that is still open, where it has to be chosen. */
export function shouldRedirectOptionReplyToCard(
  text: string,
  rows: readonly ChatMessage[],
  practiceAnswers: Answers,
): boolean {
  if (!isStandaloneOptionReply(text)) return false;
  const cards = rows.findLast(({ role }) => role === 'assistant')?.skill?.cards ?? [];
  return cards.some(({ practiceQuestion }) => {
    return practiceQuestion && !practiceAnswers[practiceQuestion.questionId]?.submitted;
  });
}
