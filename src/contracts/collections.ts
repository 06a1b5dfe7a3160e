import type { JsonRecord } from '@/core/text';

export const COLLECTION_KINDS = [
  'chat_message',
  'question',
  'wrong_question',
  'knowledge_node',
  'knowledge_card',
  'footprint',
  'clinical_tool',
  'other',
] as const;
export type CollectionKind = (typeof COLLECTION_KINDS)[number];

/** What was collected, and the way back to it. An account holds one item for each `sourceType` and `sourceId`. */
export type NewCollectionItem = {
  kind: CollectionKind;
  sourceType: string;
  sourceId: string;
  title: string;
  summary: string;
  detail?: string | null;
  /** The page that opens the source. */
  route?: string | null;
  /** Of a chat message also `collectionContext`, the question that it answers. */
  routeParams?: JsonRecord | null;
};

export type CollectionItem = Required<NewCollectionItem> & { id: string; updatedAt: number };

export type CollectionDetail = {
  item: CollectionItem;
  content: string;
  /** What was asked in the chat before; may be empty. */
  context: string;
  /** The chat message is gone, and `content` is only the summary. */
  incomplete: boolean;
};
