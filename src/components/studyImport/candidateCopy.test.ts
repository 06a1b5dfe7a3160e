/*
 * Checks the texts built for a candidate, above all that an unusable answer leaves no answer line.
 */
import { expect, test } from 'vitest';
import { candidateCopy } from './candidateCopy';

/**
 * `content` is spread last, so a case can override the default question.
 */
const question = (content: object) => candidateCopy({ kind: 'question', content: { question: '题', ...content } }).body;

test('a candidate says what it holds, and no answer that it lacks', () => {
  const whole = { options: ['x', 'y'], answer: 1, explanation: '因为' };
  expect(question(whole)).toBe('A. x\nB. y\n答案：B\n因为');
  // A numeric string counts as a place, so '1' gives B just as 1 does.
  expect(question({ ...whole, answer: '1' })).toContain('答案：B');
  for (const answer of [1.5, null, '', undefined]) expect(question({ ...whole, answer })).toBe('A. x\nB. y\n因为');
  expect(candidateCopy({ kind: 'knowledge_card', content: {} })).toEqual({ title: '未命名知识卡', body: '' });
  expect(candidateCopy({ kind: 'question', content: {} })).toEqual({ title: '未命名题目', body: '' });
});
