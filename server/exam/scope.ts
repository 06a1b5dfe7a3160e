import type { ExamCatalogResponse, ExamUnit } from '@/contracts/examCatalog';
import type { PracticeChapter } from '@/contracts/practice';
import { ownEntry } from '@/core/text';
import { NEVER_BY_CHANCE, officialQuestionTypes } from '@/exam/batchChoices';
import { readContent } from '../content';
import { type BankQuestion, bankQuestions } from './questionBank';

const { chapters, ...catalog } = readContent<
  ExamCatalogResponse & { chapters: Record<string, Pick<PracticeChapter, 'id' | 'label'>[]> }
>('exam-catalog');

export const EXAM_CATALOG: ExamCatalogResponse = catalog;
export const subjectsOf = (examType: string) => ownEntry(catalog.subjects, examType) ?? [];
export const unitsOf = (examType: string): ExamUnit[] => ownEntry(catalog.structures, examType)?.units ?? [];
export const chaptersOf = (subject: string) => ownEntry(chapters, subject) ?? [];

/** What is to be practised, as callers name it. What is missing, empty or "random" is left open. */
export type Scope = {
  examType: string;
  /** The name of a unit, or its id. */
  unit?: string;
  subject?: string;
  chapter?: string;
  questionType?: string;
  difficulty?: string;
};

export const isOpen = (value: string | undefined) => !value || value === 'random';

/** What belongs to a scope, in the order of the bank: for batches, numbers, chapters and papers alike. */
export function questionsIn({ examType, unit, subject, chapter, questionType, difficulty }: Scope): BankQuestion[] {
  const chosen = unit ? unitsOf(examType).find(({ id, name }) => id === unit || name === unit) : undefined;
  if (unit && !chosen) return [];
  const subjects = chosen?.subjects.length ? chosen.subjects : subjectsOf(examType);
  const types = isOpen(questionType)
    ? officialQuestionTypes(EXAM_CATALOG, examType, chosen).filter((type) => !NEVER_BY_CHANCE.includes(type))
    : [questionType];
  return bankQuestions.filter(
    (question) =>
      subjects.includes(question.subject) &&
      (!subject || question.subject === subject) &&
      (!chapter || question.chapter === chapter) &&
      types.includes(question.questionType) &&
      (isOpen(difficulty) || question.difficulty === difficulty),
  );
}

/** Single questions, and groups as a whole. */
export function inUnits(questions: readonly BankQuestion[]): BankQuestion[][] {
  const units = new Map<string, BankQuestion[]>();
  for (const question of questions) {
    const key = question.group?.groupId ?? question.id;
    const unit = units.get(key);
    if (unit) unit.push(question);
    else units.set(key, [question]);
  }
  return [...units.values()];
}
