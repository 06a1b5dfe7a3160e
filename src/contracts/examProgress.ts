/** The learner's practice so far. `wrong` is what waits in the wrong-question book. */
export type ExamStats = { total: number; correct: number; wrong: number };
/** Days of study, and the questions of today. */
export type ExamStreak = { streak: number; questionsToday: number };
/** `errorRate` in percent. */
export type ExamWeakness = { examType: string; subject: string; errorRate: number };
/** `examDate` as YYYY-MM-DD; `daysLeft` is below 0 once it is past. */
export type ExamCountdown = { examType: string; examDate: string; label: string; daysLeft: number };
