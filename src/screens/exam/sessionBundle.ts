import type { Dispatch, ReactNode, RefObject } from 'react';
import type { AppDialogApi } from '@/components/ui';
import type { ExamUnit } from '@/contracts/examCatalog';
import type { WrongQuestion } from '@/contracts/examQuestion';
import type { CapturedNoteSource } from '@/contracts/notes';
import type { ExamQuestionsResponse, SaGrade } from '@/contracts/practice';
import type { PracticeAnswerSyncInput } from '@/contracts/practiceAnswer';
import type { Fields } from '@/core/react';
import type { ActiveLearningTask } from '@/exam/activeLearningTask';
import type { QuestionDetailState } from '@/exam/questionDetail';
import type { ExamSessionAction, ExamSessionState } from '@/exam/session';
import type { readSession } from '@/exam/sessionReading';

export type AnswerConfidence = NonNullable<PracticeAnswerSyncInput['answerConfidence']>;

type ById<T> = Record<string, T>;

/** What is on screen besides the session itself, and goes with it. */
export type SessionFields = {
  saInputs: ById<string>;
  saResults: ById<SaGrade>;
  /** Short answers whose reference answer has been looked at. */
  saRevealed: ById<true>;
  answerConfidence: ById<AnswerConfidence>;
  confidenceHelpOpen: boolean;
  /** The answer sheet is open. */
  cardOpen: boolean;
  /** A question on its way into the notes. */
  questionNoteCapture: CapturedNoteSource | null;
};

type SessionHandlers = {
  prev(): void;
  next(): void;
  selectSingle(index: number): void;
  toggleMultiple(index: number): void;
  submitMultipleAnswer(): void;
  /** Has the typed answer to the current question graded. */
  submitSa(answerText: string): Promise<void>;
  recordMemorizeResult(remembered: boolean): void;
  finishPendingConfidence(confidence?: AnswerConfidence): void;
  startLearningRetest(): Promise<void>;
  submitExam(): void;
  /** Offered once the grading of a mock exam takes too long to be waited for. */
  leaveGrading?(): void;
  stopUnbounded(): void;
  /** True once the progress is kept and the session left. */
  saveAndExit(): Promise<boolean>;
  loadWrong(): void;
  openDetail(questionId: string): Promise<void>;
  openKnowledgeTreeForQuestion(): void;
  openQuestionSaveActions(): void;
  handleQuestionNoteSaved(result: { noteId: string; added: boolean }): void;
};

/** All that `ExamSessionView` draws from. */
export type ExamSessionViewBundle = ReturnType<typeof readSession> &
  Fields<SessionFields> &
  SessionHandlers & {
    s: ExamSessionState;
    dispatch: Dispatch<ExamSessionAction>;
    activeLearningTask: ActiveLearningTask | null;
    confidencePendingForCurrent: boolean;
    saGrading: boolean;
    loadingMore: boolean;
    detail: QuestionDetailState | null;
    /** How far the bar at the bottom floats above the edge of the screen. */
    dockAvoidance: number;
  };

/** What a screen brings along that hosts question sessions. */
export type ExamSessionHostInputs = {
  /** The state to begin with. */
  first(): ExamSessionState;
  /** The screen draws its element. */
  dialog: AppDialogApi;
  /** Opens the wrong-question book. */
  loadWrong(): void;
  /** Only the learning tab: starts another daily session in the scope of the state. True once it has begun. */
  startQuiz?(): Promise<boolean | undefined>;
  /** Only mock exams: hands the paper in. */
  submitExam?(): void;
  /** In place of reading the statistics anew once a session has ended. */
  refreshStats?(): void;
  /** The practice notice was accepted, or left without an answer. */
  onPracticeNotice?(accepted: boolean): void;
};

/** The engine of question sessions: `useExamSessionHost(inputs)` in the learning tab, mock exams and memorising. */
export type ExamSessionHost = {
  s: ExamSessionState;
  /** The state at this moment, also between a dispatch and the next redraw. */
  current(): ExamSessionState;
  dispatch: Dispatch<ExamSessionAction>;
  selectedUnit: ExamUnit | undefined;
  /** Draw `<ExamSessionView session={session} />`; null while there is none to show. */
  session: ExamSessionViewBundle | null;
  /** Questions are answered against the clock, so the user is held. The lock of the tabs is set along with it. */
  isLockedSession: boolean;
  activeLearningTaskRef: RefObject<ActiveLearningTask | null>;
  /**
   * The next questions of the state's scope, for daily practice and memorising; none that the session holds already.
   * It fails as the request does. `questionSupplyAlert` has the words for an empty batch with a `supply`.
   */
  requestBatch(count: number): Promise<ExamQuestionsResponse>;
  /** Forgets what was typed, graded and felt in the last session. Call it before a new one starts. */
  clearSessionFields(): void;
  startRedo(questions: readonly WrongQuestion[]): void;
  saveAndExit(): Promise<boolean>;
  resumeSaved(): Promise<void>;
  discardSavedAndStartFresh(): Promise<void>;
  /** The notice about where questions come from. Draw it beside the page; `SHOW_CONSENT` brings it up. */
  practiceNotice: ReactNode;
};
