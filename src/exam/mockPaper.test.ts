/*
 * Checks how a mock exam is gathered from its sections and cut to a size that can be offered. The
 * fetch functions are mocks, so the cases can count calls and see which scope was asked for.
 */
import { expect, it, vi } from 'vitest';
import type { ExamQuestion } from '@/contracts/examQuestion';
import { isGroupedQuestionInventoryUnavailable } from './groupedSection';
import { gatherMockPaper, pickAtomicExamQuestions } from './mockPaper';

const question = (id: string): ExamQuestion => ({ id, question: id, options: ['甲', '乙'] }) as ExamQuestion;
const unit = { id: 'u', name: 'u', subjects: ['内科学'], questionTypes: [], totalQuestions: 7, durationMinutes: 10 };
const unavailable = { status: 409, code: 'grouped_question_inventory_below_section_threshold' };

it('fills each section once, and one without enough groups with single questions', async () => {
  // Runs on across sections, so the ids show the order of fetching.
  let served = 0;
  // At most two questions come back however many are asked for, so a section can take several
  // calls.
  const fetchStandalone = vi.fn(async (_: unknown, { count }: { count: number }) => ({
    questions: Array.from({ length: Math.min(count, 2) }, () => question(`q${served++}`)),
    disclaimer: '仅供练习',
  }));
  const fetchGrouped = vi
    .fn()
    .mockImplementationOnce(async () => [question('g1'), question('g2')])
    .mockRejectedValue(unavailable);
  const draw = () => ({ subject: '内科学', difficulty: 'easy' });
  const { questions, disclaimer } = await gatherMockPaper(unit, ['A1', 'B1'], null, {
    draw,
    fetchStandalone,
    fetchGrouped,
  });
  // g1 and g2 are missing: the second grouped call was refused, so that section was filled anew
  // with single questions.
  expect(questions.map(({ id }) => id)).toEqual(['q0', 'q1', 'q2', 'q3', 'q4', 'q5', 'q6']);
  expect([disclaimer, fetchGrouped.mock.calls.length]).toEqual(['仅供练习', 2]);
});

it('stops asking where nothing comes, and follows the plan', async () => {
  const fetchStandalone = vi.fn(async () => ({ questions: [question('same')] }));
  const plan = {
    requestId: 'plan',
    examType: 'physician',
    unitId: 'u',
    target: 7,
    sections: [
      {
        questionType: 'A1' as const,
        target: 7,
        subject: '外科学',
        difficulty: 'hard' as const,
        mode: 'standalone' as const,
      },
    ],
  };
  const ports = { draw: vi.fn(), fetchStandalone, fetchGrouped: vi.fn() };
  const { questions } = await gatherMockPaper(unit, ['A1'], plan, ports);
  expect(questions).toHaveLength(1);
  // One call brings the question and two more bring nothing new, which ends the section.
  expect(fetchStandalone).toHaveBeenCalledTimes(3);
  expect(fetchStandalone.mock.calls.at(0)).toMatchObject([{ subject: '外科学', difficulty: 'hard' }, { count: 7 }]);
  expect(ports.draw).not.toHaveBeenCalled();
});

// Smaller papers have 50 or 20 questions. From 60 gathered, 100 is out of reach and 50 fits; for a
// size of 40, 50 is no smaller paper, so 30 gathered give 20.
it.each([
  [100, 60, 50],
  [100, 30, 20],
  [100, 15, 0],
  [40, 30, 20],
  [20, 19, 0],
  [20, 20, 20],
])('a paper of %i with %i questions has %i', (size, gathered, picked) => {
  const questions = Array.from({ length: gathered }, (_, at) => question(`q${at}`));
  expect(pickAtomicExamQuestions(questions, size)).toHaveLength(picked);
});

it('knows which refusal means that there are too few groups', () => {
  // Status and code must both match, and a value that is no object is simply not this refusal.
  expect([unavailable, { ...unavailable, status: 400 }, 'x'].map(isGroupedQuestionInventoryUnavailable)).toEqual([
    true,
    false,
    false,
  ]);
});
