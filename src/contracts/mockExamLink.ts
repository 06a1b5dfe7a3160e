/*
 * Carries the plan of a mock exam inside a link and checks it on both ways. Building and reading
 * both go through the same plan parser, so a link is only made from a plan that would be accepted
 * again. The parser rebuilds the plan field by field and answers null at the first broken rule. A
 * separate helper splits a total into section targets that keep the same bounds.
 */
import { QUICK_LINK_BASE } from '@/core/links';
import { form } from '@/core/query';
import { isRecord } from '@/core/text';
import { allDifferent, isIntegerIn } from './reading';

/**
 * Has to be lowercase, because the reader lowercases a link's base before comparing.
 */
export const MOCK_EXAM_QUICK_LINK_BASE = `${QUICK_LINK_BASE}study`;
const LONGEST_LINK = 4096;
/**
 * Bounds the whole paper as well as each single section.
 */
const MOST_QUESTIONS = 300;

export const MOCK_EXAM_QUICK_LINK_QUESTION_TYPES = ['A1', 'A2', 'B1', 'A3A4', 'X'] as const;
export const MOCK_EXAM_QUICK_LINK_DIFFICULTIES = ['easy', 'medium', 'hard'] as const;
/** Single questions; whole groups; or single questions of a type that should come in groups. */
export const MOCK_EXAM_QUICK_LINK_SECTION_MODES = ['standalone', 'grouped', 'legacy_standalone'] as const;

export type MockExamQuestionType = (typeof MOCK_EXAM_QUICK_LINK_QUESTION_TYPES)[number];
export type MockExamPlanSection = {
  questionType: MockExamQuestionType;
  target: number;
  subject: string;
  difficulty: (typeof MOCK_EXAM_QUICK_LINK_DIFFICULTIES)[number];
  mode: (typeof MOCK_EXAM_QUICK_LINK_SECTION_MODES)[number];
};
export type MockExamQuickLinkPlan = {
  /** A screen acts on one plan id only once. */
  requestId: string;
  examType: string;
  unitId: string;
  target: number;
  sections: MockExamPlanSection[];
};

/**
 * Text with outer white space is refused, not trimmed, so an id is never silently changed.
 */
const isTrimmed = (value: unknown, least: number, most: number): value is string =>
  typeof value === 'string' && value === value.trim() && value.length >= least && value.length <= most;
const isTarget = (value: unknown): value is number => isIntegerIn(value, 1, MOST_QUESTIONS);
const isOneOf = <T extends string>(values: readonly T[], value: unknown): value is T => values.includes(value as T);

function readSection(value: unknown): MockExamPlanSection | null {
  if (!isRecord(value)) return null;
  const { questionType, target, subject, difficulty, mode } = value;
  if (!isOneOf(MOCK_EXAM_QUICK_LINK_QUESTION_TYPES, questionType) || !isTarget(target) || !isTrimmed(subject, 1, 200))
    return null;
  if (!isOneOf(MOCK_EXAM_QUICK_LINK_DIFFICULTIES, difficulty) || !isOneOf(MOCK_EXAM_QUICK_LINK_SECTION_MODES, mode))
    return null;
  const comesInGroups = questionType === 'B1' || questionType === 'A3A4';
  // Refuses B1 as "standalone" (true === true) and A1 as "grouped" (false === false). B1 as
  // "legacy_standalone" passes, as does A1 as "standalone".
  if (comesInGroups === (mode === 'standalone')) return null;
  return { questionType, target, subject, difficulty, mode };
}

/** A clean copy of a plan that holds every bound, or null. Anything can hand the app such a plan. */
export function parseMockExamQuickLinkPlan(value: unknown): MockExamQuickLinkPlan | null {
  if (!isRecord(value)) return null;
  const { requestId, examType, unitId, target } = value;
  if (!isTrimmed(requestId, 3, 160) || !isTrimmed(examType, 2, 120) || !isTrimmed(unitId, 1, 160)) return null;
  if (!isTarget(target) || !Array.isArray(value.sections)) return null;
  // Each type may occur once, so there can't be more sections than types.
  if (value.sections.length < 1 || value.sections.length > MOCK_EXAM_QUICK_LINK_QUESTION_TYPES.length) return null;
  const sections = value.sections.map(readSection).filter((section) => section !== null);
  const types = new Set(sections.map((section) => section.questionType));
  const total = sections.reduce((sum, section) => sum + section.target, 0);
  // A section that failed was filtered out above, so a shorter list means that one was bad. The
  // plan is then refused as a whole rather than shortened.
  if (sections.length !== value.sections.length || types.size !== sections.length || total !== target) return null;
  return { requestId, examType, unitId, target, sections };
}

/** Splits a paper's size over its question types; the first ones take what is left over. */
export function buildMockExamSectionTargets(
  types: readonly string[],
  total: number,
): { questionType: MockExamQuestionType; target: number }[] | null {
  const known = types.filter((type) => isOneOf(MOCK_EXAM_QUICK_LINK_QUESTION_TYPES, type));
  if (known.length === 0 || known.length < types.length || !allDifferent(known)) return null;
  // With fewer questions than types, some section would get 0, which no plan may hold.
  if (!isTarget(total) || total < known.length) return null;
  const each = Math.floor(total / known.length);
  // For 11 questions over 4 types each is 2 and 3 are left over, which gives 3, 3, 3, 2.
  return known.map((questionType, index) => ({ questionType, target: each + (index < total % known.length ? 1 : 0) }));
}

export function buildMockExamQuickLink(plan: MockExamQuickLinkPlan): string {
  // The types don't express lengths, sums or pairings, so the plan is tested at run time; the copy
  // also keeps stray fields out of the link.
  const clean = parseMockExamQuickLinkPlan(plan);
  if (!clean) throw new Error('invalid mock exam quick-link plan');
  return `${MOCK_EXAM_QUICK_LINK_BASE}?${form({ mode: 'mock_exam', plan: JSON.stringify(clean) })}`;
}

export function parseMockExamQuickLink(link: unknown): MockExamQuickLinkPlan | null {
  if (typeof link !== 'string' || link.length > LONGEST_LINK || link.includes('#')) return null;
  // Only the first question mark ends the base; later ones belong to the query and are put back
  // below.
  const [base, ...rest] = link.split('?');
  if (base.toLowerCase() !== MOCK_EXAM_QUICK_LINK_BASE) return null;
  const query = new URLSearchParams(rest.join('?'));
  if (query.get('mode') !== 'mock_exam') return null;
  try {
    // JSON.parse throws on a plan that was cut off; the catch makes that null like any other bad
    // link.
    return parseMockExamQuickLinkPlan(JSON.parse(query.get('plan') ?? ''));
  } catch {
    return null;
  }
}

/**
 * Reads the whole plan, not just the prefix, so a link with a bad plan counts as none.
 */
export const isMockExamQuickLink = (link: unknown) => parseMockExamQuickLink(link) !== null;
