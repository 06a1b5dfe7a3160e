import type { EducationStudyPolicy, PetCatalog, PetProfile } from '@/contracts/pet';
import { studyPolicy } from './catalogPolicy';

export type StudySubject = {
  name: string;
  state: 'completed' | 'current' | 'ahead';
  /** Lessons learned of this subject, and how many it takes. */
  learned: number;
  lessons: number;
};

export type StudyStage = {
  policy: EducationStudyPolicy | null;
  done: number;
  required: number;
  /** The one subject that is learned now. */
  current: string;
  subjects: StudySubject[];
};

/** For a pet that has learned all there is. */
export const finishedSchoolText = (name: string) => `${name}已完成当前最高学历阶段，继续答题保持状态吧～`;

/** How the lessons of the pet's stage of school are shared among its subjects: one after the other. */
export function studyStage(catalog: PetCatalog, pet: PetProfile): StudyStage {
  const policy = studyPolicy(catalog, pet.education || 'kindergarten');
  const progress = Math.max(0, pet.studyProgress ?? 0);
  const names = policy?.subjects.length ? policy.subjects : [pet.studyingSubject || '自由学习'];
  const required = policy?.requiredSessions ?? Math.max(1, progress + 1);
  const done = Math.min(required, progress);
  const each = Math.max(1, Math.ceil(required / names.length));
  const at = done >= required ? names.length : Math.min(names.length - 1, Math.floor(done / each));
  const subjects = names.map((name, index): StudySubject => {
    const lessons = Math.max(0, Math.min(each, required - index * each));
    const learned = Math.max(0, Math.min(lessons, done - index * each));
    return { name, state: index < at ? 'completed' : index === at ? 'current' : 'ahead', learned, lessons };
  });
  return { policy, done, required, current: names[Math.min(at, names.length - 1)], subjects };
}
