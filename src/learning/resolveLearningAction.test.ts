/*
 * Checks where a learning action leads, against a small catalog. One full action is the base, and
 * the cases vary its fields or leave out the catalog; `step` holds what both destinations carry
 * over. The catalog has two physician units with the same subject and a residency unit without
 * question types.
 */
import { expect, it } from 'vitest';
import { resolveLearningAction as resolve } from './resolveLearningAction';

const unit = {
  id: 'u1',
  name: '第一单元',
  subjects: ['内科学'],
  questionTypes: ['A2', 'A1'],
  totalQuestions: 9,
  durationMinutes: 9,
};
const catalog = {
  structures: {
    physician: { units: [unit, { ...unit, id: 'u2' }] },
    residency: { units: [{ ...unit, questionTypes: [] }] },
  },
};
const action = {
  version: 2,
  activityType: 'practice_questions',
  programId: 'p1',
  knowledgeNodeId: 'heart',
  nodeName: '心力衰竭',
  examType: 'physician',
  subject: '内科学',
  knowledgeCardId: 'c1',
  recommendationId: 'r1',
  durationMinutes: 5,
  questionTarget: 6,
  retestQuestionTarget: 3,
  difficulty: 'easy',
};
const step = { examType: 'physician', subject: '内科学', durationMinutes: 5, recommendationId: 'r1' };

it('starts a practice in the first unit that has the subject, with its first question type', () => {
  // Both physician units fit, so u1 shows that the first one wins. A2 stands before A1 in the
  // unit, so the list's order decides, not the name.
  expect(resolve(action, catalog)).toEqual({
    destination: 'practice',
    mode: 'daily',
    ...step,
    unitId: 'u1',
    questionType: 'A2',
    difficulty: 'easy',
    target: 6,
    retestQuestionTarget: 3,
  });
});

it('opens knowledge cards even where there are no questions', () => {
  // The residency unit has the subject but no question types, which only a practice needs.
  const review = { ...action, examType: 'residency', activityType: 'review_knowledge' };
  expect(resolve(review, catalog)).toEqual({
    destination: 'knowledge_cards',
    ...step,
    examType: 'residency',
    knowledgeCardId: 'c1',
    sessionTarget: 6,
  });
});

// Plain objects inherit `constructor`, so a bare property lookup would find something under that
// exam name.
it.each<[string, object, typeof catalog | null]>([
  ['without a catalog', {}, null],
  ['for a subject that is gone', { subject: '外科学' }, catalog],
  ['for an exam that is gone', { examType: 'constructor' }, catalog],
  ['without a question type', { examType: 'residency' }, catalog],
  ['for an action that is none', { activityType: 'sleep' }, catalog],
])('leads nowhere %s', (_, changes, known) => {
  expect(resolve({ ...action, ...changes }, known)).toBeNull();
});
