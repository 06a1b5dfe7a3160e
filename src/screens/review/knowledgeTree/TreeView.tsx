/*
 * Shows one opened tree, either as an outline whose levels fold or as cards for the top level,
 * with a detail panel for the selected node. Expansion, mode and selection live in TreeView, and
 * the row components only report presses back to it. Favourites are loaded separately from the
 * tree, joined to the nodes by id while drawing, and updated locally when the detail panel reports
 * a change. A node requested on opening is looked up once, and that result decides what starts out
 * expanded and selected.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { api } from '@/api';
import {
  type AppDialogApi,
  createThemedStyles,
  font,
  GlassHeaderScreen,
  Icon,
  radius,
  spacing,
  type TabChoice,
  Tabs,
  useAppTheme,
} from '@/components/ui';
import { TopList } from '@/components/ui/TopList';
import type { ContributionConsent } from '@/components/useContributionConsent';
import { useServerData } from '@/components/useServerData';
import type { KnowledgeTreeNode } from '@/contracts/knowledgeTrees';
import { publicKnowledgePresentation } from '@/exam/contentSource';
import { findNode, outlineRows } from '@/knowledge/trees';
import type { OpenTree } from '../KnowledgeTreeScreen';
import { NodeDetail } from './NodeDetail';

/**
 * A nodeId inside open asks for a particular node to be shown at once; without it the tree opens
 * at its top level.
 */
type TreeViewProps = {
  open: OpenTree;
  publicPool: boolean;
  consent: ContributionConsent;
  dialog: AppDialogApi;
  onBack(): void;
  onPractised(): void;
};

type Mode = 'outline' | 'card';
const MODES: readonly TabChoice<Mode>[] = [
  { value: 'outline', label: '树状目录', icon: 'list-outline' },
  { value: 'card', label: '卡片', icon: 'grid-outline' },
];
/**
 * Points of left margin for each level: a node at depth 2 starts 32 points in.
 */
const INDENT = 16;
/**
 * Missing nodes count as none, so a tree without a nodes field gives an empty set.
 */
const idsOf = (nodes: readonly KnowledgeTreeNode[] = []) => new Set(nodes.map(({ id }) => id));

/** One tree, level by level. A press on a node opens what it has to tell. */
export function TreeView({ open, publicPool, consent, dialog, onBack, onPractised }: TreeViewProps) {
  useAppTheme();
  const { id, tree, nodeId } = open;
  // The initialiser runs only on mount, so a later change of open does not repeat the search
  // unless the component is mounted afresh. Null covers two cases, no node requested and a
  // requested node not found; the header tells them apart by checking nodeId as well, and shows
  // its notice only in the second.
  const [asked] = useState(() => (nodeId ? findNode(tree.nodes, nodeId) : null));
  const [mode, setMode] = useState<Mode>('outline');
  // A requested node needs each of its ancestors expanded, or its row would stay hidden in the
  // outline. For C under B under A the set starts as A, B and C, so C's own children show too.
  // Without a request the top-level nodes start expanded, which reveals two levels.
  const [expanded, setExpanded] = useState(() => (asked ? idsOf([...asked.ancestors, asked.node]) : idsOf(tree.nodes)));
  // Starting with the requested node hands it to the detail panel on the first render, without a
  // press.
  const [selected, setSelected] = useState<KnowledgeTreeNode | null>(asked?.node ?? null);
  const favorites = useServerData({
    key: id,
    // The answer covers favourites from more than one tree, so it is cut down to this tree and
    // then to bare node ids, the form that isFavorite and onFavChange work with.
    ask: async (token) =>
      ((await api.ktFavorites(token)).favorites ?? []).filter(({ treeId }) => treeId === id).map((held) => held.nodeId),
    failed: '',
  });
  // Until the favourites have arrived no node counts as one, so the tree can be read without
  // waiting for them; the stars appear later.
  const isFavorite = (node: KnowledgeTreeNode) => favorites.data?.includes(node.id) ?? false;
  const { sourceText, disclosureText } = publicKnowledgePresentation(tree, publicPool);

  // Works on a copy because React compares state by identity: changing the existing set and
  // passing it back would not cause a render.
  function toggle(node: KnowledgeTreeNode) {
    const next = new Set(expanded);
    // Set.delete returns false when the id was absent, so a single test both closes an open node
    // and opens a closed one.
    if (!next.delete(node.id)) next.add(node.id);
    setExpanded(next);
  }
  // Cards show the top level only, and each lists its children's titles. Wrapping the nodes with
  // depth 0 gives both modes the same row shape, so the list and its key function need not differ.
  const rows =
    mode === 'outline' ? outlineRows(tree.nodes, expanded) : (tree.nodes ?? []).map((node) => ({ node, depth: 0 }));

  // Expansion and favourites go in through extraData because renderItem reads them from outside
  // the row items, and a new star changes nothing in rows. When a favourite changes, its id is
  // first removed and then added back if still wanted, so repeated reports leave no duplicates:
  // [a, b] with b set again stays [a, b], and with b cleared becomes [a].
  return (
    <GlassHeaderScreen title={tree.title} onBack={onBack}>
      <TopList
        data={rows}
        keyExtractor={({ node }) => node.id}
        gap={mode === 'outline' ? 2 : spacing.md}
        extraData={[expanded, favorites.data]}
        header={
          <View style={styles.head}>
            <Tabs choices={MODES} chosen={mode} onChoose={setMode} />
            {nodeId && !asked ? (
              <Text accessibilityLiveRegion="polite" style={styles.hint}>
                知识点已更新：原来的知识点可能已调整，请在树内继续查看。
              </Text>
            ) : null}
            {tree.summary ? <Text style={styles.summary}>{tree.summary}</Text> : null}
          </View>
        }
        ListFooterComponent={
          <View style={styles.foot}>
            <Text style={styles.hint}>{sourceText}</Text>
            <Text style={styles.hint}>{disclosureText}</Text>
          </View>
        }
        renderItem={({ item: { node, depth } }) =>
          mode === 'outline' ? (
            <OutlineNode
              node={node}
              depth={depth}
              expanded={expanded.has(node.id)}
              favorite={isFavorite(node)}
              onToggle={toggle}
              onOpen={setSelected}
            />
          ) : (
            <NodeCard node={node} favorite={isFavorite(node)} onOpen={setSelected} />
          )
        }
      />
      <NodeDetail
        node={selected}
        treeId={id}
        practises={!publicPool}
        consent={consent}
        sourceText={sourceText}
        disclosureText={disclosureText}
        favorited={selected !== null && isFavorite(selected)}
        dialog={dialog}
        onClose={() => setSelected(null)}
        onFavChange={(changed, favorite) =>
          favorites.adopt((held) => [...held.filter((other) => other !== changed), ...(favorite ? [changed] : [])])
        }
        onPracticeResult={onPractised}
      />
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

type NodeProps = { node: KnowledgeTreeNode; favorite: boolean; onOpen(node: KnowledgeTreeNode): void };

/**
 * Two press targets share the row: the chevron folds the children and the text opens the detail. A
 * leaf gets a dot in a box of the same size as the chevron's, which keeps titles on one level
 * aligned.
 */
function OutlineNode({
  node,
  depth,
  expanded,
  favorite,
  onToggle,
  onOpen,
}: NodeProps & { depth: number; expanded: boolean; onToggle(node: KnowledgeTreeNode): void }) {
  const { colors } = useAppTheme();
  const { title, summary, children = [] } = node;
  return (
    <View style={[styles.outline, { marginLeft: depth * INDENT }]}>
      {children.length > 0 ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${expanded ? '收起' : '展开'}${title}`}
          aria-expanded={expanded}
          hitSlop={6}
          onPress={() => onToggle(node)}
          style={styles.toggle}
        >
          <Icon name={expanded ? 'chevron-down' : 'chevron-forward'} size={18} color={colors.brand} />
        </Pressable>
      ) : (
        <View style={styles.toggle}>
          <View style={styles.dot} />
        </View>
      )}
      <Pressable
        accessibilityRole="button"
        onPress={() => onOpen(node)}
        style={({ pressed }) => [styles.body, pressed && styles.pressed]}
      >
        <Text numberOfLines={2} style={depth === 0 ? styles.top : styles.title}>
          {title}
          {favorite ? <Text style={styles.star}> ★</Text> : null}
        </Text>
        {summary ? (
          <Text numberOfLines={2} style={styles.hint}>
            {summary}
          </Text>
        ) : null}
      </Pressable>
    </View>
  );
}

/**
 * Has no toggle, as cards don't unfold; deeper nodes are reached through the outline or from the
 * detail panel's node.
 */
function NodeCard({ node, favorite, onOpen }: NodeProps) {
  useAppTheme();
  const { title, summary, children = [] } = node;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onOpen(node)}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <Text style={styles.top}>
        {title}
        {favorite ? <Text style={styles.star}> ★</Text> : null}
      </Text>
      {summary ? (
        <Text numberOfLines={3} style={styles.summary}>
          {summary}
        </Text>
      ) : null}
      {children.length > 0 ? <Text style={styles.hint}>{children.map((child) => child.title).join(' · ')}</Text> : null}
    </Pressable>
  );
}

/**
 * The outline aligns its items to the top, so the chevron stays by the first line when a title
 * wraps or a summary follows. Its 44-point height matches the minimum height of the text beside
 * it.
 */
const styles = createThemedStyles((colors) => ({
  head: { gap: spacing.md },
  foot: { gap: spacing.xs, paddingTop: spacing.xl },
  summary: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  outline: { flexDirection: 'row', alignItems: 'flex-start' },
  toggle: { width: 34, height: 44, alignItems: 'center', justifyContent: 'center' },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: colors.brandSoft },
  body: { flex: 1, minHeight: 44, gap: 2, paddingVertical: spacing.sm },
  pressed: { opacity: 0.65 },
  top: { fontSize: font.h3, lineHeight: 25, fontWeight: font.w_bold, color: colors.ink },
  title: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_medium, color: colors.ink },
  star: { color: colors.gold },
  card: {
    gap: spacing.sm,
    padding: spacing.lg,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
}));
