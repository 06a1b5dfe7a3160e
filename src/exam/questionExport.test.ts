/*
 * Checks the plain text built from questions and wrong answers, comparing whole strings so that
 * line order, labels and separators are fixed along with the content. The cases cover the choice
 * between structured reasons and free text, the fallbacks for a missing answer, and the line that
 * places a question in its group.
 */
import { expect, it } from 'vitest';
import type { MockExamAnswerDetail } from '@/contracts/mockExam';
import {
  buildQuestionCapture,
  explanationForQuestionExport,
  ktInputForQuestion,
  ktInputForWrongAnswer,
} from './questionExport';
import { groupOf, question } from './testQuestions';

const reasons = (...optionReasons: (string | null)[]) => ({
  schemaVersion: 1 as const,
  optionReasons,
  detailOptionReasons: [],
});

it.each([
  ['reasons beside the text', reasons(' X ', null), '考点\n心衰\nA. 甲：X'],
  ['no reason at all', reasons(' ', null), '【考点】\n\n心衰'],
  ['reasons for other options', reasons('X', null, 'Y'), '解析暂未匹配当前选项，请返回题目查看。'],
  ['no record', undefined, '【考点】\n\n心衰'],
])('writes an explanation with %s', (_what, explanationLayout, text) => {
  // The outer blanks show that plain text is trimmed, while its inner blank line survives.
  const question = { explanation: ' 【考点】\n\n心衰 ', options: ['A. 甲', 'B. 乙'], explanationLayout };
  expect(explanationForQuestionExport(question)).toBe(text);
});

it('tells a knowledge tree all that belongs to a wrong answer', () => {
  const entry: MockExamAnswerDetail = {
    questionId: 'q',
    isCorrect: false,
    subject: '内科学',
    question: '可用的药物有',
    options: ['A. 甲', 'B. 乙', 'C. 丙'],
    correctAnswer: 0,
    correctAnswers: [0, 2],
    selectedAnswer: null,
    explanation: '',
  };
  // The list wins over the single correctAnswer, and the empty explanation leaves no line behind.
  expect(ktInputForWrongAnswer(entry)).toBe('题目（内科学）：可用的药物有\n正确答案：A. 甲；C. 丙');
  const [, item] = groupOf('g', 3);
  // With an empty list the single correctAnswer 0 counts again, hence "A. 甲" below. The group item
  // is the second of three.
  const told = ktInputForWrongAnswer(
    { ...entry, correctAnswers: [], mnemonic: '口诀', explanation: '解释' },
    item.group,
  );
  expect(told).toBe(
    'B1 题组（第 2/3 题，共用备选答案）\n题目（内科学）：可用的药物有\n正确答案：A. 甲\n记忆口诀：口诀\n解析：解释',
  );
});

it('writes a question down for notes and knowledge trees, options past E with numbers', () => {
  const [, item] = groupOf('g', 3);
  const options = ['A. 甲', 'B. 乙', 'C. 丙', 'D. 丁', 'E. 戊', 'F. 己'];
  // Index 5 is the sixth option, whose label is the number 6 and not F.
  const grouped = { ...item, question: '选哪项？', options, answer: 5, mnemonic: '口诀' };
  const lines = 'A. 甲\nB. 乙\nC. 丙\nD. 丁\nE. 戊\n6. 己';
  expect(buildQuestionCapture(grouped, 'question')).toMatchObject({
    title: '选哪项？',
    excerpt: `B1 题组第 2/3 题（共用备选答案）\n${lines}\n正确答案：6. 己`,
    detail: '记忆口诀：口诀',
  });
  expect(ktInputForQuestion(grouped)).toBe(
    `B1 题组（第 2/3 题，共用备选答案）\n题目（内科学）：选哪项？\n${lines}\n正确答案：6. 己\n记忆口诀：口诀`,
  );
  // An answer of -1 points at no option, which brings out the two different fallback texts.
  const unsettled = question('q', { answer: -1 });
  expect(buildQuestionCapture(unsettled, 'question').excerpt).toMatch(/正确答案：答案仍在整理中$/u);
  expect(ktInputForQuestion(unsettled)).toMatch(/正确答案：尚未确认$/u);
});
