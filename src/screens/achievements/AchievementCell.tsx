/*
 * Draws one achievement as a pressable tile with medal, name, rarity, state and, while it is under
 * way, a progress bar. What it shows is derived from the achievement and the `worn` flag; the cell
 * holds no state of its own and hands the achievement back through `onOpen`. Unlocked cells take
 * border and name colour from the rarity, locked ones stay in the theme's neutral tones.
 */
import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { ACHIEVEMENT_RARITY_META, resolveAchievementRarity } from '@/achievements/rarity';
import { AchievementMedal } from '@/components/achievements/AchievementMedal';
import { createThemedStyles, Icon, radius, spacing, useAppTheme, useResponsiveLayout } from '@/components/ui';
import { pageText } from '@/components/ui/themeGrounds';
import type { Achievement } from '@/contracts/achievements';
import { achievementPercent, achievementSteps } from './achievementProgress';

type AchievementCellProps = { achievement: Achievement; worn: boolean; onOpen(achievement: Achievement): void };

/**
 * `memo` compares props by reference, so it saves a redraw only while the parent passes the same
 * achievement object and the same `onOpen`. Because `onOpen` receives the achievement, one
 * function can serve many cells.
 */
export const AchievementCell = memo(function AchievementCell({ achievement, worn, onOpen }: AchievementCellProps) {
  const { colors } = useAppTheme();
  const { isTablet, uiScale } = useResponsiveLayout();
  const { name, unlocked, limited } = achievement;
  const { label, color, border } = ACHIEVEMENT_RARITY_META[resolveAchievementRarity(achievement)];
  const percent = achievementPercent(achievement);
  // Null steps mean there is no count to show, so such a locked achievement gets neither a visible
  // percentage nor a bar.
  const underWay = achievementSteps(achievement) !== null && !unlocked;
  // The order matters: worn wins over unlocked, and unlocked over the percentage. A locked
  // achievement at 40 percent reads `40%` with steps and 未解锁 without them.
  const state = worn ? '已佩戴' : unlocked ? '已解锁' : underWay ? `${percent}%` : '未解锁';
  // The spoken label gives the progress of a locked achievement even where the cell shows none.
  // The medal size is rounded to a whole number: 44 at a scale of 1.1 gives 48.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${name}，${label}，${worn || unlocked ? state : `进度 ${percent}%`}`}
      accessibilityHint="打开成就详情"
      onPress={() => onOpen(achievement)}
      style={({ pressed }) => [
        styles.cell,
        unlocked ? { borderColor: border } : styles.locked,
        pressed && styles.pressed,
      ]}
    >
      <AchievementMedal
        item={achievement}
        locked={!unlocked}
        animated={false}
        size={Math.round((isTablet ? 50 : 44) * uiScale)}
      />
      <Text
        numberOfLines={2}
        maxFontSizeMultiplier={1.3}
        style={[styles.name, unlocked && { color: pageText(color, colors) }]}
      >
        {name}
      </Text>
      <View style={styles.state}>
        <View style={[styles.dot, { backgroundColor: unlocked ? border : colors.faint }]} />
        <Text numberOfLines={1} maxFontSizeMultiplier={1.15} style={styles.stateText}>
          {label} · {state}
        </Text>
        {worn ? <Icon name="checkmark-circle" size={12} color={colors.brand} /> : null}
      </View>
      <View style={styles.track}>
        {underWay ? (
          <View style={styles.rail}>
            <View style={[styles.bar, { width: `${percent}%`, backgroundColor: border }]} />
          </View>
        ) : null}
      </View>
      {limited ? (
        <Text allowFontScaling={false} style={styles.limited}>
          限定
        </Text>
      ) : null}
    </Pressable>
  );
});

/**
 * Reserved heights keep neighbouring cells in line: `name` holds room for two lines of 18, and
 * `track` keeps its 4 units even without a bar. `limited` is positioned absolutely and so takes no
 * room in the column.
 */
const styles = createThemedStyles((colors) => ({
  cell: {
    flex: 1,
    minWidth: 0,
    alignItems: 'center',
    gap: 6,
    paddingTop: spacing.md,
    paddingBottom: spacing.sm,
    paddingHorizontal: 4,
    borderWidth: 1.5,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  locked: { borderColor: colors.line, backgroundColor: colors.glass },
  pressed: { opacity: 0.8 },
  name: {
    minHeight: 36,
    fontSize: 13,
    lineHeight: 18,
    fontWeight: '700',
    textAlign: 'center',
    textAlignVertical: 'center',
    color: colors.muted,
  },
  state: { flexDirection: 'row', alignItems: 'center', gap: 4, maxWidth: '100%' },
  dot: { width: 6, height: 6, borderRadius: 3 },
  stateText: { flexShrink: 1, fontSize: 11, lineHeight: 15, color: colors.muted },
  track: { alignSelf: 'stretch', height: 4, marginHorizontal: spacing.sm },
  rail: { height: 4, borderRadius: 2, overflow: 'hidden', backgroundColor: colors.line },
  bar: { height: 4, borderRadius: 2 },
  limited: {
    position: 'absolute',
    top: 6,
    right: 6,
    paddingHorizontal: 5,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 10,
    lineHeight: 16,
    fontWeight: '700',
    color: '#A86B0D',
    backgroundColor: '#FFF4D6',
  },
}));
