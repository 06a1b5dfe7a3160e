/*
 * Checks where `sourceOf` leads for tabs, stack pages, unknown routes and no route at all.
 */
import { expect, it } from 'vitest';
import { sourceOf } from './collectionSource';

const card = { screen: 'cards', examType: 'physician', subject: '内科', knowledgeCardId: 'k1' };
/**
 * The request id equals the 7 passed as `now`, which keeps the expected value independent of the
 * clock.
 */
const openKnowledgeCardQuick = { requestId: 7, examType: 'physician', subject: '内科', knowledgeCardId: 'k1' };

it.each([
  ['聊天', { collectionContext: '问' }, { tab: '聊天' }],
  ['学习', card, { tab: '学习', params: { openKnowledgeCardQuick } }],
  ['学习', { ...card, subject: undefined }, { tab: '学习' }],
  ['知识树', { treeId: 't', nodeId: 'n' }, { route: '知识树', params: { treeId: 't', nodeId: 'n' } }],
  ['足迹', null, { tab: '足迹' }],
  ['Tabs', null, null],
  ['明年的新页面', null, null],
  [null, null, null],
])('%s leads back', (route, routeParams, destination) => {
  expect(sourceOf({ route, routeParams }, 7)).toEqual(destination);
});
