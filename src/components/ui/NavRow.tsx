import { ActivityIndicator, Pressable, Text } from 'react-native';
import { Icon } from './Icon';
import { RowHead, type RowHeadProps, rowStyles as styles, useRowHint } from './rowParts';
import { useAppTheme } from './ThemeProvider';
import { iconSize } from './theme';

type NavRowProps = RowHeadProps & {
  onPress(): void;
  /** No line below it. */
  last?: boolean;
  /** Leads out of the app. */
  external?: boolean;
  /** What is set there now. */
  value?: string;
  disabled?: boolean;
  /** What it leads to is still being fetched or made. */
  loading?: boolean;
  /** Where the title would not tell a listener what the row shows. */
  accessibilityLabel?: string;
};

/** A row that leads on. */
export function NavRow({
  onPress,
  last,
  external,
  value,
  disabled,
  loading,
  accessibilityLabel,
  ...head
}: NavRowProps) {
  const { colors } = useAppTheme();
  const { title, subtitle, attention } = head;
  const { hint, subtitleId } = useRowHint(subtitle);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel ?? `${title}${attention ? '（有待办）' : ''}${value ? `，${value}` : ''}`}
      {...hint}
      accessibilityState={{ disabled: !!disabled, busy: !!loading }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        !last && styles.line,
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
    >
      <RowHead {...head} subtitleId={subtitleId} />
      {value ? <Text style={styles.value}>{value}</Text> : null}
      {loading ? (
        <ActivityIndicator size="small" color={colors.brandSoft} />
      ) : (
        <Icon name={external ? 'open-outline' : 'chevron-forward'} size={iconSize.sm} color={colors.faint} />
      )}
    </Pressable>
  );
}
