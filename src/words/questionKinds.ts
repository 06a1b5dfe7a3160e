/*
 * Chinese labels for question kinds; a kind without one fails type checking.
 */
import type { LearningQuestionKind } from '@/contracts/words';

export const QUESTION_KIND_LABELS: Readonly<Record<LearningQuestionKind, string>> = {
  single_choice: '单项选择',
  cloze: '完形填空',
  reading: '阅读理解',
};
