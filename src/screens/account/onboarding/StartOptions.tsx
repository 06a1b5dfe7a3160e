import { Pressable, Text, View } from 'react-native';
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
import type { Destination } from '@/navigation/quickLinks';
import { START_CHOICES } from './startChoices';

/** The list of things to begin with. */
export function StartOptions({
  onDone,
  disabled = false,
}: {
  onDone(destination: Destination): void;
  disabled?: boolean;
}) {
  useAppTheme();
  return (
    <View style={styles.groups}>
      {START_CHOICES.map(({ heading, choices }) => (
        <View key={heading} style={styles.group}>
          <Text accessibilityRole="header" style={styles.heading}>
            {heading}
          </Text>
          {choices.map(({ label, detail, icon, destination }) => (
            <StartRow
              key={label}
              icon={icon}
              label={label}
              detail={detail}
              disabled={disabled}
              onPress={() => onDone(destination(Date.now()))}
            />
          ))}
        </View>
      ))}
    </View>
  );
}

export function StartRow({
  icon,
  label,
  detail,
  onPress,
  disabled,
}: {
  icon: IconName;
  label: string;
  detail: string;
  onPress(): void;
  disabled?: boolean;
}) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityHint={detail}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed, disabled && styles.disabled]}
    >
      <View style={styles.tile}>
        <Icon name={icon} size={20} color={colors.brand} />
      </View>
      <View style={styles.words}>
        <Text style={styles.label}>{label}</Text>
        <View style={styles.steps}>
          {detail.split('→ ').map((step, index, { length }) => (
            <Text key={step} style={styles.detail}>
              {index < length - 1 ? `${step}→` : step}
            </Text>
          ))}
        </View>
      </View>
      <Icon name="chevron-forward" size={iconSize.md} color={colors.faint} />
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  groups: { gap: spacing.lg },
  group: { gap: spacing.sm },
  heading: { color: colors.muted, fontSize: font.small, lineHeight: 18, fontWeight: font.w_semibold },
  row: {
    minHeight: 68,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  pressed: { backgroundColor: colors.cardTint, transform: [{ scale: 0.985 }] },
  disabled: { opacity: 0.55 },
  tile: {
    width: 42,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
    backgroundColor: accentWash(colors),
  },
  words: { flex: 1, gap: 2 },
  label: { color: colors.ink, fontSize: font.h3, lineHeight: 22, fontWeight: font.w_bold },
  // Each step is a text of its own, so that lines break between steps.
  steps: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 4 },
  detail: { color: colors.muted, fontSize: font.small, lineHeight: 18 },
}));
