/*
 * Renders three bottom sheets for plans: a picker for year and month, a checklist of shortcut
 * cards, and the list of plans still waiting for a way to be reminded. Each is controlled from
 * outside: the caller passes visibility and data and gets choices back through callbacks. No sheet
 * closes itself or remembers anything after a choice, so the caller has to pass new props for a
 * change to show. They share one themed style sheet, whose `row` and `texts` serve both lists.
 */
import { Pressable, Text, View } from 'react-native';
import {
  AppBottomSheet,
  Button,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { Task } from '@/contracts/task';
import { deriveCategory } from '@/tasks/categories';
import { formatDueFull } from '@/tasks/dueTime';
import { PLAN_QUICK_CARD_CATALOG, type PlanQuickCardKey } from '@/tasks/quickCards';
import { taskTitle } from '@/tasks/taskText';
import type { CalendarCursor } from './useTaskCalendarModel';

type YearMonthSheetProps = {
  visible: boolean;
  /**
   * Its year is the one displayed above the months. The arrows move it through `onYear`, which
   * doesn't choose a month yet.
   */
  cursor: CalendarCursor;
  /** The month that the calendar shows. */
  shown: CalendarCursor;
  /**
   * Gets a whole cursor in which just the year differs, so its month survives the leafing.
   */
  onYear(cursor: CalendarCursor): void;
  /**
   * `month` counts from 0, as in JavaScript dates: a tap on 3月 gives 2.
   */
  onChoose(year: number, month: number): void;
  onClose(): void;
};

/** The quick way to another month. */
export function YearMonthSheet({ visible, cursor, shown, onYear, onChoose, onClose }: YearMonthSheetProps) {
  const { colors } = useAppTheme();
  // Builds both arrows, which differ in the sign of `by`: with `cursor.y` at 2026, -1 asks for
  // 2025 and 1 for 2027. The label is needed because the button holds nothing but an icon, which a
  // screen reader can't name.
  const arrow = (label: string, icon: 'chevron-back' | 'chevron-forward', by: number) => (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={() => onYear({ ...cursor, y: cursor.y + by })}
      style={({ pressed }) => [styles.arrow, pressed && styles.pressed]}
    >
      <Icon name={icon} size={iconSize.lg} color={colors.brandDark} />
    </Pressable>
  );
  // The year between the arrows is a polite live region, so a screen reader speaks the new year
  // while its focus stays on the arrow that was pressed.
  return (
    <AppBottomSheet visible={visible} title="选择年月" maxHeight="82%" onClose={onClose}>
      <View style={styles.years}>
        {arrow('上一年', 'chevron-back', -1)}
        <Text accessibilityLiveRegion="polite" style={styles.year}>{`${cursor.y} 年`}</Text>
        {arrow('下一年', 'chevron-forward', 1)}
      </View>
      <View style={styles.months}>
        {Array.from({ length: 12 }, (_, month) => {
          const selected = month === shown.m;
          return (
            <Pressable
              key={String(month)}
              accessibilityRole="button"
              accessibilityState={{ selected }}
              aria-pressed={selected}
              onPress={() => onChoose(cursor.y, month)}
              style={({ pressed }) => [styles.month, selected && styles.shown, pressed && styles.pressed]}
            >
              <Text style={[styles.monthText, selected && styles.shownText]}>{`${month + 1}月`}</Text>
            </Pressable>
          );
        })}
      </View>
    </AppBottomSheet>
  );
}

type QuickCardSheetProps = {
  visible: boolean;
  /**
   * Only membership counts here; the order of the keys plays no part in the drawing, where the
   * cards follow the catalogue.
   */
  chosen: readonly PlanQuickCardKey[];
  /**
   * Called for ticking and unticking alike, so the handler must work out which of the two it is.
   * The limit of two cards that the subtitle promises isn't counted in this sheet: a third tap is
   * reported like the others, and replacing the oldest card is up to the handler.
   */
  onToggle(key: PlanQuickCardKey): void;
  onClose(): void;
};

/** Which large shortcuts stand below the calendar. */
export function QuickCardSheet({ visible, chosen, onToggle, onClose }: QuickCardSheetProps) {
  const { colors } = useAppTheme();
  return (
    <AppBottomSheet
      visible={visible}
      title="选择快捷大卡"
      subtitle="最多两张；选第三张时会替换最早选的那张。全部取消也可以，功能都还在「日程」页里。"
      maxHeight="82%"
      contentStyle={styles.list}
      onClose={onClose}
    >
      {PLAN_QUICK_CARD_CATALOG.map(({ key, title, subtitle, icon, color, tint }) => {
        // One flag drives the label, the accessibility states and the icon, so that what is spoken
        // agrees with what is seen. The label names what a tap will do (取消 or 选择), while the state
        // tells how the card stands now.
        const checked = chosen.some((one) => one === key);
        return (
          <Pressable
            key={key}
            accessibilityRole="checkbox"
            accessibilityLabel={`${checked ? '取消' : '选择'}${title}`}
            accessibilityState={{ checked }}
            aria-checked={checked}
            onPress={() => onToggle(key)}
            style={({ pressed }) => [styles.row, pressed && styles.pressed]}
          >
            <View style={[styles.bubble, { backgroundColor: tint }]}>
              <Icon name={icon} size={iconSize.lg} color={color} />
            </View>
            <View style={styles.texts}>
              <Text style={styles.title}>{title}</Text>
              <Text style={styles.subtitle}>{subtitle}</Text>
            </View>
            <Icon
              name={checked ? 'checkmark-circle' : 'ellipse-outline'}
              size={iconSize.xl}
              color={checked ? colors.brand : colors.faint}
            />
          </Pressable>
        );
      })}
    </AppBottomSheet>
  );
}

type ReminderChoiceSheetProps = {
  visible: boolean;
  /**
   * The caller does the selecting: every task passed in gets a row and counts in the title,
   * whatever its reminder is.
   */
  pending: readonly Task[];
  /**
   * Gets the whole task. Its row stays until the caller passes a `pending` without it.
   */
  onChoose(task: Task): void;
  /**
   * The footer button ends here as well as the sheet's own closing, so a user may leave while
   * plans are still undecided.
   */
  onClose(): void;
};

/** The plans that nobody has said yet how to remind of, one by one. */
export function ReminderChoiceSheet({ visible, pending, onChoose, onClose }: ReminderChoiceSheetProps) {
  const { colors } = useAppTheme();
  // Title, explanation and button depend on this together. With 3 pending plans the title counts
  // them and the closing button is secondary; at 0 the texts say that nothing is left to do, and
  // the same button becomes primary.
  const count = pending.length;
  return (
    <AppBottomSheet
      visible={visible}
      title={count > 0 ? `还有 ${count} 条计划没选提醒方式` : '全部计划都已选好提醒方式'}
      maxHeight="82%"
      spoken={{ backdrop: '关闭' }}
      contentStyle={styles.list}
      onClose={onClose}
      footer={<Button full label="知道了" variant={count > 0 ? 'secondary' : 'primary'} onPress={onClose} />}
    >
      <Text style={styles.explained}>
        澄屿已经停止用自己的强响铃。计划数据完整保留，但不会擅自写进你的系统闹钟或日历。
      </Text>
      <Text style={styles.explained}>
        {count > 0
          ? '点下面任意一条即可选择：交给系统日历、使用澄屿普通通知，或只保存在澄屿里。节日、节气、纪念日这类日程是澄屿自动生成的，不需要你选，也不会出现在这里。'
          : '没有需要你处理的计划了。'}
      </Text>
      {pending.map((task) => (
        <Pressable
          key={task.id}
          accessibilityRole="button"
          onPress={() => onChoose(task)}
          style={({ pressed }) => [styles.row, pressed && styles.pressed]}
        >
          <View style={styles.texts}>
            <Text numberOfLines={2} style={styles.title}>
              {taskTitle(task, deriveCategory(task))}
            </Text>
            <Text style={styles.subtitle}>{formatDueFull(task.dueAt)}</Text>
          </View>
          <Icon name="chevron-forward" size={iconSize.md} color={colors.faint} />
        </Pressable>
      ))}
    </AppBottomSheet>
  );
}

/**
 * Twelve months at a width of 25% wrap into three rows of four. That leaves no width for a gap
 * between columns: it would push the fourth month of each row onto the next, so `months` sets just
 * `rowGap`.
 */
const styles = createThemedStyles((colors) => ({
  years: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  arrow: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  year: { fontSize: font.h2, fontVariant: ['tabular-nums'], fontWeight: font.w_bold, color: colors.ink },
  months: { flexDirection: 'row', flexWrap: 'wrap', rowGap: spacing.sm },
  month: { width: '25%', height: 48, alignItems: 'center', justifyContent: 'center', borderRadius: radius.md },
  shown: { backgroundColor: colors.brand },
  monthText: { fontSize: font.h3, color: colors.ink },
  shownText: { fontWeight: font.w_semibold, color: colors.onBrand },
  list: { gap: spacing.sm },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 60,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  bubble: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center', borderRadius: radius.sm },
  texts: { flex: 1, gap: 2 },
  title: { fontSize: font.body, lineHeight: 20, fontWeight: font.w_medium, color: colors.ink },
  subtitle: { fontSize: font.small, lineHeight: 18, color: colors.muted },
  explained: { fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
  pressed: { opacity: 0.6 },
}));
