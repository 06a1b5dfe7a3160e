/*
 * Shows the cards of one deck with both sides open and, when the deck is an own one, its recently
 * deleted cards beneath them in the same list. Two server loads feed it and are merged into rows
 * on every render. Trash, restore and purge share one path that reloads both loads afterwards,
 * because a card moves between them. A saved edit is different: the new card replaces the old one
 * in the held data without a reload. Reciting hands the loaded cards to the parent.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { api } from '@/api';
import { createLearningRequestId } from '@/api/learning';
import {
  type AppDialogApi,
  Button,
  createThemedStyles,
  DataState,
  font,
  GlassHeaderScreen,
  RoundButton,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { TopList } from '@/components/ui/TopList';
import { useServerData } from '@/components/useServerData';
import type { MemoryCard } from '@/contracts/flashcards';
import type { DeletedMemoryCard, MemoryCardAction, MemoryCardDeck } from '@/contracts/memoryCards';
import { memoryCardTrashRemainingDays } from '@/contracts/personalLearningContent';
import { useBusyAction } from '@/core/react';
import { nextReviewCopy } from '@/memoryCards/memoryCardsUi';
import { useAuth } from '@/session/authContext';
import { CardEditor } from './CardEditor';

type DeckBrowserProps = {
  deckId: string;
  /**
   * While it is undefined the title falls back to a general one and the deck doesn't count as own,
   * so no card can be changed yet.
   */
  deck: MemoryCardDeck | undefined;
  /** Whether cards of an own deck can be changed here. */
  changeable: boolean;
  dialog: AppDialogApi;
  /**
   * Told true when a card enters the editor and false when the editor closes.
   */
  onEditing(editing: boolean): void;
  /**
   * Gets the whole loaded list in the order shown, whether a card is due or not.
   */
  onRecite(cards: readonly MemoryCard[]): void;
  onBack(): void;
};

/**
 * The two shapes are told apart by which key is present, `card` or `deleted`, so neither shape may
 * gain the other's key.
 */
type Row = { card: MemoryCard; number: number } | { deleted: DeletedMemoryCard; first: boolean };

/**
 * The prefix keeps the two halves of the list apart. The loads finish separately, so for a moment
 * after a change the same id can stand in both, and list keys must be unique.
 */
const keyOf = (row: Row) => ('card' in row ? row.card.id : `deleted ${row.deleted.id}`);

/** Every card of a deck, both sides open, before it is recited. */
export function DeckBrowser({ deckId, deck, changeable, dialog, onEditing, onRecite, onBack }: DeckBrowserProps) {
  useAppTheme();
  const { token } = useAuth();
  const { bottom } = useSafeAreaInsets();
  const { run } = useBusyAction();
  // Both must hold: the parent allows changes and the deck is a custom one. This decides the edit
  // and delete buttons as well as the key of the deleted cards.
  const own = changeable && deck?.deckKind === 'custom';
  const cards = useServerData({
    key: deckId,
    // A reply without cards becomes an empty array. Null is kept for "nothing loaded", which the
    // list answers with its loading or error state.
    ask: async (asker) => (await api.getMemoryCardDeckCards(asker, deckId)).cards ?? [],
    failed: '请检查网络后重试。',
  });
  // The key can turn from null to the deck id after the first render, once `deck` has arrived and
  // proves to be an own one.
  const deleted = useServerData({
    key: own ? deckId : null,
    ask: async (asker) => (await api.getRecentlyDeletedMemoryCards(asker, deckId)).cards ?? [],
    failed: '',
  });
  const [edited, setEdited] = useState<MemoryCard | null>(null);
  // Read once per render and passed to the rows, so the footer's count and the marks on the cards
  // are judged by the same moment.
  const now = Date.now();
  // A card whose time is exactly now is due. With times 900, 1000 and 1100 and now at 1000, the
  // count is 2.
  const due = (cards.data ?? []).filter(({ nextReviewAt }) => nextReviewAt <= now).length;
  // Live cards come first, numbered from 1; deleted ones follow. Two of each give the numbers 1
  // and 2, then `first` true and false, so the section's heading is drawn once.
  const rows: Row[] = [
    ...(cards.data ?? []).map((card, index) => ({ card, number: index + 1 })),
    ...(deleted.data ?? []).map((card, index) => ({ deleted: card, first: index === 0 })),
  ];

  // Opening and closing both pass through here, so the parent's idea of editing can't drift from
  // the card held; null closes.
  function edit(card: MemoryCard | null) {
    setEdited(card);
    onEditing(card !== null);
  }
  // The one path for trash, restore and purge. It doesn't throw when the request fails: the notice
  // is shown and the reload still follows.
  const change = (cardId: string, action: MemoryCardAction) =>
    run(async () => {
      if (!token) return;
      try {
        // Made inside the call, so each confirmed press is a request of its own.
        const requestId = createLearningRequestId(`memory-card-${action}`);
        await api.mutateMemoryCardItemLifecycle(token, cardId, action, requestId);
      } catch {
        const message = '这张卡没有改动。\n请检查网络后再试一次。';
        dialog.showNotice({ title: '没有操作成功', tone: 'danger', message });
      }
      // Runs after a failure too, since a request may have reached the server although its reply
      // was lost. Both lists are read because trash and restore take a card out of one and put it
      // in the other.
      await Promise.all([cards.reload(), deleted.reload()]);
    });
  async function trash({ id }: MemoryCard) {
    const sure = await dialog.confirmDialog({
      title: '移到最近删除',
      message: '这张卡会停止复习并保留 30 天；恢复时沿用原有学习进度。',
      confirmLabel: '移到最近删除',
      destructive: true,
    });
    if (sure) await change(id, 'trash');
  }
  // Offered on deleted rows only. It can't be undone, so it asks first, while restoring goes ahead
  // without a question.
  async function purge({ id }: MemoryCard) {
    const sure = await dialog.confirmDialog({
      title: '永久删除这张卡',
      message: '卡片内容和个人复习进度将被清除，此操作不可撤销。',
      confirmLabel: '永久删除',
      destructive: true,
    });
    if (sure) await change(id, 'purge');
  }

  // The footer needs at least one live card, so a deck with nothing but deleted cards offers no
  // reciting. Its bottom padding is the safe area inset or the usual spacing, whichever is larger,
  // so a device with no inset still gets a gap.
  return (
    <GlassHeaderScreen title={deck?.title ?? '记忆卡组'} onBack={onBack}>
      <TopList
        data={rows}
        keyExtractor={keyOf}
        getItemType={(row) => ('card' in row ? 'card' : 'deleted')}
        header={
          <Text style={styles.hint}>
            先通览一遍（正反面都展开）。心里有数了，再点底部开始背诵——背诵时只出正面，自己想。
          </Text>
        }
        empty={cards.data === null ? <DataState page={cards} failed="暂时读不到卡片" /> : null}
        renderItem={({ item: row }) =>
          'card' in row ? (
            <CardRow {...row} now={now} onEdit={own ? edit : undefined} onDelete={(card) => void trash(card)} />
          ) : (
            <DeletedRow
              {...row}
              now={now}
              onRestore={({ id }) => void change(id, 'restore')}
              onPurge={(card) => void purge(card)}
            />
          )
        }
      />
      {cards.data?.length ? (
        <View style={[styles.footer, { paddingBottom: Math.max(bottom, spacing.md) }]}>
          <Text style={[styles.hint, styles.fill]}>{due > 0 ? `${due} 张到期` : '今天没有到期的卡'}</Text>
          <Button
            label={due > 0 ? `开始背诵（${due} 张）` : '全部再过一遍'}
            onPress={() => onRecite(cards.data ?? [])}
          />
        </View>
      ) : null}
      <CardEditor
        card={edited}
        dialog={dialog}
        onClose={() => edit(null)}
        onSaved={(saved) => cards.adopt((held) => held.map((card) => (card.id === saved.id ? saved : card)))}
      />
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

type CardRowProps = {
  card: MemoryCard;
  number: number;
  now: number;
  /**
   * Left out for a deck that isn't own; the row then hides the delete button along with the edit
   * button.
   */
  onEdit?(card: MemoryCard): void;
  onDelete(card: MemoryCard): void;
};

function CardRow({ card, number, now, onEdit, onDelete }: CardRowProps) {
  useAppTheme();
  const { front, back, hint, nextReviewAt } = card;
  // Must stay the same test as the footer's count, or the marks and the total would disagree.
  const isDue = nextReviewAt <= now;
  return (
    <View style={styles.card}>
      <View style={styles.cardHead}>
        <Text style={styles.number}>{number}</Text>
        <Text style={[styles.time, isDue && styles.due]}>{isDue ? '到期' : nextReviewCopy(nextReviewAt, now)}</Text>
        {onEdit ? (
          <>
            <RoundButton icon="create-outline" label="修改这张卡片" onPress={() => onEdit(card)} />
            <RoundButton icon="trash-outline" label="删除这张卡片" onPress={() => onDelete(card)} />
          </>
        ) : null}
      </View>
      <Text style={styles.front}>{front}</Text>
      <Text style={styles.back}>{back}</Text>
      {hint ? <Text style={styles.hint}>提示：{hint}</Text> : null}
    </View>
  );
}

type DeletedRowProps = {
  deleted: DeletedMemoryCard;
  first: boolean;
  now: number;
  onRestore(card: MemoryCard): void;
  onPurge(card: MemoryCard): void;
};

/**
 * The top row also draws the section's heading, which therefore scrolls with the list. Only the
 * front is shown, cut to two lines, and the days left are worked out from the purge time and the
 * shared `now`.
 */
function DeletedRow({ deleted, first, now, onRestore, onPurge }: DeletedRowProps) {
  useAppTheme();
  return (
    <View style={styles.deletedPart}>
      {first ? (
        <View>
          <Text accessibilityRole="header" style={styles.heading}>
            最近删除的卡片
          </Text>
          <Text style={styles.hint}>保留 30 天；恢复后继续沿用原来的复习进度。</Text>
        </View>
      ) : null}
      <View style={[styles.card, styles.deleted]}>
        <View style={styles.fill}>
          <Text numberOfLines={2} style={styles.back}>
            {deleted.front}
          </Text>
          <Text style={styles.hint}>{memoryCardTrashRemainingDays(deleted.lifecycle?.purgeAfter, now)} 天内可恢复</Text>
        </View>
        <Button label="恢复" size="sm" variant="secondary" onPress={() => onRestore(deleted)} />
        <RoundButton icon="trash-outline" label="永久删除这张卡片" onPress={() => onPurge(deleted)} />
      </View>
    </View>
  );
}

/**
 * In a style array the later entry wins: `deleted` follows `card` and so replaces its background
 * and turns it into a row.
 */
const styles = createThemedStyles((colors) => ({
  fill: { flex: 1 },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  card: {
    gap: spacing.sm,
    padding: spacing.lg,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  cardHead: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
  number: { flex: 1, fontSize: font.small, fontWeight: font.w_bold, color: colors.muted },
  time: { fontSize: 12, color: colors.muted },
  due: { fontWeight: font.w_bold, color: colors.dangerText },
  front: { fontSize: font.h3, lineHeight: 26, fontWeight: font.w_semibold, color: colors.ink },
  back: { fontSize: font.body, lineHeight: 24, color: colors.inkSoft },
  heading: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  deletedPart: { gap: spacing.sm },
  deleted: { flexDirection: 'row', alignItems: 'center', backgroundColor: colors.glass },
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    width: '100%',
    maxWidth: 720,
    alignSelf: 'center',
    paddingTop: spacing.sm,
    paddingHorizontal: spacing.lg,
  },
}));
