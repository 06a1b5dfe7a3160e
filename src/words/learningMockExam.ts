/*
 * Builds a timed paper from quiz sets, holds the learner's progress through it and works out the
 * result. Flattening a bundle gives one list of questions in a fixed order with stable keys, and
 * validation, new drafts, repair, hand-in and grading all work from that list. A draft carries its
 * whole bundle, while answers and request ids are records under the question keys. Whether an
 * answer is correct is read from the replies passed in, not decided here.
 */
import {
  LEARNING_QUESTION_COUNTS,
  LEARNING_QUESTION_KINDS,
  type LearningQuestionKind,
  type LearningQuizAnswerResult,
  type LearningQuizItem,
  type LearningQuizSet,
  type WordbookScope,
} from '@/contracts/words';

export const LEARNING_MOCK_EXAM_DURATION_MINUTES = 25;
/**
 * The length a flattened paper must have, compared at the end of the validation.
 */
const PAPER_SIZE = LEARNING_QUESTION_KINDS.reduce((sum, kind) => sum + LEARNING_QUESTION_COUNTS[kind], 0);

export type LearningMockExamSection = {
  kind: LearningQuestionKind;
  set: LearningQuizSet;
  /** Where the set came from. */
  source: string;
};

/** A whole paper, so that it can be gone on with where there is no network. */
export type LearningMockExamBundle = {
  id: string;
  title: string;
  scope: WordbookScope;
  topic: string;
  durationMinutes: number;
  sections: LearningMockExamSection[];
};

export type LearningMockExamItem = Omit<LearningQuizItem, 'id'> & {
  /** Names the question in answers and request ids. */
  key: string;
  setId: string;
  itemId: string;
  kind: LearningQuestionKind;
  source: string;
  /**
   * The place among the sorted sections, which can differ from the place in the bundle.
   */
  sectionIndex: number;
  ordinal: number;
  passage?: string;
};

/** A paper that is being answered. Answers and request ids lie under the keys of their questions. */
export type LearningMockExamDraft = {
  /**
   * A stored draft with another version is read back as none.
   */
  version: 1;
  bundle: LearningMockExamBundle;
  startedAt: number;
  /**
   * A fixed point in time, so it does not move while the draft is laid aside.
   */
  deadlineAt: number;
  currentIndex: number;
  answers: Record<string, number>;
  /** Made once, so that an answer handed in again is known for the same. */
  requestIds: Record<string, string>;
};

export type LearningMockExamAnswer = { item: LearningMockExamItem; answer: number; clientRequestId: string };
export type LearningMockExamReplies = Readonly<Record<string, LearningQuizAnswerResult>>;

type MarkedItem = {
  item: LearningMockExamItem;
  /**
   * Null when the question was not answered; the result below is null when there is no reply to
   * it.
   */
  selectedIndex: number | null;
  result: LearningQuizAnswerResult | null;
};

export type LearningMockExamGrade = {
  total: number;
  answered: number;
  correct: number;
  percent: number;
  marked: MarkedItem[];
  byKind: Record<LearningQuestionKind, { total: number; correct: number }>;
};

/** The questions in the order of the paper. */
export const flattenLearningMockExam = ({ sections }: LearningMockExamBundle): LearningMockExamItem[] =>
  LEARNING_QUESTION_KINDS.flatMap((kind) => sections.filter((section) => section.kind === kind)).flatMap(
    ({ kind, set, source }, sectionIndex) =>
      set.items.slice(0, LEARNING_QUESTION_COUNTS[kind]).map(({ id, ...item }, ordinal) => ({
        ...item,
        key: `${set.id}:${id}`,
        setId: set.id,
        itemId: id,
        kind,
        source,
        sectionIndex,
        ordinal,
        passage: set.passage,
      })),
  );

/** Null for a whole paper, else what is wrong with it. */
export function validateLearningMockExamBundle(bundle: LearningMockExamBundle): string | null {
  // The first problem found is returned, in the order of the kinds. Only the first section of each
  // kind is looked at here.
  for (const kind of LEARNING_QUESTION_KINDS) {
    const section = bundle.sections.find((one) => one.kind === kind);
    if (!section) return `missing_${kind}`;
    if (section.set.items.length < LEARNING_QUESTION_COUNTS[kind]) return `insufficient_${kind}`;
  }
  // With those sections full, the total can only be too high, through a further section of a kind
  // that is already there.
  return flattenLearningMockExam(bundle).length === PAPER_SIZE ? null : 'invalid_total';
}

export function createLearningMockExamDraft(
  bundle: LearningMockExamBundle,
  startedAt = Date.now(),
): LearningMockExamDraft {
  // Drops everything but letters, digits, underscores and hyphens and keeps the last 20
  // characters, which holds the request id well below the 120 that a repair accepts.
  const paper = bundle.id.replace(/[^\w-]/g, '').slice(-20);
  // The index tells the questions of a paper apart, the start time two attempts at the same paper.
  const requestId = (index: number) => `learning_mock_${paper}_${index}_${startedAt.toString(36)}`;
  return {
    version: 1,
    bundle,
    startedAt,
    deadlineAt: startedAt + bundle.durationMinutes * 60_000,
    currentIndex: 0,
    answers: {},
    requestIds: Object.fromEntries(flattenLearningMockExam(bundle).map(({ key }, index) => [key, requestId(index)])),
  };
}

/**
 * Options are numbered 0 to 3. A fraction or a number held as a string is refused.
 */
const isOption = (value: unknown) => Number.isInteger(value) && Number(value) >= 0 && Number(value) <= 3;
/**
 * A question whose id fails this loses it, and its answer is then left out of the hand-in.
 */
const isRequestId = (value: unknown) => typeof value === 'string' && value.length >= 8 && value.length <= 120;

/** A place in the paper, whatever was asked for. */
export const boundedIndex = (index: number, count: number): number =>
  Number.isFinite(index) && count > 0 ? Math.min(count - 1, Math.max(0, Math.floor(index))) : 0;

/** Leaves out of a draft what does not belong to its paper. */
export function normalizeLearningMockExamDraft(draft: LearningMockExamDraft): LearningMockExamDraft {
  // The bundle decides which questions exist, so its sections must be intact before a draft is
  // repaired.
  const keys = flattenLearningMockExam(draft.bundle).map(({ key }) => key);
  // A missing record is treated as an empty one.
  const kept = <T>(held: Record<string, T> | undefined, isValid: (value: T) => boolean) =>
    Object.fromEntries(Object.entries(held ?? {}).filter(([key, value]) => keys.includes(key) && isValid(value)));
  return {
    ...draft,
    currentIndex: boundedIndex(draft.currentIndex, keys.length),
    answers: kept(draft.answers, isOption),
    requestIds: kept(draft.requestIds, isRequestId),
  };
}

/** Only what was answered is handed in. */
export const answersForLearningMockExam = ({
  bundle,
  answers,
  requestIds,
}: LearningMockExamDraft): LearningMockExamAnswer[] =>
  flattenLearningMockExam(bundle).flatMap((item) => {
    // Undefined for an open question, which the integer check below sorts out. The option 0 is an
    // answer and must pass, so truthiness would not do.
    const answer = answers[item.key];
    const clientRequestId = requestIds[item.key];
    return Number.isInteger(answer) && clientRequestId ? [{ item, answer, clientRequestId }] : [];
  });

export function gradeLearningMockExam(
  bundle: LearningMockExamBundle,
  answers: Readonly<Record<string, number>>,
  repliesByKey: LearningMockExamReplies,
): LearningMockExamGrade {
  // Every question of the paper gets an entry, answered or not, so the totals cover the whole
  // paper.
  const marked = flattenLearningMockExam(bundle).map((item): MarkedItem => {
    const selected = answers[item.key];
    return {
      item,
      selectedIndex: Number.isInteger(selected) ? selected : null,
      result: repliesByKey[item.key] ?? null,
    };
  });
  // A question without a reply counts in the total but not as correct.
  const tally = (items: readonly MarkedItem[]) => ({
    total: items.length,
    correct: items.filter(({ result }) => result?.correct === true).length,
  });
  const ofKind = (kind: LearningQuestionKind) => tally(marked.filter(({ item }) => item.kind === kind));
  const { total, correct } = tally(marked);
  // Answered counts the selections, with or without a reply. The percentage is rounded to the
  // nearest whole number, and an empty paper gives 0.
  return {
    total,
    correct,
    answered: marked.filter(({ selectedIndex }) => selectedIndex !== null).length,
    percent: total === 0 ? 0 : Math.round((correct / total) * 100),
    marked,
    byKind: { single_choice: ofKind('single_choice'), cloze: ofKind('cloze'), reading: ofKind('reading') },
  };
}

/** 24:59 */
export function formatExamRemaining(milliseconds: number): string {
  // Rounded up, so that 00:00 appears only when the time is over. Minutes are not carried into
  // hours: 61 minutes read 61:00.
  const seconds = Math.max(0, Math.ceil(milliseconds / 1000));
  return [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
}
