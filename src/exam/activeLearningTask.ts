/** The step of learning that a session was started for, and whose answers say how it went. */
export type ActiveLearningTask = {
  /** How many questions the session has. */
  target: number;
  durationMinutes: number;
  recommendationId: string | null;
  retestQuestionTarget: number;
  phase: 'learning' | 'retest';
};
