/*
 * Draws the card of the offline voice pack from a state that useVoicePackCard supplies. The outer
 * component calls the hook and decides whether anything is visible; the face only draws the state
 * it is given, so it also works with a hook that runs on other services. Texts, tone and available
 * actions come from the view, while busy, cancelling and removing alter the buttons. Presses go
 * back to the hook through the same state.
 */
import { ActivityIndicator, Text, View } from 'react-native';
import {
  Button,
  type ButtonProps,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  ProgressBar,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { VOICE_PACK_ACTION_LABELS, type VoicePackAction, type VoicePackCardView } from '@/speech/voicePacks/card';
import { useVoicePackCard, type VoicePackCardEvents, type VoicePackCardState } from './useVoicePackCard';

type OfflineVoicePackCardProps = VoicePackCardEvents & { visible: boolean };

/** Where the offline voice is downloaded, tried and removed. A download goes on while the card is away. */
export function OfflineVoicePackCard({ visible, ...events }: OfflineVoicePackCardProps) {
  // Called before visible is looked at, so hiding the card takes away only its face while the hook
  // keeps running.
  const card = useVoicePackCard(events);
  return visible && card ? <VoicePackCardFace {...card} /> : null;
}

/**
 * The Record type makes the compiler demand an icon for each tone, so a new tone can't be
 * forgotten here.
 */
const ICONS: Record<VoicePackCardView['tone'], IconName> = {
  ready: 'checkmark-circle-outline',
  warning: 'alert-circle-outline',
  info: 'cloud-download-outline',
  progress: 'cloud-download-outline',
};

/** The card as it is drawn. */
export function VoicePackCardFace({ view, note, question, ...state }: VoicePackCardState) {
  const { colors } = useAppTheme();
  const { tone, title, sizeLabel, body, progress, actions } = view;
  const { busy } = state;
  // A progress tone turns the spinner even when busy is false. The action row is drawn for working
  // alone, so the spinner appears without any button too. An open question takes the place of the
  // row, spinner included.
  const working = busy || tone === 'progress';
  return (
    <View style={[styles.card, tone === 'warning' && styles.warning, tone === 'ready' && styles.ready]}>
      <View style={styles.head}>
        <Icon name={ICONS[tone]} size={iconSize.lg} color={tone === 'warning' ? colors.warning : colors.brand} />
        <Text accessibilityRole="header" numberOfLines={2} style={styles.title}>
          {title}
        </Text>
        {sizeLabel ? <Text style={styles.size}>{sizeLabel}</Text> : null}
      </View>
      <Text style={styles.body}>{body}</Text>
      {progress ? (
        <View style={styles.progress}>
          <ProgressBar label={progress.line} value={progress.percent} />
          <Text style={styles.line}>{progress.line}</Text>
        </View>
      ) : null}
      {note ? (
        <Text aria-live="polite" style={styles.note}>
          {note}
        </Text>
      ) : null}
      {question ? (
        <>
          <Text style={styles.body}>{question.message}</Text>
          <View style={styles.actions}>
            <Button size="sm" label="连 Wi-Fi 再下" disabled={busy} onPress={question.decline} />
            <Button size="sm" variant="secondary" label="就用流量下载" disabled={busy} onPress={question.accept} />
          </View>
        </>
      ) : actions.length > 0 || working ? (
        <View style={styles.actions}>
          {actions.map((action, at) => (
            <Button key={action} size="sm" {...buttonOf(action, at === 0, state)} onPress={() => state.press(action)} />
          ))}
          {working ? <ActivityIndicator size="small" color={colors.brandSoft} /> : null}
        </View>
      ) : null}
    </View>
  );
}

/**
 * Works out the look of one action button; the caller adds onPress. Cancel and remove keep their
 * own variant even when they lead the row, so first matters only for the other actions.
 */
function buttonOf(
  action: VoicePackAction,
  first: boolean,
  { busy, cancelling, removing }: Pick<VoicePackCardState, 'busy' | 'cancelling' | 'removing'>,
): Pick<ButtonProps, 'label' | 'variant' | 'disabled'> {
  // Cancel ignores busy, or a download could not be stopped while busy is set. It is locked once
  // cancelling has begun.
  if (action === 'cancel') {
    const label = cancelling ? '正在取消' : VOICE_PACK_ACTION_LABELS.cancel;
    return { label, variant: 'secondary', disabled: cancelling };
  }
  // Both presses carry the same action; removing turns the label into the confirmation between
  // them.
  if (action === 'remove') {
    return { label: removing ? '确认删除' : VOICE_PACK_ACTION_LABELS.remove, variant: 'danger', disabled: busy };
  }
  return { label: VOICE_PACK_ACTION_LABELS[action], variant: first ? 'primary' : 'secondary', disabled: busy };
}

/**
 * warning and ready follow card in the style array, so their border and background colours win.
 */
const styles = createThemedStyles((colors) => ({
  card: {
    gap: spacing.md,
    padding: spacing.lg,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  warning: { borderColor: colors.warning, backgroundColor: colors.warningTint },
  ready: { borderColor: colors.brandSoft, backgroundColor: colors.brandTint },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  title: { flex: 1, fontSize: font.h3, lineHeight: 23, fontWeight: font.w_semibold, color: colors.ink },
  size: { fontSize: font.small, color: colors.muted },
  body: { fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
  progress: { gap: spacing.sm },
  line: { fontSize: font.tiny, lineHeight: 17, color: colors.muted },
  note: { fontSize: font.small, lineHeight: 20, fontWeight: font.w_medium, color: colors.inkSoft },
  actions: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
}));
