/*
 * Offers what can be done with a due question besides grading it. A list dialog leads to archiving
 * or skipping at once, or to deletion after a second question; archiving also has an entry of its
 * own that explains it first. The review hook does the actual work.
 */
import type { AppDialogApi } from '@/components/ui';
import type { MemoryReview } from './useMemoryReview';

/** The ways out of the review other than a grade: put away, left for later, deleted. */
export function useDueCardActions(
  { current, busy, setStatus, skip, trash }: MemoryReview,
  { showDialog, confirmDialog }: AppDialogApi,
) {
  // Both entries check this, so no dialog opens without a question or while another action is
  // running.
  const offered = current !== undefined && !busy;

  async function confirmTrash() {
    const sure = await confirmDialog({
      title: '把这道题移出错题本？',
      message:
        '会清除你在这道题上的错题与复习进度，保留 30 天可在「管理个人复习内容 · 最近删除」里恢复；公共题库里的原题不会被删除。',
      confirmLabel: '删除',
      destructive: true,
    });
    if (sure) trash();
  }

  async function explainAndArchive() {
    if (!offered) return;
    const sure = await confirmDialog({
      title: '移出我的复习队列',
      message: '这个操作只会让这道题不再出现在你的遗忘曲线复习中，不会删除公共题库里的题目。',
      confirmLabel: '只移出复习',
    });
    if (sure) setStatus('archived');
  }

  function openDueCardActions() {
    if (!offered) return;
    showDialog({
      layout: 'list',
      title: '处理这道到期错题',
      message: '归档只是不再排期，放弃只跳过这一轮，删除会把它移出错题本。',
      actions: [
        { label: '归档 · 不再进入复习排期', icon: 'archive-outline', onPress: () => setStatus('archived') },
        { label: '放弃 · 只跳过这一轮', icon: 'play-skip-forward-outline', onPress: skip },
        {
          label: '删除 · 移出错题本（30 天可恢复）',
          icon: 'trash-outline',
          tone: 'danger',
          // Deleting clears progress, so it alone goes through another confirmation from this
          // list.
          onPress: () => void confirmTrash(),
        },
        { label: '取消', cancel: true },
      ],
    });
  }
  return { openDueCardActions, explainAndArchive: () => void explainAndArchive() };
}
