/*
 * Lets the user pick a knowledge point in two steps inside one bottom sheet: first a tree, then a
 * node of it. `chosen` decides which step is shown, which tree is read and whether the sheet
 * offers a way back. The trees come from two endpoints merged into one list, and the nodes of the
 * chosen tree are flattened into indented rows. A pressed node is reported through `onChoose`;
 * hiding the sheet is left to the owner.
 */
import { useState } from 'react';
import { api } from '@/api';
import { AppBottomSheet, DataState, EmptyState, NavRow, RowGroup } from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type { KnowledgeTreeNode } from '@/contracts/knowledgeTrees';

type TreePickerProps = {
  visible: boolean;
  onClose(): void;
  onChoose(place: { treeId: string; nodeId: string; title: string }): void;
};

/**
 * Walks depth first, so a parent stands directly before its descendants. A with child A1, followed
 * by B, becomes A at 0, A1 at 1, B at 0. The default for `nodes` ends the recursion where
 * `children` is undefined.
 */
const flattenNodes = (
  nodes: readonly KnowledgeTreeNode[] = [],
  depth = 0,
): { node: KnowledgeTreeNode; depth: number }[] =>
  nodes.flatMap((node) => [{ node, depth }, ...flattenNodes(node.children, depth + 1)]);

/** A place in a tree that exists already, one's own or a public one. */
export function TreePicker({ visible, onClose, onChoose }: TreePickerProps) {
  // `isPublic` is remembered beside the id because own and public trees are read through different
  // endpoints.
  const [chosen, setChosen] = useState<{ id: string; isPublic: boolean } | null>(null);
  const trees = useServerData({
    key: visible ? 'trees' : null,
    ask: async (token) => {
      // Both lists are asked for at once, and if either request fails the whole load fails. Own
      // trees come first in the merged list.
      const [own, shared] = await Promise.all([api.listKnowledgeTrees(token), api.listPublicKnowledgeTrees(token)]);
      return [
        ...(own.trees ?? []).map((tree) => ({ ...tree, isPublic: false })),
        ...(shared.trees ?? []).map((tree) => ({ ...tree, isPublic: true })),
      ];
    },
    failed: '操作没有完成，请稍后重试。',
  });
  // Has a key only while the sheet is visible and a tree is chosen; the tree's id is the key, so
  // another tree means another key.
  const tree = useServerData({
    key: visible && chosen ? chosen.id : null,
    ask: async (token) => {
      const read = chosen?.isPublic ? api.getPublicKnowledgeTree : api.getKnowledgeTree;
      return flattenNodes((await read(token, chosen?.id ?? '')).tree.nodes);
    },
    failed: '操作没有完成，请稍后重试。',
  });
  // Clears the choice before closing, so that reopening starts at the list of trees and not inside
  // the last one.
  const close = () => {
    setChosen(null);
    onClose();
  };

  function content() {
    if (chosen) {
      // Indentation is made with one full-width space per level, so a node at depth 2 gets two in
      // front of its title.
      if (!tree.data) return <DataState page={tree} />;
      return (
        <RowGroup>
          {tree.data.map(({ node, depth }, at) => (
            <NavRow
              key={node.id}
              title={`${'　'.repeat(depth)}${node.title}`}
              subtitle={node.summary}
              last={at + 1 === tree.data?.length}
              onPress={() => onChoose({ treeId: chosen.id, nodeId: node.id, title: node.title })}
            />
          ))}
        </RowGroup>
      );
    }
    // Missing data and an empty list are told apart: the first shows the state of the request, the
    // second says that there is no tree to link.
    if (!trees.data) return <DataState page={trees} />;
    if (trees.data.length === 0) return <EmptyState title="还没有可以关联的知识树" />;
    return (
      <RowGroup>
        {trees.data.map(({ id, title, isPublic }, at) => (
          <NavRow
            key={id}
            title={title}
            subtitle={isPublic ? '官方精选 · 只读关联' : '我的知识树'}
            last={at + 1 === trees.data?.length}
            onPress={() => setChosen({ id, isPublic })}
          />
        ))}
      </RowGroup>
    );
  }
  return (
    <AppBottomSheet
      visible={visible}
      title={chosen ? '选择已有知识点' : '选择已有知识树'}
      subtitle="只建立个人关联，不新建或改写官方节点。"
      back={chosen ? { label: '返回知识树列表', onPress: () => setChosen(null) } : undefined}
      spoken={{ backdrop: '关闭知识树选择' }}
      onClose={close}
    >
      {content()}
    </AppBottomSheet>
  );
}
