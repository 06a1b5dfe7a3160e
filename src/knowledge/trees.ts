/*
 * Reads tree links, looks up nodes, flattens the open part of a tree into rows, filters lists by
 * text and words the publication state. Nothing is remembered here: which nodes are open comes in
 * as a set of ids. `findNode` and `outlineRows` both walk depth first and take missing children
 * for an empty list.
 */
import type { KnowledgeTreeListItem, KnowledgeTreeNode, KnowledgeTreeWeakNode } from '@/contracts/knowledgeTrees';
import { isRecord } from '@/core/text';

export type KnowledgeTreeDeepLink = {
  treeId: string;
  nodeId: string | null;
  publicTree: boolean;
  /** Tells one wish from the next. */
  requestKey: string;
};

const ID_LENGTH = 160;
/**
 * Anything but a string becomes empty, which the `||` chains below read as missing. Trimming comes
 * before the cut, so leading spaces use up none of the 160 characters.
 */
const routeId = (value: unknown) => (typeof value === 'string' ? value.trim().slice(0, ID_LENGTH) : '');

/** The tree, and maybe the place in it, that a link asks for. */
export function resolveKnowledgeTreeDeepLink(params: unknown): KnowledgeTreeDeepLink | null {
  if (!isRecord(params)) return null;
  const treeId = routeId(params.openTreeId) || routeId(params.treeId);
  if (!treeId) return null;
  const nodeId = routeId(params.openNodeId) || routeId(params.nodeId) || null;
  const publicTree = params.publicTree === true;
  // Built from the cleaned values, so tree ids ' t ' and 't' give the same key, auto:t:root.
  const requestKey = [publicTree ? 'public' : 'auto', treeId, nodeId ?? 'root'].join(':');
  return { treeId, nodeId, publicTree, requestKey };
}

export type FoundNode = { node: KnowledgeTreeNode; ancestors: KnowledgeTreeNode[] };

export function findNode(nodes: readonly KnowledgeTreeNode[] | undefined, id: string): FoundNode | null {
  for (const node of nodes ?? []) {
    if (node.id === id) return { node, ancestors: [] };
    const below = findNode(node.children, id);
    // Each level puts its own node in front on the way back, so the ancestors run from the root to
    // the parent. If an id occurs twice, the first in depth-first order wins.
    if (below) return { ...below, ancestors: [node, ...below.ancestors] };
  }
  return null;
}

export type OutlineRow = { node: KnowledgeTreeNode; depth: number };

/** The rows of an outline: what is open, from top to bottom. */
export function outlineRows(
  nodes: readonly KnowledgeTreeNode[] | undefined,
  expanded: ReadonlySet<string>,
  depth = 0,
): OutlineRow[] {
  return (nodes ?? []).flatMap((node) => [
    { node, depth },
    ...(expanded.has(node.id) ? outlineRows(node.children, expanded, depth + 1) : []),
  ]);
}

/**
 * Composed and combining accents become the same string, and the fixed locale keeps the result
 * independent of the device's language.
 */
const searchable = (text: string) => text.normalize('NFC').toLocaleLowerCase('zh-CN');

const filterBy =
  <T>(textOf: (item: T) => string) =>
  (items: readonly T[], filter: string): readonly T[] => {
    const key = searchable(filter.trim());
    // A blank filter returns the given array itself, not a copy.
    return key ? items.filter((item) => searchable(textOf(item)).includes(key)) : items;
  };
export const filterTrees = filterBy(({ title, sourceLabel = '' }: KnowledgeTreeListItem) => `${title} ${sourceLabel}`);
export const filterWeakNodes = filterBy(
  ({ treeTitle, nodeTitle }: KnowledgeTreeWeakNode) => `${treeTitle} ${nodeTitle}`,
);

const PUBLICATION: Readonly<Record<string, string>> = {
  published: '已加入公共学习池',
  blocked: '隐私或结构检查未通过，仅自己可见',
  withdrawn: '已撤回公共池，仅自己可见',
};
/**
 * Only own keys count, or a status such as "constructor" would find an inherited member. A missing
 * or unknown status reads as visible to the user alone.
 */
export const publicationText = (status: string | undefined) =>
  (status && Object.hasOwn(PUBLICATION, status) && PUBLICATION[status]) || '仅自己可见';

/** One line for each child, for texts that leave the tree. */
export const childLines = ({ children = [] }: KnowledgeTreeNode) =>
  children.map(({ title, summary }) => (summary ? `${title}：${summary}` : title)).join('\n');
