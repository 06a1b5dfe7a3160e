/*
 * Draws the two cards above the wall: progress overall and by rarity, and the achievement that is
 * worn. Both only display what they are given and report presses, so the choice of rarity and the
 * wearing itself stay with the caller. The numbers are counted from the achievements passed in, on
 * each render, through one helper that serves the total and every rarity alike.
 */
import { Pressable, Text, View, type ViewStyle } from 'react-native';
import { ACHIEVEMENT_RARITY_META, ACHIEVEMENT_RARITY_ORDER, resolveAchievementRarity } from '@/achievements/rarity';
import { AchievementShowcaseBadge } from '@/components/achievements/AchievementShowcaseBadge';
import { Card, createThemedStyles, font, ProgressBar, radius, spacing, useAppTheme } from '@/components/ui';
import type { Achievement, AchievementRarity } from '@/contracts/achievements';
import type { AchievementFilters } from './achievementFilters';

type SummaryCardProps = {
  /**
   * All achievements, whatever filter is set. The card tells the overall progress, which must not
   * shrink when a rarity is chosen.
   */
  achievements: readonly Achievement[];
  /**
   * May also be the value for all rarities, and then no chip is selected.
   */
  rarity: AchievementFilters['rarity'];
  /**
   * Is called with the pressed rarity even when it is chosen already. The caller has to take a
   * second press as clearing the filter, for that is what the chip announces to a screen reader.
   */
  onRarity(rarity: AchievementRarity): void;
  style?: ViewStyle;
};

/**
 * The field names match the props of RarityChip, so the result can be spread straight into it.
 */
const countOf = (achievements: readonly Achievement[]) => ({
  unlocked: achievements.filter(({ unlocked }) => unlocked).length,
  total: achievements.length,
});

/** How much has been unlocked, in all and of each rarity, which is also chosen here. */
export function SummaryCard({ achievements, rarity: chosen, onRarity, style }: SummaryCardProps) {
  useAppTheme();
  const { unlocked, total } = countOf(achievements);
  // An empty list would divide 0 by 0 and show NaN, hence the guard. For 7 of 30 the share is
  // 23.33, shown as 23%.
  const percent = total ? Math.round((unlocked / total) * 100) : 0;
  return (
    <Card style={[styles.card, style]}>
      <View style={styles.heading}>
        <View style={styles.headings}>
          <Text accessibilityRole="header" style={styles.title}>
            成就进度
          </Text>
          <Text style={styles.hint}>
            已解锁 {unlocked} / {total}
          </Text>
        </View>
        <Text style={styles.percent}>{percent}%</Text>
      </View>
      <ProgressBar value={percent} label="成就进度" />
      <View style={styles.chips}>
        {ACHIEVEMENT_RARITY_ORDER.map((rarity) => (
          <RarityChip
            key={rarity}
            rarity={rarity}
            {...countOf(achievements.filter((achievement) => resolveAchievementRarity(achievement) === rarity))}
            selected={rarity === chosen}
            onPress={() => onRarity(rarity)}
          />
        ))}
      </View>
      <Text style={styles.hint}>点稀有度只看那一档 · 累计类中断不清零，新上线成就从标注日期起算</Text>
    </Card>
  );
}

/**
 * The counts cover this rarity alone. A rarity without achievements still gets its chip, with 0/0.
 */
type RarityChipProps = {
  rarity: AchievementRarity;
  unlocked: number;
  total: number;
  selected: boolean;
  onPress(): void;
};

/**
 * The chip acts as a toggle, not as a radio button, because no rarity at all is a valid state. Its
 * spoken label therefore says what the next press will do: narrow to this rarity, or drop the
 * filter.
 */
function RarityChip({ rarity, unlocked, total, selected, onPress }: RarityChipProps) {
  useAppTheme();
  // border serves twice, for the dot at all times and for the outline when selected. color and
  // background appear only on a selected chip.
  const { label, color, border, background } = ACHIEVEMENT_RARITY_META[rarity];
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityState={{ selected }}
      aria-pressed={selected}
      accessibilityLabel={`${label}，已解锁 ${unlocked} / ${total}，${selected ? '点按取消筛选' : '点按只看这一档'}`}
      onPress={onPress}
      style={({ pressed }) => [
        styles.chip,
        selected && { backgroundColor: background, borderColor: border },
        pressed && styles.pressed,
      ]}
    >
      <View style={styles.chipName}>
        <View style={[styles.dot, { backgroundColor: border }]} />
        <Text numberOfLines={1} maxFontSizeMultiplier={1.3} style={[styles.chipText, selected && { color }]}>
          {label}
        </Text>
      </View>
      <Text numberOfLines={1} maxFontSizeMultiplier={1.3} style={[styles.chipCount, selected && { color }]}>
        {unlocked}/{total}
      </Text>
    </Pressable>
  );
}

/**
 * worn is null when nothing is worn. The badge is still drawn then, but it cannot be pressed, as
 * there is nothing to take off. disabled blocks it as well while a change is being saved.
 */
type ShowcaseCardProps = { worn: Achievement | null; disabled: boolean; onTakeOff(): void; style?: ViewStyle };

/** What is shown at home. A press takes it off. */
export function ShowcaseCard({ worn, disabled, onTakeOff, style }: ShowcaseCardProps) {
  useAppTheme();
  return (
    <Card style={[styles.card, style]}>
      <View style={styles.heading}>
        <View style={styles.headings}>
          <Text accessibilityRole="header" style={styles.title}>
            当前佩戴
          </Text>
          <Text style={styles.hint}>首页只展示一个，点下方成就可更换</Text>
        </View>
        <Text style={styles.slots}>{worn ? '1/1' : '0/1'}</Text>
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={worn ? `取下成就：${worn.name}` : '尚未佩戴成就'}
        disabled={disabled || !worn}
        onPress={onTakeOff}
        style={({ pressed }) => pressed && styles.pressed}
      >
        <AchievementShowcaseBadge item={worn} />
      </Pressable>
      <Text style={styles.hint}>{worn ? '轻触可取下，解锁记录不受影响' : '先从下方已解锁成就中选一个佩戴'}</Text>
    </Card>
  );
}

/**
 * The chips share one row in equal widths through flex: 1 and do not wrap. That leaves little room
 * for text, which is why their lines are held to one and their font scaling is capped at 1.3.
 */
const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.md },
  heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  headings: { flex: 1, gap: 2 },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  percent: { fontSize: font.h1, fontWeight: font.w_bold, color: colors.brand },
  slots: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.muted },
  chips: { flexDirection: 'row', gap: 6 },
  chip: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    minHeight: 48,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
  },
  chipName: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  dot: { width: 7, height: 7, borderRadius: 4 },
  chipText: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.inkSoft },
  chipCount: { fontSize: 12, color: colors.muted },
  pressed: { opacity: 0.8 },
}));
