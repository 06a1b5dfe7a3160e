/*
 * Holds the dialogs of one screen and draws them as a card or as an action sheet. The hook keeps
 * one request and a separate visible flag: a show call sets both, and an answer first hides the
 * layer, then after a short wait clears the request and runs the chosen action. Confirmations rest
 * on the same path, with the promise's resolver kept in a ref until a button, another dialog or
 * the unmounting of the screen settles it. Nothing appears unless the screen renders the returned
 * dialog node.
 */
import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { Pressable, ScrollView, Text, useWindowDimensions, View } from 'react-native';
import { AppActionSheet } from './AppActionSheet';
import {
  type AppDialogAction,
  type AppDialogRequest,
  type AppDialogTone,
  arrangeDialog,
  dismissalOf,
  toneOf,
} from './dialogModel';
import { Icon, type IconName } from './Icon';
import { ModalLayer } from './ModalLayer';
import { useResponsiveLayout } from './responsive';
import { useAppTheme } from './ThemeProvider';
import { type AppThemeColors, createThemedStyles, font, radius, shadow, spacing } from './theme';
import { accentWash, pageText } from './themeGrounds';

/**
 * Time between hiding the layer and dropping its request. The content stays mounted that long, so
 * the closing layer doesn't go blank, and the chosen action waits for it too.
 */
const CLOSE_MS = 170;

export type AppNotice = Pick<AppDialogRequest, 'title' | 'message' | 'tone' | 'icon'> & {
  actionLabel?: string;
  onPress?(): void;
};

/**
 * With destructive set, both the dialog and its confirm button take the danger tone; otherwise the
 * button is primary.
 */
export type AppConfirmation = Pick<AppDialogRequest, 'title' | 'message' | 'icon'> & {
  confirmLabel: string;
  cancelLabel?: string;
  destructive?: boolean;
};

export type AppDialogApi = {
  /** Shows the dialog at once, in place of any other of this screen. */
  showDialog(request: AppDialogRequest): void;
  showNotice(notice: AppNotice): void;
  /** False for every answer but the confirm button, also when another dialog takes its place. */
  confirmDialog(confirmation: AppConfirmation): Promise<boolean>;
  /** Closes without choosing anything. */
  closeDialog(): void;
  /** To be drawn by the screen. */
  dialog: ReactNode;
};

/** The dialogs of one screen. What an answer does runs once the dialog has gone. */
export function useAppDialog(): AppDialogApi {
  // Outlives visible by CLOSE_MS, so a request that is set doesn't mean that the dialog is open.
  const [request, setRequest] = useState<AppDialogRequest | null>(null);
  const [visible, setVisible] = useState(false);
  // The pending end of a closing dialog. Whoever shows, closes or unmounts clears it first, so two
  // ends never wait side by side.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Resolver of the open confirmation, null when nobody waits. It is a ref because settling it
  // needs no render and must see the newest value from callbacks that never change.
  const confirmation = useRef<((answer: boolean) => void) | null>(null);

  // Empties the ref before resolving, so each promise is settled once and a further answer finds
  // null and does nothing.
  const answer = useCallback((confirmed: boolean) => {
    const resolve = confirmation.current;
    confirmation.current = null;
    resolve?.(confirmed);
  }, []);

  // Since answer never changes, this cleanup runs when the screen unmounts. Without it a waiting
  // action could still fire for a screen that has gone, and a caller awaiting a confirmation would
  // hang.
  useEffect(
    () => () => {
      clearTimeout(timer.current);
      answer(false);
    },
    [answer],
  );

  // Hides at once and leaves the rest to the timer. Called again during the wait, it starts the
  // wait anew with the later action: with presses at 0 and 100 ms only the second action runs, at
  // about 270 ms.
  const close = useCallback((action: AppDialogAction | null) => {
    setVisible(false);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      // Must come before the action. An action that opens another dialog sets a new request, which
      // clearing afterwards would wipe out.
      setRequest(null);
      action?.onPress?.();
    }, CLOSE_MS);
  }, []);

  // Both dependencies are stable, so these functions keep their identity between renders and can
  // stand in a caller's dependency lists. The object the hook returns is a new one each time.
  const operations = useMemo(() => {
    function showDialog(next: AppDialogRequest) {
      // Drops the end of a dialog that is still closing, which would otherwise remove the new
      // request after up to 170 ms. The action waiting in that timer is dropped with it.
      clearTimeout(timer.current);
      answer(false);
      setRequest(next);
      setVisible(true);
    }
    return {
      showDialog,
      // The single button also counts as the cancel action. Its onPress is optional and runs after
      // the dialog has closed, like that of any other action.
      showNotice: ({ actionLabel = '知道了', onPress, ...notice }: AppNotice) =>
        showDialog({ ...notice, actions: [{ label: actionLabel, tone: 'primary', cancel: true, onPress }] }),
      confirmDialog: ({ confirmLabel, cancelLabel = '取消', destructive, ...question }: AppConfirmation) =>
        new Promise<boolean>((resolve) => {
          showDialog({
            ...question,
            tone: destructive ? 'danger' : 'default',
            actions: [
              { label: cancelLabel, cancel: true, tone: 'neutral', onPress: () => answer(false) },
              { label: confirmLabel, tone: destructive ? 'danger' : 'primary', onPress: () => answer(true) },
            ],
          });
          // Stored only after showDialog, which answers false to whatever resolver it finds. The
          // other way round, the new question would be refused before anyone saw it.
          confirmation.current = resolve;
        }),
      closeDialog: () => close(null),
    };
  }, [answer, close]);

  // With no request the second branch is taken, and AppDialog then draws nothing.
  return {
    ...operations,
    dialog:
      request?.layout === 'list' ? (
        <DialogSheet request={request} visible={visible} onDismiss={close} />
      ) : (
        <AppDialog request={request} visible={visible} onDismiss={close} />
      ),
  };
}

type DialogProps = {
  request: AppDialogRequest | null;
  visible: boolean;
  /** Gets the chosen action, or null when the dialog was left without one. The owner hides it. */
  onDismiss(action: AppDialogAction | null): void;
};

/**
 * Translates the tones of dialog actions into those the sheet knows.
 */
const SHEET_TONES = { danger: 'danger', neutral: 'muted', primary: 'default' } as const;

function DialogSheet({ request, visible, onDismiss }: DialogProps & { request: AppDialogRequest }) {
  // The stacking is not used here, so the text scale is given as a plain 1. Each action's position
  // becomes its key and is turned back on selection: key "2" picks others[2], and a key that
  // matches nothing closes without an action.
  const { cancel, others } = arrangeDialog(request, 1);
  return (
    <AppActionSheet
      visible={visible}
      title={request.title ?? ''}
      subtitle={request.message}
      cancelLabel={cancel?.label}
      actions={others.map((action, at) => ({
        key: String(at),
        label: action.label,
        description: action.description,
        icon: action.icon,
        disabled: action.disabled,
        tone: SHEET_TONES[toneOf(action)],
      }))}
      onSelect={(key) => onDismiss(others[Number(key)] ?? null)}
      onClose={() => onDismiss(cancel)}
    />
  );
}

/**
 * A missing tone, or one without an entry such as default, falls through to the information look
 * in the brand colour.
 */
function lookOf(tone: AppDialogTone | undefined, colors: AppThemeColors) {
  const looks: Partial<Record<string, { icon: IconName; color: string; bubble: string }>> = {
    danger: { icon: 'alert-circle', color: colors.danger, bubble: colors.dangerTint },
    warning: { icon: 'warning-outline', color: colors.warning, bubble: colors.warningTint },
    success: { icon: 'checkmark-circle', color: colors.success, bubble: colors.successTint },
  };
  return (
    looks[tone ?? ''] ?? {
      icon: 'information-circle-outline' as const,
      color: colors.brand,
      bubble: accentWash(colors),
    }
  );
}

export function AppDialog({ request, visible, onDismiss }: DialogProps) {
  const { colors } = useAppTheme();
  const { uiScale, fontScale } = useResponsiveLayout();
  const { height } = useWindowDimensions();
  const scaled = (size: number) => Math.round(size * uiScale);
  // Stands after the hooks, because React needs the same hooks to run on every render, with a
  // request or without.
  if (!request) return null;
  const { title, message, tone, icon, layout } = request;
  const { stacked, cancel, ordered } = arrangeDialog(request, fontScale);
  const look = lookOf(tone, colors);

  function leave() {
    // Three outcomes: undefined keeps the dialog open, null leaves without an action, and an
    // action is treated as if it had been pressed. The request is tested again because TypeScript
    // doesn't carry the check above into a function declaration.
    const choice = request && dismissalOf(request);
    if (choice !== undefined) onDismiss(choice);
  }

  // Leaves 80 around the card but never goes below 200. A window of 400 gives 320; at a scale of
  // 1, three stacked answers need at least 138 of that, so under 200 remains for the text and the
  // answers scroll too. Answers side by side count as one row.
  const mostHeight = Math.max(200, height - 80);
  // In a low window the answers scroll with the text, or they would leave it no room.
  const scrolls = mostHeight - (stacked ? ordered.length : 1) * (scaled(46) + spacing.sm) < 200;
  // Built once and placed either inside the scroll view or below it, never in both. The cancel
  // action stays a button even in a list.
  const actions = (
    <View style={[styles.actions, !stacked && styles.row]}>
      {ordered.map((action, place) =>
        layout === 'list' && action !== cancel ? (
          <ListRow key={String(place)} action={action} scaled={scaled} onPress={() => onDismiss(action)} />
        ) : (
          <DialogButton
            key={String(place)}
            action={action}
            scaled={scaled}
            shared={!stacked}
            onPress={() => onDismiss(action)}
          />
        ),
      )}
    </View>
  );

  // The icon bubble appears for an icon of the request's own or for a tone other than default. A
  // plain question gets neither bubble nor gap.
  return (
    <ModalLayer
      visible={visible}
      onRequestClose={leave}
      animation="pop"
      label={title || message}
      backdropLabel="关闭弹窗"
      style={styles.place}
    >
      <View style={[styles.card, { padding: scaled(20), maxHeight: mostHeight }]}>
        <ScrollView keyboardShouldPersistTaps="handled" style={styles.scroll}>
          {icon || (tone && tone !== 'default') ? (
            <View style={[styles.bubble, { width: scaled(44), height: scaled(44), backgroundColor: look.bubble }]}>
              <Icon name={icon ?? look.icon} size={scaled(23)} color={look.color} />
            </View>
          ) : null}
          <Text accessibilityRole="header" style={[styles.title, { fontSize: font.h2 * uiScale }]}>
            {title}
          </Text>
          {message ? (
            <Text style={[styles.message, { fontSize: font.body * uiScale, lineHeight: scaled(22) }]}>{message}</Text>
          ) : null}
          {scrolls ? actions : null}
        </ScrollView>
        {scrolls ? null : actions}
      </View>
    </ModalLayer>
  );
}

type ActionProps = { action: AppDialogAction; scaled(size: number): number; onPress(): void };

function DialogButton({ action, scaled, shared, onPress }: ActionProps & { shared: boolean }) {
  const { colors } = useAppTheme();
  const tone = toneOf(action);
  // One colour for both icon and text, matched to the background that styles[tone] gives the
  // button.
  const label = { primary: colors.onBrand, neutral: pageText(colors.muted, colors), danger: colors.dangerText }[tone];
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityState={{ disabled: action.disabled }}
      disabled={action.disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        styles[tone],
        { minHeight: Math.max(48, scaled(46)) },
        shared && styles.shared,
        action.disabled && styles.disabled,
        pressed && styles.pressed,
      ]}
    >
      {action.icon ? <Icon name={action.icon} size={scaled(16)} color={label} /> : null}
      <Text
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.8}
        style={[styles.buttonText, { fontSize: scaled(font.body), color: label }]}
      >
        {action.label}
      </Text>
    </Pressable>
  );
}

/**
 * The description isn't drawn in the row; it is only passed on as the accessibility hint.
 */
function ListRow({ action, scaled, onPress }: ActionProps) {
  const { colors } = useAppTheme();
  const danger = toneOf(action) === 'danger';
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={action.label}
      accessibilityHint={action.description}
      accessibilityState={{ disabled: action.disabled }}
      disabled={action.disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.listRow,
        { minHeight: scaled(54) },
        action.disabled && styles.disabled,
        pressed && styles.pressed,
      ]}
    >
      <View
        style={[
          styles.rowBubble,
          { width: scaled(34), height: scaled(34), backgroundColor: danger ? colors.dangerTint : accentWash(colors) },
        ]}
      >
        <Icon
          name={action.icon ?? 'ellipse-outline'}
          size={scaled(17)}
          color={danger ? colors.dangerText : colors.brand}
        />
      </View>
      <Text numberOfLines={2} style={[styles.rowText, danger && { color: colors.dangerText }]}>
        {action.label}
      </Text>
      <Icon name="chevron-forward" size={scaled(15)} color={colors.faint} />
    </Pressable>
  );
}

/**
 * The keys primary, neutral and danger are looked up by the result of toneOf, so they must keep
 * the names of the action tones. The scroll style lets the text shrink when the card reaches its
 * greatest height, which keeps the buttons below it in view.
 */
const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', padding: 20 },
  card: {
    width: '100%',
    maxWidth: 400,
    borderWidth: 1,
    borderColor: colors.glassBorder,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    ...shadow.float,
  },
  bubble: {
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: spacing.md,
    borderRadius: radius.pill,
  },
  title: { fontWeight: font.w_bold, color: colors.ink },
  scroll: { flexGrow: 0, flexShrink: 1, maxHeight: 360 },
  message: { marginTop: spacing.sm, color: colors.inkSoft },
  actions: { gap: spacing.sm, marginTop: 20 },
  row: { flexDirection: 'row' },
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: spacing.md,
    borderRadius: radius.md,
  },
  shared: { flex: 1 },
  primary: { backgroundColor: colors.brand, ...shadow.soft },
  neutral: { borderWidth: 1, borderColor: colors.line },
  danger: { backgroundColor: colors.dangerTint },
  disabled: { opacity: 0.45 },
  pressed: { opacity: 0.86, transform: [{ scale: 0.985 }] },
  buttonText: { fontWeight: font.w_semibold },
  listRow: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingHorizontal: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.cardTint,
  },
  rowBubble: { alignItems: 'center', justifyContent: 'center', borderRadius: radius.pill },
  rowText: { flex: 1, fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
}));
