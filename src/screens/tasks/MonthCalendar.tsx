/*
 * Draws a calendar as a whole month or as a single week, with lunar labels, holiday badges and
 * dots for tasks. The owner holds the date state: year, month, mode and selected day come in as
 * props, and presses leave through callbacks. `MonthCalendar` gets the day keys from
 * `calendarDays` and uses each key to look up that day's mark and holiday, then passes the results
 * to a memoized `DayCell`. The keys are strings ending in month and day, and both the outside
 * check and the cell's number are read from that form.
 */
import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { CalendarWeekRows } from '@/components/CalendarWeekRows';
import { createThemedStyles, font, Icon, type IconName, iconSize, radius, spacing, useAppTheme } from '@/components/ui';
import type { HolidayDay } from '@/contracts/task';
import { type CalendarDayMark, type CalendarMode, calendarDays } from '@/tasks/calendarGrid';
import { type HolidayTable, lunarOf } from '@/tasks/lunarCalendar';

type MonthCalendarProps = {
  year: number;
  /** Counts from 0. */
  month: number;
  mode: CalendarMode;
  /**
   * Compared with the day keys as plain strings, as is `todayKey`, so all three must be written in
   * the same form.
   */
  selectedKey: string;
  todayKey: string;
  /**
   * Looked up by day key; a day without an entry simply gets no dots.
   */
  marks: Readonly<Record<string, CalendarDayMark>>;
  holidays: HolidayTable;
  onSelectDay(key: string): void;
  /** The arrows: the owner decides whether they turn a month or a week. */
  onPrevMonth(): void;
  onNextMonth(): void;
  onPressTitle(): void;
  onToggleMode(): void;
  onToday(): void;
};

/**
 * Spreading the string gives seven one-character names, starting with Sunday. The columns of
 * `calendarDays` have to start on the same day.
 */
const WEEKDAYS = [...'日一二三四五六'];

/** The calendar above the plans: a month, or the week of the chosen day. */
export const MonthCalendar = memo(function MonthCalendar(calendar: MonthCalendarProps) {
  const { colors } = useAppTheme();
  const { year, month, mode, selectedKey, todayKey, marks, holidays, onSelectDay } = calendar;
  // The selected day is passed along because in week mode it decides which week is shown.
  const days = calendarDays(mode, year, month, selectedKey);
  // Cuts the two month digits out of the key: "2024-03-05" gives 3, which is inside when `month`
  // is 2, since `month` counts from 0. The year is not compared.
  const isOutside = (key: string) => Number(key.slice(-5, -3)) !== month + 1;
  // In month mode a today that appears among the days of a neighbouring month does not count as in
  // view. With March open and April 1 in its last row, the button for today therefore stays. In
  // week mode being among the days is enough. The button disappears when today is both in view and
  // selected.
  const todayInView = days.includes(todayKey) && (mode === 'week' || !isOutside(todayKey));
  // The arrows keep their callbacks in both modes; just their spoken label changes between month
  // and week.
  const turned = mode === 'month' ? '月' : '周';
  return (
    <View>
      <View style={styles.header}>
        <Pressable
          accessibilityRole="button"
          accessibilityHint="选择年月"
          onPress={calendar.onPressTitle}
          style={({ pressed }) => [styles.titleButton, pressed && styles.pressed]}
        >
          <Text style={styles.title}>{`${year}年${month + 1}月`}</Text>
          <Icon name="chevron-down" size={iconSize.sm} color={colors.muted} />
        </Pressable>
        {todayInView && selectedKey === todayKey ? null : (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="今天"
            hitSlop={8}
            onPress={calendar.onToday}
            style={({ pressed }) => [styles.todayPill, pressed && styles.pressed]}
          >
            <Text style={styles.todayPillText}>今天</Text>
          </Pressable>
        )}
        <Turn label={`上一${turned}`} icon="chevron-back" onPress={calendar.onPrevMonth} />
        <Turn label={`下一${turned}`} icon="chevron-forward" onPress={calendar.onNextMonth} />
      </View>
      <View aria-hidden importantForAccessibility="no-hide-descendants">
        <CalendarWeekRows>
          {WEEKDAYS.map((name) => (
            <Text key={name} style={styles.weekday}>
              {name}
            </Text>
          ))}
        </CalendarWeekRows>
      </View>
      <CalendarWeekRows>
        {days.map((key) => (
          <DayCell
            key={key}
            dayKey={key}
            mark={marks[key]}
            holiday={holidays[key]}
            outside={mode === 'month' && isOutside(key)}
            selected={key === selectedKey}
            today={key === todayKey}
            onSelect={onSelectDay}
          />
        ))}
      </CalendarWeekRows>
      <Pressable
        accessibilityRole="button"
        hitSlop={5}
        onPress={calendar.onToggleMode}
        style={({ pressed }) => [styles.fold, pressed && styles.pressed]}
      >
        <View style={styles.handle} />
        <Text style={styles.foldText}>{mode === 'month' ? '收起为周' : '展开为月'}</Text>
      </Pressable>
    </View>
  );
});

/**
 * The button shows an icon without text, so `label` is what a screen reader has to announce it by.
 */
function Turn({ label, icon, onPress }: { label: string; icon: IconName; onPress(): void }) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [styles.turn, pressed && styles.pressed]}
    >
      <Icon name={icon} size={iconSize.md} color={colors.inkSoft} />
    </Pressable>
  );
}

type DayCellProps = {
  dayKey: string;
  mark?: CalendarDayMark;
  /**
   * Present for days off and for make-up working days alike; `isOffDay` tells them apart.
   */
  holiday?: HolidayDay;
  outside: boolean;
  selected: boolean;
  today: boolean;
  onSelect(key: string): void;
};

/**
 * Caps the dots, not the spoken count: with 5 open tasks the cell draws 3 dots but its label says
 * 5.
 */
const MOST_DOTS = 3;

/**
 * The memo compares props by identity. `mark`, `holiday` and `onSelect` must therefore keep their
 * references between renders, or all the cells on view are drawn again whenever the calendar is.
 */
const DayCell = memo(function DayCell({ dayKey, mark, holiday, outside, selected, today, onSelect }: DayCellProps) {
  const { colors } = useAppTheme();
  const lunar = lunarOf(dayKey);
  // "2024-03-05" splits into three parts, the year is cut off, and `Number` removes the leading
  // zeros, leaving 3 and 5. Unlike the calendar's `month` prop, this month counts from 1.
  const [month, day] = dayKey.split('-').slice(1).map(Number);
  const undone = mark?.undone ?? 0;
  // Open tasks decide the number: 2 give two dots, 5 give three. With none open, a day that has
  // something done gets a single dot, and any other day gets none.
  const dots = undone > 0 ? Math.min(MOST_DOTS, undone) : mark?.done ? 1 : 0;
  // Overdue comes first, then open tasks, then the faint colour that marks a day with nothing left
  // to do.
  const dotColor = mark?.overdue ? colors.warning : undone > 0 ? colors.brand : colors.faint;
  // The comparison with false matters: without a holiday the left side is undefined, and a plain
  // negation would turn ordinary days into make-up days.
  const makesUp = holiday?.isOffDay === false;
  // Parts that do not apply are false and are filtered out before joining, so the label has no
  // gaps. The day's number alone would not tell a screen reader the month, the lunar date or the
  // open tasks.
  const spoken = [`${month}月${day}日 ${lunar.full}`, today && '今天', undone > 0 && `${undone}件待办`];
  // The order in the style arrays settles overlaps, as later entries win: a selected today takes
  // the selected circle and number, and a make-up day's warning colour replaces the bright label
  // but gives way to selection.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityState={{ selected }}
      aria-pressed={selected}
      accessibilityLabel={spoken.filter(Boolean).join(' ')}
      onPress={() => onSelect(dayKey)}
      style={({ pressed }) => [styles.cell, pressed && styles.pressed]}
    >
      <View style={[styles.circle, today && styles.todayCircle, selected && styles.selectedCircle]}>
        <Text
          maxFontSizeMultiplier={1.2}
          style={[
            styles.number,
            outside && styles.outsideNumber,
            today && styles.todayNumber,
            selected && styles.selectedNumber,
          ]}
        >
          {day}
        </Text>
      </View>
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={1.1}
        style={[
          styles.label,
          outside && styles.outsideLabel,
          (lunar.highlight || holiday) && styles.brightLabel,
          makesUp && styles.workLabel,
          selected && styles.selectedLabel,
        ]}
      >
        {holiday?.name ?? lunar.text}
      </Text>
      <View style={styles.dots}>
        {Array.from({ length: dots }, (_, at) => (
          <View key={String(at)} style={[styles.dot, { backgroundColor: dotColor }]} />
        ))}
      </View>
      {holiday ? (
        <View style={[styles.badge, makesUp && styles.workBadge, outside && styles.outsideLabel]}>
          <Text maxFontSizeMultiplier={1} style={styles.badgeText}>
            {makesUp ? '班' : '休'}
          </Text>
        </View>
      ) : null}
    </Pressable>
  );
});

/**
 * `dots` has a fixed height, so a day without dots is as tall as one with three and the rows stay
 * even. The badge is positioned absolutely and takes no room from the number. `outsideLabel` sets
 * opacity alone, which lets it dim both the label and the badge without changing their colours.
 */
const styles = createThemedStyles((colors) => ({
  header: { flexDirection: 'row', alignItems: 'center', marginBottom: spacing.xs },
  titleButton: { flexGrow: 1, flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 4, minHeight: 44 },
  title: { paddingLeft: spacing.sm, fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  todayPill: {
    justifyContent: 'center',
    minHeight: 30,
    marginRight: spacing.xs,
    paddingHorizontal: spacing.md,
    borderRadius: radius.pill,
    backgroundColor: colors.brandTint,
  },
  todayPillText: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  turn: { width: 40, height: 44, alignItems: 'center', justifyContent: 'center' },
  weekday: { fontSize: font.tiny, lineHeight: 22, textAlign: 'center', color: colors.muted },
  cell: { alignItems: 'center', paddingTop: 3, paddingBottom: 2 },
  circle: { width: 34, height: 34, alignItems: 'center', justifyContent: 'center', borderRadius: radius.pill },
  todayCircle: { backgroundColor: colors.brandTint },
  selectedCircle: { backgroundColor: colors.brand },
  number: { fontSize: 16, fontVariant: ['tabular-nums'], fontWeight: font.w_medium, color: colors.ink },
  outsideNumber: { fontWeight: font.w_regular, color: colors.faint },
  todayNumber: { fontWeight: font.w_bold, color: colors.brand },
  selectedNumber: { fontWeight: font.w_bold, color: colors.onBrand },
  label: { maxWidth: '100%', fontSize: 10, lineHeight: 14, color: colors.faint },
  outsideLabel: { opacity: 0.45 },
  brightLabel: { fontWeight: font.w_semibold, color: colors.brand },
  workLabel: { color: colors.warning },
  selectedLabel: { fontWeight: font.w_semibold, color: colors.brandDark },
  dots: { flexDirection: 'row', gap: 3, height: 8, alignItems: 'center' },
  dot: { width: 4, height: 4, borderRadius: 2 },
  badge: {
    position: 'absolute',
    top: 0,
    right: '6%',
    width: 15,
    height: 15,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 5,
    backgroundColor: colors.brandSoft,
  },
  workBadge: { backgroundColor: colors.warning },
  badgeText: { fontSize: 9, lineHeight: 13, fontWeight: font.w_semibold, color: colors.white },
  fold: { alignSelf: 'center', alignItems: 'center', justifyContent: 'center', gap: 4, minHeight: 34, minWidth: 120 },
  handle: { width: 32, height: 4, borderRadius: 2, backgroundColor: colors.line },
  foldText: { fontSize: font.tiny, color: colors.muted },
  pressed: { opacity: 0.6 },
}));
