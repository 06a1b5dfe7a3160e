import { Pressable, type StyleProp, Text, type ViewStyle } from 'react-native';
import { accentWash, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import { useClock } from '@/native/useClock';
import { verificationCooldownSeconds } from './VerificationCodeCooldown';

export type CooldownSendButtonProps = {
  /** When the next code may be sent, in epoch milliseconds. */
  until: number;
  busy: boolean;
  onPress(): void;
  idleLabel: string;
  /** Given, the button has a name of its own for screen readers instead of the text on it. */
  accessibilityIdleLabel?: string;
  /** What is sent again, for that name. */
  accessibilityCooldownSuffix?: string;
  /** Stands on the button whatever happens. */
  overrideLabel?: string;
  /** Off for another reason than a request or the countdown. */
  disabledExtra?: boolean;
  extraStyle?: StyleProp<ViewStyle>;
};

/** Sends a code and counts down on its own label until the next one may be sent. */
export function CooldownSendButtonInner({
  until,
  busy,
  onPress,
  idleLabel,
  accessibilityIdleLabel,
  accessibilityCooldownSuffix = '',
  overrideLabel,
  disabledExtra = false,
  extraStyle,
}: CooldownSendButtonProps) {
  useAppTheme();
  const seconds = verificationCooldownSeconds(until, useClock(until));
  const waiting = busy || seconds > 0;
  const disabled = waiting || disabledExtra;
  const name = seconds > 0 ? `${seconds} 秒后可重新发送${accessibilityCooldownSuffix}` : accessibilityIdleLabel;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityIdleLabel && name}
      accessibilityState={{ disabled }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.button, pressed && styles.pressed, waiting && styles.disabled, extraStyle]}
    >
      <Text style={styles.label}>{overrideLabel ?? (seconds > 0 ? `${seconds}s` : idleLabel)}</Text>
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  button: {
    minWidth: 112,
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.md,
    borderRadius: radius.md,
    backgroundColor: accentWash(colors),
  },
  label: { color: colors.brandDark, fontSize: font.body, fontWeight: font.w_semibold, fontVariant: ['tabular-nums'] },
  pressed: { opacity: 0.7 },
  disabled: { opacity: 0.5 },
}));
