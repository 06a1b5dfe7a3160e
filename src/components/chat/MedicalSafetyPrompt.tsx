/*
 * Shows one of three views, chosen by the status passed in: the question with its two answers, a
 * line of progress or thanks, or a message with a retry button. It keeps no state, so a press only
 * calls back and the view changes once the owner passes another status. The checks run in order,
 * and the last view takes whatever the earlier ones let through.
 */
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import {
  accentWash,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';

/**
 * The first two share a view without buttons; the last two share the one with the retry and differ
 * only in their message.
 */
export type MedicalFeedbackStatus = 'submitting' | 'submitted' | 'failed' | 'unavailable';

type MedicalSafetyPromptProps = {
  /** None until the user has answered. */
  status?: MedicalFeedbackStatus;
  /**
   * True comes from the thumbs up, false from the thumbs down.
   */
  onAnswer(helpful: boolean): void;
  /**
   * Passes no argument, so the answer given earlier is not handed back here.
   */
  onRetry(): void;
};

/** Asks without a name whether a medical reply has helped. */
export function MedicalSafetyPrompt({ status, onAnswer, onRetry }: MedicalSafetyPromptProps) {
  // Stands before the returns, since a hook has to run on every render.
  const { colors } = useAppTheme();
  if (!status) {
    // The label is both the visible text and the start of the spoken one: 有帮助 is read as 有帮助，匿名提交.
    const answer = (label: string, icon: IconName, helpful: boolean) => (
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${label}，匿名提交`}
        hitSlop={6}
        onPress={() => onAnswer(helpful)}
        style={({ pressed }) => [styles.pill, styles.answer, pressed && styles.pressed]}
      >
        <Icon name={icon} size={iconSize.xs} color={colors.brandDark} />
        <Text style={styles.pillText}>{label}</Text>
      </Pressable>
    );
    return (
      <View style={styles.prompt}>
        <Text style={styles.text}>这条回复有帮助吗？</Text>
        <View style={styles.line}>
          {answer('有帮助', 'thumbs-up-outline', true)}
          {answer('没帮助', 'thumbs-down-outline', false)}
        </View>
      </View>
    );
  }
  // No button is drawn here, so a second answer cannot be given while the first is on its way or
  // once it is in.
  if (status === 'submitting' || status === 'submitted') {
    const busy = status === 'submitting';
    return (
      <View accessibilityLiveRegion="polite" style={[styles.prompt, styles.line]}>
        {busy ? <ActivityIndicator size="small" color={colors.brand} /> : null}
        <Text style={styles.text}>{busy ? '正在匿名提交…' : '谢谢你的反馈'}</Text>
      </View>
    );
  }
  return (
    <View accessibilityLiveRegion="polite" style={[styles.prompt, styles.line]}>
      <Text style={styles.text}>{status === 'failed' ? '这次没有提交成功' : '反馈通道尚未升级'}</Text>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="重试匿名医学安全反馈"
        hitSlop={7}
        onPress={onRetry}
        style={({ pressed }) => [styles.pill, styles.retry, pressed && styles.pressed]}
      >
        <Text style={styles.pillText}>重试</Text>
      </Pressable>
    </View>
  );
}

/**
 * Where `prompt` and `line` are combined, `line` comes later and its gap replaces the 6 of
 * `prompt`.
 */
const styles = createThemedStyles((colors) => ({
  prompt: { gap: 6, paddingHorizontal: spacing.sm },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
  text: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.xs,
    paddingHorizontal: spacing.md,
    borderRadius: radius.pill,
  },
  answer: { minHeight: 32, backgroundColor: accentWash(colors) },
  retry: { minHeight: 30, borderWidth: 1, borderColor: colors.brandSoft },
  pressed: { opacity: 0.7 },
  pillText: { fontSize: font.small, fontWeight: font.w_medium, color: colors.brandDark },
}));
