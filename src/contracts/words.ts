import type { WordCardPayload } from './flashcards';
import type { RecallAssessment } from './recall';

/** The exam that a wordbook serves. */
export const LEARNING_WORDBOOK_SCOPES = ['cet4', 'cet6', 'postgraduate', 'medical_english'] as const;
export type WordbookScope = (typeof LEARNING_WORDBOOK_SCOPES)[number];

export const WORDBOOK_SCOPE_LABELS: Readonly<Record<WordbookScope, string>> = {
  cet4: '大学英语四级',
  cet6: '大学英语六级',
  postgraduate: '考研英语',
  medical_english: '医学英语',
};

export type WordbookCounts = {
  newCount: number;
  dueReviewCount: number;
  learningCount: number;
  masteredCount: number;
  strugglingCount: number;
  reviewedCount: number;
};

export type WordbookProgress = WordbookCounts & {
  /** 0 to 100. */
  retentionPercent: number | null;
};

export type LearningWordbook = {
  id: string;
  scope: WordbookScope;
  title: string;
  /** Words that can be learned now. */
  entryCount: number;
  /** Words of the whole list, where not all are ready yet. */
  plannedWordCount?: number;
  enrolled: boolean;
  /** The account's own deck of this wordbook, once enrolled. */
  deckId?: string;
  progress?: WordbookProgress;
};

export const WORDBOOK_GOAL_TARGET_KINDS = [...LEARNING_WORDBOOK_SCOPES, 'custom'] as const;
export const WORDBOOK_GOAL_PACES = ['daily_words', 'target_date'] as const;
export const WORDBOOK_GOAL_CUSTOM_LABEL_MAX = 24;

export type WordbookGoalDraft = {
  targetKind: (typeof WORDBOOK_GOAL_TARGET_KINDS)[number];
  /** The learner's own name for the goal, only with the target "custom". */
  customLabel: string | null;
  pace: (typeof WORDBOOK_GOAL_PACES)[number];
  /** Null in a draft that leaves it to the target date. */
  dailyNewWords: number | null;
  /** YYYY-MM-DD */
  targetDate: string | null;
  wordbookId: string | null;
};

/** `version` rises with every save. */
export type WordbookGoal = WordbookGoalDraft & { version: number };

export type LearningWordbooks = { wordbooks: LearningWordbook[]; goal?: WordbookGoal | null };

export type LearningCard = {
  id: string;
  deckId: string;
  front: string;
  back: string;
  hint?: string;
  nextReviewAt: number;
  /** 0 for a new word. */
  reviewCount: number;
  status: 'learning' | 'mastered' | 'struggling' | (string & {});
  payload: WordCardPayload;
};

export type LearningCardSession = {
  /** Names this selection of cards. */
  sessionToken: string;
  /** In the order in which they are studied. */
  cards: LearningCard[];
  mix?: {
    dueReviewCount: number;
    newCount: number;
    /** Words of the wordbook that were never studied. */
    remainingNewCount: number;
    /** New words that the account may still begin today, whatever the wordbook. */
    newAllowanceRemaining: number;
  };
};

export type LearningRecall = {
  clientRequestId: string;
  assessment: RecallAssessment;
  sessionToken: string;
  assessedAt: number;
};

export type LearningRecallResult = { card: { nextReviewAt: number }; expGain: number };

export const LEARNING_QUESTION_KINDS = ['single_choice', 'cloze', 'reading'] as const;
export type LearningQuestionKind = (typeof LEARNING_QUESTION_KINDS)[number];

/** How many questions a set has of each kind. */
export const LEARNING_QUESTION_COUNTS: Readonly<Record<LearningQuestionKind, number>> = {
  single_choice: 8,
  cloze: 5,
  reading: 4,
};

export type LearningQuizQuery = {
  domain: 'medical_english' | 'general_english';
  kind: LearningQuestionKind;
  level: WordbookScope;
  topic: string;
};

export type LearningQuizItem = {
  id: string;
  prompt: string;
  options: string[];
  explanation: string;
  /** The words of the passage that give the answer. */
  evidenceSpan?: string;
};

export type LearningQuizSet = {
  id: string;
  kind: LearningQuestionKind;
  /** What all its questions are about. */
  passage?: string;
  items: LearningQuizItem[];
};

export type LearningQuizGeneration = LearningQuizQuery & { difficulty: string; clientRequestId: string };

export type LearningQuizAnswer = { clientRequestId: string; questionItemId: string; answer: number };

export type LearningQuizAnswerResult = { correct: boolean; correctAnswer?: number; explanation?: string };
