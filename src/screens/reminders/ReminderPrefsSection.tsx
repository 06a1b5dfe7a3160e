/*
 * Draws the form for quiet hours and for repeated reminders, with one save button for both. It
 * keeps no state of its own: `useReminderPrefs` supplies the values, collects edits through
 * `change`, and does the checking, saving and notices. Edits reach the server only when the button
 * is pressed.
 */
import { StyleSheet, View } from 'react-native';
import { type AppDialogApi, Button, RadioRow, SwitchRow, spacing, TextField } from '@/components/ui';
import type { ReminderIntensity } from '@/contracts/reminders';
import { Explained, Hint, Rows, SettingsCard } from './parts';
import { useReminderPrefs } from './useReminderPrefs';

/**
 * The order here is the order on the screen. The times in `detail` are words for the user and do
 * not control when a reminder comes.
 */
const INTENSITIES: readonly { value: ReminderIntensity; label: string; detail: string }[] = [
  { value: 'single', label: '只提醒一次', detail: '到点响一次就结束，最克制（默认）。' },
  { value: 'gentle', label: '温和补三次', detail: '到点后 30 分钟、2 小时、6 小时各补一次。' },
  { value: 'persist', label: '持续提醒', detail: '每 2 小时补一次，最多补到 24 小时为止。' },
];

/** When reminders stay silent, and what comes after a plan was missed. */
export function ReminderPrefsSection({ dialog }: { dialog: AppDialogApi }) {
  const { value, change, loading, saving, unsaved, save } = useReminderPrefs(dialog);
  // Turning quiet hours off hides the two times but leaves them in the form, so they reappear when
  // it is turned on again.
  const { quietEnabled, intensity } = value;
  // Locked until the stored preferences have arrived or failed to, and again while a save runs.
  const locked = loading || saving;
  // Called as a function, not used as a component: a component defined in here would be a new type
  // on every render, and the field would lose focus with each keystroke. Five characters fit a
  // time such as 22:00. Half-typed text like "7:" is held as it is and checked on saving.
  const time = (field: 'quietStart' | 'quietEnd', label: string, placeholder: string) => (
    <TextField
      label={label}
      placeholder={placeholder}
      keyboardType="numbers-and-punctuation"
      maxLength={5}
      editable={!locked}
      value={value[field]}
      onChangeText={(text) => change({ [field]: text })}
      style={styles.time}
    />
  );
  return (
    <>
      <SettingsCard>
        <Rows>
          <SwitchRow
            last
            title="免打扰时段"
            subtitle="这段时间内不响铃，提醒顺延到时段结束再提醒。"
            value={quietEnabled}
            disabled={locked}
            onValueChange={(on) => change({ quietEnabled: on })}
          />
        </Rows>
        {quietEnabled ? (
          <View style={styles.times}>
            {time('quietStart', '开始', '22:00')}
            {time('quietEnd', '结束', '08:00')}
          </View>
        ) : null}
        <Hint
          text={
            quietEnabled
              ? '可以跨零点，例如 22:00–08:00 表示整夜不响。按手机本地时间判断；落在这段里的提醒会挪到结束时刻，不会被取消。'
              : '关闭后，深夜到点的计划提醒也会照常响。'
          }
        />
      </SettingsCard>
      <SettingsCard icon="repeat-outline" title="到点还没完成时">
        <Rows>
          <View role="radiogroup" aria-label="到点还没完成时">
            {INTENSITIES.map(({ value: choice, label, detail }, at) => (
              <RadioRow
                key={choice}
                last={at === INTENSITIES.length - 1}
                title={label}
                subtitle={detail}
                selected={choice === intensity}
                disabled={locked}
                onPress={() => change({ intensity: choice })}
              />
            ))}
          </View>
        </Rows>
        <Explained
          title="补提醒规则"
          text="补提醒同样受上面的免打扰时段约束。你自己标为「重要」的计划固定按「持续提醒」补，不受这里影响。"
        />
      </SettingsCard>
      <Button
        full
        size="lg"
        variant={unsaved ? 'primary' : 'secondary'}
        label={saving ? '保存中…' : unsaved ? '保存免打扰与强度' : '免打扰与强度已保存'}
        disabled={!unsaved || locked}
        onPress={save}
      />
    </>
  );
}

const styles = StyleSheet.create({
  times: { flexDirection: 'row', gap: spacing.md },
  time: { flex: 1 },
});
