/*
 * Draws a row of equally wide tabs from a list of choices and reports the pressed one. It keeps no
 * state of its own: the caller passes the chosen value in, and the highlight moves only when that
 * value changes.
 */
import { Pressable, Text, View } from 'react-native';
import { useAppTheme } from '@/components/ui/ThemeProvider';
import { createThemedStyles, font, radius, shadow } from '@/components/ui/theme';

/**
 * Leaving available out counts as true. The value doubles as the React key, so it must be unique
 * within the row.
 */
export type TabChoice<T> = { value: T; label: string; available?: boolean };

/** A few ways to the same end, side by side. One that cannot be had stays visible, but dimmed. */
export function TabRow<T extends string>({
  choices,
  chosen,
  onChoose,
}: {
  choices: readonly TabChoice<T>[];
  /**
   * A value that matches none of the choices leaves every tab unselected.
   */
  chosen: T;
  onChoose(value: T): void;
}) {
  useAppTheme();
  return (
    <View accessibilityRole="tablist" style={styles.row}>
      {choices.map(({ value, label, available = true }) => {
        const selected = value === chosen;
        // The chosen tab is never disabled, even if its choice has become unavailable, so it keeps
        // its full colour. With available false and another value chosen, the tab is dimmed and
        // ignores presses.
        const disabled = !available && !selected;
        return (
          <Pressable
            key={value}
            accessibilityRole="tab"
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
            <Text style={[styles.label, selected && styles.selectedLabel]}>{label}</Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  row: { flexDirection: 'row', padding: 4, borderRadius: radius.md, backgroundColor: colors.brandTintStrong },
  tab: { flex: 1, minHeight: 40, alignItems: 'center', justifyContent: 'center', borderRadius: radius.sm },
  selected: { backgroundColor: colors.surface, ...shadow.soft },
  pressed: { opacity: 0.7 },
  disabled: { opacity: 0.45 },
  label: { color: colors.inkSoft, fontSize: font.body, fontWeight: font.w_medium },
  selectedLabel: { color: colors.brandDark, fontWeight: font.w_semibold },
}));
