/*
 * Checks the limits on questions, earlier turns and answers as imported from
 * imageRecognitionPrompts. Inputs lie at a limit or just past it.
 */
import { expect, it } from 'vitest';
import {
  buildImageRecognitionUserQuestion,
  imageRecognitionOutputFailure,
  parseImageVisionConversation,
} from './imageRecognitionPrompts';

it('cuts a long question and asks in the place of an empty one', () => {
  expect(buildImageRecognitionUserQuestion('transcribe', ` ${'问'.repeat(250)}`)).toBe('问'.repeat(200));
  // Two spaces count as no question, so the purpose's own one is asked.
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
  // Each row but the last breaks one rule for turns: number, pairing, order, length, keys or
  // filled content.
  const wrong = [
    [...round, ...round, ...round, ...round],
    [...round, question],
    [answer, question],
    [{ ...question, content: '长'.repeat(201) }, answer],
    [{ ...question, id: 1 }, answer],
    [question, { ...answer, content: ' ' }],
    null,
  ];
  // One bad turn voids the whole conversation; the good ones are not kept.
  expect(wrong.map(parseImageVisionConversation)).toEqual(wrong.map(() => null));
});

it('tells an answer that can be used from an empty and a cut one', () => {
  const text = '字'.repeat(3000);
  expect(imageRecognitionOutputFailure(text, 'stop')).toBeNull();
  expect(imageRecognitionOutputFailure(`${text}。`, 'stop')).toBe('truncated');
  // The short text is well within the limit, so the finish reason alone decides, whatever its
  // case.
  expect(imageRecognitionOutputFailure('半句', 'MAX_TOKENS')).toBe('truncated');
  expect(imageRecognitionOutputFailure(' \n', 'length')).toBe('empty');
});
