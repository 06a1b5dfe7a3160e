import type { ExamCatalog, ExamUnit } from '@/contracts/examCatalog';
import { ownEntry } from '@/core/text';
import type { ExamSessionState } from './session';

/** What is left to chance in a scope is drawn anew for each batch. */
type Random = () => number;

export const RANDOM_CHOICE = 'random';
const DIFFICULTIES = ['easy', 'medium', 'hard'] as const;
/** Types without options to choose from, which nobody gets by chance. */
export const NEVER_BY_CHANCE: readonly string[] = ['SA', 'TF'];

export const oneOf = <T>(choices: readonly T[], random: Random = Math.random): T | undefined =>
  choices[Math.floor(random() * choices.length)];

export const unitOf = ({ catalog, examType, unitId }: ExamSessionState): ExamUnit | undefined =>
  ownEntry(catalog?.structures ?? {}, examType)?.units.find(({ id }) => id === unitId);

export const subjectsOf = ({ catalog, examType }: ExamSessionState, unit: ExamUnit | undefined): readonly string[] =>
  unit?.subjects ?? ownEntry(catalog?.subjects ?? {}, examType) ?? [];

/** The types of the unit, or of every unit of the exam type. */
export function officialQuestionTypes(
  catalog: Pick<ExamCatalog, 'structures'> | null,
  examType: string,
  unit: ExamUnit | undefined,
): string[] {
  if (unit && unit.questionTypes.length > 0) return [...new Set(unit.questionTypes)];
  const units = ownEntry(catalog?.structures ?? {}, examType)?.units ?? [];
  return [...new Set(units.flatMap(({ questionTypes }) => questionTypes))];
}

/** The chosen subject, or one by chance: the more mistakes it has seen, the likelier. */
export function subjectForBatch(s: ExamSessionState, unit: ExamUnit | undefined, random: Random = Math.random): string {
  if (s.subject) return s.subject;
  const subjects = subjectsOf(s, unit);
  const errorRateOf = (subject: string) =>
    s.weakness.find((entry) => entry.examType === s.examType && entry.subject === subject)?.errorRate ?? 0;
  const weights = subjects.map((subject) => 1 + errorRateOf(subject) / 20);
  let left = random() * weights.reduce((sum, weight) => sum + weight, 0);
  const drawn = subjects.find((_, at) => {
    left -= weights[at];
    return left <= 0;
  });
  return drawn ?? subjects.at(-1) ?? '';
}

export function questionTypeForBatch(
  { questionType, catalog, examType }: ExamSessionState,
  unit: ExamUnit | undefined,
  random: Random = Math.random,
): string {
  if (questionType !== RANDOM_CHOICE) return questionType;
  const types = officialQuestionTypes(catalog, examType, unit);
  const drawable = types.filter((type) => !NEVER_BY_CHANCE.includes(type));
  return oneOf(drawable, random) ?? types.at(0) ?? 'A1';
}

export const difficultyForBatch = ({ difficulty }: ExamSessionState, random: Random = Math.random): string =>
  difficulty === RANDOM_CHOICE ? (oneOf(DIFFICULTIES, random) ?? 'medium') : difficulty;
