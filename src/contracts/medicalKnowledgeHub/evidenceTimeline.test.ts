/*
 * Checks timeline answers against a request: one valid answer with all four activities, then
 * single events that break a rule, then faults of the answer as a whole. Each event starts with
 * its optional details null and gets only those a case needs.
 */
import { expect, it } from 'vitest';
import { problemsOf } from '../testProblems';
import { parseMedicalKnowledgeHubEvidenceTimelineResponseForRequest as parseResponseFor } from './evidenceTimeline';

/**
 * A node ID of 300 characters is the longest allowed here, so every answer below also tests that
 * limit.
 */
const target = { scope: 'private', treeId: 't1', nodeId: 'n'.repeat(300) };
const request = { schemaVersion: 1, target, cursor: null, limit: 20 };
const event = (activity: string, result: string, more = {}) => ({
  eventId: `${activity}:${result}`,
  activity,
  result,
  occurredAt: 0,
  questionId: null,
  wrongCount: null,
  wasDue: null,
  ...more,
});
/**
 * The leading blank is there to stay: the timeline returns the name as it came, without trimming.
 */
const answerWith = (...items: unknown[]) => ({
  schemaVersion: 1,
  target,
  mappingState: 'mapped',
  knowledgeNodeId: 'k0',
  canonicalName: ' 心力衰竭',
  items,
  nextCursor: null,
});

it('tells every kind of activity', () => {
  // Zero and false count as told, so wrongCount 0 and wasDue false must come through unchanged.
  const answer = answerWith(
    event('question_answer', 'correct', { questionId: 'q1' }),
    event('wrong_question_review', 'fuzzy', { questionId: 'q1', wasDue: true }),
    event('knowledge_practice', 'needs_review', { wrongCount: 0 }),
    event('note_review', 'forgotten', { wasDue: false }),
  );
  expect(parseResponseFor(request, answer)).toEqual(answer);
});

// The false in the second case is still a value, and an answered question must have null there.
it.each<[string, object, string[]]>([
  ['a result of another activity', event('question_answer', 'fuzzy'), ['.result result valid for question_answer']],
  [
    'what an activity does not tell',
    event('question_answer', 'correct', { wasDue: false }),
    [' field shape valid for question_answer'],
  ],
  ['a verdict that is no boolean', event('note_review', 'fuzzy', { wasDue: 1 }), ['.wasDue boolean|null']],
  ['a long identifier', event('note_review', 'fuzzy', { eventId: 'x'.repeat(301) }), ['.eventId identifier(1-300)']],
])('refuses %s', (_, item, problems) => {
  expect(problemsOf(() => parseResponseFor(request, answerWith(item)))).toEqual(
    problems.map((problem) => `$.items[0]${problem}`),
  );
});

it('refuses an event twice, and a name that is blank', () => {
  const twice = event('note_review', 'fuzzy');
  // The blank name is read as null, which leaves the mapped answer without its identity and so
  // adds the last problem.
  expect(problemsOf(() => parseResponseFor(request, { ...answerWith(twice, twice), canonicalName: ' ' }))).toEqual([
    '$.canonicalName non-empty text(1-240)|null',
    '$.items unique event IDs',
    '$ mapped canonical identity',
  ]);
});
