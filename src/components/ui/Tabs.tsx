import { Pressable, Text, View } from 'react-native';
import { Icon, type IconName } from './Icon';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, iconSize, radius, shadow } from './theme';

export type TabChoice<T> = {
  value: T;
  label: string;
  icon?: IconName;
  available?: boolean;
  /** What listeners hear where the label alone is too short. */
  accessibilityLabel?: string;
};

type TabsProps<T> = { choices: readonly TabChoice<T>[]; chosen: NoInfer<T>; onChoose(value: NoInfer<T>): void };

/** A few views of one thing, or a few ways to one end, side by side. One that cannot be had stays visible, but dimmed. */
export function Tabs<T extends string>({ choices, chosen, onChoose }: TabsProps<T>) {
  const { colors } = useAppTheme();
  return (
    <View accessibilityRole="tablist" style={styles.row}>
      {choices.map(({ value, label, icon, available = true, accessibilityLabel }) => {
        const selected = value === chosen;
        const disabled = !available && !selected;
        return (
          <Pressable
            key={value}
            accessibilityRole="tab"
            accessibilityLabel={accessibilityLabel}
            accessibilityState={{ selected, disabled }}
            aria-selected={selected}
            disabled={disabled}
            hitSlop={4}
            onPress={() => onChoose(value)}
            style={({ pressed }) => [
              styles.tab,
              selected && styles.selected,
              pressed && styles.pressed,
              disabled && styles.disabled,
            ]}
          >
            {icon ? <Icon name={icon} size={iconSize.sm} color={selected ? colors.brandDark : colors.muted} /> : null}
            <Text style={[styles.label, selected && styles.selectedLabel]}>{label}</Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  // A shade of the ink is a well in any ground: pages, cards and sheets alike.
  row: { flexDirection: 'row', padding: 4, borderRadius: radius.md, backgroundColor: colors.hairline },
  tab: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minHeight: 40,
    paddingHorizontal: 4,
    borderRadius: radius.sm,
  },
  selected: { backgroundColor: colors.surface, ...shadow.soft },
  pressed: { opacity: 0.7 },
  disabled: { opacity: 0.45 },
  label: { flexShrink: 1, textAlign: 'center', color: colors.inkSoft, fontSize: font.body, fontWeight: font.w_medium },
  selectedLabel: { color: colors.brandDark, fontWeight: font.w_semibold },
}));
