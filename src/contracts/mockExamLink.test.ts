/*
 * Sends a plan through a link and back, then breaks links, plans and splits one rule at a time.
 * The fixtures add up to a valid plan of 20 questions, so each refusal can be traced to the one
 * change made.
 */
import { expect, it } from 'vitest';
import {
  buildMockExamQuickLink,
  buildMockExamSectionTargets,
  isMockExamQuickLink,
  MOCK_EXAM_QUICK_LINK_BASE,
  type MockExamPlanSection,
  parseMockExamQuickLink,
  parseMockExamQuickLinkPlan,
} from './mockExamLink';

/**
 * The space, the ampersand and the Chinese text in the subject only survive if the link encodes
 * them.
 */
const section: MockExamPlanSection = {
  questionType: 'A1',
  target: 12,
  subject: '内科学 & 诊断学',
  difficulty: 'medium',
  mode: 'standalone',
};
const groups: MockExamPlanSection = { ...section, questionType: 'B1', target: 8, mode: 'grouped' };
const plan = { requestId: 'plan-1', examType: 'physician', unitId: 'unit-1', target: 20, sections: [section, groups] };

it('carries a plan in a link, without what does not belong to it', () => {
  const link = buildMockExamQuickLink({ ...plan, extra: 1 } as typeof plan);
  expect(parseMockExamQuickLink(link)).toEqual(plan);
  // Only the base may differ in case; the loop below shows that the mode may not.
  expect(parseMockExamQuickLink(link.replace(MOCK_EXAM_QUICK_LINK_BASE, (base) => base.toUpperCase()))).toEqual(plan);
  // The padding adds only empty parameters, so length alone refuses that link, at one character
  // over the limit. The slice cuts into the plan's JSON.
  for (const broken of [
    link.replace('mock_exam', 'MOCK_EXAM'),
    `${link}#end`,
    link.padEnd(4097, '&'),
    link.slice(0, -9),
  ]) {
    expect(isMockExamQuickLink(broken)).toBe(false);
  }
});

// The repeated type has a target of 8, so the sum is still 20 and only the repetition can be at
// fault.
it.each<[string, object]>([
  ['an untrimmed text', { examType: ' physician' }],
  ['a total that its sections miss', { target: 21 }],
  ['the same type twice', { sections: [section, { ...section, target: 8 }] }],
  ['single B1 questions as a rule', { sections: [section, { ...groups, mode: 'standalone' }] }],
  ['groups of a type without groups', { sections: [groups, { ...section, mode: 'grouped' }] }],
])('refuses a plan with %s', (_what, change) => {
  expect(parseMockExamQuickLinkPlan({ ...plan, ...change })).toBeNull();
  expect(() => buildMockExamQuickLink({ ...plan, ...change })).toThrow('invalid mock exam quick-link plan');
});

it.each<[string[], number, number[] | undefined]>([
  [['A1', 'A2', 'B1'], 100, [34, 33, 33]],
  [['X', 'A3A4'], 2, [1, 1]],
  [['A1', 'B1'], 1, undefined],
  [['A1', 'SA'], 100, undefined],
  [['A1', 'A1'], 100, undefined],
  [[], 100, undefined],
])('splits %j over %i questions', (types, total, targets) => {
  // A refused split is null, which the optional chaining turns into undefined.
  expect(buildMockExamSectionTargets(types, total)?.map(({ target }) => target)).toEqual(targets);
});
