/*
 * Pins down how a batch gets its subject, question type and difficulty when the session leaves
 * them open, and what a learner reads when questions run short. The cases start from one open
 * state, change a field or two, and pass a fixed chance in place of randomness so that a draw can
 * be repeated.
 */
import { expect, it } from 'vitest';
import type { ExamCatalog } from '@/contracts/examCatalog';
import { difficultyForBatch, questionTypeForBatch, subjectForBatch } from './batchChoices';
import { questionSupplyAlert } from './questionSupply';
import { type ExamSessionState, init } from './session';

const catalogOf = (questionTypes: string[]) =>
  ({
    structures: { physician: { units: [{ questionTypes }] } },
    subjects: { physician: ['内科学', '外科学'] },
  }) as unknown as ExamCatalog;

const open: ExamSessionState = {
  ...init,
  catalog: catalogOf(['A1', 'SA', 'X']),
  questionType: 'random',
  difficulty: 'random',
  weakness: [{ examType: 'physician', subject: '外科学', errorRate: 40 }],
};

it('draws what the scope leaves open, weak subjects more often', () => {
  // The result flips between 0.24 and 0.26, so 内科学 holds about a quarter of the range and the weak
  // 外科学 about three quarters.
  const drawn = [0, 0.24, 0.26, 0.99].map((chance) => subjectForBatch(open, undefined, () => chance));
  expect(drawn).toEqual(['内科学', '内科学', '外科学', '外科学']);
  expect([0, 0.99].map((chance) => questionTypeForBatch(open, undefined, () => chance))).toEqual(['A1', 'X']);
  expect(difficultyForBatch(open, () => 0.99)).toBe('hard');
});

it('keeps what was chosen, and has a type where none can be drawn', () => {
  // Neither 儿科学 nor TF is in the catalog above; a choice stands without being checked against it.
  const chosen = { ...open, subject: '儿科学', questionType: 'TF', difficulty: 'easy' };
  expect([subjectForBatch(chosen, undefined), questionTypeForBatch(chosen, undefined)]).toEqual(['儿科学', 'TF']);
  // A random type has a fallback: here the unit's first type SA, and A1 without a catalog.
  expect(questionTypeForBatch({ ...open, catalog: catalogOf(['SA', 'TF']) }, undefined)).toBe('SA');
  expect(questionTypeForBatch({ ...open, catalog: null }, undefined)).toBe('A1');
});

it('says when new questions come and what to do until then', () => {
  const supply = { status: 'replenishing', missingCount: 12, reminderQueued: true, alternatives: ['复习错题'] };
  expect(questionSupplyAlert({ ...supply, estimatedMinutes: { min: 3, max: 8 } })).toEqual({
    title: '题库正在补充',
    message:
      '这个组合目前还差 12 题。珀珀已在后台补题，预计约 3～8 分钟，补齐后会在计划页提醒你；不用停在当前页面等待。\n\n等待时可以：\n• 复习错题',
  });
  // An unknown status with no other field still gets a title.
  expect(questionSupplyAlert({ status: 'new_status' }).title).toBe('暂时没有题');
});
