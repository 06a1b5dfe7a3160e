/** A wrong question whose time has come. */
export type MemoryReviewItem = {
  id: string;
  subject: string;
  wrongCount?: number;
  question: string;
  options: string[];
  /** The right option; negative or missing where there is none. */
  answer?: number;
  explanation?: string;
  detailExplanation?: string;
  commonMistake?: string;
  mnemonic?: string;
  explanationLayout?: unknown;
};

export type MemoryReviewStats = { total: number; mastered: number; repeatedWrong: number; todayDue: number };

export type MemoryReviewToday = { queue?: MemoryReviewItem[]; stats?: MemoryReviewStats };

export type MemoryReviewAssessed = { nextReviewAt: number; status: string };

export type MemoryReviewCompletion = { completed?: boolean; rewarded?: boolean; remainingDue?: number };

export type MemoryReviewLifecycleItem = {
  id: string;
  subject: string;
  question: string;
  /** Of a deleted one: when it is gone for good. */
  purgeAfter?: number | null;
};
