import type { ExamQuestion, ExamQuestionGroupPresentation } from '@/contracts/examQuestion';
import type { MockExamAnswerDetail } from '@/contracts/mockExam';
import { stripOptionPrefix } from './optionLabels';
import { buildQuestionExplanationLayout, isStructuredQuestionExplanationLayout } from './questionExplanation';

/** Questions as plain text, for notes, collections and knowledge trees. */
export function explanationForQuestionExport({
  explanation,
  options,
  explanationLayout,
}: Pick<ExamQuestion, 'explanation' | 'options' | 'explanationLayout'>): string {
  const plain = (explanation ?? '').trim();
  if (!isStructuredQuestionExplanationLayout(explanationLayout)) return plain;
  const { optionReasons } = explanationLayout;
  // Reasons for other options would explain the wrong ones.
  if (optionReasons.length !== options.length) return '解析暂未匹配当前选项，请返回题目查看。';
  const reasons = optionReasons.map((reason) => (reason ?? '').trim());
  if (!reasons.some(Boolean)) return plain;
  const { narrativeBlocks, optionCards } = buildQuestionExplanationLayout({
    explanation,
    options,
    structuredOptionReasons: optionReasons,
  });
  return [
    ...narrativeBlocks.map((block) => block.text),
    ...optionCards
      .filter(({ index }) => reasons[index])
      .map(({ index, label, optionText }) => `${label}. ${optionText}：${reasons[index]}`),
  ].join('\n');
}

export const correctIndexesOf = ({ correctAnswers, correctAnswer }: MockExamAnswerDetail): readonly number[] =>
  correctAnswers?.length ? correctAnswers : [correctAnswer];

/** "A. 甲；C. 丙" */
export const correctOptionsText = (entry: MockExamAnswerDetail): string =>
  correctIndexesOf(entry)
    .filter((index) => index in entry.options)
    .map((index) => `${String.fromCharCode(65 + index)}. ${stripOptionPrefix(entry.options[index], entry.options)}`)
    .join('；');

function groupLine(group: ExamQuestionGroupPresentation): string {
  return group.questionType === 'A3A4'
    ? `病例背景：${group.sharedStem}`
    : `B1 题组（第 ${group.itemOrder + 1}/${group.itemCount} 题，共用备选答案）`;
}

/** What a knowledge tree grows from after a wrong answer. */
export function ktInputForWrongAnswer(entry: MockExamAnswerDetail, group?: ExamQuestionGroupPresentation): string {
  return [
    group && groupLine(group),
    `题目（${entry.subject}）：${entry.question}`,
    `正确答案：${correctOptionsText(entry)}`,
    entry.mnemonic && `记忆口诀：${entry.mnemonic}`,
    entry.explanation && `解析：${explanationForQuestionExport(entry)}`,
  ]
    .filter(Boolean)
    .join('\n');
}
