/*
 * Holds two form fields for a plan: a due time that can be typed or picked, and a choice of who
 * reminds. Neither keeps the chosen value; both show what they are given and report changes
 * upwards. The due field does remember how far picking has got, since the day and the time are
 * asked for one after the other and reported together as one text.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import {
  AppDatePicker,
  AppTimePicker,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  radius,
  spacing,
  TextField,
  useAppTheme,
} from '@/components/ui';
import type { ReminderDelivery } from '@/contracts/task';
import { getSystemCalendarBridge } from '@/notifications/systemCalendar';
import { formatDueFull, parseDueInput } from '@/tasks/dueTime';
import { inAnHour } from './useTaskEntryActions';

/** What the server keeps of a plan's text, with room for the mark of a countdown. */
export const LONGEST_TEXT = 1_980;

type DueFieldProps = {
  label: string;
  placeholder: string;
  value: string;
  onChange(text: string): void;
  /**
   * Passed on to the text field; nothing in this component checks what was typed.
   */
  error?: string;
  hint?: string;
};

/** A due time, typed or picked: first the day, then the time. */
export function DueField({ label, placeholder, value, onChange, error, hint }: DueFieldProps) {
  const { colors } = useAppTheme();
  /** What the pickers begin with; null while they are closed. */
  const [start, setStart] = useState<{ day: string; time: string } | null>(null);
  // The day picked in this round. With start set and no day the date picker shows; with both set,
  // the time picker does.
  const [day, setDay] = useState<string | null>(null);

  // Begins with the typed time if it can be read, otherwise with the one from inAnHour. Either
  // text must be a day and a time with one space between, as the split relies on it.
  function open() {
    const [dayText, time] = (formatDueFull(parseDueInput(value) ?? undefined) || inAnHour()).split(' ');
    // Closing leaves the last day in place. Without this reset, a second round would skip the date
    // picker and go straight to the time.
    setDay(null);
    setStart({ day: dayText, time });
  }
  // Clearing start is enough to hide both pickers. Cancelling either one leaves the typed text
  // untouched.
  const close = () => setStart(null);

  return (
    <>
      <TextField
        label={label}
        value={value}
        onChangeText={onChange}
        placeholder={placeholder}
        error={error}
        hint={hint}
        right={
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`选择${label}`}
            onPress={open}
            style={({ pressed }) => [styles.pick, pressed && styles.pressed]}
          >
            <Icon name="calendar-outline" size={iconSize.lg} color={colors.brand} />
          </Pressable>
        }
      />
      {start && !day ? <AppDatePicker value={start.day} title={label} onConfirm={setDay} onCancel={close} /> : null}
      {start && day ? (
        <AppTimePicker
          value={start.time}
          title={label}
          onConfirm={(time) => {
            // The first and only report of a picking round, in the same day, space, time form that
            // open splits apart.
            onChange(`${day} ${time}`);
            close();
          }}
          onCancel={close}
        />
      ) : null}
    </>
  );
}

type Choice = { value: ReminderDelivery; title: string; hint: string };

/**
 * Shown in this order. If the chosen delivery is not among them, no option appears as selected.
 */
const DELIVERIES: readonly Choice[] = [
  { value: 'system_calendar', title: '系统日历', hint: '打开新增日程页确认；保存后由系统日历管理' },
  { value: 'app_notification', title: '仅保存 + 普通通知', hint: '由澄屿发送普通通知，不持续响铃' },
  { value: 'none', title: '不设提醒', hint: '只保存在澄屿计划里' },
];

type DeliveryChoiceProps = { label: string; chosen: ReminderDelivery; onChoose(delivery: ReminderDelivery): void };

/** Who reminds of a plan. The calendar is offered only where the app can write into it. */
export function DeliveryChoice({ label, chosen, onChoose }: DeliveryChoiceProps) {
  const { colors } = useAppTheme();
  // A plan already set to the calendar keeps that option even without a bridge, so its present
  // setting stays visible. Without a bridge, 'none' leaves two options to choose from, while
  // 'system_calendar' still shows three.
  const offered = DELIVERIES.filter(
    ({ value }) => value !== 'system_calendar' || getSystemCalendarBridge() || chosen === value,
  );
  return (
    <View>
      <Text style={styles.label}>{label}</Text>
      <View role="radiogroup" aria-label={label} style={styles.choices}>
        {offered.map(({ value, title, hint }) => {
          // Told by icon shape as well as colour, and to assistive technology by the checked
          // state.
          const checked = value === chosen;
          return (
            <Pressable
              key={value}
              accessibilityRole="radio"
              accessibilityState={{ checked }}
              aria-checked={checked}
              onPress={() => onChoose(value)}
              style={({ pressed }) => [styles.choice, checked && styles.chosen, pressed && styles.pressed]}
            >
              <Icon
                name={checked ? 'radio-button-on' : 'radio-button-off'}
                size={iconSize.lg}
                color={checked ? colors.brand : colors.faint}
              />
              <View style={styles.texts}>
                <Text style={styles.title}>{title}</Text>
                <Text style={styles.hint}>{hint}</Text>
              </View>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

/**
 * The texts take the width left by the icon, so a long hint wraps inside its option.
 */
const styles = createThemedStyles((colors) => ({
  pick: { width: 48, height: 44, alignItems: 'center', justifyContent: 'center' },
  label: { marginBottom: 6, fontSize: font.small, fontWeight: font.w_semibold, color: colors.inkSoft },
  choices: { gap: spacing.sm },
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 52,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  chosen: { borderColor: colors.brand, backgroundColor: colors.brandTint },
  texts: { flex: 1, gap: 1 },
  title: { fontSize: font.body, lineHeight: 20, fontWeight: font.w_medium, color: colors.ink },
  hint: { fontSize: font.tiny, lineHeight: 16, color: colors.muted },
  pressed: { opacity: 0.6 },
}));
