/*
 * Checks how a stored practice config is parsed and then fitted to a small catalog, and how a
 * request from another page is fitted. The cases change one valid config a little at a time, so
 * each shows which fields move and whether the chapter survives.
 */
import { expect, it } from 'vitest';
import type { ExamCatalog } from '@/contracts/examCatalog';
import { parsePersistedPracticeConfig, resolvePersistedPracticeConfig, resolvePracticeQuick } from './practiceScope';

const unit = (id: string, subjects: string[], questionTypes: string[]) => ({
  id,
  name: id,
  subjects,
  questionTypes,
  totalQuestions: 100,
  durationMinutes: 60,
});
/**
 * The catalog has deliberate gaps: `courses` is a framework without papers, `ghost` has no entry
 * in `qtLabels`, and SA is offered by the pool but by neither unit of `physician`.
 */
const catalog: ExamCatalog = {
  exams: { physician: '执业医师', courses: '课程' },
  examGroups: [],
  subjects: { physician: ['内科学', '外科学'], courses: ['解剖学'] },
  qtLabels: { A1: 'A1', A2: 'A2', SA: '简答' },
  structures: {
    physician: { units: [unit('u1', ['内科学'], ['A1', 'A2']), unit('u2', ['外科学'], ['A2', 'ghost'])] },
    courses: { frameworkOnly: true, units: [unit('c1', ['解剖学'], ['A1'])] },
  },
  poolQuestionTypes: { physician: ['SA'] },
};
const stored = {
  mode: 'daily',
  examType: 'physician',
  unitId: 'u1',
  subject: '内科学',
  chapter: '心血管',
  questionType: 'A1',
  difficulty: 'medium',
  savedAt: '12',
};

// Each row holds a name, the change made to `stored`, and the fields that differ after resolving.
it.each([
  ['all that fits', {}, {}],
  [
    'an exam without a paper',
    { mode: 'exam', examType: 'courses', unitId: 'c1', subject: '解剖学' },
    { mode: 'daily', chapter: '心血管' },
  ],
  ['an exam without its unit', { mode: 'exam', unitId: 'gone' }, { unitId: 'u1', chapter: undefined }],
  ['a subject that moved', { unitId: 'u2' }, { subject: '外科学', questionType: 'A2', chapter: undefined }],
  ['any subject', { subject: '' }, { subject: '', chapter: undefined }],
  [
    'a type that nobody can name',
    { unitId: 'u2', subject: '外科学', questionType: 'ghost' },
    { questionType: 'A2', chapter: undefined },
  ],
  ['a type of the pool', { questionType: 'SA' }, { questionType: 'SA' }],
  ['an exam type that is gone', { examType: 'nurse' }, { examType: 'physician', chapter: undefined }],
])('keeps %s', (_, change, expected) => {
  const config = parsePersistedPracticeConfig({ ...stored, ...change });
  const resolved = config && resolvePersistedPracticeConfig(config, catalog);
  // `toEqual` treats an undefined property like a missing one, so `chapter: undefined` means that
  // the chapter was dropped. The stored text '12' must come back as the number 12.
  expect(resolved).toEqual({ ...stored, ...change, savedAt: 12, ...expected });
});

it.each([
  [null],
  [{ ...stored, mode: 'quiz' }],
  [{ ...stored, examType: '' }],
  [{ ...stored, chapter: null }],
  [{ ...stored, chapter: 'x'.repeat(101) }],
  [{ ...stored, difficulty: 'insane' }],
])('takes %o for nothing', (value) => {
  // A null chapter is refused although a missing one is accepted, because the default in the
  // parser fills in for undefined only.
  expect(parsePersistedPracticeConfig(value)).toBeNull();
});

it('fits what another page asks for to the first unit that has it', () => {
  // u1 offers A1 but not this subject. The subject picks u2, and the type then falls back to A2,
  // the first one there.
  expect(resolvePracticeQuick({ examType: 'physician', subject: '外科学', questionType: 'A1' }, catalog)).toMatchObject(
    {
      unitId: 'u2',
      questionType: 'A2',
      difficulty: 'medium',
    },
  );
  expect(resolvePracticeQuick({ examType: 'physician', subject: '妇产科学' }, catalog)).toBeNull();
  // Plain objects inherit a property called `constructor`; it must not pass for an exam type.
  expect(resolvePracticeQuick({ examType: 'constructor', subject: '内科学' }, catalog)).toBeNull();
});
