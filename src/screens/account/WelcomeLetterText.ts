/** Every line stays as it is written; a blank line begins a paragraph. */
export const WELCOME_LETTER_BODY = `你好，
又翻开一页书的你。

我是一名医生，
也是写下澄屿的人。

读书时我以为，
考完最后一门，就学完了。
后来进了病房才知道，
病人不会照着目录生病，
指南过几年又换一版，
我仍要在夜里翻书。

医学学不完，
不是因为你慢。
是因为人的身体，
我们至今也没有全看懂。

我也骗过自己。
一章读到第三遍，
荧光笔画满整页，
每一行都眼熟，
就以为学会了。

直到有一天查房，
老师合上病历，问我先做什么。
我站在床边，答不上来。
原来眼熟和记得，是两件事。

遗忘不是学习的敌人。
它更像退潮，
到了时候就会来。

趁水还没有退尽，
先不看书，自己想一遍。
想得有点费力的那一次，
往往留得最久。

所以澄屿不催你从头再读。
它看你答过的题，
哪里稳了，哪里松了，
再和你商量下一步。

答错了也不用藏。
一道错题，
比一整页荧光笔更诚实，
它会告诉我们从哪里接着学。

澄屿不编造你的掌握。
没有练过的，就说还不知道。
它也不向你许诺分数，
考场上的那几个小时，
仍然是你自己的。

珀珀会在旁边。
它头上顶着两片叶子，
走路不快，也不赶时间。
你做题，它就坐着。
你不想说话，它也坐着。

有的晚上，学十分钟就够了。
有的晚上，先去睡觉。

等你第二天再打开，
它还在原来的地方。

还有一件事，
我常常提醒自己：
每个考点后面，都有一个人。
你今天记住的一个数值，
也许是将来某个清晨，
走廊里一家人在等的消息。

澄，是水静下来，看得见底。
屿，是海中间，有一处能站稳。
这就是澄屿的名字。

奥斯勒医生说过一句话，
我一直留着：

“He who studies medicine without books sails an uncharted sea, but he who studies medicine without patients does not go to sea at all.”
学医不读书，是不带海图去航海；学医不看病人，是从未出海。

你已经在海上了。
海图可以慢慢画，
不必今晚画完。

手边有水的话，先喝一口。
然后，从一道题开始。

——知澜
   澄屿·Norvane 工作室`;

/**
 * The page uses some of these names as style keys, so a new kind needs a style or a branch of its
 * own there.
 */
export type WelcomeLetterParagraphKind = 'opening' | 'insight' | 'quote' | 'signature' | 'body';

/**
 * These must repeat the first words of their paragraphs exactly. If the letter is reworded and
 * this list is not, the paragraph quietly falls back to 'body'.
 */
const MARKED_OPENINGS: readonly (readonly [string, WelcomeLetterParagraphKind])[] = [
  ['遗忘不是学习的敌人', 'insight'],
  ['澄屿不编造你的掌握', 'insight'],
  ['“He who studies medicine', 'quote'],
  ['——知澜', 'signature'],
];

export function paragraphKind(text: string, index: number): WelcomeLetterParagraphKind {
  // Position is tested before wording, so the greeting needs no entry in the list.
  if (index === 0) return 'opening';
  // Only the beginning counts: the signature matches on '——知澜' although a second line follows it.
  return MARKED_OPENINGS.find(([opening]) => text.startsWith(opening))?.[1] ?? 'body';
}
