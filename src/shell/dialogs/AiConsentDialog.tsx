/*
 * Asks for consent to third-party AI and offers three ways on: agree, read the details or leave.
 * The parent owns the visibility, so each way out goes through onClose. Agreeing signs the consent
 * through the session, and a failure there is told in a separate notice.
 */
import { DialogText, ShellDialog } from '@/components/dialogs/ShellDialog';
import { Button, useAppDialog } from '@/components/ui';
import { useBusyAction } from '@/core/react';
import { navigationRef } from '@/navigation/navigationRef';
import { openDestination } from '@/navigation/pendingNavigation';
import { useAuth } from '@/session/authContext';

/** Asks for the consent without which the server answers no AI request. The request itself is not repeated. */
export function AiConsentDialog({ visible, onClose }: { visible: boolean; onClose(): void }) {
  const { signConsents } = useAuth();
  const { busy, run } = useBusyAction();
  const { showNotice, dialog } = useAppDialog();

  const agree = () =>
    run(async () => {
      try {
        // Closing waits for the signature. If signing fails, onClose is skipped and the dialog
        // stays open under the notice for another try.
        await signConsents({ thirdPartyAi: true });
        onClose();
      } catch {
        showNotice({
          title: '开启失败',
          message: '网络不太顺畅，稍后在「设置 → AI 智能服务授权」里也能开启。',
          tone: 'danger',
        });
      }
    });

  function showDetails() {
    // Closes first, so that the dialog does not lie over the page it opens. It closes even when
    // navigation is not ready yet.
    onClose();
    if (navigationRef.isReady()) openDestination({ route: '我的数据与隐私' });
  }

  return (
    <>
      <ShellDialog
        visible={visible}
        title="开启珀珀 AI 智能服务"
        onBack={onClose}
        actions={
          <>
            <Button full label="继续" loading={busy} onPress={agree} />
            <Button full variant="secondary" label="查看详情" onPress={showDetails} />
            <Button full variant="ghost" label="暂不使用" onPress={onClose} />
          </>
        }
      >
        <DialogText>
          用于本次智能生成：你提交的文字和在相应功能中确认的图片，会交给所选 AI 服务处理；平台服务由 DeepSeek
          提供。经安全筛查和去标识的少量最终可见短片段可进入澄屿内部改进候选，可随时关闭，公共内容共创不会因此开启。
        </DialogText>
      </ShellDialog>
      {dialog}
    </>
  );
}
