/*
 * Checks how untyped answers are cut to their limits and cleaned, and that something other than a
 * list gives an empty one.
 */
import { expect, it } from 'vitest';
import { chatMessagesOf, wrongQuestionsOf } from './importSources';

it('takes the first questions and the last messages that hold any text', () => {
  // The blank question at index 1 uses up one of the fifty places, so 49 come back.
  const questions = Array.from({ length: 60 }, (_, at) => ({ question: at === 1 ? ' ' : `${at}` }));
  expect(wrongQuestionsOf(questions).map(({ question }) => question)).toEqual(
    questions.slice(0, 50).flatMap(({ question }) => (question.trim() ? [question] : [])),
  );
  // Half of these have the role "system" and drop out; sent twice, 60 usable ones remain, still
  // above the limit of 40.
  const messages = Array.from({ length: 60 }, (_, at) => ({ role: ['user', 'system'][at % 2], content: `${at}` }));
  const long = { role: 'assistant', content: '长'.repeat(2001) };
  const taken = chatMessagesOf([...messages, ...messages, long, { role: 'user', content: '' }]);
  expect(taken).toHaveLength(40);
  expect(taken.at(-1)?.content).toHaveLength(2000);
  expect([wrongQuestionsOf(undefined), chatMessagesOf({ error: 'x' })]).toEqual([[], []]);
});

it('counts answers by the places of the options', () => {
  const [{ options }] = wrongQuestionsOf([{ question: '题', options: ['甲', null, '丙'] }]);
  expect(options).toEqual(['甲', '', '丙']);
});
