/*
 * Builds questions for tests: `question` fills in a plain one whose fields `rest` can override,
 * and `groupOf` turns several of them into one group with predictable ids.
 */
import type { ExamQuestion } from '@/contracts/examQuestion';

export const question = (id: string, rest: Partial<ExamQuestion> = {}): ExamQuestion => ({
  id,
  question: `${id}？`,
  options: ['甲', '乙', '丙', '丁', '戊'],
  answer: 0,
  questionType: 'A1',
  examType: 'physician',
  subject: '内科学',
  difficulty: 'medium',
  explanation: '',
  ...rest,
});

/** The whole B1 group, item after item. */
export const groupOf = (groupId: string, itemCount: number): ExamQuestion[] =>
  Array.from({ length: itemCount }, (_, itemOrder) => {
    // `groupOf('g', 2)` gives the ids g-0 and g-1, each with its own attempt id.
    const item = question(`${groupId}-${itemOrder}`, { questionType: 'B1', attemptId: `try-${groupId}-${itemOrder}` });
    return {
      ...item,
      group: {
        groupId,
        itemOrder,
        itemCount,
        questionType: 'B1',
        layoutMode: 'shared_options',
        sharedOptions: item.options,
        sharedStem: null,
      },
    };
  });
