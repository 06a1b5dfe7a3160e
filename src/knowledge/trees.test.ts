/*
 * Checks how link params become a request key, how a node is found with its ancestors, which rows
 * an outline shows and how text filters match. The tree for the middle test is small: a holds b
 * and d, b holds c, and e stands beside a.
 */
import { expect, it } from 'vitest';
import type { KnowledgeTreeNode } from '@/contracts/knowledgeTrees';
import { filterTrees, findNode, outlineRows, resolveKnowledgeTreeDeepLink } from './trees';

// An id made of spaces counts as missing and lets the next name step in. Only the boolean true
// makes a key public; the string 'true' gives auto.
it.each([
  [{ openTreeId: ' tree1 ', nodeId: 'node2' }, 'auto:tree1:node2'],
  [{ openTreeId: ' ', treeId: 'tree9', publicTree: true }, 'public:tree9:root'],
  [{ openTreeId: 'a', treeId: 'b', openNodeId: 'c', nodeId: 'd', publicTree: 'true' }, 'auto:a:c'],
  [{ treeId: 'x'.repeat(200) }, `auto:${'x'.repeat(160)}:root`],
  [{ treeId: 7 }, undefined],
  [['tree1'], undefined],
  [null, undefined],
])('reads the link %o', (params, key) => {
  expect(resolveKnowledgeTreeDeepLink(params)?.requestKey).toBe(key);
});

const node = (id: string, children?: KnowledgeTreeNode[]): KnowledgeTreeNode => ({ id, title: id, children });
const tree = [node('a', [node('b', [node('c')]), node('d')]), node('e')];

it('finds a place and the way to it, and shows only what is open', () => {
  expect(findNode(tree, 'c')?.ancestors.map(({ id }) => id)).toEqual(['a', 'b']);
  expect(findNode(tree, 'x')).toBeNull();
  const open = outlineRows(tree, new Set(['a', 'c', 'e']));
  // c is open but gets no row, because its parent b is closed.
  expect(open.map(({ node: { id }, depth }) => `${id}${depth}`)).toEqual(['a0', 'b1', 'd1', 'e0']);
});

it('filters by what is meant, not by how it is written', () => {
  const trees = [
    { id: '1', title: 'ECG 入门', sourceLabel: '内科学' },
    { id: '2', title: 'Ménière' },
  ];
  const found = (filter: string) => filterTrees(trees, filter).map(({ id }) => id);
  // The last filter writes its accents as combining marks and must still match.
  expect([found('  '), found('ecg'), found('内科'), found('me\u0301nie\u0300re')]).toEqual([
    ['1', '2'],
    ['1'],
    ['1'],
    ['2'],
  ]);
});
