import { ActivityIndicator, Pressable } from 'react-native';
import { Icon, type IconName } from './Icon';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, iconSize, radius } from './theme';

type RoundButtonProps = {
  /** Only listeners read it: the icon alone must tell the rest. */
  label: string;
  icon: IconName;
  onPress(): void;
  disabled?: boolean;
  /** Shows a spinner in place of the icon and takes no presses. */
  busy?: boolean;
  color?: string;
};

/** An icon to press, in a header or at the end of a row. */
export function RoundButton({ label, icon, onPress, disabled = false, busy = false, color }: RoundButtonProps) {
  const { colors } = useAppTheme();
  const ink = color ?? colors.brandDark;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled: disabled || busy, busy }}
      aria-busy={busy}
      disabled={disabled || busy}
      onPress={onPress}
      style={({ pressed }) => [styles.round, disabled && styles.disabled, pressed && styles.pressed]}
    >
      {busy ? <ActivityIndicator color={ink} /> : <Icon name={icon} size={iconSize.lg} color={ink} />}
    </Pressable>
  );
}

const styles = createThemedStyles(() => ({
  round: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center', borderRadius: radius.pill },
  disabled: { opacity: 0.45 },
  pressed: { opacity: 0.6 },
}));
