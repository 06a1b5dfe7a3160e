/** The learner's practice so far. */
export type ExamStats = { total: number; correct: number; wrong: number };
export type ExamStreak = { streak: number; questionsToday: number };
export type ExamWeakness = { examType: string; subject: string; errorRate: number };
