/*
 * Reads the loosely typed content of an import candidate and turns it into a title and a body,
 * giving placeholders for missing titles and leaving out an unusable answer.
 */
import type { StudyContentImportCandidate } from '@/contracts/studyImport';
import { optionLabel } from '@/exam/optionLabels';

/**
 * Only null and undefined become empty; 0 and false are kept as text.
 */
const said = (value: unknown) => (value === undefined || value === null ? '' : String(value));

/** The place of the right option; a missing answer is none. */
export const answerOf = ({ answer }: StudyContentImportCandidate['content']): number | null => {
  // Number('') and Number(null) are 0, which would point at option A, so blank values become NaN
  // first. The next line then rejects NaN, 1.5 and -1.
  const place = said(answer).trim() === '' ? Number.NaN : Number(answer);
  return Number.isInteger(place) && place >= 0 ? place : null;
};

export const optionsOf = ({ options }: StudyContentImportCandidate['content']): string[] =>
  Array.isArray(options) ? options.map(said) : [];

/** What a candidate says, in two texts. */
export function candidateCopy({ kind, content }: Pick<StudyContentImportCandidate, 'kind' | 'content'>) {
  if (kind === 'knowledge_card') return { title: said(content.front) || '未命名知识卡', body: said(content.back) };
  const answer = answerOf(content);
  const lines = [
    ...optionsOf(content).map((option, at) => `${optionLabel(at)}. ${option}`),
    ...(answer === null ? [] : [`答案：${optionLabel(answer)}`]),
    said(content.explanation),
  ];
  // An empty explanation leaves a newline at the end, which trim removes.
  return { title: said(content.question) || '未命名题目', body: lines.join('\n').trim() };
}
