/**
 * A mock exam is cut into sections: questions of one type that follow each other. Whoever has left a section cannot go
 * back to it, and only the step from its last question leads out of it.
 */
type Questions = readonly { questionType?: string }[];

const typeOf = (question: Questions[number]) => question.questionType ?? '';

const clamp = (value: number, min: number, max: number) => Math.max(min, Math.min(max, value));

export const sectionStarts = (questions: Questions): number[] =>
  questions.flatMap((question, at) => (at === 0 || typeOf(question) !== typeOf(questions[at - 1]) ? [at] : []));

export function sectionIndexOf(questions: Questions): number[] {
  const starts = sectionStarts(questions);
  return questions.map((_, at) => starts.findLastIndex((start) => start <= at));
}

export const sectionTypes = (questions: Questions) => sectionStarts(questions).map((start) => typeOf(questions[start]));

export const sectionCount = (questions: Questions) => sectionStarts(questions).length;

export const sectionOfIndex = (questions: Questions, index: number) => sectionIndexOf(questions)[index] ?? 0;

/** The first and last question that can be reached without leaving the section the user has come to. */
function reachable(questions: Questions, maxSection: number, examMode: boolean): [number, number] {
  const starts = sectionStarts(questions);
  const last = Math.max(questions.length - 1, 0);
  if (!examMode || starts.length < 2) return [0, last];
  const section = clamp(maxSection, 0, starts.length - 1);
  return [starts[section], (starts[section + 1] ?? questions.length) - 1];
}

export const minReviewableIdx = (questions: Questions, maxSection: number, examMode: boolean) =>
  reachable(questions, maxSection, examMode)[0];

export const clampGotoIdx = (questions: Questions, maxSection: number, idx: number, examMode: boolean) =>
  clamp(idx, ...reachable(questions, maxSection, examMode));

export const crossesIntoLaterSection = (questions: Questions, fromIdx: number, toIdx: number, examMode: boolean) =>
  examMode && sectionOfIndex(questions, toIdx) > sectionOfIndex(questions, fromIdx);

export const advanceMaxSection = (questions: Questions, maxSection: number, index: number) =>
  Math.max(maxSection, sectionOfIndex(questions, index));

export const isSectionLocked = (questions: Questions, sectionIdx: number, maxSection: number, examMode: boolean) =>
  examMode && sectionCount(questions) > 1 && sectionIdx < maxSection;
