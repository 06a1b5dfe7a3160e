/*
 * Keeps a whole question session in one record and moves it on by pure transitions. `reducer`
 * picks the transition named by the action's type and hands it the state and the action. Plain
 * field changes are built by `set`; those that depend on the old state are written out. Both
 * starts spread `NOTHING_ANSWERED`, so that no answer or position of an earlier session stays
 * behind, while `RESTORE_SAVED` brings stored ones back. Moving between questions goes through the
 * section helpers, which need `maxSection` and whether the mode is an exam. Transitions copy what
 * they change, so an earlier state stays valid.
 */
import type { CareerProfile } from '@/contracts/career';
import type { ExamCatalog } from '@/contracts/examCatalog';
import type { ExamStats, ExamStreak, ExamWeakness } from '@/contracts/examProgress';
import type { AnswerSelection, ExamQuestion, WrongQuestion } from '@/contracts/examQuestion';
import type { MockExamAnswerDetail, MockExamAttemptResult } from '@/contracts/mockExam';
import { ownEntry } from '@/core/text';
import type { PracticeMode } from './modes';
import { advanceMaxSection, clampGotoIdx, minReviewableIdx, sectionOfIndex } from './sections';

/** What is practised. An empty text is any. */
export type ExamScope = {
  examType: string;
  unitId: string;
  subject: string;
  chapter: string;
  questionType: string;
  difficulty: string;
};

/** How far a session has come, as it is saved too. */
type Progress = {
  mode: PracticeMode;
  questions: ExamQuestion[];
  /**
   * Zero-based place in `questions`. It stays valid when questions are added, because they are
   * only appended.
   */
  currentIdx: number;
  /** By question id; a question without an entry is unanswered. */
  answers: Record<string, AnswerSelection>;
  /** Confirmed by the user; daily practice then shows what was right. */
  submittedAnswers: Record<string, true>;
  /** Marked as doubtful. */
  flagged: Record<string, boolean>;
  disclaimer: string;
  /** Seconds, as last told by the clock, which runs outside the state. */
  elapsed: number;
};

export type ExamSessionState = ExamScope &
  Progress & {
    screen: 'catalog' | 'setup' | 'answering' | 'result' | 'grading' | 'wrong' | 'cards';
    career: CareerProfile | null;
    /** A promotion that the last answer brought. */
    careerUp: { newTitle: string; newBorder: string; badge?: string } | null;
    stats: ExamStats | null;
    streak: ExamStreak;
    /** What the pet says to the answer on screen. */
    petMsg: string;
    submitted: boolean;
    loading: boolean;
    consented: boolean;
    showConsent: boolean;
    wrongQuestions: WrongQuestion[];
    /** An unfinished session is stored for the account. */
    hasSaved: boolean;
    /** The session repeats questions from the wrong-question book. */
    isRedo: boolean;
    catalog: ExamCatalog | null;
    weakness: ExamWeakness[];
    mockAttemptId: string | null;
    mockResult: MockExamAttemptResult | null;
    mockDetail: MockExamAnswerDetail[] | null;
    mockError: string | null;
    /** The last section of a mock exam that the user has entered. */
    maxSection: number;
  };

/** An unfinished session as it is stored. Early ones lack the optional fields. */
export type ExamSessionSnapshot = Omit<ExamScope, 'chapter'> &
  Omit<Progress, 'submittedAnswers' | 'flagged' | 'elapsed'> &
  Partial<Pick<ExamSessionState, 'chapter' | 'submittedAnswers' | 'flagged' | 'elapsed'>> & { savedAt: number };

/**
 * Both starts spread this after the fields they take, so a new field that belongs to one session
 * must be added here to be reset. The empty records are shared by all states that start from them,
 * which works only as long as transitions copy instead of writing in place.
 */
const NOTHING_ANSWERED = {
  currentIdx: 0,
  answers: {},
  submittedAnswers: {},
  flagged: {},
  petMsg: '',
  careerUp: null,
  submitted: false,
  elapsed: 0,
  loading: false,
  maxSection: 0,
} satisfies Partial<ExamSessionState>;

export const init: ExamSessionState = {
  ...NOTHING_ANSWERED,
  screen: 'catalog',
  mode: 'daily',
  examType: 'physician',
  unitId: '',
  subject: '',
  chapter: '',
  questionType: 'A1',
  difficulty: 'medium',
  questions: [],
  disclaimer: '',
  career: null,
  stats: null,
  streak: { streak: 0, questionsToday: 0 },
  consented: false,
  showConsent: false,
  wrongQuestions: [],
  hasSaved: false,
  isRedo: false,
  catalog: null,
  weakness: [],
  mockAttemptId: null,
  mockResult: null,
  mockDetail: null,
  mockError: null,
};

// ── Transitions ──────────────────────────────────────────────────────────────────────────────────────────────────────

type State = ExamSessionState;

/** Takes these fields from the action and changes others along with them. */
const set =
  <K extends keyof State = never>(taken: readonly K[], along: Partial<State> = {}) =>
  (state: State, action: Pick<State, K>): State => ({
    ...state,
    ...Object.fromEntries(taken.map((key) => [key, action[key]])),
    ...along,
  });

/**
 * Makes a copy instead of deleting in place, as the earlier state still holds the same record.
 * Taking 'a' from { a: 1, b: 2 } gives { b: 2 }.
 */
const without = <T>(entries: Record<string, T>, key: string): Record<string, T> => {
  const { [key]: _, ...others } = entries;
  return others;
};

/**
 * The result screen counts as running too, since it still shows the session's questions and scope.
 */
const isRunning = ({ screen }: State) => screen === 'answering' || screen === 'grading' || screen === 'result';

const isExam = (state: State) => state.mode === 'exam';

/**
 * `submitted` has three meanings: true confirms the answer, false takes the confirmation back, and
 * leaving it out keeps what was there.
 */
type LocalSelection = { questionId: string; selection?: AnswerSelection; submitted?: boolean };

/**
 * Changes an answer and its confirmation in one step. Taking the selection away drops the
 * confirmation as well, whatever `submitted` says: [] with `submitted: true` leaves the question
 * in neither record. Arrays are copied, so that a caller who goes on changing its own doesn't
 * change the state.
 */
function setLocalSelection(state: State, { questionId, selection, submitted }: LocalSelection): State {
  const { answers, submittedAnswers } = state;
  // Compares with undefined instead of testing for a falsy value, because 0 can be a chosen index.
  const isEmpty = selection === undefined || (Array.isArray(selection) && selection.length === 0);
  return {
    ...state,
    answers: isEmpty
      ? without(answers, questionId)
      : { ...answers, [questionId]: Array.isArray(selection) ? [...selection] : selection },
    submittedAnswers:
      isEmpty || submitted === false
        ? without(submittedAnswers, questionId)
        : submitted
          ? { ...submittedAnswers, [questionId]: true }
          : submittedAnswers,
  };
}

/**
 * At the last question the same record comes back: with 3 questions and index 2, 3 >= 3 stops it.
 * Only an exam moves `maxSection`, and this is the one move that does so. The pet's words go, as
 * they belonged to the answer left behind.
 */
function next(state: State): State {
  const currentIdx = state.currentIdx + 1;
  if (currentIdx >= state.questions.length) return state;
  const maxSection = isExam(state)
    ? advanceMaxSection(state.questions, state.maxSection, currentIdx)
    : state.maxSection;
  return { ...state, currentIdx, maxSection, petMsg: '' };
}

/**
 * The floor depends on `maxSection` in an exam, so going back ends there and not necessarily at
 * question 0. At the floor the same record is returned.
 */
function previous(state: State): State {
  const { questions, maxSection, currentIdx } = state;
  if (currentIdx <= minReviewableIdx(questions, maxSection, isExam(state))) return state;
  return { ...state, currentIdx: currentIdx - 1, petMsg: '' };
}

/**
 * Compares the clamped index, not the requested one. A jump that is clamped back to the present
 * question therefore changes nothing and keeps the pet's words.
 */
function goTo(state: State, { idx }: { idx: number }): State {
  const currentIdx = clampGotoIdx(state.questions, state.maxSection, idx, isExam(state));
  return currentIdx === state.currentIdx ? state : { ...state, currentIdx, petMsg: '' };
}

/**
 * Just the fields that every snapshot has. An optional one listed here would be written as
 * undefined when an early snapshot lacks it; `restoreSaved` gives those a fallback instead.
 */
const takeSaved = set([
  'mode',
  'examType',
  'unitId',
  'subject',
  'questionType',
  'difficulty',
  'questions',
  'currentIdx',
  'answers',
  'disclaimer',
]);

/**
 * `maxSection` isn't stored, so it is worked out from the section in which the saved position
 * lies. Fields outside the snapshot, such as `career` and `stats`, stay as they are in the present
 * state.
 */
function restoreSaved(state: State, { saved }: { saved: ExamSessionSnapshot }): State {
  return {
    ...takeSaved(state, saved),
    chapter: saved.chapter ?? '',
    submittedAnswers: saved.submittedAnswers ?? {},
    flagged: saved.flagged ?? {},
    elapsed: saved.elapsed ?? 0,
    screen: 'answering',
    petMsg: '',
    submitted: false,
    isRedo: false,
    maxSection: saved.mode === 'exam' ? sectionOfIndex(saved.questions, saved.currentIdx) : 0,
  };
}

/**
 * The keys are the action types, and the second parameter of each function is that action's
 * payload. Adding an entry is enough to extend both `reducer` and `ExamSessionAction`.
 */
const transitions = {
  // Outside a session this may overwrite the subject, so a prepared scope has to be applied after
  // the catalog, as `openHandedOverSession` does. A catalog that is null or names no physician
  // subject leaves the subject alone.
  SET_CATALOG: (state: State, { catalog }: Pick<State, 'catalog'>): State => ({
    ...state,
    catalog,
    // A session that runs already keeps the scope that it was started with.
    subject: isRunning(state) ? state.subject : (catalog?.subjects.physician?.[0] ?? state.subject),
  }),
  SET_CAREER: set(['career']),
  SET_STATS: set(['stats']),
  SET_STREAK: set(['streak']),
  SET_WEAKNESS: set(['weakness']),

  // Choosing the mode that is already set keeps the chapter; only a real change clears it.
  SET_MODE: (state: State, { mode }: Pick<State, 'mode'>): State => ({
    ...state,
    mode,
    chapter: mode === state.mode ? state.chapter : '',
  }),
  RESTORE_CONFIG: (
    state: State,
    action: Omit<ExamScope, 'chapter'> & Partial<ExamScope> & Pick<State, 'mode'>,
  ): State => {
    // Fields are picked by name, so that the action's `type` doesn't end up in the state. A config
    // without a chapter clears the old one.
    const { mode, examType, unitId, subject, chapter = '', questionType, difficulty } = action;
    return { ...state, mode, examType, unitId, subject, chapter, questionType, difficulty };
  },
  SET_EXAM_TYPE: set(['examType', 'subject'], { unitId: '', chapter: '' }),
  SET_UNIT: (
    state: State,
    { unitId, subject, questionType }: Pick<State, 'unitId' | 'subject'> & { questionType?: string },
  ): State => ({ ...state, unitId, subject, chapter: '', questionType: questionType ?? state.questionType }),
  SET_SUBJECT: set(['subject'], { chapter: '' }),
  SET_CHAPTER: set(['chapter']),
  SET_QTYPE: set(['questionType'], { chapter: '' }),
  SET_DIFF: set(['difficulty'], { chapter: '' }),

  START_QUIZ: set(['questions', 'disclaimer'], {
    ...NOTHING_ANSWERED,
    screen: 'answering',
    hasSaved: false,
    isRedo: false,
  }),
  START_REDO: set(['questions'], {
    ...NOTHING_ANSWERED,
    screen: 'answering',
    mode: 'daily',
    isRedo: true,
    disclaimer: '',
  }),
  // Doesn't look for duplicates: two questions with the same id would share one answer and one
  // flag.
  ADD_QUESTIONS: (state: State, { questions }: Pick<State, 'questions'>): State => ({
    ...state,
    questions: [...state.questions, ...questions],
  }),
  SET_LOCAL_SELECTION: setLocalSelection,
  // Feedback can come after the user has moved on, so it counts only while its question is still
  // the current one.
  SELECT_FEEDBACK: (
    state: State,
    { questionId, petMsg, careerUp }: { questionId: string } & Pick<State, 'petMsg' | 'careerUp'>,
  ): State => (state.questions[state.currentIdx]?.id === questionId ? { ...state, petMsg, careerUp } : state),
  NEXT: next,
  PREV: previous,
  GOTO: goTo,
  // A missing flag becomes true, and the next toggle stores false instead of removing the entry.
  // Counting flags must look at the values, not the keys.
  TOGGLE_FLAG: (state: State, { questionId }: { questionId: string }): State => ({
    ...state,
    flagged: { ...state.flagged, [questionId]: !state.flagged[questionId] },
  }),
  // The same second gives the same record, which lets React skip a render.
  SYNC_ELAPSED: (state: State, { elapsed }: Pick<State, 'elapsed'>): State =>
    elapsed === state.elapsed ? state : { ...state, elapsed },

  SHOW_RESULT: set([], { screen: 'result' }),
  SAVE_EXIT: set([], { screen: 'catalog', hasSaved: true }),
  RESTORE_SAVED: restoreSaved,
  SET_SCREEN: set(['screen']),
  // The book's questions go to `wrongQuestions`; the action's `questions` must not replace those
  // of the session.
  SET_WRONG: (state: State, { questions }: { questions: WrongQuestion[] }): State => ({
    ...state,
    wrongQuestions: questions,
    screen: 'wrong',
  }),
  SET_CONSENT: set([], { consented: true, showConsent: false }),
  SHOW_CONSENT: set([], { showConsent: true }),
  HIDE_CONSENT: set([], { showConsent: false }),
  SET_HAS_SAVED: (state: State, { value }: { value: boolean }): State => ({ ...state, hasSaved: value }),
  SET_LOADING: set(['loading']),

  // Clears the outcome of an earlier attempt before grading. `MOCK_GRADED` and `MOCK_FAILED` each
  // set only their own field and rely on this to have emptied the other.
  START_MOCK_GRADING: (state: State, { attemptId }: { attemptId: string | null }): State => ({
    ...state,
    screen: 'grading',
    mockAttemptId: attemptId,
    mockResult: null,
    mockDetail: null,
    mockError: null,
  }),
  MOCK_GRADED: (state: State, { result }: { result: MockExamAttemptResult }): State => ({
    ...state,
    screen: 'result',
    mockResult: result,
  }),
  MOCK_FAILED: (state: State, { errorMessage }: { errorMessage: string }): State => ({
    ...state,
    screen: 'result',
    mockError: errorMessage,
  }),
  // Leaves the screen alone, so details may arrive after the result is shown.
  SET_MOCK_DETAIL: (state: State, { detail }: { detail: MockExamAnswerDetail[] | null }): State => ({
    ...state,
    mockDetail: detail,
  }),
};

type Transitions = typeof transitions;
type PayloadOf<T extends keyof Transitions> = Parameters<Transitions[T]>[1];
/**
 * Makes one action type per transition and joins them into a union. A transition without a second
 * parameter adds nothing, so NEXT is just { type: 'NEXT' }, while SET_CAREER must also carry
 * `career`.
 */
export type ExamSessionAction = {
  [T in keyof Transitions]: { type: T } & (PayloadOf<T> extends undefined ? unknown : PayloadOf<T>);
}[keyof Transitions];

/** Every question session runs on this. What changes nothing returns the very same record. */
export function reducer(state: ExamSessionState, action: ExamSessionAction): ExamSessionState {
  // The lookup loses which payload belongs to which transition, hence `never`; the check happens
  // where the action is made. A type without a transition leaves the state as it is.
  const transition = ownEntry<(state: State, action: never) => State>(transitions, action.type);
  return transition ? transition(state, action as never) : state;
}
