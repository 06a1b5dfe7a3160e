/*
 * Shows one occurrence in a modal card: its facts on top and a grid of actions below. The outer
 * component keeps the last occurrence for drawing, and the inner one builds the list of actions
 * from the occurrence's state and kind. Restoring, cancelling, planning and removing are left to
 * useOccurrenceActions, editing goes to the parent through onEdit, and the study links close the
 * card and navigate away.
 */
import { useNavigation } from '@react-navigation/native';
import { Pressable, Text, View } from 'react-native';
import {
  type AppDialogApi,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  radius,
  ScrollableModalCard,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { ScheduleOccurrence } from '@/contracts/schedule';
import { localDayKey, timeLabel } from '@/core/days';
import { useLast } from '@/core/react';
import { dateLabel } from '@/schedule/scheduleDays';
import { lookOf, tintOf } from './kinds';
import { useOccurrenceActions } from './useOccurrenceActions';
import type { Schedule } from './useSchedule';

type OccurrenceDetailProps = {
  /**
   * Null means closed. The card then keeps drawing the last occurrence with visible set to false.
   */
  occurrence: ScheduleOccurrence | null;
  schedule: Schedule;
  dialog: AppDialogApi;
  /**
   * once is true for a change to this time alone ('临时改期') and false for the whole event ('编辑整项').
   */
  onEdit(occurrence: ScheduleOccurrence, once: boolean): void;
  onClose(): void;
};

/** One time of an arrangement, and everything that can be done with it. */
export function OccurrenceDetail({ occurrence, ...rest }: OccurrenceDetailProps) {
  const { last } = useLast(occurrence);
  return last ? <Detail visible={occurrence !== null} occurrence={last} {...rest} /> : null;
}

/**
 * The label also serves as the React key of the button, so labels must be distinct within one list
 * of actions.
 */
type Action = { label: string; icon: IconName; onPress(): void; danger?: boolean };

function Detail({
  visible,
  occurrence,
  schedule,
  dialog,
  onEdit,
  onClose,
}: OccurrenceDetailProps & { visible: boolean; occurrence: ScheduleOccurrence }) {
  useAppTheme();
  const navigation = useNavigation();
  const acts = useOccurrenceActions({ occurrence, schedule, dialog, onClose });
  const { kind, title, bookName, color, isCancelled, exceptionId } = occurrence;
  const { icon } = lookOf(kind);

  // The card is told to close before the navigation starts, so that it does not stay open over the
  // next screen. The cast to never takes the route and its params out of type checking: a changed
  // route name or param must be updated here by hand, as the compiler will not point to it.
  function leaveFor(route: string, params: object) {
    onClose();
    navigation.navigate(...([route, params] as never));
  }

  // The note's id has to be awaited before leaving. Without an id nothing more happens here: the
  // card is not closed and no navigation takes place.
  async function openLinkedNotes() {
    const noteId = await acts.linkedNote();
    if (noteId) leaveFor('澄屿笔记编辑', { noteId });
  }

  // One action with two wordings: a cancelled time is brought back, while a moved one returns to
  // its original arrangement. Both call the same restore.
  const undo: Action = {
    label: isCancelled ? '恢复本次' : '恢复原安排',
    icon: 'refresh-outline',
    onPress: acts.restore,
  };
  // These actions make sense only for a time that still takes place, so the whole list is left out
  // below when the occurrence is cancelled.
  const ofThisTime: Action[] = [
    { label: '临时改期', icon: 'swap-horizontal-outline', onPress: () => onEdit(occurrence, true) },
    { label: '取消本次', icon: 'calendar-clear-outline', onPress: acts.cancelOnce },
    { label: '转为计划', icon: 'checkbox-outline', onPress: () => void acts.makePlan() },
  ];
  // The hook may give no such function, and then the button is absent rather than disabled.
  if (acts.addToSystemCalendar) {
    ofThisTime.push({ label: '系统日历', icon: 'calendar-outline', onPress: acts.addToSystemCalendar });
  }
  // Courses get three study links, which use the course title as subject or as prefilled input.
  // They are pushed before actions is put together, because the spread there copies the list as it
  // stands at that moment.
  if (kind === 'course') {
    const topic = { prefillInput: title, sourceType: 'schedule' };
    ofThisTime.push(
      { label: '课程书页', icon: 'book-outline', onPress: () => void openLinkedNotes() },
      { label: '专注预习', icon: 'timer-outline', onPress: () => leaveFor('专注陪学', { subject: title }) },
      { label: '知识树', icon: 'git-network-outline', onPress: () => leaveFor('知识树', topic) },
    );
  }
  // The order here is the order on screen, with undo first and removal last. A cancelled time with
  // an exceptionId gets three buttons: undo, edit and remove. An unchanged course with the
  // calendar action gets nine: edit, the three basic ones, the calendar, three study links and
  // remove.
  const actions: Action[] = [
    ...(exceptionId ? [undo] : []),
    { label: '编辑整项', icon: 'create-outline', onPress: () => onEdit(occurrence, false) },
    ...(isCancelled ? [] : ofThisTime),
    { label: '删除整项', icon: 'trash-outline', onPress: acts.remove, danger: true },
  ];

  return (
    <ScrollableModalCard
      visible={visible}
      title={title}
      subtitle={bookName}
      titleStyle={isCancelled && styles.struck}
      icon={
        <View style={[styles.icon, { backgroundColor: tintOf(color) }]}>
          <Icon name={icon} size={iconSize.lg} color={color} />
        </View>
      }
      onClose={onClose}
    >
      <Facts occurrence={occurrence} />
      <View style={styles.actions}>
        {actions.map((action) => (
          <ActionButton key={action.label} {...action} />
        ))}
      </View>
    </ScrollableModalCard>
  );
}

function Facts({ occurrence }: { occurrence: ScheduleOccurrence }) {
  useAppTheme();
  const { startAt, endAt, location, teacher, department, position, note, isCancelled } = occurrence;
  // Compares local calendar days, not durations: 20:00 to 08:00 is marked '（跨天）', while 08:00 to
  // 17:00 on one day is not.
  const overnight = localDayKey(startAt) !== localDayKey(endAt) ? '（跨天）' : '';
  // Keys are the row names, and their order here is the order shown. Rows with an empty value are
  // skipped. Filtering before the join avoids a stray dot: a department without a position shows
  // alone, and with neither the result is an empty string, so the row disappears.
  const facts = {
    时间: `${dateLabel(startAt)} ${timeLabel(startAt)}–${timeLabel(endAt)}${overnight}`,
    地点: location,
    教师: teacher,
    工作: [department, position].filter(Boolean).join(' · '),
    备注: note,
  };
  return (
    <View style={[styles.facts, isCancelled && styles.cancelled]}>
      {isCancelled ? <Text style={styles.fact}>这次安排已取消。需要时可以恢复，不影响其他重复安排。</Text> : null}
      {Object.entries(facts).map(([name, value]) =>
        value ? (
          <Text key={name} selectable style={styles.fact}>
            <Text style={styles.name}>{name}</Text>
            {`\u3000${value}`}
          </Text>
        ) : null,
      )}
    </View>
  );
}

function ActionButton({ label, icon, onPress, danger }: Action) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.action, danger && styles.danger, pressed && styles.pressed]}
    >
      <Icon name={icon} size={iconSize.md} color={danger ? colors.dangerText : colors.brand} />
      <Text style={[styles.actionText, danger && styles.dangerText]}>{label}</Text>
    </Pressable>
  );
}

/**
 * With a basis of 45% at most two actions fit in a row, since three would need 135%. They grow to
 * fill it, so a single one left over at the end takes the full width.
 */
const styles = createThemedStyles((colors) => ({
  icon: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center', borderRadius: radius.pill },
  struck: { textDecorationLine: 'line-through', color: colors.muted },
  facts: {
    gap: 6,
    marginTop: spacing.sm,
    padding: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.cardTint,
  },
  cancelled: { backgroundColor: colors.warningTint },
  fact: { fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
  name: { fontWeight: font.w_semibold, color: colors.ink },
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm, marginTop: spacing.md },
  action: {
    flexGrow: 1,
    flexBasis: '45%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: 48,
    paddingHorizontal: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
  },
  danger: { borderColor: colors.dangerTint },
  actionText: { flexShrink: 1, fontSize: font.body, fontWeight: font.w_medium, color: colors.ink },
  dangerText: { color: colors.dangerText },
  pressed: { opacity: 0.6 },
}));
