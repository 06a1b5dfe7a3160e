/*
 * Shows the knowledge tree library as one filtered list that holds either trees or weak nodes,
 * depending on the scope the parent passes in. Both pages arrive as props, are filtered on each
 * render and are then wrapped as rows, so a single list can draw either kind. Opening a row goes
 * back to the parent through callbacks, while archiving, deleting and restoring start here, from a
 * row's menu or from the lifecycle sheet. After such a change the tree page is reloaded rather
 * than edited in place, so the list follows what the server returns.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { api } from '@/api';
import { LifecycleSheet } from '@/components/LifecycleSheet';
import {
  type AppDialogApi,
  Button,
  Card,
  createThemedStyles,
  DataState,
  DisclosureNote,
  EmptyState,
  FeatureGuideCard,
  font,
  GlassHeaderScreen,
  Icon,
  RoundButton,
  radius,
  SearchField,
  spacing,
  Tabs,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import { TopList } from '@/components/ui/TopList';
import type { ContributionConsent } from '@/components/useContributionConsent';
import type { KnowledgeTreeListItem, KnowledgeTreeWeakNode } from '@/contracts/knowledgeTrees';
import { publicKnowledgePresentation } from '@/exam/contentSource';
import { filterTrees, filterWeakNodes, publicationText } from '@/knowledge/trees';
import { useAuth } from '@/session/authContext';
import { GenerationCard } from './GenerationCard';
import type { TreeGenerationState } from './useTreeGeneration';

/**
 * A null data and an empty array mean different things: null leads to the DataState view, an empty
 * array to a text saying that there is nothing yet. Don't default data to [] before it gets here,
 * or that difference is lost.
 */
type Page<T> = { data: readonly T[] | null; error: string | null; reload(): Promise<unknown> };
type Scope = 'all' | 'weak';

/**
 * The scope is controlled from outside: the tabs and the shortcut only call onScope, and the list
 * changes once the new scope comes back as a prop. The same dialog object serves the row menu, the
 * lifecycle sheet and the generation flow's parent, so its element has to be rendered on this
 * screen.
 */
type TreeLibraryProps = {
  trees: Page<KnowledgeTreeListItem>;
  weakNodes: Page<KnowledgeTreeWeakNode>;
  publicPool: boolean;
  scope: Scope;
  onScope(scope: Scope): void;
  generation: TreeGenerationState;
  consent: ContributionConsent;
  dialog: AppDialogApi;
  onBack(): void;
  onOpen(id: string): void;
  onOpenWeak(node: KnowledgeTreeWeakNode): void;
};

/**
 * The kind of a row is told by which key it has, not by a separate tag. Both keyOf and renderItem
 * test for 'tree', so a weak row must not gain a key of that name.
 */
type Row = { tree: KnowledgeTreeListItem } | { weak: KnowledgeTreeWeakNode };
/**
 * A weak row joins both ids because one tree can supply several weak nodes, and a node id alone is
 * not known to be unique across trees. Node n1 of tree t1 gets the key "t1:n1", and n1 of tree t2
 * gets "t2:n1".
 */
const keyOf = (row: Row) => ('tree' in row ? row.tree.id : `${row.weak.treeId}:${row.weak.nodeId}`);

/**
 * Each value doubles as the state sent to api.listKnowledgeTrees, so renaming one changes the
 * request. The remove texts differ because deletion has two stages: an archived tree moves to the
 * recently deleted ones and can come back, while a recently deleted one is gone for good.
 */
const MANAGED_TABS = [
  {
    value: 'archived',
    label: '已归档',
    hint: '归档暂停提醒与待巩固，恢复后继续使用。',
    remove: { title: '移到最近删除', message: '30 天内仍可恢复。', confirmLabel: '删除' },
  },
  {
    value: 'recently_deleted',
    label: '最近删除',
    hint: '保留 30 天，可恢复；到期后自动清理。',
    remove: {
      title: '永久删除',
      message: '树内容和个人附属数据会被清除，历史学习事实保留。此操作不可撤销。',
      confirmLabel: '永久删除',
    },
  },
] as const;

/** Finds a topic, leads to what is still weak, and grows new trees. */
export function TreeLibrary({ trees, weakNodes, publicPool, scope, onScope, dialog, ...props }: TreeLibraryProps) {
  useAppTheme();
  // One keyword serves both scopes, so it survives a switch between the tabs and narrows the other
  // list as well.
  const [filter, setFilter] = useState('');
  const [managing, setManaging] = useState(false);
  // Null is read as an empty list only for filtering; nothing() goes back to the page's own data
  // to tell the two apart.
  const shownTrees = filterTrees(trees.data ?? [], filter);
  const shownWeak = filterWeakNodes(weakNodes.data ?? [], filter);
  const weak = scope === 'weak';
  const rows: Row[] = weak ? shownWeak.map((node) => ({ weak: node })) : shownTrees.map((tree) => ({ tree }));
  const { menu } = useTreeMenu(dialog, trees.reload);

  // Picks what stands in for an empty list, and the order of the checks matters. Data that is
  // still null comes first, then a page that has entries although none match, then a page that is
  // really empty. With 12 trees and a keyword that matches none, rows is empty but
  // page.data.length is 12, so the reader is offered a way to clear the filter instead of being
  // told to grow a first tree.
  function nothing() {
    const page = weak ? weakNodes : trees;
    if (page.data === null) return <DataState page={page} failed={weak ? '没能读到待巩固' : '没能加载知识树'} />;
    if (weak) {
      return (
        <EmptyState
          title={
            page.data.length > 0 ? '没有匹配这个关键词的薄弱考点。' : '当前没有待巩固知识点，之前的薄弱节点已经完成啦。'
          }
        />
      );
    }
    if (page.data.length > 0) {
      return (
        <EmptyState
          icon="search-outline"
          title="没有匹配的知识树"
          hint="换一个科目、主题或考点关键词，或清空筛选查看全部。"
          action={<Button label="清空筛选" variant="secondary" size="sm" onPress={() => setFilter('')} />}
        />
      );
    }
    return (
      <EmptyState
        title={
          publicPool
            ? '公共学习池里暂时还没有可浏览的知识树。'
            : '这里还没有知识树。在上面输入一个主题，珀珀就会帮你整理出第一棵。'
        }
      />
    );
  }

  // The count beside the title follows the filter, while the tab labels show the unfiltered
  // totals: 3 matches out of 12 trees read "3 项" above "知识树 12". Before data arrives the total is
  // left out and trimEnd drops the space it would have followed. The generation card and the
  // shortcut to the weak nodes appear only in the tree scope.
  const header = (
    <View style={styles.head}>
      <Card style={styles.finder}>
        <View style={styles.line}>
          <View style={styles.fill}>
            <Text accessibilityRole="header" style={styles.title}>
              选择科目 / 主题 / 考点
            </Text>
            <Text style={styles.hint}>先缩小范围，再进入一棵树或薄弱节点</Text>
          </View>
          <Text style={styles.hint}>{rows.length} 项</Text>
        </View>
        <SearchField value={filter} onChangeText={setFilter} placeholder="搜索主题或考点" />
        <Tabs
          choices={[
            { value: 'all', label: `知识树 ${trees.data?.length ?? ''}`.trimEnd() },
            { value: 'weak', label: `待巩固 ${weakNodes.data?.length ?? ''}`.trimEnd() },
          ]}
          chosen={scope}
          onChoose={onScope}
        />
      </Card>
      {weak ? (
        <View>
          <Text accessibilityRole="header" style={styles.title}>
            待巩固知识点
          </Text>
          <Text style={styles.hint}>练习时答错的节点会留在这里；再次练习全对后自动移出。</Text>
        </View>
      ) : (
        <>
          {weakNodes.data?.length ? (
            <Pressable
              accessibilityRole="button"
              onPress={() => onScope('weak')}
              style={({ pressed }) => [styles.shortcut, pressed && styles.pressed]}
            >
              <Text style={[styles.strong, styles.fill]}>{weakNodes.data.length} 个待巩固考点</Text>
              <Text style={styles.link}>去复习</Text>
            </Pressable>
          ) : null}
          <GenerationCard {...props} />
          <View style={styles.line}>
            <Text accessibilityRole="header" style={[styles.title, styles.fill]}>
              {publicPool ? '全部知识树' : '我的知识树'}
            </Text>
            {publicPool ? null : <TextLink label="归档与删除" onPress={() => setManaging(true)} />}
          </View>
        </>
      )}
    </View>
  );

  // A row's menu and the link to archived trees are both withheld in the public pool, where the
  // trees are for browsing only. The lifecycle sheet stays mounted and is shown through managing;
  // a missing trees field in its answer counts as an empty list. The dialog element comes last
  // because the menu and its confirmation are drawn through it.
  return (
    <GlassHeaderScreen title="知识树" onBack={props.onBack}>
      <TopList
        data={rows}
        keyExtractor={keyOf}
        gap={spacing.sm}
        header={header}
        empty={nothing()}
        ListFooterComponent={
          <>
            <FeatureGuideCard
              title="知识树怎么学"
              description={
                publicPool
                  ? '按层级浏览主题，再进入具体考点复习。'
                  : '主题拆成层级知识点；节点可以收藏、加入计划并生成练习。'
              }
              points={['先选主题', '再进考点', '答错后进入待巩固']}
            />
            <DisclosureNote align="center">
              {publicPool
                ? '公开知识树仅展示已发布的静态内容；具体来源和版本会在每棵树中标明。'
                : '开启公共内容共创后，个人知识树由 AI 辅助整理；合格的脱身份树结构经检查后默认进入公共池，不公开原始输入。可删除源内容或通过反馈渠道申请撤下。'}
            </DisclosureNote>
          </>
        }
        renderItem={({ item }) =>
          'tree' in item ? (
            <TreeRow
              tree={item.tree}
              publicPool={publicPool}
              onPress={() => props.onOpen(item.tree.id)}
              onMenu={publicPool ? undefined : () => menu(item.tree)}
            />
          ) : (
            <WeakRow weak={item.weak} onPress={() => props.onOpenWeak(item.weak)} />
          )
        }
      />
      <LifecycleSheet
        visible={managing}
        title="管理知识树"
        tabs={MANAGED_TABS}
        ask={async (token, state) => (await api.listKnowledgeTrees(token, state)).trees ?? []}
        restore={api.restoreKnowledgeTree}
        trash={api.deleteKnowledgeTree}
        purge={api.purgeKnowledgeTree}
        unchanged="这棵知识树没有改动，请检查网络后重试。"
        dialog={dialog}
        onClose={() => setManaging(false)}
        onChanged={() => void trees.reload()}
      />
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

/** Puts a tree away, or on its way out. */
function useTreeMenu({ showDialog, showNotice, confirmDialog }: AppDialogApi, reload: () => Promise<unknown>) {
  const { token } = useAuth();
  // Carries out both archiving and deletion, with send as the API call to make. A failed call is
  // caught and reported here, so callers can drop the promise without handling that error
  // themselves.
  async function change(send: (token: string, id: string) => Promise<unknown>, id: string) {
    // Without a token nothing is sent, and no notice appears either.
    if (!token) return;
    try {
      await send(token, id);
    } catch {
      const message = '这棵知识树没有改动，请检查网络后重试。';
      showNotice({ title: '没有成功', tone: 'danger', message });
    }
    // Runs after a failure too, because a request can reach the server even when its answer is
    // lost; the reload then shows what became of the tree.
    await reload();
  }
  // Deletion asks once more before it goes through change, whereas archiving is sent straight from
  // the menu. Declining leaves the tree as it was and triggers no reload.
  async function trash(id: string) {
    const sure = await confirmDialog({
      title: '移到最近删除',
      message: '30 天内可以恢复；到期后自动永久清理。',
      confirmLabel: '移到最近删除',
      destructive: true,
    });
    if (sure) await change(api.deleteKnowledgeTree, id);
  }
  const menu = ({ id, title }: KnowledgeTreeListItem) =>
    showDialog({
      layout: 'list',
      title: '管理知识树',
      message: `「${title}」归档后会从主列表、待巩固和提醒中暂停；学习历史保留，也会撤回这份个人贡献对应的公共映射。`,
      actions: [
        { label: '取消', cancel: true },
        { label: '归档', icon: 'archive-outline', onPress: () => void change(api.archiveKnowledgeTree, id) },
        { label: '删除', icon: 'trash-outline', tone: 'danger', onPress: () => void trash(id) },
      ],
    });
  return { menu };
}

/**
 * Leaving out onMenu is what hides the round button; TreeLibrary does so in the public pool.
 */
type TreeRowProps = { tree: KnowledgeTreeListItem; publicPool: boolean; onPress(): void; onMenu?(): void };

/**
 * The menu button sits beside the pressable text, not inside it, so pressing it doesn't open the
 * tree as well. The second line names the source for a public tree and the publication status for
 * a personal one.
 */
function TreeRow({ tree, publicPool, onPress, onMenu }: TreeRowProps) {
  useAppTheme();
  return (
    <View style={styles.row}>
      <Pressable
        accessibilityRole="button"
        onPress={onPress}
        style={({ pressed }) => [styles.way, pressed && styles.pressed]}
      >
        <Text numberOfLines={1} style={styles.strong}>
          🌳 {tree.title}
        </Text>
        <Text numberOfLines={1} style={styles.hint}>
          {publicPool ? publicKnowledgePresentation(tree, true).sourceText : publicationText(tree.publicationStatus)}
        </Text>
      </Pressable>
      {onMenu ? <RoundButton icon="ellipsis-horizontal" label={`管理知识树：${tree.title}`} onPress={onMenu} /> : null}
    </View>
  );
}

/**
 * Here the entire row is one press target, since a weak node has no menu of its own. A wrongCount
 * of 2 reads "上次错 2 题".
 */
function WeakRow({ weak, onPress }: { weak: KnowledgeTreeWeakNode; onPress(): void }) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.way}>
        <Text numberOfLines={2} style={styles.strong}>
          {weak.nodeTitle}
        </Text>
        <Text numberOfLines={1} style={styles.hint}>
          {weak.treeTitle} · 上次错 {weak.wrongCount} 题
        </Text>
      </View>
      <Text style={styles.link}>去巩固</Text>
      <Icon name="chevron-forward" size={16} color={colors.faint} />
    </Pressable>
  );
}

/**
 * Both way and fill take the width that is left over, which pushes a trailing button or link to
 * the right edge. Rows set a minimum height instead of a fixed one, so a two-line title can make
 * them taller.
 */
const styles = createThemedStyles((colors) => ({
  fill: { flex: 1 },
  pressed: { opacity: 0.75 },
  head: { gap: spacing.md },
  finder: { gap: spacing.md },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  strong: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  link: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  shortcut: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 52,
    paddingHorizontal: spacing.lg,
    borderRadius: radius.lg,
    backgroundColor: colors.goldTint,
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: 64,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.sm,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  way: { flex: 1, gap: 2, paddingVertical: spacing.xs },
}));
