import type { Task } from '@/contracts/task';
import { onceUntilFailure } from '@/core/overlap';
import { notifications } from '@/native/notifications';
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

/** Shows a notice of the server at once. False when the user or the phone does not let us. */
export async function notifyAnnouncement(task: Task): Promise<boolean> {
  try {
    const { granted } = await notifications.permission();
    if (!granted || (await notifications.isChannelOff(REMINDER_CHANNEL_ID))) return false;
    await ensureAndroidChannel();
    await notifications.schedule({
      id: `announcement-${task.id}`,
      channelId: REMINDER_CHANNEL_ID,
      title: '📢 澄屿 通知',
      body: task.description,
      data: taskNotificationData(task.id),
      trigger: { kind: 'now' },
    });
    return true;
  } catch {
    return false;
  }
}
