/*
 * Draws the upper part of the schedule page: an introduction with a refresh button, cards for
 * creating something, the choice of range and book, and a row of figures. None of these components
 * keeps state of its own. The range and the figures work on the same Schedule object, so turning
 * the page or choosing a book through its setters also decides what the figures count. The other
 * two get plain values and report presses through callbacks.
 */
import { Pressable, Text, View } from 'react-native';
import {
  Card,
  Chip,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  OptionSelector,
  RoundButton,
  radius,
  spacing,
  type TabChoice,
  Tabs,
  useAppTheme,
} from '@/components/ui';
import type { ScheduleKind } from '@/contracts/schedule';
import { rangeTitle, type ScheduleView, scheduleStats } from '@/schedule/scheduleDays';
import { lookOf, tintOf } from './kinds';
import { ALL_BOOKS, type Schedule } from './useSchedule';

/**
 * The values are the ScheduleView members that setView receives and rangeTitle reads; the labels
 * are for display alone.
 */
const VIEWS: readonly TabChoice<ScheduleView>[] = [
  { value: 'today', label: '今日' },
  { value: 'week', label: '周视图' },
  { value: 'month', label: '月历' },
];

/** What the schedule is for, and that it stays private. */
export function ScheduleHero({ busy, onRefresh }: { busy: boolean; onRefresh(): void }) {
  // While busy, the button's label changes as well, so the running update is told in words and not
  // just by its look.
  const { colors } = useAppTheme();
  return (
    <Card tone="flat" padding={spacing.md} style={styles.hero}>
      <Icon name="calendar" size={iconSize.xl} color={colors.brand} />
      <View style={styles.fill}>
        <Text style={styles.heroTitle}>课程、值班和生活安排，一张表看清</Text>
        <Text style={styles.quiet}>排班默认仅自己可见，不进入公共池，也不会用于离线对话训练。</Text>
      </View>
      <RoundButton label={busy ? '正在更新' : '刷新日程'} icon="refresh-outline" busy={busy} onPress={onRefresh} />
    </Card>
  );
}

/**
 * One card is drawn per entry, in this order, with kind as its key, so a kind may appear here only
 * once. Icon and colour are not repeated here but come from lookOf.
 */
const OFFERS: readonly { kind: ScheduleKind; title: string; detail: string }[] = [
  { kind: 'course', title: '课程表', detail: '单双周 · 课前提醒' },
  { kind: 'shift', title: '排班表', detail: '白夜班 · 跨天' },
  { kind: 'custom', title: '生活日程', detail: '复诊 · 聚会' },
];

type QuickCreateProps = {
  /**
   * Changes only the hint under the heading; the same cards are offered either way.
   */
  hasAny: boolean;
  /**
   * Blocks the three creation cards but not the row for files, which can still be pressed.
   */
  disabled: boolean;
  onCreate(kind: ScheduleKind): void;
  onOpenFiles(): void;
};

export function QuickCreate({ hasAny, disabled, onCreate, onOpenFiles }: QuickCreateProps) {
  const { colors } = useAppTheme();
  return (
    <Card tone="solid" padding={spacing.md}>
      <Text accessibilityRole="header" style={styles.cardTitle}>
        快速新建
      </Text>
      <Text style={styles.quiet}>
        {hasAny ? '课程、排班和生活事项都可以从这里直接添加。' : '先选一种安排开始，保存后会出现在下方日历。'}
      </Text>
      <View style={styles.offers}>
        {OFFERS.map(({ kind, title, detail }) => {
          // The same colour is used twice: in full for the icon and through tintOf for the
          // background, so a card keeps matching its kind when lookOf changes.
          const { icon, color } = lookOf(kind);
          return (
            <Pressable
              key={kind}
              accessibilityRole="button"
              accessibilityLabel={`新建${title}，${detail}`}
              accessibilityState={{ disabled }}
              disabled={disabled}
              onPress={() => onCreate(kind)}
              style={({ pressed }) => [
                styles.offer,
                { backgroundColor: tintOf(color) },
                disabled && styles.disabled,
                pressed && styles.pressed,
              ]}
            >
              <View style={styles.offerHead}>
                <Icon name={icon} size={iconSize.md} color={color} />
                <Text style={styles.offerTitle}>{title}</Text>
              </View>
              <Text style={styles.offerDetail}>{detail}</Text>
            </Pressable>
          );
        })}
      </View>
      <Pressable
        accessibilityRole="button"
        onPress={onOpenFiles}
        style={({ pressed }) => [styles.files, pressed && styles.pressed]}
      >
        <Icon name="swap-vertical-outline" size={iconSize.sm} color={colors.brand} />
        <Text style={styles.filesText}>已有课表或排班？导入 .ics，或用截图生成待确认预览</Text>
        <Icon name="chevron-forward" size={iconSize.sm} color={colors.faint} />
      </Pressable>
    </Card>
  );
}

/** Which time and which book the page shows. */
export function ScheduleRange({ schedule, onManage }: { schedule: Schedule; onManage(): void }) {
  useAppTheme();
  // View, cursor and filter are all read from the schedule and changed through it, so this card
  // cannot disagree with the rest of the page. The arrows pass -1 or 1 to turn, and pressing the
  // title calls show with the present moment. The title is a polite live region, so a screen
  // reader can announce the new range after a turn, although the focus is still on the arrow.
  const { view, setView, cursor, books, bookFilter, setBookFilter } = schedule;
  return (
    <Card tone="solid" padding={spacing.md} style={styles.range}>
      <Tabs choices={VIEWS} chosen={view} onChoose={setView} />
      <View style={styles.turns}>
        <RoundButton label="往前" icon="chevron-back" onPress={() => schedule.turn(-1)} />
        <Pressable
          accessibilityRole="button"
          onPress={() => schedule.show(Date.now())}
          style={({ pressed }) => [styles.rangeText, pressed && styles.pressed]}
        >
          <Text accessibilityLiveRegion="polite" style={styles.rangeTitle}>
            {rangeTitle(view, cursor)}
          </Text>
          <Text style={styles.rangeHint}>点这里回到今天</Text>
        </Pressable>
        <RoundButton label="往后" icon="chevron-forward" onPress={() => schedule.turn(1)} />
      </View>
      <View style={styles.books}>
        <View style={styles.fill}>
          <OptionSelector
            label="日程本"
            options={[
              { key: ALL_BOOKS, label: '全部日程本' },
              ...books.map(({ id, name }) => ({ key: id, label: name })),
            ]}
            selected={bookFilter}
            onSelect={({ key }) => setBookFilter(key)}
          />
        </View>
        <Chip label="管理" accessibilityLabel="管理日程本" onPress={onManage} />
      </View>
    </Card>
  );
}

export function ScheduleFigures({ schedule }: { schedule: Schedule }) {
  useAppTheme();
  const { books, bookFilter, occurrences } = schedule;
  // A chosen book narrows the figures to those for its kind. When no book has the filter's id,
  // kind is undefined and scheduleStats is called without one.
  const kind = books.find(({ id }) => id === bookFilter)?.kind;
  // Missing occurrences are not the same as none. While they are missing, an empty list still
  // yields the labels, so the row keeps its shape, and a dash stands in for each number. A loaded
  // but empty list shows the numbers worked out for it.
  return (
    <View style={styles.figures}>
      {scheduleStats(occurrences ?? [], kind).map(({ label, value }) => (
        <View key={label} style={styles.figure}>
          <Text style={styles.value}>{occurrences ? value : '–'}</Text>
          <Text style={styles.quiet}>{label}</Text>
        </View>
      ))}
    </View>
  );
}

/**
 * The negative bottom margin of files lets that row reach into the card's padding, so it can keep
 * a press height of 44 without making the card look bottom-heavy. The offers share their row
 * equally through flex: 1, and minWidth: 0 lets them become narrower than their text.
 */
const styles = createThemedStyles((colors) => ({
  fill: { flex: 1 },
  hero: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  heroTitle: { fontSize: font.small, lineHeight: 20, fontWeight: font.w_semibold, color: colors.ink },
  quiet: { fontSize: font.tiny, lineHeight: 17, color: colors.muted },
  pressed: { opacity: 0.6 },
  disabled: { opacity: 0.45 },
  cardTitle: { fontSize: font.h3, lineHeight: 22, fontWeight: font.w_semibold, color: colors.ink },
  offers: { flexDirection: 'row', gap: 6, marginTop: spacing.sm },
  offer: { flex: 1, minWidth: 0, gap: 2, paddingVertical: spacing.sm, paddingHorizontal: 6, borderRadius: radius.md },
  offerHead: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  offerTitle: { flexShrink: 1, fontSize: font.small, lineHeight: 20, fontWeight: font.w_semibold, color: colors.ink },
  offerDetail: { fontSize: 11, lineHeight: 16, color: colors.inkSoft },
  files: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: 44, marginBottom: -spacing.sm },
  filesText: { flex: 1, fontSize: font.tiny, lineHeight: 17, color: colors.brandDark },
  range: { gap: spacing.xs },
  turns: { flexDirection: 'row', alignItems: 'center' },
  rangeText: { flex: 1, alignItems: 'center', justifyContent: 'center', minHeight: 48 },
  rangeTitle: {
    fontSize: font.h3,
    lineHeight: 22,
    fontWeight: font.w_semibold,
    textAlign: 'center',
    color: colors.ink,
  },
  rangeHint: { fontSize: font.tiny, lineHeight: 16, color: colors.muted },
  books: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingTop: spacing.xs,
    borderTopWidth: 1,
    borderTopColor: colors.line,
  },
  figures: { flexDirection: 'row', paddingVertical: spacing.xs },
  figure: { flex: 1, alignItems: 'center' },
  value: {
    fontSize: font.h1,
    lineHeight: 28,
    fontWeight: font.w_bold,
    fontVariant: ['tabular-nums'],
    color: colors.brandDark,
  },
}));
