import { AppDialog } from '@/components/ui';
import { useClock } from '@/native/useClock';

const READING_MS = 5000;

const MESSAGE = `密钥仅保存在本机，澄屿服务器不保存副本，也无法替你找回。换机、卸载或清除数据后，可能需要重新填写。

请自行存入可信的密码管理器或妥善保管的离线备份，不要发到聊天、公开笔记或截图分享。若丢失，可前往厂商控制台撤销旧密钥并创建新的。`;

/** Nobody can bring back a lost key, so this can be confirmed only after the time that it takes to read. */
export function SafekeepingDialog({
  openedAt,
  onClose,
  onConfirm,
}: {
  /** Null while it is closed. */
  openedAt: number | null;
  onClose(): void;
  onConfirm(): void;
}) {
  const readAt = openedAt === null ? 0 : openedAt + READING_MS;
  const seconds = Math.ceil((readAt - useClock(readAt)) / 1000);
  const reading = seconds > 0;
  const actions = [
    { label: '先去保管', cancel: true },
    { label: reading ? `请阅读（${seconds}秒）` : '已妥善保管，继续', disabled: reading },
  ];
  return (
    <AppDialog
      visible={openedAt !== null}
      request={{ title: '请先妥善保管密钥', message: MESSAGE, icon: 'shield-checkmark-outline', actions }}
      onDismiss={(action) => {
        onClose();
        if (action && !action.cancel) onConfirm();
      }}
    />
  );
}
