import { links } from '@/native/links';
import {
  getNotificationPermissionGranted,
  requestNotificationPermissionInteractive,
} from '@/notifications/reminderChannel';
import { AppAlert } from './ui';

export const getReminderCapabilityStatus = async () => ({ notification: await getNotificationPermissionGranted() });

/**
 * After something was saved that reminds: sees to it that the reminder will be seen. `reason` names what was saved. Where
 * the system doesn't ask any more, an alert shows the way to its settings, and nobody waits for it.
 */
export async function guideReminderPermissions({ reason }: { reason: string; alarm?: boolean }) {
  const status = await getReminderCapabilityStatus();
  if (status.notification) return status;
  if ((await requestNotificationPermissionInteractive()) !== 'denied_permanently') return getReminderCapabilityStatus();
  const message = `${reason}已经保存，但系统通知权限未开启，澄屿普通通知不会显示。系统日历是否保存，请以系统日历应用为准。`;
  AppAlert.alert('需要通知权限', message, [
    { text: '稍后', style: 'cancel' },
    { text: '打开应用设置', onPress: () => void links.openAppSettings().catch(() => undefined) },
  ]);
  return status;
}
