import type { ExamQuestion } from './examQuestion';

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
