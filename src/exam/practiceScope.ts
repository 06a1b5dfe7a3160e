/*
 * Fits a remembered or requested practice scope to what the exam catalog offers now. A stored
 * value is first checked for shape alone; resolving it then settles exam type, mode, unit, subject
 * and question type in that order, because each choice limits the later ones. A request from
 * another page takes a stricter path, which gives null instead of moving to another exam type or
 * subject. If the catalog can't be loaded, the failure is turned into a title and a hint.
 */
import { ApiError, NetworkError } from '@/api/errors';
import type { ExamCatalog } from '@/contracts/examCatalog';
import { createStoredValue, type KeyValueStore } from '@/core/storage';
import { isRecord, ownEntry } from '@/core/text';
import { officialQuestionTypes, RANDOM_CHOICE } from './batchChoices';
import { MODES, type PracticeMode } from './modes';
import type { ExamScope } from './session';
import { examLastConfigKey } from './sessionKeys';

const DIFFICULTIES = ['easy', 'medium', 'hard', RANDOM_CHOICE];

/** What was practised last, kept on this phone for each account. */
export type PersistedPracticeConfig = Omit<ExamScope, 'chapter'> & {
  mode: PracticeMode;
  chapter?: string;
  savedAt: number;
};

/**
 * Both bounds are inclusive and count UTF-16 units, as `length` does.
 */
const isText = (value: unknown, most: number, least = 0): value is string =>
  typeof value === 'string' && value.length >= least && value.length <= most;

/**
 * One unusable field voids the whole config, except `savedAt`, which falls back to 0.
 */
export function parsePersistedPracticeConfig(value: unknown): PersistedPracticeConfig | null {
  if (!isRecord(value)) return null;
  const { examType, unitId, subject, chapter = '', questionType, difficulty } = value;
  // Taking the id from MODES rather than from the input gives it the type PracticeMode without a
  // cast.
  const mode = MODES.find(({ id }) => id === value.mode)?.id;
  if (!mode || !isText(examType, 200, 1) || !isText(unitId, 200) || !isText(subject, 200)) return null;
  if (!isText(chapter, 100) || !isText(questionType, 100, 1) || !DIFFICULTIES.includes(String(difficulty))) return null;
  const savedAt = Number(value.savedAt);
  return {
    mode,
    examType,
    unitId,
    subject,
    ...(chapter && { chapter }),
    questionType,
    difficulty: String(difficulty),
    savedAt: Number.isFinite(savedAt) ? savedAt : 0,
  };
}

export const lastPracticeScope = (store: KeyValueStore, accountId: string | null) =>
  createStoredValue(store)({ key: examLastConfigKey(accountId), decode: parsePersistedPracticeConfig });

/** The nearest scope that the catalog still offers. */
export function resolvePersistedPracticeConfig(
  config: PersistedPracticeConfig,
  catalog: ExamCatalog,
): PersistedPracticeConfig | null {
  const examTypes = Object.keys(catalog.exams);
  // The stored type wins, then physician, then whatever the catalog lists first. A stored 'nurse'
  // that is gone becomes 'physician'.
  const examType = [config.examType, 'physician'].find((type) => examTypes.includes(type)) ?? examTypes.at(0);
  if (examType === undefined) return null;
  const structure = ownEntry(catalog.structures, examType);
  const units = structure?.units ?? [];
  // A mock exam needs units that are more than a framework; without them the mode drops to daily.
  const hasPapers = units.length > 0 && !structure?.frameworkOnly;
  const mode = config.mode === 'exam' && !hasPapers ? 'daily' : config.mode;
  const isExam = mode === 'exam';
  // Daily practice can go on without a unit, and its id then becomes ''. An exam can't, so it
  // takes the first.
  const unit = units.find(({ id }) => id === config.unitId) ?? (isExam ? units[0] : undefined);

  const subjects = unit?.subjects.length ? unit.subjects : (ownEntry(catalog.subjects, examType) ?? []);
  // An empty subject means any subject, which an exam doesn't allow; there it is replaced by the
  // first one.
  const keepsSubject = subjects.includes(config.subject) || (!isExam && config.subject === '');
  const subject = keepsSubject ? config.subject : (subjects[0] ?? '');

  const pool = isExam ? [] : (ownEntry(catalog.poolQuestionTypes, examType) ?? []);
  const known = Object.keys(catalog.qtLabels);
  // Types without a label are dropped, since the user could not be shown a name for them.
  const allowed = [...officialQuestionTypes(catalog, examType, unit), ...pool].filter((type) => known.includes(type));
  const keepsType = allowed.includes(config.questionType) || (!isExam && config.questionType === RANDOM_CHOICE);
  // If nothing is allowed, the first labelled type stands in; null follows only when the catalog
  // has no labels at all.
  const questionType = keepsType ? config.questionType : (allowed.at(0) ?? known.at(0));
  if (questionType === undefined) return null;

  const unitId = unit?.id ?? '';
  const { chapter, ...rest } = config;
  // Compared with the values as stored: a unit that is gone changes `unitId` to '' or to another
  // id, and that alone drops the chapter.
  const sameScope =
    examType === config.examType &&
    unitId === config.unitId &&
    subject === config.subject &&
    questionType === config.questionType;
  // A chapter is kept only beside a definite subject, type and difficulty.
  const isFixed = subject !== '' && questionType !== RANDOM_CHOICE && config.difficulty !== RANDOM_CHOICE;
  const keepsChapter = chapter && !isExam && sameScope && isFixed;
  // `rest` comes first so that the resolved fields replace the stored ones; `difficulty` and
  // `savedAt` pass through unchanged.
  return { ...rest, mode, examType, unitId, subject, questionType, ...(keepsChapter && { chapter }) };
}

type PracticeQuick = { examType?: unknown; subject?: unknown; questionType?: unknown; difficulty?: unknown };

/** The scope that another page asks for, as far as the catalog has it. */
export function resolvePracticeQuick(
  { examType, subject, questionType, difficulty }: PracticeQuick,
  catalog: ExamCatalog,
) {
  const units = ownEntry(catalog.structures, String(examType))?.units ?? [];
  const unit = units.find(({ subjects }) => subjects.includes(String(subject)));
  // An unknown type is replaced by the unit's first, but an unknown subject finds no unit and ends
  // in null.
  const type = unit?.questionTypes.find((offered) => offered === questionType) ?? unit?.questionTypes.at(0);
  if (!unit || type === undefined) return null;
  return {
    mode: 'daily' as const,
    examType: String(examType),
    unitId: unit.id,
    subject: String(subject),
    questionType: type,
    difficulty: DIFFICULTIES.includes(String(difficulty)) ? String(difficulty) : 'medium',
  };
}

/** Why there is nothing to choose from, as far as the failure tells. */
export function examCatalogFailureCopy(error: unknown): { title: string; hint: string } {
  if (error instanceof NetworkError) {
    return error.kind === 'timeout'
      ? {
          title: '学习目录加载超时',
          hint: '服务器没有在本次等待时间内返回。点下面重新加载，不会丢失已保存的学习记录。',
        }
      : {
          title: '暂时连不上学习服务',
          hint: '请确认手机网络可用后重新加载。无法仅凭这次失败判断是手机设置还是服务器问题。',
        };
  }
  // Server errors and an expired login get their own advice; other API errors, such as 404, fall
  // through to the general text at the end.
  if (error instanceof ApiError && error.status >= 500) {
    return { title: '学习服务暂时忙', hint: '目录没有正常返回。稍后点下面重新加载，已有学习数据不会受影响。' };
  }
  if (error instanceof ApiError && error.status === 401) {
    return { title: '登录状态需要刷新', hint: '请重新登录后再打开学习页，你原来的学习记录仍保存在账号中。' };
  }
  return {
    title: '学习目录暂时没加载出来',
    hint: '点下面重新加载。若反复失败，可稍后再试，已有学习记录不会因此丢失。',
  };
}
