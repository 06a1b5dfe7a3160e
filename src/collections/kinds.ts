import { COLLECTION_KINDS, type CollectionKind } from '@/contracts/collections';
import { ownEntry } from '@/core/text';

/** What each kind is called and drawn with, and what a note is told to come from. */
const KINDS = {
  chat_message: { label: '珀珀聊天', icon: 'chatbubble-ellipses-outline', noteType: 'chat' },
  question: { label: '题目', icon: 'help-circle-outline', noteType: 'question' },
  wrong_question: { label: '错题', icon: 'alert-circle-outline', noteType: 'wrong_question' },
  knowledge_node: { label: '知识点', icon: 'git-network-outline', noteType: 'knowledge_tree' },
  knowledge_card: { label: '知识卡', icon: 'albums-outline', noteType: 'knowledge_card' },
  footprint: { label: '足迹', icon: 'footsteps-outline', noteType: 'footprint' },
  clinical_tool: { label: '临床工具', icon: 'medkit-outline', noteType: 'clinical_tool' },
  other: { label: '其他', icon: 'bookmark-outline', noteType: 'collection' },
} as const satisfies Record<CollectionKind, object>;

type KindLook = (typeof KINDS)[CollectionKind];

/** A newer server may know kinds that this app does not. */
export const kindLook = (kind: string): KindLook => ownEntry<KindLook>(KINDS, kind) ?? KINDS.other;

export const COLLECTION_CATEGORIES = [
  { key: 'all', label: '全部', icon: 'grid-outline' },
  ...COLLECTION_KINDS.map((key) => ({
    key,
    label: key === 'chat_message' ? '聊天' : KINDS[key].label,
    icon: KINDS[key].icon,
  })),
] as const;
export type CollectionCategory = (typeof COLLECTION_CATEGORIES)[number];
