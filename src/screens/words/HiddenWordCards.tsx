/*
 * Lists the word cards that are archived or recently deleted and puts them back into review. The
 * chosen tab belongs to the parent and selects both the API call and the texts; `useServerData`
 * loads the list with the tab as its key. A restore runs for one card at a time, tells the parent
 * and the learner how it went, and then reloads the list before another one can begin.
 */
import { useState } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import { api } from '@/api';
import { createLearningRequestId } from '@/api/learning';
import {
  type AppDialogApi,
  Button,
  ChipRow,
  createThemedStyles,
  font,
  spacing,
  TextLink,
  useAppTheme,
  userFacingErrorMessage,
} from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type { DeletedMemoryCard } from '@/contracts/memoryCards';
import { memoryCardTrashRemainingDays } from '@/contracts/personalLearningContent';
import { useAuth } from '@/session/authContext';
import type { HiddenPanel } from './CardsArea';

/**
 * The keys must match the values in `CHOICES` and the `tab` type, because the tab indexes this
 * table directly.
 */
const TABS = {
  archived: {
    ask: api.getArchivedMemoryCards,
    hint: '归档的词留着但不再排期，没有清除日期，随时可以放回复习。',
    empty: '还没有归档的单词卡。',
  },
  recently_deleted: {
    ask: api.getRecentlyDeletedMemoryCards,
    hint: '移出复习的词保留 30 天，期间可以放回，复习进度不会重来。',
    empty: '最近 30 天没有移出复习的单词卡。',
  },
};
const CHOICES = [
  { value: 'archived', label: '已归档' },
  { value: 'recently_deleted', label: '最近删除' },
] as const;
/**
 * The server's lists can hold cards of other decks as well; these kinds are what this panel keeps.
 */
const WORD_DECKS = ['wordbook', 'medical'];

type HiddenWordCardsProps = {
  tab: HiddenPanel['tab'];
  dialog: Pick<AppDialogApi, 'showNotice'>;
  onTab(tab: HiddenPanel['tab']): void;
  /** A word came back. */
  onRestored(): void;
};

/** The words that the learner has put away or deleted, and their way back. */
export function HiddenWordCards({ tab, dialog: { showNotice }, onTab, onRestored }: HiddenWordCardsProps) {
  const { colors } = useAppTheme();
  const { token } = useAuth();
  // Id of the card on its way back, or null. It puts the spinner on that card's button and
  // disables the buttons of all rows.
  const [restoring, setRestoring] = useState<string | null>(null);
  const { ask, hint, empty } = TABS[tab];
  const page = useServerData({
    key: tab,
    ask: async (asker) => {
      const { cards = [] } = await ask(asker);
      // A card without a deck kind is compared as an empty string, matches neither kind and is
      // dropped. The empty text below therefore means no word cards, even if the server sent
      // others.
      return cards.filter(({ deckKind }) => WORD_DECKS.includes(deckKind ?? ''));
    },
    failed: '请检查网络后重试。',
  });

  async function restore({ id }: DeletedMemoryCard) {
    // The second test keeps a further press from starting a second restore while the first is
    // still running.
    if (!token || restoring !== null) return;
    setRestoring(id);
    try {
      // The request id is made anew for every press, so a retry after a failure goes out as a new
      // request.
      await api.mutateMemoryCardItemLifecycle(token, id, 'restore', createLearningRequestId('word-card-restore'));
      // The parent is told once the server has accepted the change; a failed call jumps past this
      // to the error notice.
      onRestored();
      showNotice({ title: '已放回复习', message: '复习进度保持原样，不会从头再来。下次取卡就能见到它。' });
    } catch (error) {
      const message = userFacingErrorMessage(error, '请检查网络后再试一次。');
      showNotice({ title: '恢复没有成功', tone: 'danger', message });
    } finally {
      // Also after a failure: it may have arrived.
      await page.reload();
      // Released after the reload, so the buttons stay locked while the list may still show a card
      // that has already gone back.
      setRestoring(null);
    }
  }

  function rows() {
    // Null means that nothing has been loaded, which is either an error with a retry link or a
    // load still going on. An empty array is a real answer and gets the tab's own text. With data
    // at hand the rows are shown even if `page.error` is set.
    if (page.data === null) {
      return page.error ? (
        <TextLink label="暂时读不到，点这里重试" onPress={() => void page.reload()} />
      ) : (
        <ActivityIndicator color={colors.brandSoft} style={styles.loading} />
      );
    }
    if (page.data.length === 0) return <Text style={styles.empty}>{empty}</Text>;
    return page.data.map((card) => (
      <View key={card.id} style={styles.row}>
        <View style={styles.texts}>
          <Text numberOfLines={1} style={styles.word}>
            {card.front}
          </Text>
          <Text style={styles.hint}>{originOf(card)}</Text>
        </View>
        <Button
          label="放回复习"
          accessibilityLabel={`放回复习：${card.front}`}
          size="sm"
          variant="secondary"
          loading={restoring === card.id}
          disabled={restoring !== null}
          onPress={() => void restore(card)}
        />
      </View>
    ));
  }

  return (
    <View style={styles.panel}>
      <ChipRow
        label="收起来的单词卡"
        choices={CHOICES}
        chosen={tab}
        onChoose={(next) => (next === tab ? void page.reload() : onTab(next))}
      />
      <Text style={styles.hint}>{`${hint}\n两者都只影响你自己的复习，词书本身不受影响。`}</Text>
      {rows()}
    </View>
  );
}

/**
 * Tells the deck of a card and, for a deleted one, the days it can still be restored. With 12 days
 * left the title is followed by `· 12 天内可恢复`; an archived card has no such limit and shows the
 * title alone.
 */
function originOf({ deckTitle = '', lifecycle }: DeletedMemoryCard): string {
  if (lifecycle?.state !== 'recently_deleted') return deckTitle;
  return `${deckTitle} · ${memoryCardTrashRemainingDays(lifecycle.purgeAfter)} 天内可恢复`;
}

const styles = createThemedStyles((colors) => ({
  panel: { gap: spacing.md, paddingBottom: spacing.md },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  empty: { paddingVertical: spacing.lg, textAlign: 'center', fontSize: font.small, color: colors.muted },
  loading: { paddingVertical: spacing.lg },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingTop: spacing.md,
    borderTopWidth: 1,
    borderColor: colors.hairline,
  },
  texts: { flex: 1 },
  word: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
}));
