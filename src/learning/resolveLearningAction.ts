/*
 * Turns an untyped learning action and the exam catalog into the place where the step starts:
 * knowledge cards or a daily practice. The value is parsed first, then a unit with the subject is
 * looked up, and only then do the two kinds part. A check that fails gives null, so the caller
 * gets a complete destination or none.
 */
import type { ExamCatalog } from '@/contracts/examCatalog';
import { type LearningActionQuickLink, parseLearningActionQuickLinkValue } from '@/contracts/learningActionLink';
import { ownEntry } from '@/core/text';

type Step = Pick<LearningActionQuickLink, 'examType' | 'subject' | 'durationMinutes' | 'recommendationId'>;

/** Where a step of learning starts. */
export type LearningActionDestination =
  | (Step & {
      destination: 'knowledge_cards';
      knowledgeCardId: string | null;
      sessionTarget: LearningActionQuickLink['questionTarget'];
    })
  | (Step & {
      destination: 'practice';
      mode: 'daily';
      unitId: string;
      questionType: string;
      difficulty: LearningActionQuickLink['difficulty'];
      target: LearningActionQuickLink['questionTarget'];
      retestQuestionTarget: LearningActionQuickLink['retestQuestionTarget'];
    });

/** Null when the catalog offers the subject no longer. */
export function resolveLearningAction(
  value: unknown,
  catalog?: Pick<ExamCatalog, 'structures'> | null,
): LearningActionDestination | null {
  const action = parseLearningActionQuickLinkValue(value);
  // Null also stands for an absent catalog, so the result alone can't tell that from a subject
  // that is gone.
  if (!action || !catalog) return null;
  const { examType, subject, durationMinutes, recommendationId, questionTarget } = action;
  const unit = ownEntry(catalog.structures, examType)?.units.find(({ subjects }) => subjects.includes(subject));
  // This holds for cards too, although their destination names no unit: the subject must still be
  // in the catalog.
  if (!unit) return null;
  const step = { examType, subject, durationMinutes, recommendationId };
  if (action.activityType === 'review_knowledge') {
    const { knowledgeCardId } = action;
    return { destination: 'knowledge_cards', ...step, knowledgeCardId, sessionTarget: questionTarget };
  }
  // Asked only after the cards have returned, since they need no questions. An empty list gives
  // undefined here and so leads nowhere.
  const questionType = unit.questionTypes.at(0);
  if (questionType === undefined) return null;
  const { difficulty, retestQuestionTarget } = action;
  const practice = { unitId: unit.id, questionType, difficulty, target: questionTarget, retestQuestionTarget };
  return { destination: 'practice', mode: 'daily', ...step, ...practice };
}
