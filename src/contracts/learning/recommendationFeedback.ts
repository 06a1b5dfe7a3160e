/*
 * Reads the user's answer to a learning recommendation and the confirmation of a plan draft,
 * together with the replies to both. Field readers are combined into records, checked adds the
 * rules that span two fields, and sentenceContract gives a reader its root name and the error
 * class for refusals. The exported types are derived from the readers, so changing a field here
 * changes its type as well.
 */
import { isRecord } from '@/core/text';
import { checked, nullable, sentenceContract } from '../reading';
import { among, areObjects, boolean, confirmed, integer, membersOf, record, text } from './fields';
import { LEARNING_RECOMMENDATION_FEEDBACK_ACTIONS, LearningRecommendationValidationError } from './recommendation';

/** The user takes or dismisses a piece of advice. Advice that is taken may come back as the draft of a plan. */
const parseFeedback = checked(
  record({
    clientRequestId: text(128),
    confirmed,
    action: among(LEARNING_RECOMMENDATION_FEEDBACK_ACTIONS),
    createPlanDraft: boolean('must be boolean'),
  }),
  ({ action, createPlanDraft }, expect) => {
    const sentence = 'accepted feedback must create a confirmable plan draft and dismissed feedback must not';
    // Both sides are booleans: accepted with true and dismissed with false are equal and pass,
    // while dismissed with true compares true with false and fails. The null path leaves the
    // sentence without a field name before it.
    expect(createPlanDraft === (action === 'accepted'), null, sentence, createPlanDraft);
  },
);

const parsePlanDraft = record({ id: text(120), expiresAt: integer(0), description: text(200) });

const parseFeedbackAnswer = checked(
  record(
    {
      outcome: among(['recorded', 'replayed']),
      action: among(LEARNING_RECOMMENDATION_FEEDBACK_ACTIONS),
      recommendationId: text(200),
      planDraft: nullable(membersOf(parsePlanDraft)),
    },
    {
      readFirst: [
        (read, expect, received) => {
          // Null is a valid draft and is passed over. A missing draft is undefined, not null, so
          // it is told here, before the outcome and the members of the draft.
          if (!isRecord(received) || received.planDraft !== null) areObjects('planDraft')(read, expect, received);
        },
      ],
    },
  ),
  ({ action, planDraft }, expect) => {
    // Accepted advice passes with or without a draft, dismissed advice only with null.
    const fits = action === 'accepted' || planDraft === null;
    expect(fits, null, 'dismissed feedback response cannot include a plan draft', planDraft);
  },
);

const parseConfirmation = record({ clientRequestId: text(128), confirmed });

const parseConfirmationAnswer = record({
  outcome: among(['created', 'replayed']),
  draftId: text(128),
  taskId: text(128),
});

export type LearningRecommendationFeedbackRequest = ReturnType<typeof parseFeedback>;
export type LearningRecommendationPlanDraft = ReturnType<typeof parsePlanDraft>;
export type LearningRecommendationFeedbackResponse = ReturnType<typeof parseFeedbackAnswer>;
export type LearningRecommendationPlanConfirmRequest = ReturnType<typeof parseConfirmation>;
export type LearningRecommendationPlanConfirmResponse = ReturnType<typeof parseConfirmationAnswer>;

export const parseLearningRecommendationFeedbackRequest = sentenceContract(
  'recommendationFeedback',
  parseFeedback,
  LearningRecommendationValidationError,
);
export const parseLearningRecommendationFeedbackResponse = sentenceContract(
  'recommendationFeedbackResponse',
  parseFeedbackAnswer,
  LearningRecommendationValidationError,
);
export const parseLearningRecommendationPlanConfirmRequest = sentenceContract(
  'recommendationPlanConfirm',
  parseConfirmation,
  LearningRecommendationValidationError,
);
export const parseLearningRecommendationPlanConfirmResponse = sentenceContract(
  'recommendationPlanConfirmResponse',
  parseConfirmationAnswer,
  LearningRecommendationValidationError,
);
