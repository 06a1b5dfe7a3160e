/*
 * Derives from the session state and the chapter answer what a practice setup can offer: per kind
 * of choice a picker with options, selected key and resulting action, plus the rows that name the
 * current values. Nothing is dispatched here; `choose` only returns an action for the caller to
 * send. The chapter options are built once and serve both their picker and the text of their row.
 * In a mock exam, options for any unit or a random type drop out, and rows that the paper decides
 * are disabled or left out.
 */
import type { IconName, PickerOption } from '@/components/ui';
import type { PracticeChapterCatalog, PracticeScopeInventory } from '@/contracts/practice';
import { ownEntry } from '@/core/text';
import { officialQuestionTypes, RANDOM_CHOICE, subjectsOf, unitOf } from '@/exam/batchChoices';
import { MODES } from '@/exam/modes';
import type { ExamSessionAction, ExamSessionState } from '@/exam/session';
import type { ScopeAnswer } from './useScopeAnswer';

export const UNCLASSIFIED_PRACTICE_CHAPTER = '__unclassified__';

const DIFFICULTIES: readonly PickerOption[] = [
  { key: RANDOM_CHOICE, label: '随机难度', sub: '每一批从简单、中等、困难中随机' },
  { key: 'easy', label: '简单' },
  { key: 'medium', label: '中等' },
  { key: 'hard', label: '困难' },
];
const RANDOM_TYPE: PickerOption = { key: RANDOM_CHOICE, label: '随机题型', sub: '只在当前考试的正式题型中随机' };
const ANY_CHAPTER: PickerOption = { key: '', label: '不限章节', sub: '在当前科目中混合练习' };

export type PickerKind = 'mode' | 'examType' | 'unit' | 'subject' | 'chapter' | 'questionType' | 'difficulty';

type Picker = {
  title: string;
  subtitle: string;
  icon: IconName;
  /** As many as the window has room for, where it is left out. */
  columns?: 1;
  options: PickerOption[];
  selected: string;
  choose(key: string): ExamSessionAction;
};

export function buildPracticeChapterOptions(catalog: PracticeChapterCatalog | null): PickerOption[] {
  // A null catalogue yields no chapters and no unclassified entry, which leaves "any chapter" as
  // the only option.
  const { chapters = [], unclassified } = catalog ?? {};
  return [
    ANY_CHAPTER,
    ...chapters.map(({ id, label, availableNow, eligibleCount }) => ({
      key: id,
      label,
      sub: `现在可练 ${availableNow} 道 · 共 ${eligibleCount} 道`,
    })),
    ...(unclassified
      ? [
          {
            key: unclassified.id,
            label: unclassified.label,
            sub: `旧题暂未细分章节 · 现在可练 ${unclassified.availableNow} 道`,
          },
        ]
      : []),
  ];
}

/**
 * The empty key is found even with a null catalogue, because "any chapter" is in the list from the
 * start.
 */
export const hasChapter = (catalog: PracticeChapterCatalog | null, chapter: string) =>
  buildPracticeChapterOptions(catalog).some(({ key }) => key === chapter);

export const practiceChapterDisplayName = (chapter: string) =>
  chapter === UNCLASSIFIED_PRACTICE_CHAPTER ? '未分类' : chapter;

export function practiceInventoryCopy(inventory: PracticeScopeInventory): { primary: string; secondary: string } {
  // Anything but an explicit false in `aggregate` gets the "in total" wording. For the second line
  // recent practice outranks an empty pool: with 5 recently practised and 0 eligible questions,
  // the text speaks of the 5.
  const { aggregate, availableNow, eligibleCount, recentlyPracticedCount } = inventory;
  return {
    primary: `${aggregate === false ? '当前范围可练' : '当前范围合计可练'} ${availableNow} 题`,
    secondary:
      recentlyPracticedCount > 0
        ? `另有 ${recentlyPracticedCount} 题近两天练过，本轮先避开`
        : eligibleCount === 0
          ? '当前筛选暂无可练题；补题完成后可点右侧刷新'
          : '按当前题库与可下发规则实时核对',
  };
}

/** What can be chosen for a practice, and how each choice is called now. */
export function practiceChoices(s: ExamSessionState, chapters: ScopeAnswer<PracticeChapterCatalog>) {
  const { catalog, examType, mode } = s;
  const structure = ownEntry(catalog?.structures ?? {}, examType);
  // A structure that is only a framework holds course groups instead of exam units, so titles,
  // labels and the units' subtexts switch their wording on this flag.
  const courses = structure?.frameworkOnly === true;
  const isExam = mode === 'exam';
  const unit = unitOf(s);
  const subjects = subjectsOf(s, unit);
  // Gives the subject to fall back on when the exam type or unit changes; it is empty if the
  // catalogue lists none.
  const firstSubjectOf = (type: string) => ownEntry(catalog?.subjects ?? {}, type)?.[0] ?? '';
  const labels = catalog?.qtLabels ?? {};
  // If a type appears in several groups, the last of them wins; a type in none goes under "其他".
  const groupOf = (type: string) =>
    catalog?.examGroups.findLast(({ examTypes }) => examTypes.includes(type))?.label ?? '其他';

  const official = officialQuestionTypes(catalog, examType, unit);
  const pool = isExam ? [] : (ownEntry(catalog?.poolQuestionTypes ?? {}, examType) ?? []);
  // Official types come first, then those found in the pool, without duplicates: official A, B and
  // pool B, C give A, B, C. Where no official types are known, every labelled type stands in for
  // them.
  const types = [...new Set([...(official.length > 0 ? official : Object.keys(labels)), ...pool])];
  const typeOptions = types.map((key) => ({ key, label: ownEntry(labels, key) ?? key }));
  const anyUnit: PickerOption = { key: '', label: courses ? '不限课程组' : '不限单元' };
  const units = structure?.units ?? [];

  // After an error the answer's value is disregarded, so the picker offers "any chapter" alone, as
  // its subtitle then says.
  const chapterOptions = buildPracticeChapterOptions(chapters.status === 'error' ? null : chapters.value);
  const pickers: Record<PickerKind, Picker> = {
    mode: {
      title: '切换学习方式',
      subtitle: '范围选择会保留，只切换作答和评分的方式。',
      icon: 'swap-horizontal-outline',
      columns: 1,
      options: MODES.map(({ id, label, hint, time }) => ({ key: id, label, sub: `${hint} · ${time}` })),
      selected: mode,
      // The picker hands back a plain string. Looking it up in `MODES` narrows it to a real mode,
      // and an unknown key keeps the present one.
      choose: (key) => ({ type: 'SET_MODE', mode: MODES.find(({ id }) => id === key)?.id ?? mode }),
    },
    examType: {
      title: '选择学习目标',
      subtitle: '按考试阶段与医学课程分类，选择后再细化课程组和科目。',
      icon: 'school-outline',
      options: Object.entries(catalog?.exams ?? {}).map(([key, label]) => ({ key, label, group: groupOf(key) })),
      selected: examType,
      // The subject travels with the new type, so that one belonging to the previous exam isn't
      // carried over.
      choose: (key) => ({ type: 'SET_EXAM_TYPE', examType: key, subject: firstSubjectOf(key) }),
    },
    unit: {
      title: courses ? '选择课程组' : '选择考试单元',
      subtitle: courses
        ? '按专业方向聚合常见课程；进入后可继续选择具体科目。'
        : isExam
          ? '模拟考场按正式单元组卷，不能选择不限单元。'
          : '限定单元可以让本次练习更聚焦。',
      icon: 'cube-outline',
      options: [
        ...(isExam ? [] : [anyUnit]),
        ...units.map(({ id, name, subjects: own, totalQuestions, durationMinutes }) => ({
          key: id,
          label: name,
          sub: courses ? `${own.length} 门课程` : `${totalQuestions}题 · ${durationMinutes}分钟`,
        })),
      ],
      selected: s.unitId,
      choose(key) {
        const chosen = units.find(({ id }) => id === key);
        // The "any unit" key is empty and matches no unit: the subject then comes from the exam
        // type and `questionType` is undefined. A real unit brings its own first subject and first
        // question type.
        const subject = chosen?.subjects[0] ?? firstSubjectOf(examType);
        return { type: 'SET_UNIT', unitId: key, subject, questionType: chosen?.questionTypes[0] };
      },
    },
    subject: {
      title: courses ? '选择课程' : '选择练习科目',
      subtitle: '选择“不限”时会结合当前题库与薄弱项随机抽取。',
      icon: 'library-outline',
      options: [{ key: '', label: '不限（随机）' }, ...subjects.map((subject) => ({ key: subject, label: subject }))],
      selected: s.subject,
      choose: (subject) => ({ type: 'SET_SUBJECT', subject }),
    },
    chapter: {
      title: '选择章节或考点',
      subtitle:
        chapters.status === 'error'
          ? '章节目录暂时没读取成功，你仍可选择不限章节。'
          : '只展示题库里已有可靠标签的章节；旧题不乱猜，统一放在“未分类”。',
      icon: 'layers-outline',
      columns: 1,
      options: chapterOptions,
      selected: s.chapter,
      choose: (chapter) => ({ type: 'SET_CHAPTER', chapter }),
    },
    questionType: {
      title: '选择题型',
      subtitle: '随机只会从当前考试的正式题型中抽取；模拟考场按官方题型结构组卷。',
      icon: 'extension-puzzle-outline',
      columns: 1,
      options: [...(isExam ? [] : [RANDOM_TYPE]), ...typeOptions],
      selected: s.questionType,
      choose: (questionType) => ({ type: 'SET_QTYPE', questionType }),
    },
    difficulty: {
      title: '选择练习难度',
      subtitle: '随机会在每次取下一批题时重新选择；也可固定简单、中等或困难。',
      icon: 'options-outline',
      columns: 1,
      options: [...DIFFICULTIES],
      selected: s.difficulty,
      choose: (difficulty) => ({ type: 'SET_DIFF', difficulty }),
    },
  };

  // The tests run in the order in which the learner has to settle things: a subject first, then a
  // fixed type and difficulty, and only then a chapter.
  const chapterValue = () => {
    if (!s.subject) return '先选具体科目';
    if (s.questionType === RANDOM_CHOICE || s.difficulty === RANDOM_CHOICE) return '先固定题型和难度';
    // An empty chapter matches the "any chapter" option, so the last line is reached only by a
    // chapter that the list lacks, for instance a chosen one while the catalogue is still being
    // read.
    const chosen = chapterOptions.find(({ key }) => key === s.chapter)?.label;
    if (chosen) return chosen;
    return chapters.status === 'loading' ? '正在读取章节…' : '不限（目录暂不可用）';
  };
  // A row's text can differ from its picker's selection: a mock exam shows fixed wording whatever
  // the state holds. The unit row needs a structure with units, and the chapter row exists outside
  // mock exams only.
  const rows: { kind: PickerKind; label: string; value: string; disabled?: boolean }[] = [
    {
      kind: 'examType',
      label: '考试类型',
      value: ownEntry(catalog?.exams ?? {}, examType) ?? examType,
    },
    ...(units.length > 0
      ? [
          {
            kind: 'unit' as const,
            label: courses ? '课程组' : '单元',
            value: unit?.name ?? anyUnit.label,
          },
        ]
      : []),
    {
      kind: 'subject',
      label: courses ? '课程' : '科目',
      value: isExam ? '按单元科目组卷' : s.subject || '不限（随机）',
      disabled: isExam,
    },
    ...(isExam ? [] : [{ kind: 'chapter' as const, label: '章节/考点', value: chapterValue() }]),
    {
      kind: 'questionType',
      label: '题型',
      value: isExam
        ? '按正式题型分布'
        : s.questionType === RANDOM_CHOICE
          ? RANDOM_TYPE.label
          : (ownEntry(labels, s.questionType) ?? s.questionType),
      disabled: isExam,
    },
    {
      kind: 'difficulty',
      label: '难度',
      value: isExam ? '按组卷计划分配' : (DIFFICULTIES.find(({ key }) => key === s.difficulty)?.label ?? s.difficulty),
      disabled: isExam,
    },
  ];
  return { structure, courses, pickers, rows, mode: MODES.find(({ id }) => id === mode) };
}
