/*
 * Draws one notice from the notice centre as a dialog and reports how the user closed it. It
 * changes nothing itself: marking the task done and opening its link are left to `onDismiss`.
 */
import { StyleSheet, View } from 'react-native';
import { BroadcastImageCard } from '@/components/BroadcastImageCard';
import { DialogText, ShellDialog } from '@/components/dialogs/ShellDialog';
import { Button, spacing } from '@/components/ui';
import type { Task } from '@/contracts/task';
import { releasePopupDescription } from '@/tasks/releaseNotices';
import { isApkDownloadLink } from '@/tasks/task';
import type { CurrentNotice } from './noticeCentre';

type NoticePopupProps = {
  notice: CurrentNotice;
  visible: boolean;
  /**
   * `openLink` is true from the second button alone, which exists only when the task has a link.
   */
  onDismiss(task: Task, openLink: boolean): void;
};

export function NoticePopup({ notice: { task, pending }, visible, onDismiss }: NoticePopupProps) {
  // Without a task nothing is mounted, even if `visible` is true.
  if (!task) return null;
  return (
    <ShellDialog
      visible={visible}
      title={pending > 0 ? `📢 提醒 · 还有 ${pending} 条` : '📢 提醒'}
      actions={
        <View style={styles.buttons}>
          <Button
            variant={task.link ? 'secondary' : 'primary'}
            label="知道了"
            onPress={() => onDismiss(task, false)}
            style={styles.button}
          />
          {task.link ? (
            <Button
              label={isApkDownloadLink(task.link) ? '下载更新' : '查看详情'}
              onPress={() => onDismiss(task, true)}
              style={styles.button}
            />
          ) : null}
        </View>
      }
    >
      <DialogText>{releasePopupDescription(task.description, task.link)}</DialogText>
      {task.imageUrl ? <BroadcastImageCard url={task.imageUrl} alt={task.imageAlt} /> : null}
    </ShellDialog>
  );
}

/**
 * Equal flex lets two buttons share the row evenly, while a single one fills it.
 */
const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: spacing.md },
  button: { flex: 1 },
});
