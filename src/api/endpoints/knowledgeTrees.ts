/*
 * Generates, lists and opens knowledge trees, moves them between states, and handles practice,
 * review and favourites for single nodes. Nodes are addressed by tree id and node id in the body,
 * whereas trees are addressed in the path. For a practice result the request id is made inside the
 * method, so a caller cannot repeat a call under the same id.
 */
import type {
  KnowledgeTree,
  KnowledgeTreeGenerated,
  KnowledgeTreeListItem,
  KnowledgeTreePracticeQuestion,
  KnowledgeTreeWeakNode,
} from '@/contracts/knowledgeTrees';
import { call, seg } from '../call';
import { createLearningRequestId } from '../learning';

/**
 * `trees` may be missing, so callers need a fallback for both the own and the public list.
 */
type Trees = { trees?: KnowledgeTreeListItem[] };

export const knowledgeTrees = {
  generateKnowledgeTree: (token: string, sourceType: string, input: string) =>
    call<KnowledgeTreeGenerated>('POST', '/knowledge-tree/generate', token, { sourceType, input }),
  // Without a state only `active` is asked for; trees in another state need that state named.
  listKnowledgeTrees: (token: string, state = 'active') =>
    call<Trees>('GET', `/knowledge-tree/list?state=${seg(state)}`, token),
  listKnowledgeTreeWeakNodes: (token: string) =>
    call<{ nodes?: KnowledgeTreeWeakNode[] }>('GET', '/knowledge-tree/weak-nodes', token),
  getKnowledgeTree: (token: string, treeId: string) =>
    call<{ tree: KnowledgeTree }>('GET', `/knowledge-tree/${seg(treeId)}`, token),
  listPublicKnowledgeTrees: (token: string) => call<Trees>('GET', '/knowledge-tree/public/list', token),
  getPublicKnowledgeTree: (token: string, treeId: string) =>
    call<{ tree: KnowledgeTree }>('GET', `/knowledge-tree/public/${seg(treeId)}`, token),
  // Shares path and verb with `purgeKnowledgeTree`; what sets the two apart is `?permanent=true`
  // there. Losing that parameter would turn a purge into this call.
  deleteKnowledgeTree: (token: string, treeId: string) => call('DELETE', `/knowledge-tree/${seg(treeId)}`, token),
  archiveKnowledgeTree: (token: string, treeId: string) =>
    call('POST', `/knowledge-tree/${seg(treeId)}/archive`, token, {}),
  restoreKnowledgeTree: (token: string, treeId: string) =>
    call('POST', `/knowledge-tree/${seg(treeId)}/restore`, token, {}),
  purgeKnowledgeTree: (token: string, treeId: string) =>
    call('DELETE', `/knowledge-tree/${seg(treeId)}?permanent=true`, token),
  // `nodeSummary` may be left out: an `undefined` field disappears when the body is written as
  // JSON. This is the only method here that passes a `hint`.
  ktNodePractice: (token: string, treeId: string, nodeId: string, nodeTitle: string, nodeSummary?: string) =>
    call<{ questions?: KnowledgeTreePracticeQuestion[] }>(
      'POST',
      '/knowledge-tree/node/practice',
      token,
      { treeId, nodeId, nodeTitle, nodeSummary },
      { hint: 60_000 },
    ),
  ktNodeReview: (token: string, treeId: string, nodeId: string, nodeTitle: string) =>
    call<{ already?: boolean }>('POST', '/knowledge-tree/node/review', token, { treeId, nodeId, nodeTitle }),
  // `nodeSummary` must be passed even when it is `undefined`, because the required `favorite`
  // follows it. `favorite` is the wanted state, so false removes the mark.
  ktNodeFavorite: (
    token: string,
    treeId: string,
    nodeId: string,
    nodeTitle: string,
    nodeSummary: string | undefined,
    favorite: boolean,
  ) => call('POST', '/knowledge-tree/node/favorite', token, { treeId, nodeId, nodeTitle, nodeSummary, favorite }),
  // The answer holds pairs of ids, without titles; a node is matched by both ids together.
  ktFavorites: (token: string) =>
    call<{ favorites?: { treeId: string; nodeId: string }[] }>('GET', '/knowledge-tree/favorites', token),
  /** Each call counts as a new result. */
  ktNodePracticeResult: (token: string, treeId: string, nodeId: string, nodeTitle: string, wrongCount: number) =>
    call('POST', '/knowledge-tree/node/practice-result', token, {
      treeId,
      nodeId,
      nodeTitle,
      wrongCount,
      clientRequestId: createLearningRequestId('kt-practice'),
    }),
};
