export type KnowledgeTreeNode = { id: string; title: string; summary?: string; children?: KnowledgeTreeNode[] };

export type KnowledgeTree = {
  title: string;
  summary?: string;
  nodes?: KnowledgeTreeNode[];
  reviewStatus?: string;
  sourceLabel?: string;
  contentVersion?: string;
};

export type KnowledgeTreeListItem = {
  id: string;
  title: string;
  sourceLabel?: string;
  /** Of one's own trees: whether others can see it. */
  publicationStatus?: string;
  /** Of a deleted one: when it is gone for good. */
  purgeAfter?: number | null;
  reviewStatus?: string;
  contentVersion?: string;
};

/** Where the last practice had a mistake. */
export type KnowledgeTreeWeakNode = {
  treeId: string;
  nodeId: string;
  treeTitle: string;
  nodeTitle: string;
  wrongCount: number;
};

export type KnowledgeTreePracticeQuestion = {
  question: string;
  options: string[];
  answer: number;
  explanation?: string;
};

export type KnowledgeTreeGenerated = {
  /** Goes on in the background; `message` says so. */
  pending?: boolean;
  message?: string;
  id?: string;
  tree?: KnowledgeTree;
  publication?: { status?: string };
};
