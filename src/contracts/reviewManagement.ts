export const REVIEW_SCOPES = ['all', 'wrong_question', 'word_card', 'memory_card', 'knowledge_card'] as const;
export type ReviewScope = (typeof REVIEW_SCOPES)[number];
export type ReviewKind = Exclude<ReviewScope, 'all'>;

/** Due now, still to consolidate (wrong questions only), or put away. */
export type ReviewState = 'due' | 'active' | 'archived';
export type ReviewAction = 'defer' | 'archive' | 'restore';

/** The wrong-question book of one subject; without either, all of it. */
export type ReviewWrongBookFilter = { examType?: string; subject?: string };

export type ReviewManagementItem = {
  id: string;
  kind: ReviewKind;
  /** Sent back as it is: a change made elsewhere meanwhile is noticed. */
  version: unknown;
  title: string;
  source: string;
};

export type ReviewManagementPage = {
  total?: number;
  items?: ReviewManagementItem[];
  /** Stands for the whole listing, when all of it is chosen. */
  snapshot?: unknown;
};

export type ReviewManagementRequest = {
  action: ReviewAction;
  scope: ReviewScope;
  state: ReviewState;
  wrongBook?: ReviewWrongBookFilter;
  selection:
    | { all: true; snapshot: unknown }
    | { all: false; items: Pick<ReviewManagementItem, 'id' | 'kind' | 'version'>[] };
};

export type ReviewInsights = {
  today: {
    due?: number;
    wrongDue?: number;
    wordCardDue?: number;
    memoryCardDue?: number;
    knowledgeCardDue?: number;
    reviewed: number;
  };
  totals: { reviews: number };
  statuses: { mastered: number; struggling: number };
  /** How many items stand on each rung of the ladder. */
  stages?: { stage: unknown; count: unknown }[];
};
