/** One system knowledge card. */
export type KnowledgeCard = {
  id: string;
  title: string;
  /** The sections as one plain text, or the whole card where it has none. */
  content: string;
  contentSections?: { heading: string; body: string }[];
  sourceLabel?: string;
  /** "human_reviewed", "ai_assisted_editorial" or another value. */
  reviewStatus: string;
  /** Recall starts afresh with a new one. */
  contentVersion?: string;
};

/** Joins two cards; both show the relation. */
export type KnowledgeCardEdge = { fromId: string; toId: string; relation: string; note?: string };

export type KnowledgeGraphResponse = {
  cards?: KnowledgeCard[];
  edges?: KnowledgeCardEdge[];
  /** The server is still writing cards for this scope. */
  generating?: boolean;
};

export type KnowledgeCardQuestion = { question: string; options: string[]; answer: number; explanation: string };
