/**
 * Defines the choices, limits and data shapes for packs of questions and cards drawn from a source
 * that the user supplies. The constant lists also give the types their members, so what can be
 * chosen at run time and what a request accepts stay the same. Creating a pack, continuing it,
 * answering and linking each have a request with a `clientRequestId`. Verdict and evidence share
 * one shape, used both in the reply to an answer and in the questions of a pack.
 */
export const PACK_SIZES = [5, 10, 15, 20] as const;
export type PackSize = (typeof PACK_SIZES)[number];
/**
 * The types don't carry these limits: `sourceText` and `title` are plain strings below, so a text
 * of the wrong length still compiles and has to be measured at run time.
 */
export const SHORTEST_SOURCE = 80;
export const LONGEST_SOURCE = 8_000;
export const LONGEST_PACK_TITLE = 80;

export const PACK_SOURCES = ['paste', 'image', 'txt', 'docx', 'pdf'] as const;
export type PackSource = (typeof PACK_SOURCES)[number];

export type PersonalStudyPackCapabilities = {
  /** 0 when questions cost nothing. */
  coinsPerQuestion: number;
  currentCoins: number;
};

export type PersonalStudyPackInspection = {
  /** At most `LONGEST_SOURCE` characters. */
  text: string;
  originalCharCount: number;
  acceptedCharCount: number;
  truncated: boolean;
  /** What could tell who somebody is. */
  issues: { kind: string; match: string }[];
  requiresReview: boolean;
  pageCount?: number;
  sourceType?: PackSource;
};

export type PersonalStudyPackCreateRequest = {
  clientRequestId: string;
  title: string;
  sourceType: PackSource;
  sourceName: string;
  sourceText: string;
  questionCount: PackSize;
  /**
   * The literal type `true` keeps a request with `false`, or with a boolean not yet narrowed, from
   * compiling.
   */
  rightsConfirmed: true;
  privacyReviewed: true;
};

export type PersonalStudyPackContinueRequest = { clientRequestId: string; questionCount: PackSize };

/** Where in the source an answer stands. */
export type PackEvidence = { evidenceText: string; evidenceStart: number; evidenceEnd: number };

export type PackAnswerResult = PackEvidence & { correct: boolean; correctAnswers: string[]; explanation: string };

export type PersonalStudyPackQuestion = {
  id: string;
  ordinal: number;
  questionType: 'single' | 'multiple' | 'true_false' | (string & {});
  question: string;
  options: { key: string; text: string }[];
  /** Once it was answered. */
  answerResult?: PackAnswerResult;
};

export const PACK_CONFIDENCES = ['uncertain', 'likely', 'certain'] as const;
export type PackConfidence = (typeof PACK_CONFIDENCES)[number];

export type PersonalStudyPackAttempt = {
  questionId: string;
  selectedAnswers: string[];
  /**
   * Wider than in the answer request, which takes just the three listed values; a lookup by
   * confidence needs a fallback for other strings.
   */
  confidence: PackConfidence | (string & {});
  correct: boolean;
  createdAt: number;
};

export type PackMastery = { masteryScore: number | null; attempted: number; total: number; correct: number };

export type PersonalStudyPackCard = { id: string; title: string; content: string; evidenceText: string };

export type PersonalStudyPack = {
  id: string;
  title: string;
  status: 'queued' | 'generating' | 'ready' | 'failed';
  sourceType: PackSource | (string & {});
  sourceCharCount: number;
  reservedCoins: number;
  settledCoins: number;
  refundedCoins: number;
  generatedQuestionCount: number;
  failureMessage?: string | null;
  summary?: { text: string; knowledgeLabels: string[] };
  mastery?: PackMastery;
  cards: PersonalStudyPackCard[];
  questions: PersonalStudyPackQuestion[];
  attempts: PersonalStudyPackAttempt[];
};

export type PersonalStudyPackAnswerRequest = {
  questionId: string;
  selectedAnswers: string[];
  confidence: PackConfidence;
  clientRequestId: string;
};
/**
 * `correct` occurs twice, here and inside `attempt`. The two can differ when the attempt is an
 * earlier one.
 */
export type PersonalStudyPackAnswerResult = PackAnswerResult & {
  /** The answer that counts, which can be an earlier one. */
  attempt: PersonalStudyPackAttempt;
  mastery: PackMastery;
};

export const PACK_LINKS = [
  'personal_question_bank',
  'knowledge_cards',
  'review_plan',
  'learning_coach',
  'knowledge_tree',
] as const;
export type PackLinkKind = (typeof PACK_LINKS)[number];

export type PersonalStudyPackLinkRequest = {
  kind: PackLinkKind;
  clientRequestId: string;
  dueAt?: number;
  durationMinutes?: number;
  treeId?: string;
  nodeId?: string;
};
