/*
 * Pins down how a free-form explanation is split into one card for each option and a narrative of
 * headings and toned paragraphs. Two helpers flatten the layout into short strings, so that a case
 * compares label, text, status and reason, or tone and text, at a glance.
 */
import { describe, expect, it } from 'vitest';
import { buildQuestionExplanationLayout, calloutText, normalizeCommonMistake } from './questionExplanation';

type Source = Parameters<typeof buildQuestionExplanationLayout>[0];
const cards = (source: Source) =>
  buildQuestionExplanationLayout(source).optionCards.map(
    ({ label, optionText, status, reason }) => `${label} ${optionText} ${status} ${reason}`,
  );
const narrative = (explanation: string) =>
  buildQuestionExplanationLayout({ explanation }).narrativeBlocks.map((block) =>
    block.kind === 'heading' ? `# ${block.text}` : `${block.tone}: ${block.text}`,
  );

describe('an explanation', () => {
  // One line without breaks that names its options in three ways: A项：, B正确 and C、.
  const loose = '本题考查：心衰。答案解析：选C。A项：错误，因为……。B正确，另外……；C、对。易错点：注意区分';

  it('gives each option its reason, however it is written', () => {
    const options = ['A. 甲', 'B. 乙', 'C. 丙'];
    // B is `incorrect` although its reason says 正确: the status follows the answer lists, not the
    // wording.
    expect(cards({ explanation: loose, options, correctAnswers: [2], selectedAnswers: [0] })).toEqual([
      'A 甲 selected_wrong 错误，因为……。',
      'B 乙 incorrect 正确，另外……；',
      'C 丙 correct 对。',
    ]);
  });

  it('keeps the rest as headings and paragraphs', () => {
    expect(narrative(loose)).toEqual([
      'key: 本题考查：心衰。',
      '# 答案解析',
      'key: 选C。',
      '# 易错点',
      'warning: 注意区分',
    ]);
    expect(narrative('【易错点】\r\nA. 甲\n剂量要减半\n再减半\nI. 不是选项，考点在句中')).toEqual([
      '# 易错点',
      'warning: 剂量要减半',
      'normal: 再减半',
      'normal: I. 不是选项，考点在句中',
    ]);
  });

  it('cuts long paragraphs between sentences', () => {
    const sentence = (length: number) => `${'长'.repeat(length - 1)}。`;
    // Subtracting the prefix gives the true length only for paragraphs of normal tone.
    const lengths = (text: string) => narrative(text).map((block) => block.length - 'normal: '.length);
    // The short last sentence joins the one before it: 50, then 50 + 6 = 56.
    expect(lengths(sentence(50) + sentence(50) + sentence(6))).toEqual([50, 56]);
    expect(lengths(sentence(44) + sentence(44))).toEqual([88]);
    // A sentence of 100 is not cut inside, and here the 3 characters after it stand alone.
    expect(lengths(sentence(100) + sentence(3))).toEqual([100, 3]);
  });

  it('does without options, without an answer, and with reasons in a record', () => {
    expect(cards({ explanation: 'A. 说明甲\nD. 说明丁' })).toEqual([
      'A  neutral 说明甲',
      'B  neutral null',
      'C  neutral null',
      'D  neutral 说明丁',
    ]);
    const options = ['甲', '乙'];
    // Without correct answers even the selected option stays neutral. The option's text 甲 is taken
    // off the front of its reason, and E gets no card because there are two options.
    expect(cards({ explanation: 'a. 甲项说明\nE、没有这一项', options, selectedAnswers: [0] })).toEqual([
      'A 甲 neutral 项说明',
      'B 乙 neutral null',
    ]);
    // A record of reasons replaces those in the explanation entirely: its null for A does not
    // bring back 旧的.
    expect(cards({ explanation: 'A. 旧的', options, structuredOptionReasons: [null, '乙：新的'] })).toEqual([
      'A 甲 neutral null',
      'B 乙 neutral 新的',
    ]);
  });
});

// A leading word is removed only where it stands as a title; 错误 at the start of a plain sentence
// stays.
it.each([
  ['key', '【核心】：心衰', '心衰'],
  ['warning', '注意：剂量', '剂量'],
  ['warning', '错误使用抗生素会导致耐药', '错误使用抗生素会导致耐药'],
  ['key', '选C。', '选C。'],
] as const)('a %s callout says %s without its title', (tone, text, shown) => {
  expect(calloutText({ kind: 'paragraph', tone, text })).toBe(shown);
});

// A bare title becomes empty text, whereas a title with content after it is kept whole.
it('takes a mistake that is only a title for none', () => {
  expect(normalizeCommonMistake(' 易错点： ')).toBe('');
  expect(normalizeCommonMistake('易错点：注意剂量')).toBe('易错点：注意剂量');
});
