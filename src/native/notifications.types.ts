import type { Permission } from './permissions';

export type NotificationChannel = {
  id: string;
  name: string;
  importance: 'high' | 'default' | 'low';
  vibrationPattern?: number[];
  lightColor?: string;
};

export type NotificationTrigger =
  | { kind: 'now' }
  | { kind: 'after'; seconds: number }
  | { kind: 'at'; time: number }
  | { kind: 'daily'; hour: number; minute: number }
  /** 1 is Sunday. */
  | { kind: 'weekly'; weekday: number; hour: number; minute: number };

export type NotificationContent = {
  title: string;
  body: string;
  /** What routing reads when the notification is tapped. */
  data?: Record<string, unknown>;
  /** Plays the default sound unless false. */
  sound?: boolean;
  /** Cannot be swiped away. */
  sticky?: boolean;
  /** Goes away when tapped, unless false. */
  autoDismiss?: boolean;
  priority?: 'high';
};

export type NotificationRequest = NotificationContent & {
  /** A later notification with the same id takes the place of this one. */
  id: string;
  channelId: string;
  trigger: NotificationTrigger;
};

export type ScheduledNotification = {
  id: string;
  title: string;
  body: string;
  data: Record<string, unknown>;
  /** Null for a trigger that this app does not make. */
  trigger: NotificationTrigger | null;
};

export type ShownNotification = { id: string; data: Record<string, unknown>; date: number };

export type NotificationResponse = ShownNotification & { actionId: string };

/**
 * Local notifications. While the app is in front they show and sound like at any other time. A browser shows them only
 * while the page is open.
 */
export interface Notifications {
  /** Creates the channel or updates it. */
  setChannel(channel: NotificationChannel): Promise<void>;
  /** Whether the user has switched off the channel, or the one that the system falls back to. */
  isChannelOff(channelId: string): Promise<boolean>;
  permission(): Promise<Permission>;
  requestPermission(): Promise<Permission>;
  schedule(request: NotificationRequest): Promise<void>;
  /** Withdraws one that has not been shown yet. */
  cancel(id: string): Promise<void>;
  scheduled(): Promise<ScheduledNotification[]>;
  /** Those on display now. */
  presented(): Promise<ShownNotification[]>;
  dismiss(id: string): Promise<void>;
  onReceived(listener: (notification: ShownNotification) => void): () => void;
  onResponse(listener: (response: NotificationResponse) => void): () => void;
  /** The last tapped notification, also the one that started the app, until it is cleared. */
  lastResponse(): Promise<NotificationResponse | null>;
  clearLastResponse(): Promise<void>;
}
