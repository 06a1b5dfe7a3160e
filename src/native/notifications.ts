import * as Phone from 'expo-notifications';
import { isRecord } from '@/core/text';
import type {
  NotificationRequest,
  NotificationResponse,
  Notifications,
  NotificationTrigger,
  ShownNotification,
} from './notifications.types';

export type * from './notifications.types';

const FALLBACK_CHANNEL = 'expo_notifications_fallback_notification_channel';
const IMPORTANCE = {
  high: Phone.AndroidImportance.HIGH,
  default: Phone.AndroidImportance.DEFAULT,
  low: Phone.AndroidImportance.LOW,
};

Phone.setNotificationHandler({
  handleNotification: async () => ({
    shouldShowBanner: true,
    shouldShowList: true,
    shouldPlaySound: true,
    shouldSetBadge: true,
  }),
});

function phoneTrigger({ trigger, channelId }: NotificationRequest): Phone.NotificationTriggerInput {
  const types = Phone.SchedulableTriggerInputTypes;
  switch (trigger.kind) {
    case 'now':
      return { channelId };
    case 'after':
      return { type: types.TIME_INTERVAL, seconds: trigger.seconds, repeats: false, channelId };
    case 'at':
      return { type: types.DATE, date: trigger.time, channelId };
    case 'daily':
      return { type: types.DAILY, hour: trigger.hour, minute: trigger.minute, channelId };
    case 'weekly':
      return { type: types.WEEKLY, weekday: trigger.weekday, hour: trigger.hour, minute: trigger.minute, channelId };
  }
}

function readTrigger(trigger: unknown): NotificationTrigger | null {
  if (!isRecord(trigger)) return null;
  const [hour, minute] = [Number(trigger.hour), Number(trigger.minute)];
  if (trigger.type === 'daily') return { kind: 'daily', hour, minute };
  if (trigger.type === 'weekly') return { kind: 'weekly', weekday: Number(trigger.weekday), hour, minute };
  if (trigger.type === 'timeInterval') return { kind: 'after', seconds: Number(trigger.seconds) };
  if (trigger.type === 'date') return { kind: 'at', time: Number(trigger.value) };
  return null;
}

const shown = ({ request, date }: Phone.Notification): ShownNotification => ({
  id: request.identifier,
  data: request.content.data ?? {},
  date,
});

const answered = (response: Phone.NotificationResponse): NotificationResponse => ({
  ...shown(response.notification),
  actionId: response.actionIdentifier,
});

export const notifications: Notifications = {
  setChannel: async ({ id, name, importance, vibrationPattern, lightColor }) => {
    await Phone.setNotificationChannelAsync(id, {
      name,
      importance: IMPORTANCE[importance],
      enableVibrate: vibrationPattern !== undefined,
      vibrationPattern,
      lightColor,
    });
  },
  async isChannelOff(channelId) {
    const channels = await Promise.all(
      [channelId, FALLBACK_CHANNEL].map((id) => Phone.getNotificationChannelAsync(id)),
    );
    return channels.some((channel) => channel?.importance === Phone.AndroidImportance.NONE);
  },
  permission: () => Phone.getPermissionsAsync(),
  requestPermission: () => Phone.requestPermissionsAsync(),
  schedule: async (request) => {
    const { id, title, body, data, sound = true, sticky, autoDismiss, priority } = request;
    await Phone.scheduleNotificationAsync({
      identifier: id,
      content: { title, body, data, sound, sticky, autoDismiss, priority },
      trigger: phoneTrigger(request),
    });
  },
  cancel: (id) => Phone.cancelScheduledNotificationAsync(id),
  async scheduled() {
    const requests = await Phone.getAllScheduledNotificationsAsync();
    return requests.map(({ identifier, content, trigger }) => ({
      id: identifier,
      title: content.title ?? '',
      body: content.body ?? '',
      data: content.data ?? {},
      trigger: readTrigger(trigger),
    }));
  },
  presented: async () => (await Phone.getPresentedNotificationsAsync()).map(shown),
  dismiss: (id) => Phone.dismissNotificationAsync(id),
  onReceived(listener) {
    const subscription = Phone.addNotificationReceivedListener((notification) => listener(shown(notification)));
    return () => subscription.remove();
  },
  onResponse(listener) {
    const subscription = Phone.addNotificationResponseReceivedListener((response) => listener(answered(response)));
    return () => subscription.remove();
  },
  async lastResponse() {
    const response = Phone.getLastNotificationResponse();
    return response && answered(response);
  },
  clearLastResponse: async () => Phone.clearLastNotificationResponse(),
};
