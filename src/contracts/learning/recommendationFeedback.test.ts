/*
 * Pins down which feedback and plan confirmations are taken, which are refused, and the exact
 * sentences of a refusal. The good records at the top are spread into faulty variants, so a case
 * shows just the change that matters to it. A read that must fail is handed to problemsOf as a
 * function, and the sentences found are compared as a whole list, so their order counts too.
 */
import { expect, it } from 'vitest';
import { problemsOf } from '../testProblems';
import {
  parseLearningRecommendationPlanConfirmRequest as parseConfirmation,
  parseLearningRecommendationPlanConfirmResponse as parseConfirmationAnswer,
  parseLearningRecommendationFeedbackRequest as parseFeedback,
  parseLearningRecommendationFeedbackResponse as parseFeedbackAnswer,
} from './recommendationFeedback';

const feedback = { clientRequestId: 'c1', confirmed: true, action: 'accepted', createPlanDraft: true };
/**
 * The id has 120 characters, the most that is taken; one more would be refused.
 */
const planDraft = { id: 'd'.repeat(120), expiresAt: 1, description: '复习心力衰竭' };
const answer = { outcome: 'recorded', action: 'accepted', recommendationId: 'r1', planDraft };
const confirmationAnswer = { outcome: 'created', draftId: 'd1', taskId: 't1' };

// The additional note is dropped, not refused: unlike the closed records of a study plan, these
// tolerate unknown keys.
it('reads what is asked and answered, without further keys', () => {
  expect(parseFeedback({ ...feedback, note: 'x' })).toEqual(feedback);
  expect(parseFeedbackAnswer({ ...answer, note: 'x' })).toEqual(answer);
  // Accepted advice may come back without a draft; only a draft beside dismissed advice is
  // refused.
  expect(parseFeedbackAnswer({ ...answer, planDraft: null }).planDraft).toBeNull();
  expect(parseConfirmation({ clientRequestId: 'c1', confirmed: true, note: 'x' }).clientRequestId).toBe('c1');
  expect(parseConfirmationAnswer({ ...confirmationAnswer, note: 'x' })).toEqual(confirmationAnswer);
});

/**
 * Told without a path before it, because the rule is about two fields at once.
 */
const UNPAIRED = 'accepted feedback must create a confirmable plan draft and dismissed feedback must not';

it.each<[string, () => unknown, string[]]>([
  ['a plan of dismissed advice', () => parseFeedback({ ...feedback, action: 'dismissed' }), [UNPAIRED]],
  [
    'a wish that is no boolean',
    () => parseFeedback({ ...feedback, createPlanDraft: 'yes' }),
    ['recommendationFeedback.createPlanDraft must be boolean', UNPAIRED],
  ],
  [
    'a draft of dismissed advice',
    () => parseFeedbackAnswer({ ...answer, action: 'dismissed' }),
    ['dismissed feedback response cannot include a plan draft'],
  ],
  [
    'no word on a draft, before what else is wrong',
    () => parseFeedbackAnswer({ ...answer, planDraft: undefined, outcome: 'lost' }),
    [
      'recommendationFeedbackResponse.planDraft must be an object',
      'recommendationFeedbackResponse.outcome is outside the allowed values',
      'recommendationFeedbackResponse.planDraft.id must be a non-empty string up to 120 characters',
      'recommendationFeedbackResponse.planDraft.expiresAt must be a safe integer from 0 to 9007199254740991',
      'recommendationFeedbackResponse.planDraft.description must be a non-empty string up to 200 characters',
    ],
  ],
  [
    'what was not confirmed',
    () => parseConfirmation({ clientRequestId: 'c1', confirmed: false }),
    ['recommendationPlanConfirm.confirmed must be true'],
  ],
  [
    'a confirmation without a task',
    () => parseConfirmationAnswer({ ...confirmationAnswer, taskId: ' ' }),
    ['recommendationPlanConfirmResponse.taskId must be a non-empty string up to 128 characters'],
  ],
])('refuses %s', (_, read, problems) => {
  // A field that failed is still compared with its partner, so the wish 'yes' earns two sentences:
  // one for its type and one for the pair.
  expect(problemsOf(read)).toEqual(problems);
});
