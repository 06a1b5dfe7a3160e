/*
 * Renders the top of the plan page for the selected day and hands taps on to its owner or to the
 * calendar object. That object is the shared state: the month grid, the date line, the day's
 * counts and the holiday note all read from it, so the grid and the summary below speak of the
 * same day. Creating is split in two: plans, countdowns and anniversaries go through onCreate,
 * agenda entries through onAgenda.
 */
import { useCallback } from 'react';
import { Pressable, Text, View } from 'react-native';
import {
  Card,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  radius,
  spacing,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import { lunarOf } from '@/tasks/lunarCalendar';
import {
  PLAN_QUICK_CARD_CATALOG,
  type PlanQuickCard,
  type PlanQuickCardKey,
  type TaskCreateKind,
} from '@/tasks/quickCards';
import { reminderChoiceBannerLabel } from '@/tasks/reminderChoice';
import { MonthCalendar } from './MonthCalendar';
import type { PlanCalendar } from './usePlanCalendar';

type PlanDayHeadProps = {
  calendar: PlanCalendar;
  /** Before anything is known of the plans, nothing is said about how many there are. */
  known: boolean;
  /** Plans whose reminder nobody has chosen yet. */
  undecided: number;
  /**
   * Keys in the order the cards are to stand. An empty list, or one without a known key, gives a
   * link to the picker in place of the row.
   */
  quickCards: readonly PlanQuickCardKey[];
  onDecide(): void;
  onPickMonth(): void;
  onPickQuickCards(): void;
  onCreate(kind: TaskCreateKind): void;
  onAgenda(createKind?: string): void;
};

/** What stands above the plans of a day: the calendar, a word on the day, and ways to add to it. */
export function PlanDayHead(head: PlanDayHeadProps) {
  useAppTheme();
  const { calendar, undecided, quickCards, onCreate, onAgenda, onPickQuickCards } = head;
  const { headerYM, shiftMonth } = calendar;
  // Both callbacks keep their identity for as long as shiftMonth does, so a render alone does not
  // hand MonthCalendar new ones.
  const previous = useCallback(() => shiftMonth(-1), [shiftMonth]);
  const next = useCallback(() => shiftMonth(1), [shiftMonth]);
  // Looks each key up in the catalogue and keeps the order of the keys. A key without a card
  // becomes an empty array, which flatMap flattens away: of three keys with the second unknown,
  // two cards remain. A key must not occur twice, because card.key is also the React key in the
  // row below.
  const cards = quickCards.flatMap((key) => PLAN_QUICK_CARD_CATALOG.find((card) => card.key === key) ?? []);
  return (
    <View style={styles.column}>
      {undecided > 0 ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={reminderChoiceBannerLabel(undecided)}
          onPress={head.onDecide}
          style={({ pressed }) => [styles.banner, pressed && styles.pressed]}
        >
          <Text style={styles.bannerText}>{reminderChoiceBannerLabel(undecided)}</Text>
        </Pressable>
      ) : null}
      <Card padding={spacing.sm}>
        <MonthCalendar
          year={headerYM.y}
          month={headerYM.m}
          mode={calendar.calendarMode}
          selectedKey={calendar.selectedKey}
          todayKey={calendar.todayKey}
          marks={calendar.marks}
          holidays={calendar.holidays}
          onSelectDay={calendar.selectDay}
          onPrevMonth={previous}
          onNextMonth={next}
          onPressTitle={head.onPickMonth}
          onToggleMode={calendar.toggleMode}
          onToday={calendar.goToday}
        />
      </Card>
      <DaySummary calendar={calendar} known={head.known} />
      <View style={styles.row}>
        <QuickAction label="计划" icon="checkbox-outline" onPress={() => onCreate('plan')} />
        <QuickAction label="日程" icon="calendar-outline" onPress={() => onAgenda()} />
        <QuickAction label="倒数日" icon="hourglass-outline" onPress={() => onCreate('countdown')} />
        <QuickAction label="纪念日" icon="heart-outline" onPress={() => onCreate('anniversary')} />
      </View>
      {cards.length > 0 ? (
        <View style={styles.row}>
          {cards.map((card) => (
            <QuickCard
              key={card.key}
              card={card}
              onPress={() => {
                // A create action carries its kind to onCreate; anything else opens the agenda.
                // Not every agenda action has a createKind, so the in test has to come before it
                // is read, and without one undefined is passed on, just as the plain agenda button
                // does.
                const { action } = card;
                if (action.kind === 'create') onCreate(action.createKind);
                else onAgenda('createKind' in action ? action.createKind : undefined);
              }}
              onChange={onPickQuickCards}
            />
          ))}
        </View>
      ) : (
        <TextLink label="选择快捷大卡" onPress={onPickQuickCards} />
      )}
    </View>
  );
}

/**
 * Puts the day into words. The date and the lunar line need only the calendar and are shown at
 * once, while the counts and petLine wait for known; petLine also needs the day to be today.
 */
function DaySummary({ calendar, known }: Pick<PlanDayHeadProps, 'calendar' | 'known'>) {
  useAppTheme();
  const { selectedKey, holidays, dayDeltaLabel, petLine } = calendar;
  const { todo, done, isToday } = calendar.daySummary;
  // Expects year, month and day parted by hyphens. The slice drops the year and Number takes off
  // leading zeros, so a key ending in -03-08 gives 3 and 8, shown as 3月8日.
  const [month, day] = selectedKey.split('-').slice(1).map(Number);
  const { full, jieQi, festival } = lunarOf(selectedKey);
  // Undefined on a day without an entry, which leaves the note out. An entry can also mark a
  // working day: isOffDay false gives 调休上班 in the warning colour instead of 放假.
  const holiday = holidays[selectedKey];
  return (
    <View style={styles.summary}>
      <View style={styles.dateLine}>
        <Text accessibilityRole="header" style={styles.date}>
          {`${month}月${day}日`}
          <Text style={[styles.delta, isToday && styles.bright]}>{` · ${dayDeltaLabel}`}</Text>
        </Text>
        {known ? (
          <Text style={styles.count}>
            {[todo > 0 ? `${todo} 项待完成` : '没有待完成', done > 0 && `${done} 项已完成`].filter(Boolean).join(' · ')}
          </Text>
        ) : null}
      </View>
      <Text style={styles.lunar}>
        {full}
        {[jieQi, festival].filter(Boolean).map((name) => (
          <Text key={name} style={styles.bright}>{` · ${name}`}</Text>
        ))}
        {holiday ? (
          <Text style={holiday.isOffDay ? styles.bright : styles.work}>
            {` · ${holiday.name}${holiday.isOffDay ? ' 放假' : ' 调休上班'}`}
          </Text>
        ) : null}
      </Text>
      {isToday && known ? (
        <Text numberOfLines={2} style={styles.pet}>
          {`珀珀：${petLine}`}
        </Text>
      ) : null}
    </View>
  );
}

function QuickAction({ label, icon, onPress }: { label: string; icon: IconName; onPress(): void }) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [styles.action, pressed && styles.pressed]}
    >
      <Icon name={icon} size={iconSize.md} color={colors.brand} />
      <Text numberOfLines={1} style={styles.actionText}>
        {label}
      </Text>
    </Pressable>
  );
}

/**
 * A press held for 350 ms calls onChange and not onPress as well, since Pressable drops the press
 * once a long press has fired. The label tells screen readers of the long press, as nothing on the
 * card shows it. The bubble and its icon take their colours from the card, not from the theme.
 */
function QuickCard({ card, onPress, onChange }: { card: PlanQuickCard; onPress(): void; onChange(): void }) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${card.title}，长按更换快捷卡`}
      delayLongPress={350}
      onPress={onPress}
      onLongPress={onChange}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <View style={[styles.bubble, { backgroundColor: card.tint }]}>
        <Icon name={card.icon} size={iconSize.md} color={card.color} />
      </View>
      <View style={styles.cardTexts}>
        <Text numberOfLines={1} style={styles.cardTitle}>
          {card.title}
        </Text>
        <Text numberOfLines={2} style={styles.cardSubtitle}>
          {card.subtitle}
        </Text>
      </View>
      <Icon name="chevron-forward" size={iconSize.xs} color={colors.faint} />
    </Pressable>
  );
}

/**
 * bright and work set nothing but a colour, because they are used on text nested in the date and
 * lunar lines, which takes its other font settings from the text around it.
 */
const styles = createThemedStyles((colors) => ({
  column: { gap: spacing.md },
  banner: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.sm,
    borderRadius: radius.md,
    backgroundColor: colors.warningTint,
  },
  bannerText: { fontSize: font.small, lineHeight: 19, fontWeight: font.w_medium, color: colors.inkSoft },
  summary: { gap: 3, paddingHorizontal: spacing.sm },
  dateLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', justifyContent: 'space-between' },
  date: { fontSize: font.h2, lineHeight: 25, fontWeight: font.w_bold, color: colors.ink },
  delta: { fontSize: font.h3, fontWeight: font.w_medium, color: colors.muted },
  count: { fontSize: font.small, color: colors.muted },
  lunar: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  bright: { color: colors.brand },
  work: { color: colors.warning },
  pet: { fontSize: font.small, lineHeight: 19, color: colors.inkSoft },
  row: { flexDirection: 'row', gap: spacing.sm },
  action: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    minHeight: 44,
    paddingHorizontal: 2,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  actionText: { flexShrink: 1, fontSize: font.small, fontWeight: font.w_medium, color: colors.ink },
  card: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: 58,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  bubble: { width: 34, height: 34, alignItems: 'center', justifyContent: 'center', borderRadius: radius.sm },
  cardTexts: { flex: 1, gap: 1 },
  cardTitle: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  cardSubtitle: { fontSize: font.tiny, color: colors.muted },
  pressed: { opacity: 0.6 },
}));
