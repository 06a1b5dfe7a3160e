/*
 * Offers the ways to put a word card aside and carries out the one chosen. Archiving and deleting
 * ask the server first and take the card out of the open session after it agrees; skipping changes
 * the session alone. Deleting puts a confirmation in between. The hook returns a single function
 * that opens the list of choices for a card.
 */
import { api } from '@/api';
import { ApiError } from '@/api/errors';
import { createLearningRequestId } from '@/api/learning';
import { type AppDialogApi, userFacingErrorMessage } from '@/components/ui';
import type { MemoryCard } from '@/contracts/flashcards';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';
import type { CardSession } from './useCardSession';

/**
 * The keys are more than labels: they are sent to the server as the action and also go into the
 * request id, so renaming one changes the request.
 */
const HIDE = {
  archive: {
    failed: '归档没有成功',
    done: '已归档',
    message:
      '这张卡留着，但不再进入复习排期。想练回来的话，在背单词首页的「已归档 · 最近删除」里恢复。词书本身不受影响。',
  },
  trash: {
    failed: '删除没有成功',
    done: '已从你的复习里移除',
    message: '30 天内都可以在背单词首页的「已归档 · 最近删除」里恢复。词书本身不受影响，公共词条不会被删除。',
  },
};

/** What can be done with a word that the learner does not want to see now, or ever. */
export function useWordCardActions(
  { dropCard }: Pick<CardSession, 'dropCard'>,
  { showDialog, showNotice, confirmDialog }: AppDialogApi,
) {
  const { token } = useAuth();
  const { run } = useBusyAction();

  // No request is made, so the card's schedule stays as it was. It leaves this round and the
  // stored session through `dropCard`.
  function skip({ id }: MemoryCard) {
    dropCard(id);
    showNotice({
      title: '本轮先跳过',
      message: '这张卡没有写入自评，下次出现时间保持不变，重新开一组时还会回到队列里。',
    });
  }

  const hide = ({ id }: MemoryCard, action: keyof typeof HIDE) =>
    run(async () => {
      if (!token) return;
      const { failed, done, message } = HIDE[action];
      try {
        await api.mutateMemoryCardItemLifecycle(token, id, action, createLearningRequestId(`word-card-${action}`));
      } catch (error) {
        // An ApiError is taken as the server's answer, which permits the statement that the card
        // is unchanged. For other errors the notice gives the reason alone.
        const reason = userFacingErrorMessage(error, '请检查网络后再试一次。');
        // Without an answer nobody knows what the server did.
        const message = error instanceof ApiError ? `这张卡没有改动。\n${reason}` : reason;
        showNotice({ title: failed, tone: 'danger', message });
        // Ends before `dropCard`, so a card that could not be hidden stays in the round.
        return;
      }
      // Waits for the server's consent; dropped earlier, the card would have to be put back after
      // a failure.
      dropCard(id);
      showNotice({ title: done, message });
    });

  async function remove(card: MemoryCard) {
    const sure = await confirmDialog({
      title: '把这个词移出我的复习',
      message:
        '这张卡会离开你的复习队列，连同它的复习进度一起保留 30 天，期间可以在「已归档 · 最近删除」里恢复。\n\n只影响你自己的复习，不影响词书本身——公共词书里的这个词不会被删除。',
      confirmLabel: '移出我的复习',
      destructive: true,
    });
    // The busy action begins after the confirmation, so an open question does not block the
    // others.
    if (sure) await hide(card, 'trash');
  }

  return (card: MemoryCard) =>
    showDialog({
      title: '处理这张到期词卡',
      message:
        '归档留着但不再排期，放弃只跳过这一轮，删除把它移出你的复习（30 天可恢复）。三个动作都只改你自己的复习，词书本身不受影响。',
      layout: 'list',
      actions: [
        { label: '归档 · 留着但不再排期', icon: 'archive-outline', onPress: () => void hide(card, 'archive') },
        { label: '放弃 · 只跳过这一轮', icon: 'play-skip-forward-outline', onPress: () => skip(card) },
        {
          label: '删除 · 移出我的复习（30 天可恢复）',
          icon: 'trash-outline',
          tone: 'danger',
          onPress: () => void remove(card),
        },
        { label: '取消', cancel: true },
      ],
    });
}
