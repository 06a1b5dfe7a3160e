/*
 * Draws a month as a grid of pressable days and reports the pressed one through onSelect. It holds
 * no state: the cursor picks the weeks, and the selected day and the arrangements come in as
 * props. Days travel as text keys such as 2027-02-03, so membership of the month, today and the
 * selection are all plain string comparisons. The grid works these out once per day and hands each
 * cell finished values.
 */
import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { CalendarWeekRows } from '@/components/CalendarWeekRows';
import { Card, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import type { ScheduleOccurrence } from '@/contracts/schedule';
import { localDayKey } from '@/core/days';
import { monthDays } from '@/schedule/scheduleDays';

/**
 * The keys of byDay and selectedDay must have the form that monthDays yields. A day without an
 * entry in byDay counts as zero.
 */
type ScheduleMonthProps = {
  cursor: number;
  selectedDay: string;
  byDay: ReadonlyMap<string, readonly ScheduleOccurrence[]>;
  onSelect(day: string): void;
};

/** Six weeks, each day with the number of its arrangements. */
export function ScheduleMonth({ cursor, selectedDay, byDay, onSelect }: ScheduleMonthProps) {
  useAppTheme();
  // The first seven characters are year and month: 2027-02-03 gives 2027-02, so 2027-03-01 in the
  // last rows is drawn as outside.
  const month = localDayKey(cursor).slice(0, 7);
  const today = localDayKey();
  // The weekday row starts on Monday, so monthDays has to start on one too. It is hidden from
  // screen readers, as the cells speak their own dates.
  return (
    <Card tone="solid" padding={spacing.sm}>
      <View aria-hidden importantForAccessibility="no-hide-descendants">
        <CalendarWeekRows>
          {[...'一二三四五六日'].map((name) => (
            <Text key={name} style={styles.weekday}>
              {name}
            </Text>
          ))}
        </CalendarWeekRows>
      </View>
      <CalendarWeekRows>
        {monthDays(cursor).map((day) => (
          <DayCell
            key={day}
            day={day}
            count={byDay.get(day)?.length ?? 0}
            outside={!day.startsWith(month)}
            today={day === today}
            selected={day === selectedDay}
            onSelect={onSelect}
          />
        ))}
      </CalendarWeekRows>
    </Card>
  );
}

type DayCellProps = {
  day: string;
  count: number;
  outside: boolean;
  today: boolean;
  selected: boolean;
  onSelect(day: string): void;
};

/**
 * Memo compares the props one by one. Choosing another day therefore redraws just the cell that
 * loses the selection and the one that gains it, provided that onSelect stays the same function.
 */
const DayCell = memo(function DayCell({ day, count, outside, today, selected, onSelect }: DayCellProps) {
  useAppTheme();
  // Number drops the leading zeros: 2027-02-03 becomes 2 and 3, shown as 3 and spoken as 2月3日.
  const [, month, date] = day.split('-').map(Number);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${month}月${date}日${today ? '，今天' : ''}${count > 0 ? `，${count}项安排` : ''}`}
      accessibilityState={{ selected }}
      aria-pressed={selected}
      onPress={() => onSelect(day)}
      style={({ pressed }) => [styles.cell, pressed && styles.pressed]}
    >
      <View style={[styles.circle, today && styles.today, selected && styles.selected]}>
        <Text
          maxFontSizeMultiplier={1.3}
          style={[styles.number, outside && styles.outside, selected && styles.selectedNumber]}
        >
          {date}
        </Text>
      </View>
      {count > 0 ? (
        <View style={[styles.badge, outside && styles.outsideBadge]}>
          <Text maxFontSizeMultiplier={1.2} style={styles.count}>
            {count}
          </Text>
        </View>
      ) : (
        <View style={styles.noBadge} />
      )}
    </Pressable>
  );
});

/**
 * The empty noBadge is 14 high, like the line of a badge, so days with and without arrangements
 * line up at normal text size: 32 + 2 + 14 and 4 of padding make 52. In the cell's style lists the
 * later entry wins, so a selected day outside the month takes the selected colour.
 */
const styles = createThemedStyles((colors) => ({
  weekday: { fontSize: font.tiny, lineHeight: 26, textAlign: 'center', color: colors.muted },
  cell: { alignItems: 'center', gap: 2, minHeight: 50, paddingVertical: 2 },
  pressed: { opacity: 0.6 },
  circle: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center', borderRadius: radius.pill },
  today: { borderWidth: 1, borderColor: colors.brand },
  selected: { backgroundColor: colors.brand },
  number: { fontSize: font.body, fontVariant: ['tabular-nums'], color: colors.ink },
  outside: { color: colors.faint },
  selectedNumber: { fontWeight: font.w_semibold, color: colors.onBrand },
  badge: { minWidth: 16, paddingHorizontal: 4, borderRadius: radius.pill, backgroundColor: colors.brandTintStrong },
  outsideBadge: { opacity: 0.5 },
  noBadge: { height: 14 },
  count: { fontSize: 10, lineHeight: 14, textAlign: 'center', fontWeight: font.w_semibold, color: colors.brandDark },
}));
