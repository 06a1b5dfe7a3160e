import type { IconName } from './Icon';

export type AppDialogTone = 'default' | 'success' | 'warning' | 'danger';

export type AppDialogAction = {
  label: string;
  /** Runs after the dialog has closed. */
  onPress?(): void;
  /** What the back key and a press beside the card choose. Only the first one counts. */
  cancel?: boolean;
  tone?: 'primary' | 'neutral' | 'danger';
  icon?: IconName;
  disabled?: boolean;
  /** Shown in the list layout only. */
  description?: string;
};

export type AppDialogRequest = {
  title?: string;
  message?: string;
  tone?: AppDialogTone;
  icon?: IconName;
  /** "list" gives each action a row of its own in a sheet. */
  layout?: 'buttons' | 'list';
  cancelable?: boolean;
  actions: readonly AppDialogAction[];
};

export type DialogArrangement = {
  stacked: boolean;
  cancel: AppDialogAction | null;
  others: AppDialogAction[];
  /** In the order in which they are drawn. */
  ordered: AppDialogAction[];
};

const LARGE_TEXT = 1.2;
const WIDEST_ROW = 12;

/** Short answers stand side by side; long ones, many or large ones each take a line. */
export function arrangeDialog({ actions, layout }: AppDialogRequest, fontScale: number): DialogArrangement {
  const cancel = actions.find((action) => action.cancel) ?? null;
  const others = actions.filter((action) => !action.cancel);
  const all = cancel ? [cancel, ...others] : others;
  const weight = all.reduce((sum, { label, icon }) => sum + [...label].length + (icon ? 2 : 0), 0);
  const stacked = fontScale > LARGE_TEXT || layout === 'list' || all.length > 2 || weight > WIDEST_ROW;
  return { stacked, cancel, others, ordered: stacked && cancel ? [...others, cancel] : all };
}

/** What closing without a choice means: an action, null for none, or undefined when the dialog stays. */
export function dismissalOf({ cancelable, actions }: AppDialogRequest): AppDialogAction | null | undefined {
  if (cancelable === false) return undefined;
  return cancelable ? null : (actions.find((action) => action.cancel) ?? null);
}

export const toneOf = (action: AppDialogAction) => action.tone ?? (action.cancel ? 'neutral' : 'primary');
