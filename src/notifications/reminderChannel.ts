import type { Task } from '@/contracts/task';
import { onceUntilFailure } from '@/core/overlap';
import { createStore } from '@/core/signals';
import { notifications } from '@/native/notifications';
import { reminderAccount } from './reminderAccount';
import { taskNotificationData } from './routing';

/** Every notification of the app goes out on this channel. */
export const REMINDER_CHANNEL_ID = 'reminders_v5_standard';

const setChannel = () =>
  notifications.setChannel({
    id: REMINDER_CHANNEL_ID,
    name: '计划提醒',
    importance: 'high',
    vibrationPattern: [0, 280, 180, 280],
    lightColor: '#2f7d61',
  });

const channelReady = onceUntilFailure(() =>
  setChannel().catch((error: unknown) => {
    console.warn('standard notification channel creation failed; retrying', error);
    return setChannel();
  }),
);

/** Creates the channel once per process. Never fails: without it the system falls back to its own. */
export const ensureAndroidChannel = (): Promise<void> =>
  channelReady().catch((error: unknown) => console.warn('notification channel failed', error));

/** Whether a notification would be seen. Asks nobody and never fails. */
export async function getNotificationPermissionGranted(): Promise<boolean> {
  try {
    const { granted } = await notifications.permission();
    return granted && !(await notifications.isChannelOff(REMINDER_CHANNEL_ID));
  } catch {
    return false;
  }
}

/** Rises when the user lets the phone show notifications: whatever has waited for that is then planned at once. */
export const permissionGrants = createStore(0);

/** Asks the user where that is needed. Never fails. */
export async function requestNotificationPermissionInteractive(): Promise<
  'granted' | 'denied_now' | 'denied_permanently'
> {
  try {
    const held = await notifications.permission();
    const answer = held.granted || !held.canAskAgain ? held : await notifications.requestPermission();
    if (answer.granted && !held.granted) permissionGrants.set((count) => count + 1);
    if (answer.granted) return 'granted';
    return answer.canAskAgain ? 'denied_now' : 'denied_permanently';
  } catch {
    return 'denied_now';
  }
}

export const ensureNotificationPermission = async (): Promise<boolean> =>
  (await requestNotificationPermissionInteractive()) === 'granted';

export async function sendTestNotification(): Promise<'sent' | 'no_permission'> {
  await ensureAndroidChannel();
  if (!(await ensureNotificationPermission())) return 'no_permission';
  await notifications.schedule({
    id: 'zounpet-test-notification',
    channelId: REMINDER_CHANNEL_ID,
    title: '🔔 测试提醒',
    body: '看到并听到这条，就说明提醒功能正常啦！收不到就按引导开权限/关省电。',
    trigger: { kind: 'after', seconds: 2 },
  });
  return 'sent';
}

/** Shows a notice of the server at once. False when the user or the phone does not let us. */
export async function notifyAnnouncement(task: Task): Promise<boolean> {
  const { isCurrent } = reminderAccount.bind();
  await ensureAndroidChannel();
  if (!(await getNotificationPermissionGranted()) || !isCurrent()) return false;
  try {
    await notifications.schedule({
      id: `announcement-${task.id}`,
      channelId: REMINDER_CHANNEL_ID,
      title: '📢 澄屿 通知',
      body: task.description,
      data: taskNotificationData(task.id),
      trigger: { kind: 'now' },
    });
    return true;
  } catch (error) {
    console.warn('announcement notification failed', task.description, error);
    return false;
  }
}
