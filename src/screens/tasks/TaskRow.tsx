/*
 * Draws one task as a row with a time column, a title with details, a tick box and a button for
 * more actions. Colours, time text and detail line are worked out from the task on each draw, and
 * the row keeps no state of its own. Taps go out through callbacks that receive the task. Whether
 * a tick is still under way is read from a shared store, so the box can look ticked before the
 * task itself says it is done.
 */
import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { createThemedStyles, font, Icon, type IconName, iconSize, radius, spacing, useAppTheme } from '@/components/ui';
import type { Task } from '@/contracts/task';
import type { KeyedLocks } from '@/core/overlap';
import { useStore } from '@/core/signals';
import { CAT_META, type TaskCategory } from '@/tasks/categories';
import { formatTimeOnly, repeatLabel } from '@/tasks/dueTime';
import { isAnniversary, isCountdown } from '@/tasks/task';
import { taskSubtitle, taskTitle } from '@/tasks/taskText';

type TaskRowProps = {
  task: Task;
  /**
   * Passed in rather than derived here; it picks the look, the title and the subtitle.
   */
  cat: TaskCategory;
  overdue: boolean;
  /**
   * The callbacks take the task, so one function can serve a whole list. The row is memoised, and
   * a new function on each parent draw would make it redraw anyway.
   */
  onPress(task: Task): void;
  /** Only for what people may tick off themselves. */
  onToggle?(task: Task): void;
  /** The tasks whose tick is on its way to the server. */
  ticking: KeyedLocks;
  onMore(task: Task): void;
  /**
   * For lists that mix days; the month and day then stand above the time.
   */
  showDate?: boolean;
};

/**
 * Tint fills the row, accent colours the left edge, the icon and the detail line.
 */
type Look = { icon: IconName; accent: string; tint: string };

/**
 * The countdown test comes first and wins if both tests hold. Other tasks take the look of their
 * category.
 */
function lookOf(task: Task, cat: TaskCategory): Look {
  if (isCountdown(task)) return { icon: 'hourglass-outline', accent: '#537fb0', tint: '#eef5fc' };
  if (isAnniversary(task)) return { icon: 'heart-outline', accent: '#b96383', tint: '#fdf0f5' };
  return CAT_META[cat];
}

/**
 * A delivery that is missing here, such as 'none', simply adds nothing to the detail line.
 */
const DELIVERY_LABELS: Partial<Record<string, string>> = {
  system_alarm: '系统日历·旧计划兼容',
  system_calendar: '系统日历',
  needs_choice: '待选提醒方式',
};

/**
 * The line break goes with the two lines the time column allows. For the ninth of March with
 * showDate the text is '3/9', a break, then the time.
 */
function dueText(dueAt: number | undefined, showDate: boolean): string {
  // Zero counts as no time, just like undefined, and the row's styles use the same test.
  if (!dueAt) return '全天';
  const date = new Date(dueAt);
  // getMonth counts from zero, hence the added one.
  return `${showDate ? `${date.getMonth() + 1}/${date.getDate()}\n` : ''}${formatTimeOnly(dueAt)}`;
}

/** One plan in a list. */
export const TaskRow = memo(function TaskRow(row: TaskRowProps) {
  const { colors } = useAppTheme();
  const { task, cat, overdue, onPress, onToggle, ticking, onMore, showDate = false } = row;
  const { done, important, dueAt } = task;
  // Looks up this row's id alone. While busy, the box is filled and dimmed, but its label and
  // checked state still follow done. It also stays pressable, so a second tick has to be held off
  // by whoever passes onToggle.
  const busy = useStore(ticking, (tasks) => tasks.has(task.id));
  const { icon, accent, tint } = lookOf(task, cat);
  // A finished task loses its star and gold colour, so the starred and done backgrounds never
  // compete. The edge follows the same order: done, then starred, then accent.
  const starred = important && !done;
  // Any part may be empty and is filtered out before joining, so a subtitle and a calendar label
  // with no repeat between them give one separator, not two.
  const about = [taskSubtitle(task, cat), repeatLabel(task.repeat), DELIVERY_LABELS[task.reminderDelivery ?? '']];
  return (
    <View style={[styles.row, { backgroundColor: tint }, starred && styles.starred, done && styles.done]}>
      <View style={[styles.edge, { backgroundColor: done ? colors.line : starred ? colors.gold : accent }]} />
      <Pressable
        accessibilityRole="button"
        onPress={() => onPress(task)}
        style={({ pressed }) => [styles.main, pressed && styles.pressed]}
      >
        <Text numberOfLines={2} style={[styles.time, !dueAt && styles.allDay, overdue && styles.late]}>
          {dueText(dueAt, showDate)}
        </Text>
        <View style={styles.texts}>
          <View style={styles.titleLine}>
            <Icon name={icon} size={iconSize.sm} color={done ? colors.faint : accent} style={styles.icon} />
            <Text numberOfLines={2} style={[styles.title, done && styles.doneTitle]}>
              {taskTitle(task, cat)}
            </Text>
            {starred ? <Icon name="star" size={iconSize.xs} color={colors.gold} label="重要" /> : null}
          </View>
          <View style={styles.metaLine}>
            {overdue ? <Text style={styles.badge}>已过期</Text> : null}
            <Text numberOfLines={1} style={[styles.meta, { color: done ? colors.faint : accent }]}>
              {about.filter(Boolean).join(' · ')}
            </Text>
          </View>
        </View>
      </Pressable>
      {onToggle ? (
        <Pressable
          accessibilityRole="checkbox"
          accessibilityLabel={done ? '标记未完成' : '标记完成'}
          accessibilityState={{ checked: done }}
          aria-checked={done}
          hitSlop={8}
          onPress={() => onToggle(task)}
          style={({ pressed }) => [styles.check, (done || busy) && styles.checked, (pressed || busy) && styles.pressed]}
        >
          {done || busy ? <Icon name="checkmark" size={iconSize.sm} color={colors.onBrand} /> : null}
        </Pressable>
      ) : (
        <View style={styles.noCheck} />
      )}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="更多操作"
        hitSlop={8}
        onPress={() => onMore(task)}
        style={({ pressed }) => [styles.more, pressed && styles.pressed]}
      >
        <Icon name="ellipsis-horizontal" size={iconSize.md} color={colors.muted} />
      </Pressable>
    </View>
  );
});

/**
 * Shared by the tick box and the blank space that replaces it, so the last button lines up in rows
 * with and without a box.
 */
const CHECK = 26;

/**
 * The time column has a fixed width of 52 and digits of equal width, which keeps titles aligned
 * from row to row.
 */
const styles = createThemedStyles((colors) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 64,
    paddingRight: spacing.sm,
    borderRadius: radius.md,
  },
  edge: { alignSelf: 'stretch', width: 3, marginVertical: spacing.md, borderRadius: 2 },
  starred: { backgroundColor: colors.goldTint },
  done: { backgroundColor: colors.cardTint },
  main: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: spacing.sm, paddingVertical: spacing.md },
  time: {
    width: 52,
    fontSize: font.small,
    lineHeight: 18,
    fontVariant: ['tabular-nums'],
    fontWeight: font.w_semibold,
    textAlign: 'center',
    color: colors.inkSoft,
  },
  allDay: { fontSize: font.tiny, fontWeight: font.w_regular, color: colors.faint },
  late: { color: colors.warning },
  texts: { flex: 1, gap: 3 },
  titleLine: { flexDirection: 'row', alignItems: 'flex-start', gap: 6 },
  icon: { marginTop: 2 },
  // A word as long as a link would keep a browser from making the title any narrower.
  title: { flexShrink: 1, minWidth: 0, fontSize: 15, lineHeight: 21, fontWeight: font.w_medium, color: colors.ink },
  doneTitle: { color: colors.faint, textDecorationLine: 'line-through' },
  metaLine: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  meta: { flexShrink: 1, fontSize: font.tiny, lineHeight: 16 },
  badge: {
    flexShrink: 0,
    paddingHorizontal: 6,
    borderRadius: 6,
    overflow: 'hidden',
    fontSize: 10.5,
    lineHeight: 16,
    fontWeight: font.w_semibold,
    color: colors.warning,
    backgroundColor: colors.warningTint,
  },
  check: {
    width: CHECK,
    height: CHECK,
    alignItems: 'center',
    justifyContent: 'center',
    marginHorizontal: spacing.sm,
    borderWidth: 1.5,
    borderColor: colors.faint,
    borderRadius: radius.pill,
    backgroundColor: colors.surface,
  },
  checked: { borderColor: colors.brand, backgroundColor: colors.brand },
  noCheck: { width: CHECK, marginHorizontal: spacing.sm },
  more: { width: 32, height: 40, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.6 },
}));
