/*
 * Lets the user fill in a task that does not exist yet, with one layout whose words and fields
 * follow the chosen kind. The values live with the owner: they come in as a prop, and each edit
 * goes back as a partial change that shows only once the owner passes the new form down. A table
 * of texts per kind drives the title, hint and labels, and whether repeating can be chosen.
 * Opening and closing are left to TaskCreateSheet, which reports when it has settled.
 */
import { useRef } from 'react';
import { Pressable, Text, type TextInput, View } from 'react-native';
import {
  Button,
  Chip,
  ChipRow,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  spacing,
  TextField,
  useAppTheme,
} from '@/components/ui';
import { REPEAT_OPTIONS } from '@/tasks/dueTime';
import type { TaskCreateKind } from '@/tasks/quickCards';
import { DeliveryChoice, DueField, LONGEST_TEXT } from './planFormParts';
import { TaskCreateSheet } from './TaskCreateSheet';
import { repeatOf, type TaskCreateForm } from './useTaskEntryActions';

type KindTexts = {
  name: string;
  icon: IconName;
  hint: string;
  placeholder: string;
  dueLabel: string;
  duePlaceholder: string;
  /** Where the kind itself says how it repeats. */
  repeats?: string;
};

/**
 * Keyed by every TaskCreateKind, so a new kind does not compile until it has its texts here. The
 * order of the entries is also the order of the chips in the picker, which walks Object.keys.
 * Countdown and anniversary have a repeats sentence, shown in place of the repeat choices; plan
 * has none and offers the choices.
 */
const KINDS: Record<TaskCreateKind, KindTexts> = {
  plan: {
    name: '计划',
    icon: 'checkbox-outline',
    hint: '普通计划可以按需要设置一次或重复提醒',
    placeholder: '要做什么？',
    dueLabel: '日期与提醒时间（可选）',
    duePlaceholder: '留空 = 不设时间',
  },
  countdown: {
    name: '倒数日',
    icon: 'hourglass-outline',
    hint: '倒数日只计算到目标日期，不会自动重复',
    placeholder: '在等哪个日子？',
    dueLabel: '目标日期与提醒时间',
    duePlaceholder: '请选择日期和时间',
    repeats: '仅提醒这一次',
  },
  anniversary: {
    name: '纪念日',
    icon: 'heart-outline',
    hint: '纪念日保存后会在每年这一天提醒',
    placeholder: '这个纪念日叫什么？',
    dueLabel: '纪念日期与提醒时间',
    duePlaceholder: '请选择日期和时间',
    repeats: '每年重复提醒',
  },
};

type PlanCreateSheetProps = {
  visible: boolean;
  form: TaskCreateForm;
  /**
   * Gets only the fields that changed, so the owner has to merge them into the form it holds;
   * putting them in its place would drop the rest.
   */
  onChange(change: Partial<TaskCreateForm>): void;
  dueError: string;
  /**
   * Hides only the row of kind chips. The texts still follow form.createKind, so a sheet opened
   * for a countdown without the picker reads as one.
   */
  kindPickerVisible: boolean;
  onSave(): void;
  /**
   * Runs when the user's close is accepted, before the sheet has gone; onClose follows once it has
   * settled and the keyboard is dismissed.
   */
  onCloseStarted(): void;
  onClose(): void;
};

/** The form for a new plan, countdown or anniversary. */
export function PlanCreateSheet({
  visible,
  form,
  onChange,
  dueError,
  kindPickerVisible,
  onSave,
  onCloseStarted,
  onClose,
}: PlanCreateSheetProps) {
  const { colors } = useAppTheme();
  const field = useRef<TextInput>(null);
  /** Somebody quick is typing before the sheet has come to rest: the focus then stays where it is. */
  const begun = useRef(false);
  // Edits in the form pass through here, so that begun is set before the owner hears of them. A
  // kind chip sends repeatInput along with createKind, so that a repeat chosen for the former kind
  // is not kept for the new one.
  const change = (part: Partial<TaskCreateForm>) => {
    begun.current = true;
    onChange(part);
  };
  // A blank dueInput hides the delivery choice but leaves reminderInput as it was, so the same
  // choice is back when a time is entered again.
  const { createKind, input, dueInput, repeatInput, importantInput, reminderInput } = form;
  const kind = KINDS[createKind];
  return (
    <TaskCreateSheet
      visible={visible}
      title={`新建${kind.name}`}
      closeLabel={`取消新建${kind.name}`}
      onOpened={() => {
        if (!begun.current) field.current?.focus();
      }}
      onCloseStarted={onCloseStarted}
      onClose={onClose}
      footer={<Button full label="保存" disabled={!input.trim()} onPress={onSave} />}
    >
      <View style={styles.form}>
        {kindPickerVisible ? (
          <View role="radiogroup" aria-label="新建什么" style={styles.kinds}>
            {(Object.keys(KINDS) as TaskCreateKind[]).map((one) => (
              <Chip
                key={one}
                shared
                role="radio"
                icon={KINDS[one].icon}
                label={KINDS[one].name}
                selected={one === createKind}
                onPress={() => change({ createKind: one, repeatInput: repeatOf(one) })}
              />
            ))}
          </View>
        ) : null}
        <View style={styles.line}>
          <Icon name={kind.icon} size={iconSize.sm} color={colors.muted} />
          <Text style={styles.hint}>{kind.hint}</Text>
        </View>
        <TextField
          ref={field}
          value={input}
          onChangeText={(text) => change({ input: text })}
          accessibilityLabel={kind.placeholder}
          placeholder={kind.placeholder}
          maxLength={LONGEST_TEXT}
          returnKeyType="done"
          onSubmitEditing={onSave}
        />
        <DueField
          label={kind.dueLabel}
          placeholder={kind.duePlaceholder}
          value={dueInput}
          onChange={(text) => change({ dueInput: text })}
          error={dueError}
        />
        {kind.repeats ? (
          <View style={styles.line}>
            <Icon name="repeat-outline" size={iconSize.sm} color={colors.muted} />
            <Text style={styles.hint}>{kind.repeats}</Text>
          </View>
        ) : (
          <View>
            <Text style={styles.label}>重复</Text>
            <ChipRow
              label="重复"
              choices={REPEAT_OPTIONS}
              chosen={repeatInput}
              onChoose={(repeat) => change({ repeatInput: repeat })}
            />
          </View>
        )}
        {dueInput.trim() ? (
          <DeliveryChoice
            label="提醒交给谁"
            chosen={reminderInput}
            onChoose={(delivery) => change({ reminderInput: delivery })}
          />
        ) : null}
        <Pressable
          accessibilityRole="checkbox"
          accessibilityState={{ checked: importantInput }}
          aria-checked={importantInput}
          onPress={() => change({ importantInput: !importantInput })}
          style={({ pressed }) => [styles.line, styles.star, pressed && styles.pressed]}
        >
          <Icon
            name={importantInput ? 'star' : 'star-outline'}
            size={iconSize.lg}
            color={importantInput ? colors.gold : colors.muted}
          />
          <Text style={styles.starText}>标为重要（计划页突出并置顶）</Text>
        </Pressable>
      </View>
    </TaskCreateSheet>
  );
}

/**
 * Later entries of a style list win: the star row takes its gap from star, not the 6 of line, and
 * gets a minimum height of 44 to tap on.
 */
const styles = createThemedStyles((colors) => ({
  form: { gap: spacing.lg },
  kinds: { flexDirection: 'row', gap: spacing.sm },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  hint: { flex: 1, fontSize: font.small, lineHeight: 18, color: colors.muted },
  label: { marginBottom: 6, fontSize: font.small, fontWeight: font.w_semibold, color: colors.inkSoft },
  star: { minHeight: 44, gap: spacing.sm },
  starText: { flex: 1, fontSize: font.body, color: colors.ink },
  pressed: { opacity: 0.6 },
}));
