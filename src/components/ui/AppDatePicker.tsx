import { useRef, useState } from 'react';
import { Platform, Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isCalendarDay, localDayKey } from '@/core/days';
import { Button } from './Button';
import { dayText, monthOf, monthText, shiftMonth, weeksOf } from './calendarDays';
import { Icon, type IconName } from './Icon';
import { ModalLayer } from './ModalLayer';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, iconSize, radius, spacing } from './theme';
import { accentWash } from './themeGrounds';

type AppDatePickerProps = {
  /** YYYY-MM-DD; the empty text chooses nothing yet. */
  value: string;
  title?: string;
  /** The first and the last day that can be chosen. */
  firstDay?: string;
  lastDay?: string;
  onConfirm(day: string): void;
  onCancel(): void;
};

type Range = { first: string; last: string };

/** Asks for a day. It is open for as long as it is mounted; the owner removes it in both callbacks. */
export function AppDatePicker({
  value,
  title = '选择日期',
  firstDay = '1900-01-01',
  lastDay = '2199-12-31',
  onConfirm,
  onCancel,
}: AppDatePickerProps) {
  useAppTheme();
  const { top, bottom } = useSafeAreaInsets();
  const range = { first: firstDay, last: lastDay };
  const within = (day: string) => isCalendarDay(day) && day >= firstDay && day <= lastDay;
  const [chosen, setChosen] = useState(within(value) ? value : '');
  const [month, setMonth] = useState(() => monthOf(nearest(isCalendarDay(value) ? value : localDayKey(), range)));
  const [choosingMonth, setChoosingMonth] = useState(false);
  const closed = useRef(false);

  function close(tell: () => void) {
    if (closed.current) return;
    closed.current = true;
    tell();
  }

  return (
    <ModalLayer
      visible
      onRequestClose={() => (choosingMonth ? setChoosingMonth(false) : close(onCancel))}
      animation="fade"
      label={title}
      backdropLabel="取消日期选择"
      style={[styles.place, { paddingTop: Math.max(12, top), paddingBottom: Math.max(12, bottom) }]}
    >
      <ScrollView style={styles.panel} contentContainerStyle={styles.content}>
        <View>
          <Text accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
          <Text accessibilityLiveRegion="polite" style={styles.hint}>
            {chosen ? dayText(chosen) : '还没有选'}
          </Text>
        </View>
        {choosingMonth ? (
          <MonthGrid
            month={month}
            range={range}
            onChoose={(next) => {
              setMonth(next);
              setChoosingMonth(false);
            }}
          />
        ) : (
          <DayGrid
            month={month}
            range={range}
            chosen={chosen}
            onChoose={setChosen}
            onMonth={setMonth}
            onOpenMonths={() => setChoosingMonth(true)}
          />
        )}
        <View style={styles.buttons}>
          <Button label="取消" variant="ghost" onPress={() => close(onCancel)} style={styles.button} />
          <Button
            label="确定日期"
            disabled={!chosen}
            onPress={() => close(() => onConfirm(chosen))}
            style={styles.button}
          />
        </View>
      </ScrollView>
    </ModalLayer>
  );
}

const nearest = (day: string, { first, last }: Range) => (day < first ? first : day > last ? last : day);

type DayGridProps = {
  month: string;
  range: Range;
  chosen: string;
  onChoose(day: string): void;
  onMonth(month: string): void;
  onOpenMonths(): void;
};

function DayGrid({ month, range, chosen, onChoose, onMonth, onOpenMonths }: DayGridProps) {
  const { colors } = useAppTheme();
  const today = localDayKey();
  const weeks = weeksOf(month);
  const open = (day: string) => day >= range.first && day <= range.last;
  // On a keyboard the days are one stop, and arrows choose among them.
  const stop = monthOf(chosen) === month ? chosen : weeks.flat().find((day) => day && open(day));
  return (
    <View>
      <View style={styles.bar}>
        <Turn
          label="上个月"
          icon="chevron-back"
          disabled={month <= monthOf(range.first)}
          onPress={() => onMonth(shiftMonth(month, -1))}
        />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${monthText(month)}，选择年月`}
          onPress={onOpenMonths}
          style={({ pressed }) => [styles.month, pressed && styles.faded]}
        >
          <Text style={styles.monthText}>{monthText(month)}</Text>
          <Icon name="chevron-down" size={iconSize.sm} color={colors.muted} />
        </Pressable>
        <Turn
          label="下个月"
          icon="chevron-forward"
          disabled={month >= monthOf(range.last)}
          onPress={() => onMonth(shiftMonth(month, 1))}
        />
      </View>
      <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.week}>
        {[...'一二三四五六日'].map((name) => (
          <Text key={name} style={styles.weekday}>
            {name}
          </Text>
        ))}
      </View>
      <View role="radiogroup" aria-label={monthText(month)} style={styles.days}>
        {weeks.map((week) => (
          <View key={week.find(Boolean)} style={styles.week}>
            {week.map((day, place) => {
              if (!day) return <View key={String(place)} style={styles.cell} />;
              const selected = day === chosen;
              return (
                <Pressable
                  key={day}
                  role="radio"
                  aria-checked={selected}
                  aria-disabled={!open(day)}
                  aria-label={`${dayText(day)}${day === today ? '，今天' : ''}`}
                  tabIndex={Platform.OS === 'web' && day !== stop ? -1 : undefined}
                  disabled={!open(day)}
                  onPress={() => onChoose(day)}
                  style={({ pressed }) => [styles.cell, (pressed || !open(day)) && styles.faded]}
                >
                  <View style={[styles.day, day === today && styles.today, selected && styles.chosen]}>
                    <Text maxFontSizeMultiplier={1.3} style={[styles.dayText, selected && styles.chosenText]}>
                      {Number(day.slice(8))}
                    </Text>
                  </View>
                </Pressable>
              );
            })}
          </View>
        ))}
      </View>
    </View>
  );
}

type MonthGridProps = { month: string; range: Range; onChoose(month: string): void };

/** The quick way to a day that is far away. */
function MonthGrid({ month, range, onChoose }: MonthGridProps) {
  useAppTheme();
  const [year, setYear] = useState(Number(month.slice(0, 4)));
  const firstYear = Number(range.first.slice(0, 4));
  const lastYear = Number(range.last.slice(0, 4));
  const january = `${String(year).padStart(4, '0')}-01`;
  return (
    <View>
      <View style={styles.bar}>
        <Turn label="上一年" icon="chevron-back" disabled={year <= firstYear} onPress={() => setYear(year - 1)} />
        <Text accessibilityLiveRegion="polite" style={styles.monthText}>{`${year}年`}</Text>
        <Turn label="下一年" icon="chevron-forward" disabled={year >= lastYear} onPress={() => setYear(year + 1)} />
      </View>
      <View style={styles.months}>
        {Array.from({ length: 12 }, (_, at) => shiftMonth(january, at)).map((one) => {
          const disabled = one < monthOf(range.first) || one > monthOf(range.last);
          return (
            <Pressable
              key={one}
              accessibilityRole="button"
              accessibilityLabel={monthText(one)}
              accessibilityState={{ disabled, selected: one === month }}
              disabled={disabled}
              onPress={() => onChoose(one)}
              style={({ pressed }) => [
                styles.monthCell,
                one === month && styles.shown,
                (pressed || disabled) && styles.faded,
              ]}
            >
              <Text style={styles.dayText}>{`${Number(one.slice(5))}月`}</Text>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

type TurnProps = { label: string; icon: IconName; disabled: boolean; onPress(): void };

function Turn({ label, icon, disabled, onPress }: TurnProps) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.turn, (pressed || disabled) && styles.faded]}
    >
      <Icon name={icon} size={iconSize.lg} color={colors.brandDark} />
    </Pressable>
  );
}

const CELL = 44;

const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', paddingHorizontal: 12 },
  panel: { width: '100%', maxWidth: 400, flexGrow: 0, borderRadius: radius.xl, backgroundColor: colors.surface },
  content: { gap: spacing.md, padding: spacing.lg },
  title: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  hint: { marginTop: 4, fontSize: font.small, color: colors.muted },
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  turn: { width: CELL, height: CELL, alignItems: 'center', justifyContent: 'center' },
  month: { flexDirection: 'row', alignItems: 'center', gap: 4, minHeight: CELL, paddingHorizontal: spacing.md },
  monthText: { fontSize: font.h3, fontWeight: font.w_semibold, color: colors.ink },
  week: { flexDirection: 'row' },
  weekday: { flex: 1, fontSize: font.tiny, lineHeight: 24, textAlign: 'center', color: colors.muted },
  // Room for six weeks in every month, so that the buttons stay where they are.
  days: { minHeight: 6 * CELL },
  cell: { flex: 1, height: CELL, alignItems: 'center', justifyContent: 'center' },
  day: { width: 38, height: 38, alignItems: 'center', justifyContent: 'center', borderRadius: radius.pill },
  today: { borderWidth: 1, borderColor: colors.brand },
  chosen: { backgroundColor: colors.brand },
  dayText: { fontSize: font.body, fontVariant: ['tabular-nums'], color: colors.ink },
  chosenText: { fontWeight: font.w_semibold, color: colors.onBrand },
  // As high as the weeks and their names.
  months: { flexDirection: 'row', flexWrap: 'wrap', alignContent: 'space-around', height: 6 * CELL + 24 },
  monthCell: { width: '33.33%', height: 52, alignItems: 'center', justifyContent: 'center', borderRadius: radius.md },
  shown: { backgroundColor: accentWash(colors) },
  faded: { opacity: 0.4 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.md },
  button: { flex: 1, minWidth: 100 },
}));
