import { createStore } from '@/core/signals';
import type { AppDialogRequest } from './dialogModel';

export type AppAlertButton = { text?: string; onPress?(): void; style?: 'default' | 'cancel' | 'destructive' };
export type AppAlertOptions = {
  /** Lets the back key and a press beside the card close it without a choice. */
  cancelable?: boolean;
  onDismiss?(): void;
};
export type AppAlertEntry = Readonly<{ request: AppDialogRequest; options: AppAlertOptions }>;

const TONES = { destructive: 'danger', cancel: 'neutral', default: 'primary' } as const;
const queue = createStore<readonly AppAlertEntry[]>([]);

function requestOf(
  title: string,
  message: string | undefined,
  buttons: readonly AppAlertButton[],
  options: AppAlertOptions,
): AppDialogRequest {
  return {
    title,
    message,
    cancelable: options.cancelable === true,
    tone: buttons.some((button) => button.style === 'destructive') ? 'danger' : 'default',
    actions: buttons.map(({ text, onPress, style = 'default' }) => ({
      label: text || '知道了',
      onPress,
      cancel: style === 'cancel',
      tone: TONES[style],
    })),
  };
}

/** Alerts from anywhere, also from code without a screen. They wait for each other. */
export const AppAlert = {
  alert(title: string, message?: string, buttons: readonly AppAlertButton[] = [], options: AppAlertOptions = {}) {
    const shown = buttons.length > 0 ? buttons : [{}];
    const entry = Object.freeze({ request: requestOf(title, message, shown, options), options });
    queue.set((held) => [...held, entry]);
  },
};

export const subscribeAppAlerts = queue.subscribe;

/** The alert to be shown now; the same entry until it is finished. */
export const getAppAlert = (): AppAlertEntry | null => queue.get()[0] ?? null;

export function finishAppAlert(entry: AppAlertEntry, onPress: (() => void) | undefined, dismissed: boolean) {
  if (getAppAlert() !== entry) return;
  queue.set((held) => held.slice(1));
  if (dismissed) entry.options.onDismiss?.();
  else onPress?.();
}
