/*
 * Edits one ScheduleForm in a bottom sheet and sends it to the server as a new event, a changed
 * event or an exception for one time. The outer component gives each opening a fresh inner form,
 * whose state then holds all edits until saving. Inputs report partial changes through set, and
 * the kind of the form decides which of them appear. Saving first runs problemOf, then picks the
 * request from event and once, and closes the sheet only if the change succeeded.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { api } from '@/api';
import {
  AppBottomSheet,
  AppDatePicker,
  type AppDialogApi,
  AppTimePicker,
  Chip,
  ChipRow,
  createThemedStyles,
  font,
  OptionSelector,
  radius,
  spacing,
  TextField,
  useAppTheme,
} from '@/components/ui';
import type { ScheduleEvent, ScheduleKind, ScheduleOccurrence } from '@/contracts/schedule';
import { localDayKey, shortDateLabel, timeLabel } from '@/core/days';
import { useLast } from '@/core/react';
import { eventBody, overrideBody, problemOf, type ScheduleForm } from '@/schedule/scheduleForm';
import { lookOf } from './kinds';
import { type Schedule, useRequestNames } from './useSchedule';

/** For something new, for a whole event, or for one of its times. */
export type ScheduleEntry = { form: ScheduleForm; event?: ScheduleEvent; once?: ScheduleOccurrence };

type ScheduleFormSheetProps = {
  /**
   * Null means closed. An entry with neither event nor once creates something new, one with event
   * alone changes the whole, and one with both changes a single time.
   */
  entry: ScheduleEntry | null;
  schedule: Schedule;
  dialog: AppDialogApi;
  onClose(): void;
};

/** Where an arrangement is written down, changed as a whole, or changed for one time. */
export function ScheduleFormSheet({ entry, ...rest }: ScheduleFormSheetProps) {
  // count serves as the key, so a new count remounts the form and drops the state of the previous
  // opening. Without it, useState would keep the old edits, because it reads its initial value
  // only on mounting.
  const { last, count } = useLast(entry);
  // Each opening begins with what it was opened with.
  return last ? <FormSheet key={count} visible={entry !== null} entry={last} {...rest} /> : null;
}

const NAMES: Record<ScheduleKind, [label: string, example: string]> = {
  course: ['课程名称', '例如：病理生理学'],
  shift: ['班次名称', '例如：急诊夜班'],
  custom: ['日程名称', '例如：复诊、聚餐'],
};

/**
 * Repeat leaves out 'rotation' unless the form is a shift or already rotates.
 */
const REPEATS = [
  { value: 'none', label: '仅一次' },
  { value: 'weekly', label: '每周/单双周' },
  { value: 'rotation', label: '轮班周期' },
] as const;
const PARITIES = [
  { value: 'all', label: '每周' },
  { value: 'odd', label: '单周' },
  { value: 'even', label: '双周' },
] as const;
/**
 * Values follow Date.getDay, where Sunday is 0, although the row starts on Monday: 一 at index 0
 * gives 1, 六 at index 5 gives 6, and 日 at index 6 gives 7 % 7 = 0. The one-character label is too
 * short to be read aloud, hence spoken.
 */
const WEEKDAYS = [...'一二三四五六日'].map((label, at) => ({ label, value: (at + 1) % 7, spoken: `星期${label}` }));
/**
 * Values are minutes. Whole days are shown as days, so 1440 reads '1天' and 2880 '2天', while 60
 * stays '60分钟'.
 */
const reminderChoice = (value: number) => ({
  value,
  label: value % 1440 === 0 ? `${value / 1440}天` : `${value}分钟`,
});
/**
 * The choices that are on offer for any event. Other values already in an opened form get their
 * own row of chips in FormSheet.
 */
const REMINDERS = [10, 20, 60, 1440];
/**
 * An end that is not later than the start belongs to the next day; choosePreset works that out.
 */
const PRESETS = [
  { label: '白班', from: '08:00', to: '17:00' },
  { label: '夜班', from: '20:00', to: '08:00' },
  { label: '值班', from: '08:00', to: '08:00' },
  { label: '休息', from: '09:00', to: '10:00' },
];

/**
 * Puts a wall-clock time such as '08:00' on the local day of at, with seconds set to zero. Adding
 * to the day inside the Date constructor lets months roll over: the 31st of January plus 1 becomes
 * the 1st of February. It also keeps the clock time where adding 24 hours would shift it at a
 * change to summer time.
 */
function atTime(at: number, time: string, daysLater = 0): number {
  const date = new Date(at);
  const [hour, minute] = time.split(':').map(Number);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + daysLater, hour, minute).getTime();
}

/**
 * Moves a timestamp to another day and keeps its local time of day. The key is split as
 * year-month-day, and months count from 0 in Date, hence month - 1. Setting all three at once
 * matters: changing the month alone on a 31st could spill into the following month.
 */
function atDay(at: number, dayKey: string): number {
  const [year, month, day] = dayKey.split('-').map(Number);
  return new Date(at).setFullYear(year, month - 1, day);
}

function FormSheet({
  visible,
  entry: { form: first, event, once },
  schedule,
  dialog,
  onClose,
}: Omit<ScheduleFormSheetProps, 'entry'> & { visible: boolean; entry: ScheduleEntry }) {
  useAppTheme();
  // The opening values are only the starting point; first itself stays unchanged and is still used
  // below to find unusual reminders.
  const [form, setForm] = useState(first);
  const requests = useRequestNames('schedule-event');
  // Merges into the state held at that moment, so two changes made before the next render do not
  // overwrite each other.
  const set = (change: Partial<ScheduleForm>) => setForm((held) => ({ ...held, ...change }));
  const { kind } = form;
  const [nameLabel, nameExample] = NAMES[kind];
  // Only books of the form's own kind can be picked. The unusual reminders below are taken from
  // first, not from the edited form, so that a chip stays on screen after being turned off and can
  // be turned on again.
  const books = schedule.books.filter((book) => book.kind === kind);
  // What came from another calendar can remind at other times, which the user must be able to turn off.
  const others = first.reminders.filter((minutes) => !REMINDERS.includes(minutes));

  async function save() {
    // Checking comes before any request. A problem is shown as a notice, and the sheet stays open
    // with the input intact.
    const problem = problemOf(form, !!once);
    if (problem) {
      dialog.showNotice({ ...problem, tone: 'warning' });
      return;
    }
    const book = schedule.books.find(({ id }) => id === form.bookId);
    const saved = await schedule.change(
      (token) => {
        // The single time must be tested first, because such an entry carries its event too and
        // would otherwise change the whole series.
        if (event && once) return api.upsertScheduleException(token, event.id, overrideBody(form, once));
        const body = eventBody(form, book, lookOf(kind).color);
        return event
          ? api.updateScheduleEvent(token, event.id, body)
          : api.createScheduleEvent(token, requests.named(body));
      },
      { title: '保存失败', fallback: '请稍后再试。' },
    );
    // After a failed change the sheet stays open, so the user can try again without typing
    // everything once more.
    if (saved) onClose();
  }

  // Keeps the chosen start day and replaces the times. For 夜班, 08:00 is earlier than 20:00, so the
  // end moves to the next day, 12 hours on. For 值班 both are 08:00, and since equal is not later,
  // the end also moves on and the shift lasts a full day. The label becomes the title only where
  // the title is blank, so a typed name is kept.
  function choosePreset({ label, from, to }: (typeof PRESETS)[number]) {
    const startAt = atTime(form.startAt, from);
    const sameDay = atTime(form.startAt, to);
    const endAt = sameDay > startAt ? sameDay : atTime(form.startAt, to, 1);
    set({ startAt, endAt, shiftType: label, title: form.title.trim() ? form.title : label });
  }

  // Builds the shared props of the plain text inputs. They have no visible label, so the
  // placeholder is also given as the accessibility label. The name is both the key read from the
  // form and the key written back.
  const field = (name: 'teacher' | 'department' | 'position' | 'location' | 'note', placeholder: string) => ({
    accessibilityLabel: placeholder,
    placeholder,
    value: form[name],
    onChangeText: (text: string) => set({ [name]: text }),
  });

  return (
    <AppBottomSheet
      visible={visible}
      title={once ? '临时改期' : event ? '编辑整项' : `新建${lookOf(kind).label}`}
      subtitle={once ? '只改这一次，其他重复安排不变' : undefined}
      maxHeight="92%"
      onClose={onClose}
      save={{ label: '保存', busy: schedule.changing, onPress: () => void save() }}
      contentStyle={styles.form}
    >
      <OptionSelector
        label="日程本"
        options={books.map(({ id, name }) => ({ key: id, label: name }))}
        selected={form.bookId}
        onSelect={({ key }) => set({ bookId: key })}
      />
      <TextField
        label={nameLabel}
        placeholder={nameExample}
        value={form.title}
        maxLength={200}
        onChangeText={(title) => set({ title })}
      />
      {kind === 'shift' && !once ? (
        <Field label="常用班次">
          {PRESETS.map((preset) => (
            <Chip
              key={preset.label}
              shared
              label={preset.label}
              selected={form.shiftType === preset.label}
              onPress={() => choosePreset(preset)}
            />
          ))}
        </Field>
      ) : null}
      <View style={styles.side}>
        <Moment label="开始" value={form.startAt} onChange={(startAt) => set({ startAt })} />
        <Moment label="结束" value={form.endAt} onChange={(endAt) => set({ endAt })} />
      </View>
      {once ? null : <Repeat form={form} set={set} />}
      <Field label="提前提醒">
        <Chips
          choices={REMINDERS.map(reminderChoice)}
          chosen={form.reminders}
          onChange={(reminders) => set({ reminders })}
        />
      </Field>
      {others.length > 0 ? (
        <View style={styles.chips}>
          <Chips
            choices={others.map(reminderChoice)}
            chosen={form.reminders}
            onChange={(reminders) => set({ reminders })}
          />
        </View>
      ) : null}
      {kind === 'course' ? <TextField {...field('teacher', '教师（可选）')} maxLength={200} /> : null}
      {kind === 'shift' ? (
        <View style={styles.side}>
          <TextField {...field('department', '科室')} maxLength={200} style={styles.half} />
          <TextField {...field('position', '岗位')} maxLength={200} style={styles.half} />
        </View>
      ) : null}
      <TextField {...field('location', kind === 'course' ? '教室/地点' : '地点（可选）')} maxLength={200} />
      <TextField
        {...field('note', kind === 'shift' ? '交班备注、临时事项（仅自己可见）' : '备注（仅自己可见）')}
        maxLength={2_000}
        multiline
      />
    </AppBottomSheet>
  );
}

/**
 * Switching the mode sets repeatMode alone. Weekdays, week numbers and cycle values entered before
 * therefore stay in the form while their panel is hidden, and come back when it is shown again.
 */
function Repeat({ form, set }: { form: ScheduleForm; set(change: Partial<ScheduleForm>): void }) {
  useAppTheme();
  // An imported arrangement can rotate too, whatever it is.
  const rotates = form.kind === 'shift' || form.repeatMode === 'rotation';
  return (
    <View style={styles.field}>
      <Text style={styles.label}>重复方式</Text>
      <ChipRow
        label="重复方式"
        choices={REPEATS.filter(({ value }) => value !== 'rotation' || rotates)}
        chosen={form.repeatMode}
        onChoose={(repeatMode) => set({ repeatMode })}
      />
      {form.repeatMode === 'weekly' ? (
        <View style={styles.panel}>
          <Field label="星期">
            <Chips choices={WEEKDAYS} chosen={form.weekdays} onChange={(weekdays) => set({ weekdays })} />
          </Field>
          <View style={styles.field}>
            <Text style={styles.label}>周次规则</Text>
            <ChipRow
              label="周次规则"
              choices={PARITIES}
              chosen={form.weekParity}
              onChoose={(weekParity) => set({ weekParity })}
            />
          </View>
          <TextField
            label="指定周次"
            hint="可选：指定周次，如 1,2,5,8（空着按单双周）"
            keyboardType="numbers-and-punctuation"
            value={form.weekNumbers}
            maxLength={200}
            onChangeText={(weekNumbers) => set({ weekNumbers })}
          />
        </View>
      ) : null}
      {form.repeatMode === 'rotation' ? (
        <View style={styles.panel}>
          <TextField
            label="轮班周期天数"
            keyboardType="number-pad"
            value={form.cycleLengthDays}
            maxLength={4}
            onChangeText={(cycleLengthDays) => set({ cycleLengthDays })}
          />
          <TextField
            label="周期内上班日"
            placeholder="例如 1,2 表示上2休2里的前2天"
            keyboardType="numbers-and-punctuation"
            value={form.activeCycleDays}
            maxLength={200}
            onChangeText={(activeCycleDays) => set({ activeCycleDays })}
          />
        </View>
      ) : null}
    </View>
  );
}

/**
 * Lays its children out in a row of chips under a label. Choices that use ChipRow stand outside
 * it, with a label of their own.
 */
function Field({ label, children }: { label: string; children: ReactNode }) {
  useAppTheme();
  return (
    <View style={styles.field}>
      <Text style={styles.label}>{label}</Text>
      <View style={styles.chips}>{children}</View>
    </View>
  );
}

type ChipsProps = {
  choices: readonly { value: number; label: string; spoken?: string }[];
  chosen: readonly number[];
  /**
   * Receives the complete new list, not the value that was pressed, so the caller can store it as
   * it is.
   */
  onChange(chosen: number[]): void;
};

/** Any number of them can be chosen. */
const Chips = ({ choices, chosen, onChange }: ChipsProps) =>
  choices.map(({ value, label, spoken }) => {
    // Pressing a selected chip filters its value out, and pressing another appends it. The list is
    // thus in order of pressing: adding 10 to [20, 60] gives [20, 60, 10]. Both ways make a new
    // array and leave chosen untouched.
    const selected = chosen.includes(value);
    return (
      <Chip
        key={value}
        shared
        label={label}
        accessibilityLabel={spoken}
        selected={selected}
        onPress={() => onChange(selected ? chosen.filter((each) => each !== value) : [...chosen, value])}
      />
    );
  });

/** A day and a time, each a button that asks for it. */
function Moment({ label, value, onChange }: { label: string; value: number; onChange(value: number): void }) {
  useAppTheme();
  // At most one picker is open: null for none, otherwise the part being asked for. Each is mounted
  // only while asked for, so it opens with the current value.
  const [asking, setAsking] = useState<'day' | 'time' | null>(null);
  const close = () => setAsking(null);
  // Cancelling goes through close alone and leaves the value as it was. A confirmed answer has
  // already been combined with the old value: a new day keeps the time, and a new time keeps the
  // day.
  function answer(next: number) {
    close();
    onChange(next);
  }
  const button = (what: 'day' | 'time', text: string) => (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${label}${what === 'day' ? '日期' : '时间'}：${text}`}
      onPress={() => setAsking(what)}
      style={({ pressed }) => [styles.moment, pressed && styles.pressed]}
    >
      <Text style={styles.momentText}>{text}</Text>
    </Pressable>
  );
  return (
    <View style={[styles.field, styles.half]}>
      <Text style={styles.label}>{label}</Text>
      {button('day', shortDateLabel(value))}
      {button('time', timeLabel(value))}
      {asking === 'day' ? (
        <AppDatePicker
          title={`${label}日期`}
          value={localDayKey(value)}
          firstDay="2000-01-01"
          lastDay="2099-12-31"
          onConfirm={(day) => answer(atDay(value, day))}
          onCancel={close}
        />
      ) : null}
      {asking === 'time' ? (
        <AppTimePicker
          title={`${label}时间`}
          value={timeLabel(value)}
          onConfirm={(time) => answer(atTime(value, time))}
          onCancel={close}
        />
      ) : null}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  form: { gap: spacing.lg, paddingBottom: spacing.xxl },
  side: { flexDirection: 'row', gap: spacing.md },
  half: { flex: 1, minWidth: 0 },
  field: { gap: spacing.sm },
  label: { fontSize: font.small, lineHeight: 18, fontWeight: font.w_medium, color: colors.inkSoft },
  chips: { flexDirection: 'row', gap: 6 },
  panel: {
    gap: spacing.md,
    marginTop: spacing.xs,
    padding: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  moment: {
    minHeight: 46,
    justifyContent: 'center',
    paddingHorizontal: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  momentText: { fontSize: font.h3, fontVariant: ['tabular-nums'], color: colors.ink },
  pressed: { opacity: 0.6 },
}));
