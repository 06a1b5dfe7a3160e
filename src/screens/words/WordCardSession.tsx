/*
 * Connects a card session to the general FlashcardSession: it converts the cards, words the empty
 * state and passes on assessing, restarting, leaving and the long-press actions. It holds no state
 * of its own.
 */
import { FlashcardSession } from '@/components/flashcards/FlashcardSession';
import type { AppDialogApi } from '@/components/ui';
import { toSessionCards } from '@/words/cardRound';
import type { CardSession } from './useCardSession';
import { useWordCardActions } from './useWordCardActions';

type WordCardSessionProps = {
  cards: CardSession;
  /**
   * Non-null by type, so the caller must check that a session is open before rendering this.
   */
  session: NonNullable<CardSession['session']>;
  dialog: AppDialogApi;
};

/** A round of word cards. */
export function WordCardSession({ cards, session, dialog }: WordCardSessionProps) {
  const { target, round, loading, offline } = session;
  const openActions = useWordCardActions(cards, dialog);
  // Without a round the list is empty. Loading is passed on only in that case, so cards already
  // there stay visible during a reload.
  const shown = round?.session.cards ?? [];
  const mix = round?.session.mix;
  const restart = () => void cards.restart();

  // The order matters. Offline comes first, since an empty cache does not show that the work is
  // done. Next, 12 new cards left with an allowance of 0 means the day's limit was reached; with 0
  // left, the text about finished cards applies.
  function emptyTitle() {
    if (offline) return '刚才没有连上网络';
    if (mix && mix.remainingNewCount > 0 && mix.newAllowanceRemaining === 0) return '今天的新卡额度已经完成';
    return target.reviewOnly ? '到期单词已经复习完了' : '这本词书今天的卡片已完成';
  }
  return (
    <FlashcardSession
      title={target.title}
      cards={toSessionCards(shown)}
      loading={loading && shown.length === 0}
      queueSummary={mix && `本组 ${mix.dueReviewCount} 张到期 · ${mix.newCount} 张新卡`}
      emptyTitle={emptyTitle()}
      {...(offline && {
        emptyIcon: 'cloud-offline-outline',
        emptyBody: '这里显示的是本机缓存，可能不是最新进度。联网后重新加载，看看有没有新的卡片。',
        emptyRetry: { label: '重新加载', onPress: restart },
      })}
      longPressHint="长按卡片可归档 / 放弃 / 删除"
      onCardLongPress={openActions}
      onAssess={cards.assess}
      onRestart={restart}
      onExit={cards.exit}
    />
  );
}
