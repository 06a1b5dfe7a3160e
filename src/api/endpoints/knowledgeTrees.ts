import { call, seg } from '../call';
import { createLearningRequestId } from '../learning';

export const knowledgeTrees = {
  generateKnowledgeTree: (token: string, sourceType: string, input: string) =>
    call('POST', '/knowledge-tree/generate', token, { sourceType, input }),
  listKnowledgeTrees: (token: string, state = 'active') =>
    call('GET', `/knowledge-tree/list?state=${seg(state)}`, token),
  listKnowledgeTreeWeakNodes: (token: string) => call('GET', '/knowledge-tree/weak-nodes', token),
  getKnowledgeTree: (token: string, treeId: string) => call('GET', `/knowledge-tree/${seg(treeId)}`, token),
  listPublicKnowledgeTrees: (token: string) => call('GET', '/knowledge-tree/public/list', token),
  getPublicKnowledgeTree: (token: string, treeId: string) =>
    call('GET', `/knowledge-tree/public/${seg(treeId)}`, token),
  deleteKnowledgeTree: (token: string, treeId: string) => call('DELETE', `/knowledge-tree/${seg(treeId)}`, token),
  archiveKnowledgeTree: (token: string, treeId: string) =>
    call('POST', `/knowledge-tree/${seg(treeId)}/archive`, token, {}),
  restoreKnowledgeTree: (token: string, treeId: string) =>
    call('POST', `/knowledge-tree/${seg(treeId)}/restore`, token, {}),
  purgeKnowledgeTree: (token: string, treeId: string) =>
    call('DELETE', `/knowledge-tree/${seg(treeId)}?permanent=true`, token),
  ktNodePractice: (token: string, treeId: string, nodeId: string, nodeTitle: string, nodeSummary?: string) =>
    call('POST', '/knowledge-tree/node/practice', token, { treeId, nodeId, nodeTitle, nodeSummary }, { hint: 60_000 }),
  ktNodeReview: (token: string, treeId: string, nodeId: string, nodeTitle: string) =>
    call('POST', '/knowledge-tree/node/review', token, { treeId, nodeId, nodeTitle }),
  ktNodeFavorite: (
    token: string,
    treeId: string,
    nodeId: string,
    nodeTitle: string,
    nodeSummary: string | undefined,
    favorite: boolean,
  ) => call('POST', '/knowledge-tree/node/favorite', token, { treeId, nodeId, nodeTitle, nodeSummary, favorite }),
  ktFavorites: (token: string) => call('GET', '/knowledge-tree/favorites', token),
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
