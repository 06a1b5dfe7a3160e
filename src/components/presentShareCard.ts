import { AppAlert, type AppDialogApi } from '@/components/ui';
import { type LocalShareCard, saveLocalShareCard, shareLocalShareCard } from '@/export/shareCard';

export type ShareCardOutcome = 'saved' | 'shared' | 'cancelled';

export type ShareCardActionOptions = {
  /** The dialog of the screen that asks; without one the app's own alerts do. */
  dialog?: AppDialogApi;
  title: string;
  savedMessage?: string;
  shareDialogTitle?: string;
};

type Choice = 'save' | 'share' | 'cancel';
const QUESTION = { title: '保存或分享', message: '保存到系统相册，或通过系统分享选择微信等已安装应用。' };

const ask = (dialog?: AppDialogApi) =>
  new Promise<Choice>((choose) => {
    if (dialog) {
      dialog.showDialog({
        ...QUESTION,
        layout: 'list',
        actions: [
          { label: '保存到相册', icon: 'image-outline', onPress: () => choose('save') },
          { label: '系统分享', icon: 'share-social-outline', onPress: () => choose('share') },
          { label: '取消', cancel: true, onPress: () => choose('cancel') },
        ],
      });
      return;
    }
    AppAlert.alert(
      QUESTION.title,
      QUESTION.message,
      [
        { text: '取消', style: 'cancel', onPress: () => choose('cancel') },
        { text: '保存到相册', onPress: () => choose('save') },
        { text: '系统分享', onPress: () => choose('share') },
      ],
      { cancelable: true, onDismiss: () => choose('cancel') },
    );
  });

const tellSaved = (message: string, dialog?: AppDialogApi) =>
  new Promise<void>((done) => {
    if (dialog) {
      dialog.showNotice({ title: '保存成功', tone: 'success', message });
      done();
      return;
    }
    AppAlert.alert('保存成功', message, [{ text: '知道了', onPress: done }], { cancelable: true, onDismiss: done });
  });

/** Asks what to do with a card, which may still be drawn meanwhile, and does it. The caller reports a failure. */
export async function presentLocalShareCardActions(
  card: LocalShareCard | Promise<LocalShareCard>,
  { dialog, title, savedMessage = '分享海报已保存到系统相册', shareDialogTitle }: ShareCardActionOptions,
): Promise<ShareCardOutcome> {
  const pending = Promise.resolve(card);
  // A card that fails and is never asked for is nobody's problem.
  pending.catch(() => undefined);
  const choice = await ask(dialog);
  if (choice === 'cancel') return 'cancelled';
  const ready = await pending;
  if (choice === 'save') {
    await saveLocalShareCard(ready);
    await tellSaved(savedMessage, dialog);
    return 'saved';
  }
  await shareLocalShareCard(ready, shareDialogTitle || `分享「${title}」`);
  return 'shared';
}
