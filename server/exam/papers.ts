import type { ExamUnit } from '@/contracts/examCatalog';
import { buildMockExamSectionTargets, type MockExamPlanSection } from '@/contracts/mockExamLink';
import { shuffled } from '@/core/lists';
import { isGroupedExamQuestionType, unitsUpTo } from '@/exam/groupedQuestions';
import { random } from '../random';
import { inUnits, questionsIn } from './scope';

/** The usual level of an exam first. */
const DIFFICULTIES = ['medium', 'hard', 'easy'] as const;

/**
 * How a paper can be filled whole: each type from one subject and of one difficulty, in the order of the paper. Null when
 * the bank does not hold enough.
 */
export function planSections(examType: string, unit: ExamUnit): MockExamPlanSection[] | null {
  const targets = buildMockExamSectionTargets(unit.questionTypes, unit.totalQuestions) ?? [];
  const sections = targets.map(({ questionType, target }): MockExamPlanSection | undefined => {
    const mode = isGroupedExamQuestionType(questionType) ? 'grouped' : 'standalone';
    const fills = (subject: string, difficulty: string) => {
      const units = inUnits(questionsIn({ examType, unit: unit.id, subject, questionType, difficulty }));
      return unitsUpTo(units, target).flat().length === target;
    };
    for (const difficulty of DIFFICULTIES) {
      const subject = shuffled(unit.subjects, random).find((candidate) => fills(candidate, difficulty));
      if (subject) return { questionType, target, subject, difficulty, mode };
    }
    return undefined;
  });
  return sections.length > 0 && sections.every((section) => section !== undefined) ? sections : null;
}

const BANDS: [least: number, sentence: string][] = [
  [90, '太稳了，这份卷子你已经握在手里。'],
  [80, '很扎实，把错的几道再看一眼就更漂亮了。'],
  [60, '过线了！哪里松，错题都替你标好了。'],
  [40, '底子在，挑错得最多的科目先补，会涨得很快。'],
  [0, '这次先当探路，错题都收好了，一道一道来。'],
];

/** Out of 100, whatever the size of the paper. */
export function scorePaper(right: number, total: number) {
  const score = Math.round((right / total) * 100);
  const scoreBandMessage = BANDS.find(([least]) => score >= least)?.[1] ?? '';
  return { score, totalScore: 100, scoreBandMessage };
}
