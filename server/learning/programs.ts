/*
 * Turns the exam catalog into learning programs, one per exam type, each with a snapshot of its
 * units and subjects. They are built once at load and published as the catalog. `findProgram`
 * gives the short form with subject nodes that goals and recommendations work with, and `nodesIn`
 * narrows it to the scope of a goal.
 */
import type { CurriculumUnit, LearningCatalog, LearningProgram } from '@/contracts/learning/catalog';
import type { LearningGoal } from '@/contracts/learning/goals';
import { sha256Hex } from '@/core/sha256';
import { ownEntry } from '@/core/text';
import { EXAM_CATALOG, subjectsOf, unitsOf } from '../exam/scope';

/** One subject of a program. Its name is the subject's own, by which practice finds its questions. */
export type KnowledgeNode = { id: string; name: string };

const DOMAIN_ID = 'medicine';
const PUBLISHED_AT = Date.UTC(2026, 0, 1);
/**
 * Goals store this id, so another prefix would cut them off from their programs.
 */
const programIdOf = (examType: string) => `exam-${examType}`;

function programOf([examType, name]: [string, string]): LearningProgram {
  const id = programIdOf(examType);
  const structure = ownEntry(EXAM_CATALOG.structures, examType);
  const group = EXAM_CATALOG.examGroups.find(({ examTypes }) => examTypes.includes(examType));
  const units = unitsOf(examType).map(
    (unit): CurriculumUnit => ({
      id: unit.id,
      name: unit.name,
      subjects: [...unit.subjects],
      questionTypes: [...unit.questionTypes],
      totalQuestions: unit.totalQuestions ?? null,
      durationMinutes: unit.durationMinutes ?? null,
    }),
  );
  // All of this goes into the hash below, including the order of keys and lists. Adding a field or
  // moving a subject gives the curriculum a new `versionKey`; the name of the program does not.
  const snapshot = {
    groupId: null,
    groupLabel: group?.label ?? null,
    frameworkOnly: structure?.frameworkOnly === true,
    description: structure?.description || null,
    subjects: [...subjectsOf(examType)],
    units,
  };
  const contentHash = sha256Hex(JSON.stringify(snapshot));
  return {
    id,
    code: examType,
    name,
    kind: structure?.frameworkOnly ? 'course' : 'exam',
    status: 'active',
    legacyExamType: examType,
    curriculum: {
      id: `${id}-curriculum`,
      versionKey: contentHash.slice(0, 12),
      name: structure?.name ?? name,
      sourceKind: 'legacy_exam_catalog',
      sourceReference: 'exam-catalog',
      contentHash,
      effectiveFrom: null,
      publishedAt: PUBLISHED_AT,
      snapshot,
    },
  };
}

const programs = Object.entries(EXAM_CATALOG.exams).map(programOf);

/** What can be made a goal: the exams and courses that practice has questions for. */
export const LEARNING_CATALOG: LearningCatalog = {
  catalogVersion: 1,
  domains: [
    {
      id: DOMAIN_ID,
      code: DOMAIN_ID,
      name: '医学',
      status: 'active',
      description: '医学考试与在校课程。',
      programs,
    },
  ],
};

export type Program = { id: string; domainId: string; name: string; examType: string; nodes: KnowledgeNode[] };

export function findProgram(id: string): Program | undefined {
  const program = programs.find((one) => one.id === id);
  if (!program) return undefined;
  // The id contains the name: 内科 in `exam-x` is `exam-x:内科`. Renaming a subject therefore makes a
  // new node, and goals that list the old id no longer find it.
  const nodes = program.curriculum.snapshot.subjects.map((name) => ({ id: `${id}:${name}`, name }));
  return { id, domainId: DOMAIN_ID, name: program.name, examType: program.code, nodes };
}

export const programFor = (examType: string) => findProgram(programIdOf(examType));

/** The subjects that a goal is about, in the order of the program. */
export function nodesIn({ programId, kind, knowledgeNodeIds }: LearningGoal['scope']): KnowledgeNode[] {
  // An unknown program gives an empty list, and ids that the program does not have are passed over
  // without an error.
  const nodes = findProgram(programId)?.nodes ?? [];
  return kind === 'program' ? nodes : nodes.filter(({ id }) => knowledgeNodeIds.includes(id));
}
