/*
 * Draws one occurrence as a pressable row: a colour bar, an icon for its kind, the title with an
 * optional tag, the time and the book's name. The row holds no state; a press hands the whole
 * occurrence back through onPress. Cancelled occurrences stay in view and pressable, but with a
 * tinted background, a faded bar and a struck title.
 */
import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { createThemedStyles, font, Icon, iconSize, radius, spacing, useAppTheme } from '@/components/ui';
import type { ScheduleOccurrence } from '@/contracts/schedule';
import { dateLabel, occurrenceSubtitle } from '@/schedule/scheduleDays';
import { lookOf, tintOf } from './kinds';

/**
 * Since onPress receives the occurrence, a list can give the same function to all its cards
 * instead of making a closure for each.
 */
type OccurrenceCardProps = { occurrence: ScheduleOccurrence; onPress(occurrence: ScheduleOccurrence): void };

/**
 * memo skips a render when both props are the same references as before. A parent that passes a
 * new onPress function on each render loses that benefit.
 */
export const OccurrenceCard = memo(function OccurrenceCard({ occurrence, onPress }: OccurrenceCardProps) {
  const { colors } = useAppTheme();
  const { title, color, kind, startAt, bookName, isCancelled, isException } = occurrence;
  // Cancelled is tested first and wins: an occurrence that is both cancelled and an exception
  // shows '已取消 · 可恢复', not '临时调整'. An ordinary one gets null and no tag. The tag's colour below
  // tests isCancelled too, so wording and colour stay in step.
  const tag = isCancelled ? '已取消 · 可恢复' : isException ? '临时调整' : null;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onPress(occurrence)}
      style={({ pressed }) => [styles.card, isCancelled && styles.cancelled, pressed && styles.pressed]}
    >
      <View style={[styles.bar, { backgroundColor: color }, isCancelled && styles.faded]} />
      <View style={[styles.icon, { backgroundColor: tintOf(color) }]}>
        <Icon name={lookOf(kind).icon} size={iconSize.md} color={color} />
      </View>
      <View style={styles.texts}>
        <View style={styles.titleLine}>
          <Text numberOfLines={1} style={[styles.title, isCancelled && styles.struck]}>
            {title}
          </Text>
          {tag ? (
            <Text style={[styles.tag, { color: isCancelled ? colors.warning : colors.brandDark }]}>{tag}</Text>
          ) : null}
        </View>
        <Text numberOfLines={2} style={styles.line}>{`${dateLabel(startAt)} · ${occurrenceSubtitle(occurrence)}`}</Text>
        <Text numberOfLines={1} style={styles.book}>
          {bookName}
        </Text>
      </View>
      <Icon name="chevron-forward" size={iconSize.sm} color={colors.faint} />
    </Pressable>
  );
});

/**
 * The bar is 4 wide with a right margin of -4, so it takes up no width of its own and the icon
 * begins one gap after the bar's left edge. The title may shrink while the tag may not, so a long
 * title is cut short and the tag stays readable.
 */
const styles = createThemedStyles((colors) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 76,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  cancelled: { backgroundColor: colors.warningTint },
  pressed: { opacity: 0.8 },
  bar: { alignSelf: 'stretch', width: 4, marginRight: -4, borderRadius: radius.pill },
  faded: { opacity: 0.4 },
  icon: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center', borderRadius: radius.pill },
  texts: { flex: 1, gap: 2 },
  titleLine: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  title: { flexShrink: 1, fontSize: font.h3, lineHeight: 22, fontWeight: font.w_semibold, color: colors.ink },
  struck: { textDecorationLine: 'line-through', color: colors.muted },
  tag: { flexShrink: 0, fontSize: font.tiny, fontWeight: font.w_medium },
  line: { fontSize: font.small, lineHeight: 19, color: colors.inkSoft },
  book: { fontSize: font.tiny, lineHeight: 16, color: colors.muted },
}));
