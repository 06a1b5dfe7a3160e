/*
 * Shows archived and recently deleted learning content of three kinds in one list, with restore
 * and delete on each row. The chosen tab is the state asked of the server; readAll fetches the
 * three kinds for it and reshapes them into one item type. Each item carries its kind, which leads
 * back through a table to the calls that fit it, so the rows need no branches of their own. The
 * lifecycle hook holds the page and the busy flag and runs the actions with the token.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { api } from '@/api';
import {
  Button,
  Card,
  createThemedStyles,
  DataState,
  EmptyState,
  font,
  GlassHeaderScreen,
  Icon,
  type IconName,
  RoundButton,
  radius,
  spacing,
  Tabs,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import { TopList } from '@/components/ui/TopList';
import { useLifecycleList } from '@/components/useLifecycleList';
import { memoryCardTrashRemainingDays } from '@/contracts/personalLearningContent';
import { openDestination } from '@/navigation/pendingNavigation';
import type { Destination } from '@/navigation/quickLinks';

/**
 * The common shape of the restore, trash and purge calls, which lets a row use them without
 * knowing its kind.
 */
type Send = (token: string, id: string) => Promise<unknown>;
type Kind = { label: string; icon: IconName; to: Destination; restore: Send; trash: Send; purge: Send };

/**
 * To add a kind, give it an entry here and a source in readAll; the tiles and row actions follow
 * from the table. The satisfies clause checks the entries but keeps the exact keys, from which
 * KindKey is derived.
 */
const KINDS = {
  memory_card_deck: {
    label: '记忆卡组',
    icon: 'albums-outline',
    to: { route: '记忆卡' },
    restore: api.restoreMemoryCardDeck,
    trash: api.trashMemoryCardDeck,
    purge: api.purgeMemoryCardDeck,
  },
  knowledge_tree: {
    label: '知识树',
    icon: 'git-network-outline',
    to: { route: '知识树' },
    restore: api.restoreKnowledgeTree,
    trash: api.deleteKnowledgeTree,
    purge: api.purgeKnowledgeTree,
  },
  memory_review: {
    label: '遗忘复习',
    icon: 'analytics-outline',
    to: { route: '遗忘曲线' },
    restore: api.restoreReview,
    trash: api.trashReview,
    purge: api.purgeReview,
  },
} satisfies Record<string, Kind>;
type KindKey = keyof typeof KINDS;
/**
 * Object.keys is typed as string[], so the cast restores the narrower type. The order of the table
 * is also the order of the tiles.
 */
const KIND_KEYS = Object.keys(KINDS) as KindKey[];

type PersonalLearningContentItem = { kind: KindKey; id: string; title: string; detail: string };

/**
 * The keys are more than tab names: the chosen one is sent to the server as the state to list. The
 * question belongs to the delete button of that tab, which trashes archived items and purges
 * deleted ones.
 */
const TABS = {
  archived: {
    label: '已归档',
    hint: '归档只暂停练习、计划和提醒；恢复后继续沿用原进度。',
    empty: '没有已归档内容',
    question: {
      title: '移到最近删除',
      message: '30 天内可以恢复，原有学习进度在此期间不会丢失。',
      confirmLabel: '移到最近删除',
    },
  },
  recently_deleted: {
    label: '最近删除',
    hint: '最近删除保留 30 天；可以恢复，也可以提前永久删除。',
    empty: '最近删除是空的',
    question: {
      title: '永久删除个人内容',
      message: '个人内容与可恢复进度会被清除；公共题目和公共知识来源不受影响。此操作不可撤销。',
      confirmLabel: '永久删除',
    },
  },
};
type TabKey = keyof typeof TABS;
const CHOICES = (Object.keys(TABS) as TabKey[]).map((value) => ({ value, label: TABS[value].label }));

function remainingCopy(purgeAfter: number | null | undefined): string {
  // Without a purge date (null, undefined or 0) nothing is counting down, so the text speaks of
  // kept progress.
  if (!purgeAfter) return '归档后保留原学习进度';
  const days = memoryCardTrashRemainingDays(purgeAfter);
  // With 3 days left the text reads "还可恢复约 3 天"; at 0 or below it says that the item is waiting to
  // be cleared.
  return days > 0 ? `还可恢复约 ${days} 天` : '等待系统清理';
}

async function readAll(token: string, state: string): Promise<PersonalLearningContentItem[]> {
  // The three lists are read in parallel, and one rejection fails the whole read, so a partial
  // list is not passed off as complete. A list missing from an answer counts as empty.
  const [{ decks = [] }, { trees = [] }, { items = [] }] = await Promise.all([
    api.getMemoryCardDecks(token, state),
    api.listKnowledgeTrees(token, state),
    api.getReviewLifecycle(token, state),
  ]);
  // Items stay grouped by kind, in the order decks, trees, reviews; they are not sorted together
  // by title or date.
  return [
    ...decks.map(({ id, title, cardCount, purgeAfter }) => {
      // A deck of 12 cards with no purge date reads "12 张卡片 · 归档后保留原学习进度".
      const detail = `${cardCount} 张卡片 · ${remainingCopy(purgeAfter)}`;
      return { kind: 'memory_card_deck' as const, id, title, detail };
    }),
    ...trees.map(({ id, title, purgeAfter }) => {
      return { kind: 'knowledge_tree' as const, id, title, detail: remainingCopy(purgeAfter) };
    }),
    ...items.map(({ id, question, subject, purgeAfter }) => {
      const detail = `${subject} · ${remainingCopy(purgeAfter)}`;
      // A review has no title of its own, so its question takes that place.
      return { kind: 'memory_review' as const, id, title: question, detail };
    }),
  ];
}

/** One place for what was put away or deleted, whatever it was. */
export function PersonalLearningContentScreen() {
  useAppTheme();
  const navigation = useNavigation();
  const dialog = useAppDialog();
  const [tab, setTab] = useState<TabKey>('archived');
  // The tab is passed as the state to read, and readAll as the way to read it. The hook's act
  // supplies the token to the callbacks below.
  const { page, busy, act } = useLifecycleList({
    state: tab,
    ask: readAll,
    unchanged: '内容没有改动，请稍后重试。',
    showNotice: dialog.showNotice,
  });
  const { hint, empty, question } = TABS[tab];

  async function remove({ kind, id }: PersonalLearningContentItem) {
    // The question and the tab used below come from the same render, so the call that follows
    // matches the text the user agreed to.
    if (!(await dialog.confirmDialog({ ...question, destructive: true }))) return;
    // For a knowledge tree, the archived tab calls deleteKnowledgeTree, which is its trash step;
    // the recently deleted tab calls purgeKnowledgeTree.
    await act((token) => KINDS[kind][tab === 'archived' ? 'trash' : 'purge'](token, id));
  }

  // The tile counts cover only the tab on show, and read 0 until its data has arrived.
  const header = (
    <View style={styles.head}>
      <Card style={styles.intro}>
        <IntroIcon />
        <View style={styles.fill}>
          <Text accessibilityRole="header" style={styles.title}>
            一个地方管理学习内容
          </Text>
          <Text style={styles.hint}>在这里查看已归档和最近删除的学习内容，恢复后可继续原来的进度。</Text>
        </View>
      </Card>
      <View style={styles.kinds}>
        {KIND_KEYS.map((kind) => (
          <KindTile key={kind} kind={kind} count={page.data?.filter((item) => item.kind === kind).length ?? 0} />
        ))}
      </View>
      <Tabs choices={CHOICES} chosen={tab} onChoose={setTab} />
      <Text style={styles.hint}>{hint}</Text>
    </View>
  );
  // Row keys join kind and id, since the ids come from three separate lists and could coincide.
  // Passing busy as extraData lets the rows redraw their disabled buttons although the data itself
  // is unchanged. When there are no rows, loaded data gives the empty message, and absent data
  // gives the loading or failure state.
  return (
    <GlassHeaderScreen title="个人学习内容" onBack={navigation.goBack}>
      <TopList
        data={page.data ?? []}
        keyExtractor={({ kind, id }) => `${kind}:${id}`}
        gap={spacing.sm}
        header={header}
        extraData={busy}
        empty={
          page.data ? (
            <EmptyState icon="checkmark-circle-outline" title={empty} hint="你的正常学习内容仍留在各自功能中。" />
          ) : (
            <DataState page={page} failed="暂时读不到学习内容" />
          )
        }
        renderItem={({ item }) => (
          <View style={styles.row}>
            <View style={styles.fill}>
              <Text style={styles.hint}>{KINDS[item.kind].label}</Text>
              <Text numberOfLines={2} style={styles.title}>
                {item.title}
              </Text>
              <Text numberOfLines={2} style={styles.hint}>
                {item.detail}
              </Text>
            </View>
            <Button
              label="恢复"
              accessibilityLabel={`恢复：${item.title}`}
              size="sm"
              variant="secondary"
              disabled={busy}
              onPress={() => void act((token) => KINDS[item.kind].restore(token, item.id))}
            />
            <RoundButton
              icon="trash-outline"
              label={`删除：${item.title}`}
              disabled={busy}
              onPress={() => void remove(item)}
            />
          </View>
        )}
      />
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

function IntroIcon() {
  const { colors } = useAppTheme();
  return <Icon name="file-tray-stacked-outline" size={28} color={colors.brand} />;
}

/**
 * Pressing a tile leaves for the feature that owns the kind; it does not filter the list below.
 */
function KindTile({ kind, count }: { kind: KindKey; count: number }) {
  const { colors } = useAppTheme();
  const { label, icon, to } = KINDS[kind];
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => openDestination(to)}
      style={({ pressed }) => [styles.kind, pressed && styles.pressed]}
    >
      <Icon name={icon} size={22} color={colors.brand} />
      <Text style={styles.title}>{label}</Text>
      <Text style={styles.hint}>{count} 项</Text>
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  fill: { flex: 1 },
  head: { gap: spacing.md },
  intro: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  title: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  kinds: { flexDirection: 'row', gap: spacing.sm },
  kind: {
    flex: 1,
    alignItems: 'center',
    gap: 2,
    paddingVertical: spacing.md,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  pressed: { opacity: 0.75 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
}));
