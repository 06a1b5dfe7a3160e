/*
 * Edits one plan in a bottom sheet, with the whole form held by the owner. A form in edit opens
 * the sheet and null closes it; each field sends back a full copy with its own value replaced, and
 * saving is left to onSave. The purpose soft_plan changes only the title and subtitle, while the
 * fields and buttons stay the same.
 */
import { StyleSheet, View } from 'react-native';
import { AppBottomSheet, Button, spacing, TextField } from '@/components/ui';
import { DeliveryChoice, DueField, LONGEST_TEXT } from './planFormParts';
import type { TaskEditForm } from './taskEditActions';

type PlanEditSheetProps = {
  edit: TaskEditForm | null;
  /**
   * Takes the complete form, not just the changed part. Null means the edit was given up; no draft
   * of it is kept here.
   */
  onChange(edit: TaskEditForm | null): void;
  onSave(): void;
};

/** Changes a plan, or gives a time to one that was only proposed. */
export function PlanEditSheet({ edit, onChange, onSave }: PlanEditSheetProps) {
  // False as well while edit is null, so a closed sheet carries the title for changing a plan.
  const proposed = edit?.purpose === 'soft_plan';
  const cancel = () => onChange(null);
  return (
    <AppBottomSheet
      visible={edit !== null}
      title={proposed ? '把待确认计划设成提醒' : '修改计划'}
      subtitle={proposed ? '选好时间并保存后，这条计划才会到点提醒你。' : undefined}
      maxHeight="82%"
      onClose={cancel}
      footer={
        <View style={styles.buttons}>
          <Button label="取消" variant="ghost" onPress={cancel} style={styles.button} />
          <Button label="保存" disabled={!edit?.description.trim()} onPress={onSave} style={styles.button} />
        </View>
      }
    >
      {edit ? (
        <View style={styles.form}>
          <TextField
            multiline
            value={edit.description}
            onChangeText={(description) => onChange({ ...edit, description })}
            accessibilityLabel="计划内容"
            placeholder="计划内容"
            maxLength={LONGEST_TEXT}
            inputStyle={styles.description}
          />
          <DueField
            label="提醒时间"
            placeholder="未设置时间"
            hint="留空会清除提醒时间"
            value={edit.due}
            onChange={(due) => onChange({ ...edit, due })}
          />
          {edit.due.trim() ? (
            <DeliveryChoice
              label="提醒方式"
              chosen={edit.reminderDelivery}
              onChoose={(reminderDelivery) => onChange({ ...edit, reminderDelivery })}
            />
          ) : null}
        </View>
      ) : null}
    </AppBottomSheet>
  );
}

const styles = StyleSheet.create({
  form: { gap: spacing.lg },
  description: { minHeight: 72, maxHeight: 160 },
  buttons: { flexDirection: 'row', gap: spacing.md },
  button: { flex: 1 },
});
