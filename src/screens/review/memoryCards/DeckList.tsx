/*
 * Lists the learner's decks of one review kind, either own memory cards or knowledge cards, and
 * leads on to reviewing, browsing, generating and archiving. The parent loads the decks; the due
 * list, the totals and the visible tab are derived from them on each render, so a reload is enough
 * to bring everything up to date. Archived and deleted decks live in a separate sheet that asks
 * the server itself and has the parent's page reloaded after a change.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { api } from '@/api';
import { LifecycleSheet } from '@/components/LifecycleSheet';
import {
  type AppDialogApi,
  Button,
  ChipRow,
  createThemedStyles,
  DataState,
  EmptyState,
  FeatureGuideCard,
  font,
  GlassHeaderScreen,
  Icon,
  radius,
  shadow,
  spacing,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import { TopList } from '@/components/ui/TopList';
import { accentWash } from '@/components/ui/themeGrounds';
import type { MemoryCardDeck } from '@/contracts/memoryCards';
import { deckDueBadge } from '@/memoryCards/memoryCardsUi';
import { openDestination } from '@/navigation/pendingNavigation';
import type { Destination } from '@/navigation/quickLinks';
import { useAuth } from '@/session/authContext';

type DeckListProps = {
  /**
   * `data` is null until decks have been loaded, which is kept apart from an empty list: only the
   * latter may say that there are no decks.
   */
  page: { data: readonly MemoryCardDeck[] | null; error: string | null; reload(): Promise<unknown> };
  /** Shows the knowledge cards under review in place of the learner's own decks. */
  knowledge: boolean;
  dialog: AppDialogApi;
  onBack(): void;
  /**
   * Carries no deck id, because the banner starts one review across all decks.
   */
  onReview(): void;
  onGenerate(): void;
  onBrowse(deckId: string): void;
};

/**
 * Both entries need the same fields, since the screen picks one by `knowledge` and then reads it
 * without asking which it is.
 */
const TEXTS = {
  own: {
    title: '记忆卡',
    section: '选择卡组',
    empty: '还没有卡组',
    emptyHint: '生成第一组记忆卡，从你最近在背的内容开始。',
    guide: {
      title: '记忆卡如何安排复习',
      description: '每次自评都会更新下次时间；到期卡也会进入「计划」提醒。',
      points: ['记住会拉长间隔', '模糊或忘记会更快回来'],
    },
  },
  knowledge: {
    title: '知识卡片复习',
    section: '选择知识卡组',
    empty: '还没有知识卡进入复习',
    emptyHint: '去知识卡片完成一次回忆遮挡和自评，它就会进入这里。',
    guide: {
      title: '公开知识卡也会按时回来',
      description: '知识卡完成回忆和自评后，原卡才会进入这里，不会重复生成内容。',
      points: ['只复习到期原卡', '自评后更新下次时间'],
    },
  },
};

/**
 * Each tab brings its own question for the step that takes a deck further away: from the archive
 * to recently deleted, and from there to permanent removal. The `as const` keeps each `value` a
 * literal type instead of a plain string.
 */
const MANAGED_TABS = [
  {
    value: 'archived',
    label: '已归档',
    hint: '归档会暂停复习、计划与提醒，恢复后继续沿用原进度。',
    empty: '没有已归档卡组',
    // A function because this question names the deck. The other tab's question reads the same for
    // every deck, so it is a plain object.
    remove: ({ title }: { title: string }) => ({
      title: '移到最近删除',
      message: `「${title}」会停止复习并进入最近删除，30 天内仍可恢复。学习历史不会被抹掉。`,
      confirmLabel: '移到最近删除',
    }),
  },
  {
    value: 'recently_deleted',
    label: '最近删除',
    hint: '最近删除保留 30 天；到期后自动清除个人内容，仍可提前恢复或永久删除。',
    empty: '最近删除是空的',
    remove: {
      title: '永久删除卡组',
      message: '卡片内容、个人复习进度和相关提醒会被清除，公共知识卡原文与历史学习事实不受影响。此操作不可撤销。',
      confirmLabel: '永久删除',
    },
  },
] as const;

/**
 * The time serves as request id, so a later press differs from an earlier one although the tool is
 * the same. The cast means the compiler checks this shape less strictly, so keep it in step with
 * `Destination` by hand.
 */
const openKnowledgeCards = () =>
  openDestination({
    tab: '学习',
    params: { openStudyToolQuick: { requestId: Date.now(), tool: 'knowledge-cards' } },
  } as Destination);

/** The decks, those that are due first, and one press to review all of it. */
export function DeckList({ page, knowledge, dialog, onBack, onReview, onGenerate, onBrowse }: DeckListProps) {
  useAppTheme();
  const { token } = useAuth();
  // Only the wish of the user; what is really listed is `shown`, which can overrule it.
  const [filter, setFilter] = useState<'due' | 'all'>('due');
  const [managing, setManaging] = useState(false);
  const texts = TEXTS[knowledge ? 'knowledge' : 'own'];
  // Used for the page and again for the sheet, so that decks of the other kind appear in neither.
  const kind = knowledge ? 'knowledge_card' : 'memory_card';
  // Data not yet loaded gives an empty list here, so code that must tell the two apart looks at
  // `page.data` itself.
  const decks = (page.data ?? []).filter(({ reviewKind }) => reviewKind === kind);
  const due = decks.filter(({ dueCount }) => dueCount > 0);
  // Counts cards, not decks: due counts of 3, 0 and 5 leave two due decks and a total of 8.
  const dueTotal = due.reduce((sum, { dueCount }) => sum + dueCount, 0);
  // With nothing due the filter is ignored and all decks are listed, as the due tab would be
  // blank. The filter itself keeps its value and takes hold again when a reload brings due cards.
  const shown = dueTotal > 0 ? filter : 'all';

  // Reached by a long press on a row, which is easy to do by accident, hence the question first.
  async function archive({ id, title }: MemoryCardDeck) {
    const sure = await dialog.confirmDialog({
      title: `不再背「${title}」？`,
      message: '卡组会被收起，复习提醒也会停止。已有的复习进度不会丢，但界面上不再显示。',
      cancelLabel: '先留着',
      confirmLabel: '收起卡组',
      destructive: true,
    });
    // Declining, or having no token, ends here: nothing is sent and nothing is reloaded.
    if (!sure || !token) return;
    try {
      await api.archiveMemoryCardDeck(token, id);
    } catch {
      dialog.showNotice({ title: '没有成功', tone: 'danger', message: '卡组没有改动，请检查网络后重试。' });
    }
    // Stands outside the try block so that it follows a failure as well; the list then shows what
    // the server really holds.
    await page.reload();
  }

  // The banner waits for loaded data, or it would claim that nothing is due before anybody knows.
  // The large button is primary only when nothing is due; otherwise it steps back behind the
  // banner. The tabs need at least one deck.
  const header = (
    <View style={styles.head}>
      {page.data ? <DueBanner due={dueTotal} onPress={onReview} /> : null}
      <Button
        label={knowledge ? '浏览更多知识卡片' : '生成新记忆卡'}
        full
        size="lg"
        variant={dueTotal > 0 ? 'secondary' : 'primary'}
        onPress={knowledge ? openKnowledgeCards : onGenerate}
      />
      <View style={styles.section}>
        <View style={styles.fill}>
          <Text accessibilityRole="header" style={styles.heading}>
            {texts.section}
          </Text>
          <Text style={styles.hint}>先看今天到期的卡组，也可以切到全部</Text>
        </View>
        <TextLink label="归档与删除" onPress={() => setManaging(true)} />
      </View>
      {decks.length > 0 ? (
        <ChipRow
          label={texts.section}
          choices={[
            { value: 'due', label: `到期卡组 ${due.length}` },
            { value: 'all', label: `全部卡组 ${decks.length}` },
          ]}
          chosen={shown}
          onChoose={setFilter}
        />
      ) : null}
    </View>
  );

  // Because `shown` falls back to all decks, an empty list with loaded data means that there is no
  // deck of this kind at all, which is what the empty text says. Pulling to refresh, archiving and
  // changes in the sheet all end in the same `page.reload`.
  return (
    <GlassHeaderScreen title={texts.title} onBack={onBack}>
      <TopList
        data={shown === 'due' ? due : decks}
        keyExtractor={({ id }) => id}
        gap={spacing.sm}
        header={header}
        onRefresh={page.reload}
        empty={
          page.data === null ? <DataState page={page} /> : <EmptyState title={texts.empty} hint={texts.emptyHint} />
        }
        ListFooterComponent={<FeatureGuideCard {...texts.guide} />}
        renderItem={({ item: deck }) => (
          <DeckRow deck={deck} onPress={() => onBrowse(deck.id)} onHold={() => void archive(deck)} />
        )}
      />
      <LifecycleSheet
        visible={managing}
        title="管理卡组"
        tabs={MANAGED_TABS}
        ask={async (own, state) => {
          // Asked anew by state instead of taken from `page`. A reply without decks counts as an
          // empty list.
          const { decks: managed = [] } = await api.getMemoryCardDecks(own, state);
          // The server's answer is narrowed to the kind of this screen, then cut down to the id,
          // the title and a line with the card count.
          return managed
            .filter(({ reviewKind }) => reviewKind === kind)
            .map(({ id, title, cardCount }) => ({ id, title, eyebrow: `${cardCount} 张 · 学习历史保留` }));
        }}
        restore={api.restoreMemoryCardDeck}
        trash={api.trashMemoryCardDeck}
        purge={api.purgeMemoryCardDeck}
        unchanged="卡组没有改动，请检查网络后重试。"
        dialog={dialog}
        onClose={() => setManaging(false)}
        onChanged={() => void page.reload()}
      />
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

/**
 * With nothing due it is a plain view that can't be pressed, since there would be nothing to
 * start.
 */
function DueBanner({ due, onPress }: { due: number; onPress(): void }) {
  const { colors } = useAppTheme();
  if (due === 0) {
    return (
      <View style={[styles.banner, { backgroundColor: accentWash(colors) }]}>
        <Icon name="leaf-outline" size={24} color={colors.brand} />
        <View style={styles.fill}>
          <Text style={styles.bannerTitle}>今天没有到期卡</Text>
          <Text style={styles.hint}>可以浏览卡组，或加入新的学习内容</Text>
        </View>
      </View>
    );
  }
  // From here on `due` isn't zero, so the whole banner is one button; the pressed style comes last
  // in order to apply over the others.
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.banner, { backgroundColor: colors.dangerTint }, pressed && styles.pressed]}
    >
      <Icon name="flash-outline" size={24} color={colors.danger} />
      <View style={styles.fill}>
        <Text style={[styles.bannerTitle, styles.due]}>今天先复习 {due} 张</Text>
        <Text style={styles.hint}>跨卡组取出全部到期卡，直接开始</Text>
      </View>
      <Icon name="chevron-forward" size={20} color={colors.danger} />
    </Pressable>
  );
}

/**
 * A tap browses the deck, and holding it for 400 milliseconds archives it.
 */
function DeckRow({ deck, onPress, onHold }: { deck: MemoryCardDeck; onPress(): void; onHold(): void }) {
  const { colors } = useAppTheme();
  // May be empty. Then the row shows an arrow in its place, and the spoken label leaves that part
  // out. The label repeats title, count and badge because a screen reader reads it instead of the
  // texts inside.
  const badge = deckDueBadge(deck.dueCount);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${deck.title}，共 ${deck.cardCount} 张${badge ? `，${badge}` : ''}`}
      accessibilityHint="长按可归档"
      delayLongPress={400}
      onPress={onPress}
      onLongPress={onHold}
      style={({ pressed }) => [styles.deck, pressed && styles.pressed]}
    >
      <View style={styles.fill}>
        <Text numberOfLines={1} style={styles.title}>
          {deck.title}
        </Text>
        <Text style={styles.hint}>共 {deck.cardCount} 张 · 长按可归档</Text>
      </View>
      {badge ? (
        <Text style={styles.badge}>{badge}</Text>
      ) : (
        <Icon name="chevron-forward" size={18} color={colors.faint} />
      )}
    </Pressable>
  );
}

/**
 * `badge` needs its hidden overflow so that the background of a text is clipped to the rounded
 * corners on iOS as well. `due` holds only a colour and must come after `bannerTitle` to win.
 */
const styles = createThemedStyles((colors) => ({
  fill: { flex: 1 },
  head: { gap: spacing.md },
  pressed: { opacity: 0.75 },
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 72,
    padding: spacing.lg,
    borderRadius: radius.lg,
  },
  bannerTitle: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  due: { color: colors.dangerText },
  section: { flexDirection: 'row', alignItems: 'center', marginTop: spacing.sm },
  heading: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  deck: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 68,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.md,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
    ...shadow.soft,
  },
  title: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  badge: {
    paddingHorizontal: spacing.md,
    paddingVertical: 4,
    borderRadius: 12,
    overflow: 'hidden',
    fontSize: 12,
    fontWeight: '700',
    color: colors.dangerText,
    backgroundColor: colors.dangerTint,
  },
}));
