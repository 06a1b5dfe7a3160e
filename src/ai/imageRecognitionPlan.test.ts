/*
 * Pins down the pure rules around a vision request: which engine a runtime leads to, what the user
 * is told, how questions are cut, and which conversations and answers are accepted. Most cases sit
 * right at a limit or change one thing in a valid input, so a failure points to the rule that
 * moved.
 */
import { describe, expect, it } from 'vitest';
import {
  buildImageRecognitionUserQuestion,
  imageRecognitionDisclosure,
  imageRecognitionOutputFailure,
  imageRecognitionPlanKey,
  parseImageVisionConversation,
  resolveImageRecognitionPlan,
} from './imageRecognitionPlan';

describe('where pictures go', () => {
  // A runtime in which the own model works; the rows below override just the fields that matter to
  // them.
  const runtime = {
    platformAiAvailable: true,
    byokAllowed: true,
    byokConfigured: true,
    byokCapabilities: ['chat', 'vision'] as const,
    byokProviderId: 'deepseek' as const,
    byokModelId: 'deepseek-flash',
    preferredEngine: 'byok' as const,
  };
  const plan = (changes: object, purpose: 'describe' | 'transcribe' = 'describe') =>
    resolveImageRecognitionPlan({ purpose, runtime: { ...runtime, ...changes } });

  it.each<[string, object, string]>([
    ['the own model', {}, 'describe:byok:deepseek:deepseek-flash'],
    ['the platform', { preferredEngine: undefined }, 'describe:platform:platform'],
    ['nowhere while own keys are not allowed', { byokAllowed: false }, '自带密钥服务暂不可用，请稍后重试。'],
    ['nowhere without an own model', { byokModelId: null }, '请先在 AI 密钥设置中配置支持看图的模型。'],
    [
      'nowhere when the own model is blind',
      { byokCapabilities: ['chat'] },
      '你选择的模型不支持看图。请在 AI 密钥设置中换成支持图片的模型。',
    ],
    [
      'nowhere when the platform is off, own model or not',
      { preferredEngine: 'platform', platformAiAvailable: false },
      '平台看图服务暂不可用。请稍后重试，或在设置中选择你自己的视觉模型。',
    ],
  ])('is %s', (_, changes, expected) => {
    const found = plan(changes);
    // The key of a blocked plan leaves out the reason, so blocked cases are compared by their
    // message instead.
    expect(found.kind === 'blocked' ? imageRecognitionDisclosure(found) : imageRecognitionPlanKey(found)).toBe(
      expected,
    );
  });

  it('is said before they go, with what goes along', () => {
    expect(imageRecognitionDisclosure(plan({}))).toMatch(
      /你配置的 DeepSeek（深度求索）（deepseek-flash），.*3轮已完成对话/,
    );
    // Earlier turns go along with "describe" alone, so the text for other purposes must not
    // mention a conversation.
    expect(imageRecognitionDisclosure(plan({}, 'transcribe'))).not.toContain('对话');
  });
});

it('cuts a long question and asks in the place of an empty one', () => {
  // The leading space is trimmed before the cut; otherwise it would take one of the 200 places.
  expect(buildImageRecognitionUserQuestion('transcribe', ` ${'问'.repeat(250)}`)).toBe('问'.repeat(200));
  expect(buildImageRecognitionUserQuestion('transcribe', '  ')).toMatch(/^请按原顺序提取/);
});

it('takes whole rounds of an earlier conversation, or nothing', () => {
  const round = [
    { role: 'user', content: '这是什么' },
    { role: 'assistant', content: '一张课表' },
  ];
  const [question, answer] = round;
  expect(parseImageVisionConversation(undefined)).toEqual([]);
  expect(parseImageVisionConversation([...round, ...round])).toEqual([...round, ...round]);
  // In order: eight turns where six are allowed, an odd number, the answer first, a question of
  // 201 characters, an extra key, a blank answer, and no array.
  const wrong = [
    [...round, ...round, ...round, ...round],
    [...round, question],
    [answer, question],
    [{ ...question, content: '长'.repeat(201) }, answer],
    [{ ...question, id: 1 }, answer],
    [question, { ...answer, content: ' ' }],
    null,
  ];
  expect(wrong.map(parseImageVisionConversation)).toEqual(wrong.map(() => null));
});

it('tells an answer that can be used from an empty and a cut one', () => {
  // Exactly the longest answer allowed; the full stop added below makes it 3001 and too long.
  const text = '字'.repeat(3000);
  expect(imageRecognitionOutputFailure(text, 'stop')).toBeNull();
  expect(imageRecognitionOutputFailure(`${text}。`, 'stop')).toBe('truncated');
  expect(imageRecognitionOutputFailure('半句', 'MAX_TOKENS')).toBe('truncated');
  // Blank text counts as empty even when the finish reason says that it was cut.
  expect(imageRecognitionOutputFailure(' \n', 'length')).toBe('empty');
});
