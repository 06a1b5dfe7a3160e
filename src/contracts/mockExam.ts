import type { AnswerSelection, ExamQuestion } from './examQuestion';

/** One answered question of a paper that is handed in. */
export type MockExamAnswer = {
  questionId: string;
  selectedAnswer: AnswerSelection;
  subject: string;
  attemptId?: string;
};

/** A mock exam as the server graded it. */
export type MockExamAttemptResult = {
  score: number;
  totalScore: number;
  /** The server's verdict in one sentence. */
  scoreBandMessage: string;
  correctCount: number;
  answeredQuestions: number;
  totalQuestions: number;
  expReward: number;
  coinReward: number;
};

export type MockExamAnswerDetail = {
  questionId: string;
  isCorrect: boolean;
  correctAnswer: number;
  correctAnswers?: number[];
  selectedAnswer: number | null;
  selectedAnswers?: number[];
} & Pick<ExamQuestion, 'subject' | 'question' | 'options' | 'mnemonic' | 'explanation' | 'explanationLayout' | 'group'>;

/** The whole result once it is graded. */
export type MockExamAttemptStatus =
  ({ status: 'graded' } & MockExamAttemptResult) | { status: 'failed'; errorMessage?: string } | { status: 'grading' };

/** What became of the wish for a paper that can't be filled yet. */
export type MockExamWishResult = { status: 'ready' | 'replenishing' | 'recorded'; scheduledJobs: number };
