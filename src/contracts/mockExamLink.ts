import { QUICK_LINK_BASE } from '@/core/links';
import { isRecord } from '@/core/text';
import { isIntegerIn } from './reading';

export const MOCK_EXAM_QUICK_LINK_BASE = `${QUICK_LINK_BASE}study`;
const LONGEST_LINK = 4096;
const MOST_QUESTIONS = 300;

const QUESTION_TYPES = ['A1', 'A2', 'B1', 'A3A4', 'X'] as const;
const DIFFICULTIES = ['easy', 'medium', 'hard'] as const;
const MODES = ['standalone', 'grouped', 'legacy_standalone'] as const;

export type MockExamQuestionType = (typeof QUESTION_TYPES)[number];
export type MockExamPlanSection = {
  questionType: MockExamQuestionType;
  target: number;
  subject: string;
  difficulty: (typeof DIFFICULTIES)[number];
  mode: (typeof MODES)[number];
};
export type MockExamQuickLinkPlan = {
  /** A screen acts on one plan id only once. */
  requestId: string;
  examType: string;
  unitId: string;
  target: number;
  sections: MockExamPlanSection[];
};

const isTrimmed = (value: unknown, least: number, most: number): value is string =>
  typeof value === 'string' && value === value.trim() && value.length >= least && value.length <= most;
const isTarget = (value: unknown): value is number => isIntegerIn(value, 1, MOST_QUESTIONS);
const isOneOf = <T extends string>(values: readonly T[], value: unknown): value is T => values.includes(value as T);

function readSection(value: unknown): MockExamPlanSection | null {
  if (!isRecord(value)) return null;
  const { questionType, target, subject, difficulty, mode } = value;
  if (!isOneOf(QUESTION_TYPES, questionType) || !isTarget(target) || !isTrimmed(subject, 1, 200)) return null;
  if (!isOneOf(DIFFICULTIES, difficulty) || !isOneOf(MODES, mode)) return null;
  const comesInGroups = questionType === 'B1' || questionType === 'A3A4';
  if (comesInGroups === (mode === 'standalone')) return null;
  return { questionType, target, subject, difficulty, mode };
}

/** A clean copy of a plan that holds every bound, or null. Anything can hand the app such a plan. */
export function parseMockExamQuickLinkPlan(value: unknown): MockExamQuickLinkPlan | null {
  if (!isRecord(value)) return null;
  const { requestId, examType, unitId, target } = value;
  if (!isTrimmed(requestId, 3, 160) || !isTrimmed(examType, 2, 120) || !isTrimmed(unitId, 1, 160)) return null;
  if (!isTarget(target) || !Array.isArray(value.sections)) return null;
  if (value.sections.length < 1 || value.sections.length > QUESTION_TYPES.length) return null;
  const sections = value.sections.map(readSection).filter((section) => section !== null);
  const types = new Set(sections.map((section) => section.questionType));
  const total = sections.reduce((sum, section) => sum + section.target, 0);
  if (sections.length !== value.sections.length || types.size !== sections.length || total !== target) return null;
  return { requestId, examType, unitId, target, sections };
}

export function parseMockExamQuickLink(link: unknown): MockExamQuickLinkPlan | null {
  if (typeof link !== 'string' || link.length > LONGEST_LINK || link.includes('#')) return null;
  const [base, ...rest] = link.split('?');
  if (base.toLowerCase() !== MOCK_EXAM_QUICK_LINK_BASE) return null;
  const query = new URLSearchParams(rest.join('?'));
  if (query.get('mode') !== 'mock_exam') return null;
  try {
    return parseMockExamQuickLinkPlan(JSON.parse(query.get('plan') ?? ''));
  } catch {
    return null;
  }
}
