/*
 * Checks that a practice answer is normalised to one fixed form and that anything outside the
 * contract throws. Each refused case changes a valid answer in one respect.
 */
import { expect, it } from 'vitest';
import { parsePracticeAnswerSyncInput } from './practiceAnswer';

const answer = {
  clientRequestId: '3f2504e0-4f89-41d3-9a0c-0305e82c3301',
  questionId: 'q1',
  selectedAnswer: 2,
  examType: 'physician',
  subject: '',
  mode: 'daily',
};

it('keeps its fields in their order, each choice once, and nothing else', () => {
  const read = parsePracticeAnswerSyncInput({ mine: 1, ...answer, selectedAnswer: [3, 1, 3], attemptId: undefined });
  // Compared as text because toEqual ignores the order of keys. The choices 3, 1, 3 become 1, 3.
  expect(JSON.stringify(read)).toBe(JSON.stringify({ ...answer, selectedAnswer: [1, 3] }));
  expect(parsePracticeAnswerSyncInput({ ...answer, mode: 'memorize', selectedAnswer: [] }).selectedAnswer).toEqual([]);
});

// The short id has 10 characters where 16 are needed, and 21 choices are one over the limit.
it.each<[string, object | null]>([
  ['nothing', null],
  ['a short id', { clientRequestId: 'a-short-id' }],
  ['an id that begins with a dash', { clientRequestId: `-${answer.clientRequestId}` }],
  ['no choice in daily practice', { selectedAnswer: [] }],
  ['a negative choice', { selectedAnswer: -1 }],
  ['too many choices', { selectedAnswer: Array.from({ length: 21 }, (_, index) => index) }],
  ['an exam', { mode: 'exam' }],
  ['null for something absent', { attemptId: null }],
  ['a phase without its recommendation', { learningPhase: 'retest' }],
  ['a recommendation without its phase', { learningRecommendationId: 'r1' }],
])('refuses %s', (_, change) => {
  // For null the && passes null itself instead of spreading it into a valid answer.
  expect(() => parsePracticeAnswerSyncInput(change && { ...answer, ...change })).toThrow('invalid_practice_record');
});
