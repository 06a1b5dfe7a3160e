import type { ExamQuestion, StructuredQuestionExplanationLayout } from './examQuestion';

/** What is to be practised. Empty and "random" leave a field open. */
export type PracticeScope = {
  examType: string;
  unitId?: string;
  subject?: string;
  chapter?: string;
  questionType?: string;
  difficulty?: string;
  mode?: string;
};

/** How many questions a scope holds. Those of the last days are eligible, but not available now. */
export type PracticeScopeInventory = {
  /** The scope spans several subjects, types or difficulties. */
  aggregate: boolean;
  availableNow: number;
  eligibleCount: number;
  recentlyPracticedCount: number;
};

export type PracticeChapter = { id: string; label: string; availableNow: number; eligibleCount: number };
export type PracticeChapterCatalog = {
  chapters: PracticeChapter[];
  /** Questions that nobody has put into a chapter yet. */
  unclassified?: Omit<PracticeChapter, 'eligibleCount'>;
};

export type ExamQuestionsRequest = {
  examType: string;
  subject?: string;
  /** The unit's name. */
  unit?: string;
  chapter?: string;
  questionType: string;
  difficulty: string;
  count: number;
  excludeIds: string[];
  mode: string;
  poolOnly?: true;
  excludeQuestionGroupItems?: true;
  supportsOptionShuffle?: boolean;
  supportsMultipleAnswer?: boolean;
  supportsShortAnswer?: boolean;
  supportsPendingAnswer?: boolean;
  supportsQuestionSupply?: boolean;
  supportsLazyGrading?: boolean;
};

/** Why there are no more questions, and what can be done meanwhile. */
export type QuestionSupply = {
  /** "replenishing", "inventory_only", "consent_required", "session_exhausted" or another value. */
  status: string;
  missingCount?: number;
  estimatedMinutes?: { min: number; max: number };
  reminderQueued?: boolean;
  alternatives?: string[];
};

export type ExamQuestionsResponse = { questions: ExamQuestion[]; disclaimer?: string; supply?: QuestionSupply };

/** The detailed explanation of one question. "none" when nobody has written one. */
export type QuestionDetail = {
  status: 'none' | 'generating' | 'ready' | 'failed';
  detailExplanation?: string;
  commonMistake?: string;
  memoryTip?: string;
  explanationLayout?: StructuredQuestionExplanationLayout;
  failureReason?: string;
};

/** The grade of a short answer. */
export type SaGrade = {
  /** 0 to 100. */
  scorePercent: number;
  feedback: string;
  keyPointsHit: string[];
  keyPointsMissed: string[];
  referenceAnswer: string;
  explanation: string;
  cached?: true;
};
