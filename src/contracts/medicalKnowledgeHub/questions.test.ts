/*
 * Tests two parsers that share the question members: the page of wrong questions and the detail of
 * one question. Both start from the same question, so its rules are tested once, through the
 * cards, and the detail tests keep to ids, extra members and mapping. Refusals compare complete
 * lists of problems in order.
 */
import { describe, expect, it } from 'vitest';
import { problemsOf } from '../testProblems';
import { parseMedicalKnowledgeHubEvidenceQuestionsResponseForRequest as parseCardsFor } from './evidenceQuestions';
import { parseMedicalKnowledgeHubEvidenceQuestionDetailResponseForRequest as parseDetailFor } from './questionDetail';

const target = { scope: 'private', treeId: 't1', nodeId: 'heart' };
/**
 * The leading blanks in the question must survive, because these texts are not trimmed. Index 2 is
 * the last of three options and thus the highest answer allowed. The empty explanation is valid,
 * while an empty question would not be.
 */
const question = {
  questionId: 'q1',
  examType: '执业医师',
  subject: '内科学',
  questionType: 'A1',
  question: '  左心衰竭最早的表现是',
  options: ['劳力性呼吸困难', '下肢水肿', '肝大'],
  answerMode: 'single',
  answer: 2,
  correctAnswers: [2],
  explanation: '',
  mnemonic: null,
  detailExplanation: null,
  commonMistake: null,
};
const mapping = { mappingState: 'mapped', knowledgeNodeId: 'k0', canonicalName: '心力衰竭' };
/**
 * Spread over a mapped answer, this clears the identity but leaves the questions in place, which
 * is what makes such an answer faulty.
 */
const unmapping = { mappingState: 'unmapped', knowledgeNodeId: null, canonicalName: null };

describe('wrong questions', () => {
  // Adds the review members to the question. A null nextReviewAt is fine while `due` is false;
  // turning `due` on without a time is refused.
  const card = {
    ...question,
    stage: 2,
    masteryLevel: null,
    status: '',
    reviewCount: 3,
    rememberedCount: 1,
    fuzzyCount: 1,
    forgottenCount: 1,
    nextReviewAt: null,
    wrongCount: 1,
    lastWrongAt: 0,
    due: false,
  };
  const request = { schemaVersion: 1, target, filter: 'due_wrong', cursor: null, limit: 20 };
  const answer = { schemaVersion: 1, target, filter: 'due_wrong', ...mapping, items: [card], nextCursor: null };

  it('come back exactly as they were sent', () => {
    expect(parseCardsFor(request, answer)).toEqual(answer);
  });

  // The single option also sets answer and correctAnswers to 0, the one index then allowed, so
  // that the number of options is the only problem. With 21 options the index range stops at 19,
  // so 20 is out of range, and the untouched [2] does not match it. "Multiple" alone fails because
  // the card lists just one correct answer. Status is told before question, although the question
  // comes earlier in the card.
  it.each<[string, object, string[]]>([
    ['a single option', { options: ['是'], answer: 0, correctAnswers: [0] }, ['.options array(2-20)']],
    [
      'an answer beyond the twentieth option',
      { options: Array(21).fill('是'), answer: 20 },
      ['.options array(2-20)', '.answer integer(0-19)', '.correctAnswers valid single answer indexes'],
    ],
    ['two different answers', { correctAnswers: [1] }, ['.correctAnswers valid single answer indexes']],
    ['one of several answers', { answerMode: 'multiple' }, ['.correctAnswers valid multiple answer indexes']],
    [
      'an answer twice',
      { answerMode: 'multiple', correctAnswers: [0, 0] },
      ['.correctAnswers valid multiple answer indexes'],
    ],
    ['a due card without a time', { due: true }, ['.nextReviewAt timestamp for due card']],
    [
      'values out of range, the status first',
      { question: ' ', status: 7, wrongCount: 0 },
      ['.status text(0-80)', '.question non-empty text(0-20000)', '.wrongCount integer(1-9007199254740991)'],
    ],
    ['what it does not know', { chapter: 1 }, ['.chapter known field']],
  ])('refuse %s', (_, change, problems) => {
    // The problems in the table are written relative to the card; the prefix turns them into paths
    // from the top of the answer.
    expect(problemsOf(() => parseCardsFor(request, { ...answer, items: [{ ...card, ...change }] }))).toEqual(
      problems.map((problem) => `$.items[0]${problem}`),
    );
  });

  // The empty name is reported on the whole answer rather than on canonicalName: it is the mapped
  // state that makes a name necessary.
  it.each<[string, object, string[]]>([
    ['another filter', { filter: 'current_wrong' }, ['$.filter due_wrong']],
    ['a question twice', { items: [card, card] }, ['$.items unique question IDs']],
    ['a node without a name', { canonicalName: '' }, ['$ mapped canonical identity']],
    ['an unmapped node with questions', unmapping, ['$ zeroed unmapped response']],
  ])('refuse %s on the page', (_, change, problems) => {
    expect(problemsOf(() => parseCardsFor(request, { ...answer, ...change }))).toEqual(problems);
  });
});

describe('one question', () => {
  const request = { schemaVersion: 1, target, questionId: 'q1' };
  const answer = { schemaVersion: 1, target, questionId: 'q1', ...mapping, question };

  it('may be unknown', () => {
    expect(parseDetailFor(request, answer)).toEqual(answer);
    // A mapped node with a null question is a valid answer, not an error.
    expect(parseDetailFor(request, { ...answer, question: null }).question).toBeNull();
  });

  // The two id cases change one place each, so they show that the outer and the inner id are
  // checked separately. `due` is valid on a card but unknown in a plain question.
  it.each<[string, object, string[]]>([
    ['another question', { questionId: 'q2' }, ['$.questionId q1']],
    ['another question inside', { question: { ...question, questionId: 'q2' } }, ['$.question.questionId q1']],
    ['what belongs to reviews', { question: { ...question, due: true } }, ['$.question.due known field']],
    ['a question of an unmapped node', unmapping, ['$ zeroed unmapped response']],
  ])('refuses %s', (_, change, problems) => {
    expect(problemsOf(() => parseDetailFor(request, { ...answer, ...change }))).toEqual(problems);
  });
});
