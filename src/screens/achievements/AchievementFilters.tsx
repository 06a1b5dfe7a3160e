/*
 * Shows the current choice of category and rarity, and the sheet in which it is changed. Nothing
 * is kept here: the filters come in as props, and each press hands a whole new filters object to
 * onChange, so the caller holds the one state that row and sheet both read. The sheet also takes
 * the achievements themselves, since it works out for each choice how many would remain if it were
 * pressed. Both parts take their choices from the same lists, and the matching is left to
 * achievementMatchesFilters.
 */
import { Pressable, Text, View } from 'react-native';
import { ACHIEVEMENT_RARITY_META, achievementMatchesFilters } from '@/achievements/rarity';
import { AppBottomSheet, Button, createThemedStyles, font, Icon, radius, spacing, useAppTheme } from '@/components/ui';
import { accentWash } from '@/components/ui/themeGrounds';
import type { Achievement } from '@/contracts/achievements';
import { type AchievementFilters, ALL, CATEGORIES, RARITIES } from './achievementFilters';

/**
 * Gives undefined when no choice has this value, so a filter value must be in the list it is
 * looked up in or its label is lost.
 */
const labelOf = (choices: readonly { value: string; label: string }[], value: string) =>
  choices.find((choice) => choice.value === value)?.label;

/**
 * count is how many achievements pass both filters. It is handed in ready made, because the row
 * never sees the achievements.
 */
type AchievementFilterRowProps = { filters: AchievementFilters; count: number; onPress(): void };

/** What the wall shows at present; opens the choice. */
export function AchievementFilterRow({ filters: { category, rarity }, count, onPress }: AchievementFilterRowProps) {
  const { colors } = useAppTheme();
  const categoryLabel = labelOf(CATEGORIES, category);
  // The list labels its first choice just 全部, which is clear under the heading in the sheet. Here
  // category and rarity stand side by side, and 全部 · 全部 would not tell which is which.
  const rarityLabel = rarity === ALL ? '全部稀有度' : labelOf(RARITIES, rarity);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`筛选成就，当前${categoryLabel}分类、${rarityLabel}，显示${count}项`}
      accessibilityHint="打开分类和稀有度筛选"
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Icon name="options-outline" size={20} color={colors.brand} />
      <View style={styles.rowTexts}>
        <Text style={styles.small}>筛选成就</Text>
        <Text numberOfLines={1} style={styles.chosen}>
          {categoryLabel} · {rarityLabel}
        </Text>
      </View>
      <Text style={styles.count}>{count} 项</Text>
      <Icon name="chevron-forward" size={18} color={colors.faint} />
    </Pressable>
  );
}

type AchievementFilterSheetProps = {
  visible: boolean;
  /**
   * These have to be the achievements before filtering. From a list already narrowed to one
   * category, each other category would count 0.
   */
  achievements: readonly Achievement[];
  /**
   * The number for the subtitle, under both filters as they are now. The numbers on the options
   * are worked out separately.
   */
  count: number;
  filters: AchievementFilters;
  /**
   * Gets both filters each time, the untouched one copied from the present value. The sheet stays
   * open after a choice until onClose is called.
   */
  onChange(filters: AchievementFilters): void;
  onClose(): void;
};

export function AchievementFilterSheet({
  visible,
  achievements,
  count,
  filters,
  onChange,
  onClose,
}: AchievementFilterSheetProps) {
  useAppTheme();
  // Each option is counted with its own value in place of the present one and the other filter
  // kept. With category study and any rarity, a rarity option shows how many study achievements
  // have that rarity, and the category option schedule shows all schedule achievements. Every
  // option walks the whole list on each render.
  const counted = ({ category, rarity }: AchievementFilters) =>
    achievements.filter((achievement) => achievementMatchesFilters(achievement, category, rarity)).length;
  return (
    <AppBottomSheet
      visible={visible}
      title="筛选成就"
      subtitle={`当前显示 ${count} 项；已解锁优先，其次按进度排列。`}
      closeLabel="完成"
      onClose={onClose}
    >
      <Text accessibilityRole="header" style={styles.heading}>
        成就类型
      </Text>
      <View role="radiogroup" aria-label="成就类型" style={styles.options}>
        {CATEGORIES.map(({ value, label }) => (
          <Option
            key={value}
            label={label}
            spoken={label}
            count={counted({ ...filters, category: value })}
            selected={filters.category === value}
            onPress={() => onChange({ ...filters, category: value })}
          />
        ))}
      </View>
      <Text accessibilityRole="header" style={styles.heading}>
        稀有度
      </Text>
      <View role="radiogroup" aria-label="稀有度" style={styles.options}>
        {RARITIES.map(({ value, label }) => (
          <Option
            key={value}
            label={label}
            spoken={value === ALL ? '全部稀有度' : label}
            tint={value === ALL ? undefined : ACHIEVEMENT_RARITY_META[value]}
            count={counted({ ...filters, rarity: value })}
            selected={filters.rarity === value}
            onPress={() => onChange({ ...filters, rarity: value })}
          />
        ))}
      </View>
      {filters.category === ALL && filters.rarity === ALL ? null : (
        <Button label="清除全部筛选" variant="ghost" full onPress={() => onChange({ category: ALL, rarity: ALL })} />
      )}
    </AppBottomSheet>
  );
}

type OptionProps = {
  label: string;
  /**
   * What a screen reader says in place of label, so that 全部 in the rarity group is heard as all
   * rarities.
   */
  spoken: string;
  /**
   * Left out for categories and for the choice of all rarities. Those use the brand colours and
   * have no dot.
   */
  tint?: { color: string; border: string; background: string };
  count: number;
  selected: boolean;
  onPress(): void;
};

function Option({ label, spoken, tint, count, selected, onPress }: OptionProps) {
  const { colors } = useAppTheme();
  // Worked out for every option but put on only when selected, after the base style, so that its
  // border colour wins over the plain line.
  const chosen = tint
    ? { backgroundColor: tint.background, borderColor: tint.border }
    : { backgroundColor: accentWash(colors), borderColor: colors.brand };
  // Only a selected rarity colours its text. A selected category is marked by bold type, border
  // and ground alone.
  const ink = selected && tint ? { color: tint.color } : null;
  return (
    <Pressable
      role="radio"
      aria-checked={selected}
      accessibilityLabel={`${spoken}，${count}项`}
      onPress={onPress}
      style={({ pressed }) => [styles.option, selected && chosen, pressed && styles.pressed]}
    >
      {tint ? <View style={[styles.dot, { backgroundColor: tint.border }]} /> : null}
      <Text numberOfLines={1} style={[styles.optionText, selected && styles.optionChosen, ink]}>
        {label}
      </Text>
      <Text style={[styles.count, ink]}>{count}</Text>
    </Pressable>
  );
}

/**
 * A basis of 45% lets two options share a row while a third wraps, and flexGrow fills what is
 * left. Seven categories thus give three pairs and a last one across the full width.
 */
const styles = createThemedStyles((colors) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 56,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.sm,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  rowTexts: { flex: 1 },
  small: { fontSize: 12, color: colors.muted },
  chosen: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  count: { fontSize: font.small, color: colors.muted },
  pressed: { opacity: 0.8 },
  heading: { marginTop: spacing.sm, fontSize: font.small, fontWeight: font.w_bold, color: colors.inkSoft },
  options: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  option: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    flexGrow: 1,
    flexBasis: '45%',
    minHeight: 46,
    paddingHorizontal: spacing.lg,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
  },
  optionText: { flex: 1, fontSize: font.body, color: colors.ink },
  optionChosen: { fontWeight: font.w_bold },
  dot: { width: 9, height: 9, borderRadius: 5 },
}));
