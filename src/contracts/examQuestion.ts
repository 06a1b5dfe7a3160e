import type { EXAM_QUESTION_GROUP_LAYOUTS } from './examQuestionGroups';

/** X has several right answers, SA is a short text, TF is true or false. B1 and A3A4 come in groups. */
export type ExamQuestionType = 'A1' | 'A2' | 'A3A4' | 'B1' | 'X' | 'SA' | 'TF';

type Layouts = typeof EXAM_QUESTION_GROUP_LAYOUTS;

/** An item's place in its group, and what it shares with the others: B1 the options, A3A4 the case. */
export type ExamQuestionGroupPresentation = {
  groupId: string;
  itemOrder: number;
  itemCount: number;
} & (
  | { questionType: 'B1'; layoutMode: Layouts['B1']['layoutMode']; sharedOptions: string[]; sharedStem: null }
  | { questionType: 'A3A4'; layoutMode: Layouts['A3A4']['layoutMode']; sharedOptions: null; sharedStem: string }
);

/** One reason for each option, in their order: of the short explanation and of the detailed one. */
export type StructuredQuestionExplanationLayout = {
  schemaVersion: 1;
  optionReasons: (string | null)[];
  detailOptionReasons: (string | null)[];
};

/** A question as the server hands it out and as every session holds it. */
export type ExamQuestion = {
  id: string;
  question: string;
  /** As they are shown; they may carry letters of their own. */
  options: string[];
  /** The right option of a question with one answer; negative while it is not known yet. */
  answer: number;
  correctAnswers?: number[];
  answerMode?: 'single' | 'multiple';
  questionType: ExamQuestionType;
  examType?: string;
  subject: string;
  difficulty: 'easy' | 'medium' | 'hard';
  explanation: string;
  mnemonic?: string;
  /** The model answer of a short-answer question. */
  referenceAnswer?: string;
  explanationLayout?: StructuredQuestionExplanationLayout;
  /** "ai_generated" and "ai_generated_reviewed" are disclosed. */
  sourceType?: string;
  aiGeneratedAnswer?: boolean;
  aiGeneratedExplanation?: boolean;
  sourceLabel?: string;
  /** "full" when missing; any other content is still being completed. */
  completenessTier?: string;
  /** The server's name for this order of the options; it travels with every answer. */
  attemptId?: string;
  /** Only on items of a group. */
  group?: ExamQuestionGroupPresentation;
};

/** One option, or a sorted list of them for a question with several answers. */
export type AnswerSelection = number | number[];

/** A question of the wrong-question book. */
export type WrongQuestion = ExamQuestion & { wrongCount?: number };
