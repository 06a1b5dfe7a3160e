/*
 * Builds line-based text from a question or a wrong answer for notes, collections and knowledge
 * trees. The builders collect optional pieces in reading order, drop the empty ones and join the
 * rest with line breaks. They share the explanation writer, which prefers structured reasons when
 * these fit the options and falls back to the trimmed free text otherwise.
 */
import type { ExamQuestion, ExamQuestionGroupPresentation } from '@/contracts/examQuestion';
import type { MockExamAnswerDetail } from '@/contracts/mockExam';
import type { CapturedNoteSource } from '@/contracts/notes';
import { correctAnswerIndexes } from './answerSelection';
import { optionLabel, optionTextsWithoutLabels, stripOptionPrefix } from './optionLabels';
import { buildQuestionExplanationLayout, isStructuredQuestionExplanationLayout } from './questionExplanation';

/** Questions as plain text, for notes, collections and knowledge trees. */
export function explanationForQuestionExport({
  explanation,
  options,
  explanationLayout,
}: Pick<ExamQuestion, 'explanation' | 'options' | 'explanationLayout'>): string {
  const plain = (explanation ?? '').trim();
  // The layout may be missing or of another shape; past this check its reasons can be read without
  // further tests.
  if (!isStructuredQuestionExplanationLayout(explanationLayout)) return plain;
  const { optionReasons } = explanationLayout;
  // Reasons for other options would explain the wrong ones.
  if (optionReasons.length !== options.length) return '解析暂未匹配当前选项，请返回题目查看。';
  const reasons = optionReasons.map((reason) => (reason ?? '').trim());
  // Blank and null reasons alone say nothing, so the free text is kept as it was written.
  if (!reasons.some(Boolean)) return plain;
  const { narrativeBlocks, optionCards } = buildQuestionExplanationLayout({
    explanation,
    options,
    structuredOptionReasons: optionReasons,
  });
  // Narrative comes first, then the options that have a reason. What the free text says of single
  // options is left out here, as the structured reasons take its place. The reasons are printed as
  // trimmed above, not as the cards have shortened them.
  return [
    ...narrativeBlocks.map((block) => block.text),
    ...optionCards
      .filter(({ index }) => reasons[index])
      .map(({ index, label, optionText }) => `${label}. ${optionText}：${reasons[index]}`),
  ].join('\n');
}

/**
 * An empty list counts as missing, so the single index is used instead.
 */
export const correctIndexesOf = ({ correctAnswers, correctAnswer }: MockExamAnswerDetail): readonly number[] =>
  correctAnswers?.length ? correctAnswers : [correctAnswer];

/** "A. 甲；C. 丙" */
export const correctOptionsText = (entry: MockExamAnswerDetail): string =>
  correctIndexesOf(entry)
    .filter((index) => index in entry.options)
    .map((index) => `${String.fromCharCode(65 + index)}. ${stripOptionPrefix(entry.options[index], entry.options)}`)
    .join('；');

/**
 * itemOrder starts at 0: order 1 in a group of three reads "第 2/3 题". Any type other than A3A4
 * gets the B1 wording.
 */
function groupLine(group: ExamQuestionGroupPresentation): string {
  return group.questionType === 'A3A4'
    ? `病例背景：${group.sharedStem}`
    : `B1 题组（第 ${group.itemOrder + 1}/${group.itemCount} 题，共用备选答案）`;
}

/** "A. 甲", option by option. */
function optionLines({ options }: ExamQuestion): string[] {
  // Old labels are taken off before new ones go on, so that "A. 甲" does not become "A. A. 甲".
  return optionTextsWithoutLabels(options).map((text, index) => `${optionLabel(index)}. ${text}`);
}

export function correctLines(question: ExamQuestion): string[] {
  // Picking from the finished option lines keeps the answer's label the same as in the list above
  // it.
  const lines = optionLines(question);
  return correctAnswerIndexes(question).map((index) => lines[index]);
}

/**
 * Gives a falsy value without a mnemonic, which the callers filter out.
 */
const mnemonicLine = ({ mnemonic }: Pick<ExamQuestion, 'mnemonic'>) => mnemonic && `记忆口诀：${mnemonic}`;

/** What a knowledge tree grows from after a question. */
export function ktInputForQuestion(question: ExamQuestion): string {
  // The group line, mnemonic and explanation can be falsy here and must be filtered before the
  // join, or they would show up as blank lines or stray words.
  return [
    question.group && groupLine(question.group),
    `题目（${question.subject}）：${question.question}`,
    ...optionLines(question),
    `正确答案：${correctLines(question).join('；') || '尚未确认'}`,
    mnemonicLine(question),
    question.explanation && `解析：${explanationForQuestionExport(question)}`,
  ]
    .filter(Boolean)
    .join('\n');
}

/**
 * An array, so that a question without a group spreads to nothing in the excerpt.
 */
function captureHead({ group }: ExamQuestion): string[] {
  if (!group) return [];
  return group.questionType === 'A3A4'
    ? [`病例背景：${group.sharedStem}`]
    : [`B1 题组第 ${group.itemOrder + 1}/${group.itemCount} 题（共用备选答案）`];
}

/** The question as it goes into notes and collections. */
export function buildQuestionCapture(question: ExamQuestion, type: 'question' | 'wrong_question') {
  // No correct line joins to an empty string, which is what triggers the fallback.
  const answer = correctLines(question).join('；') || '答案仍在整理中';
  return {
    id: question.id,
    type,
    title: question.question,
    excerpt: [...captureHead(question), ...optionLines(question), `正确答案：${answer}`].join('\n'),
    detail: [explanationForQuestionExport(question), mnemonicLine(question)].filter(Boolean).join('\n'),
    route: 'Tabs',
    routeParams: { screen: '学习' },
  } satisfies CapturedNoteSource;
}

/** What a knowledge tree grows from after a wrong answer. */
export function ktInputForWrongAnswer(entry: MockExamAnswerDetail, group?: ExamQuestionGroupPresentation): string {
  return [
    group && groupLine(group),
    `题目（${entry.subject}）：${entry.question}`,
    `正确答案：${correctOptionsText(entry)}`,
    mnemonicLine(entry),
    entry.explanation && `解析：${explanationForQuestionExport(entry)}`,
  ]
    .filter(Boolean)
    .join('\n');
}
