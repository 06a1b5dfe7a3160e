/*
 * A bottom sheet that lists the schedule's books, archives them and creates new ones. Both changes
 * go through the schedule's shared `change`, which takes the request together with the texts for a
 * failure, and its result decides whether anything here is updated. The books themselves aren't
 * held here but come from the schedule.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { api } from '@/api';
import {
  AppBottomSheet,
  type AppDialogApi,
  Button,
  ChipRow,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  RowGroup,
  spacing,
  TextField,
  useAppTheme,
} from '@/components/ui';
import type { ScheduleBook, ScheduleKind } from '@/contracts/schedule';
import { localDayKey, shiftDayKey } from '@/core/days';
import { useFields } from '@/core/react';
import { KINDS, lookOf } from './kinds';
import { ALL_BOOKS, type Schedule, SEMESTER_DAYS, useRequestNames } from './useSchedule';

type BookManagerProps = { visible: boolean; schedule: Schedule; dialog: AppDialogApi; onClose(): void };

/** The books of the schedule: one for each semester, ward or whatever else belongs together. */
export function BookManager({ visible, schedule, dialog, onClose }: BookManagerProps) {
  useAppTheme();
  const { books, bookFilter, setBookFilter, change } = schedule;

  // Runs only after the dialog's confirmation. Its failure text says that the book is still in
  // place, so nothing local may change before the result is known.
  async function archive({ id, name }: ScheduleBook) {
    const archived = await change((token) => api.updateScheduleBook(token, id, { archived: true }), {
      title: '没有归档',
      fallback: `“${name}”还在原处，请稍后再试。`,
    });
    // If the schedule was narrowed to this very book, it goes back to all books; otherwise it
    // would stay filtered by one that has just been put away. Any other filter is left alone.
    if (archived && bookFilter === id) setBookFilter(ALL_BOOKS);
  }
  // The dialog doesn't return an answer here; the archive action itself starts the request, and
  // cancelling does nothing.
  const askToArchive = (book: ScheduleBook) =>
    dialog.showDialog({
      title: '归档日程本？',
      message: '归档后不再出现在新建选项中，已有记录不会删除。',
      tone: 'warning',
      actions: [
        { label: '取消', cancel: true },
        { label: '归档', onPress: () => void archive(book) },
      ],
    });

  // `last` is worked out from the position, so that the final row draws no line below it: with 3
  // books that is the one at 2.
  return (
    <AppBottomSheet visible={visible} title="管理日程本" maxHeight="78%" onClose={onClose} contentStyle={styles.body}>
      <RowGroup>
        {books.map((book, at) => (
          <BookRow key={book.id} book={book} last={at === books.length - 1} onArchive={() => askToArchive(book)} />
        ))}
      </RowGroup>
      <NewBook schedule={schedule} />
      <Text style={styles.quiet}>排班、课程和生活日程始终仅自己可见，不进入公共池，也不参与离线对话训练。</Text>
    </AppBottomSheet>
  );
}

/**
 * The semester is shown only if it has a start date; a missing end leaves the place after it
 * blank.
 */
function BookRow({ book, last, onArchive }: { book: ScheduleBook; last: boolean; onArchive(): void }) {
  useAppTheme();
  const { kind, name, color, semesterStartDate, semesterEndDate } = book;
  // Icon and label follow from the kind, whereas the colour is the one stored with the book.
  const { icon, label } = lookOf(kind);
  return (
    <View style={[styles.row, !last && styles.line]}>
      <Icon name={icon} size={iconSize.lg} color={color} />
      <View style={styles.texts}>
        <Text style={styles.name}>{name}</Text>
        <Text style={styles.quiet}>
          {semesterStartDate ? `${label} · ${semesterStartDate} 至 ${semesterEndDate ?? ''}` : label}
        </Text>
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`归档${name}`}
        onPress={onArchive}
        style={({ pressed }) => [styles.archive, pressed && styles.pressed]}
      >
        <Text style={styles.archiveText}>归档</Text>
      </Pressable>
    </View>
  );
}

/**
 * Keeps its own fields, but takes `changing` from the schedule, so the button's loading state
 * isn't limited to what this form sends.
 */
function NewBook({ schedule: { change, changing } }: { schedule: Schedule }) {
  useAppTheme();
  // The function itself is passed, so the day is read once when the form is mounted. The default
  // dates therefore stay put while it is open, even past midnight.
  const [today] = useState(localDayKey);
  // The cast widens the type from the single word 'course' to all kinds, which `setKind` needs.
  // The end starts out `SEMESTER_DAYS` after today and doesn't follow later changes of the start.
  const { kind, setKind, name, setName, start, setStart, end, setEnd } = useFields({
    kind: 'course' as ScheduleKind,
    name: '',
    start: today,
    end: shiftDayKey(today, SEMESTER_DAYS),
  });
  const requests = useRequestNames('schedule-book');

  // Sends the book and, only if that worked, gets the form ready for another one.
  async function create() {
    // Only a course has a semester. Dates typed before switching to another kind stay in the
    // fields but aren't sent.
    const semester = kind === 'course' ? { semesterStartDate: start, semesterEndDate: end } : {};
    // The name is sent without outer blanks, so '  A ' is sent as 'A'; the button uses the same
    // trim and stays disabled for blanks alone. The colour isn't chosen by the user but comes with
    // the kind.
    const body = { kind, name: name.trim(), color: lookOf(kind).color, ...semester };
    const created = await change((token) => api.createScheduleBook(token, requests.named(body)), {
      title: '创建失败',
      fallback: '请稍后再试。',
    });
    // After a failure the name stays in the field and the request isn't marked as done, so
    // pressing again sends the same entries.
    if (!created) return;
    requests.done();
    // Kind and dates are kept, which helps when several books for one semester are entered in a
    // row.
    setName('');
  }

  // The date fields appear for a course only, matching what `create` sends.
  return (
    <View style={styles.form}>
      <Text accessibilityRole="header" style={styles.heading}>
        新建日程本
      </Text>
      <ChipRow
        label="日程本类型"
        choices={KINDS.map((each) => ({ value: each.kind, label: each.label }))}
        chosen={kind}
        onChoose={setKind}
      />
      <TextField
        accessibilityLabel="日程本名称"
        placeholder="日程本名称"
        value={name}
        maxLength={60}
        onChangeText={setName}
      />
      {kind === 'course' ? (
        <View style={styles.dates}>
          <TextField
            label="学期开始"
            accessibilityLabel="学期开始"
            placeholder="学期开始 YYYY-MM-DD"
            keyboardType="numbers-and-punctuation"
            value={start}
            maxLength={20}
            onChangeText={setStart}
            style={styles.date}
          />
          <TextField
            label="学期结束"
            accessibilityLabel="学期结束"
            placeholder="学期结束 YYYY-MM-DD"
            keyboardType="numbers-and-punctuation"
            value={end}
            maxLength={20}
            onChangeText={setEnd}
            style={styles.date}
          />
        </View>
      ) : null}
      <Button full label="创建日程本" disabled={!name.trim()} loading={changing} onPress={() => void create()} />
    </View>
  );
}

/**
 * `archive` has a minimum size because its text alone would be a small target for a finger. In
 * `date`, the flex together with a minimum width of 0 lets both fields share the row evenly,
 * whatever they contain.
 */
const styles = createThemedStyles((colors) => ({
  body: { gap: spacing.xl, paddingBottom: spacing.xxl },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 64,
    paddingLeft: spacing.lg,
    paddingRight: spacing.xs,
    paddingVertical: spacing.sm,
  },
  line: { borderBottomWidth: 1, borderBottomColor: colors.line },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: font.body, lineHeight: 21, fontWeight: font.w_medium, color: colors.ink },
  quiet: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  archive: { minWidth: 56, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  archiveText: { fontSize: font.small, fontWeight: font.w_medium, color: colors.dangerText },
  pressed: { opacity: 0.6 },
  form: { gap: spacing.md },
  heading: { fontSize: font.h3, lineHeight: 22, fontWeight: font.w_semibold, color: colors.ink },
  dates: { flexDirection: 'row', gap: spacing.md },
  date: { flex: 1, minWidth: 0 },
}));
