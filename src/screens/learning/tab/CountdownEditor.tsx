/*
 * Sets, renames or clears the countdown in a sheet. Saving and clearing both pass through attempt,
 * which supplies the token, shares one busy state, hands the result to onChange and then closes
 * the sheet. A failure keeps the sheet open with the learner's entries and shows its text in the
 * error line.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { api } from '@/api';
import {
  AppDatePicker,
  Button,
  ErrorLine,
  FormSheet,
  SelectorRow,
  spacing,
  TextField,
  TextLink,
} from '@/components/ui';
import { demand, requestErrorText } from '@/components/useAttempt';
import type { ExamCountdown } from '@/contracts/examProgress';
import { isCalendarDay, localDayKey } from '@/core/days';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';

type CountdownEditorProps = {
  examType: string;
  examLabel: string;
  countdown: ExamCountdown | null;
  /** What it is called now. */
  label: string;
  onChange(countdown: ExamCountdown | null): void;
  onClose(): void;
};

/** The day that is learned for. It may be called anything. */
export function CountdownEditor({ examType, examLabel, countdown, onChange, onClose, ...first }: CountdownEditorProps) {
  const { token } = useAuth();
  const { busy, run } = useBusyAction();
  // Name and day are taken from the props only when the sheet mounts; later changes of the props
  // do not overwrite what is being typed.
  const [label, setLabel] = useState(first.label);
  const [day, setDay] = useState(countdown?.examDate ?? '');
  const [picking, setPicking] = useState(false);
  const [error, setError] = useState<string | null>(null);

  // Without a token nothing happens and the sheet stays open. The second argument is the fallback
  // text for a failure.
  const attempt = (change: (own: string) => Promise<ExamCountdown | null>, failed: string) =>
    run(async () => {
      if (!token) return;
      setError(null);
      try {
        // The parent hears of the change only after the server has accepted it, so it does not
        // show a countdown that was not saved.
        onChange(await change(token));
        onClose();
      } catch (failure) {
        setError(requestErrorText(failure, failed));
      }
    });

  async function save(own: string) {
    // The checks run inside attempt's try, so an unmet one ends up in the error line and no
    // request is sent. The length is taken after trimming: 30 characters pass, 31 do not.
    const name = label.trim();
    demand(isCalendarDay(day), '请按 年-月-日 填写，例如 2026-08-22');
    demand(name, '请写一个名称，例如“执业医师考试”或“毕业典礼”。');
    demand(name.length <= 30 && !/[\r\n]/u.test(name), '名称请控制在 30 个字以内，并且不要换行。');
    return (await api.setExamCountdown(own, examType, day, name)).countdown;
  }
  async function clear(own: string) {
    await api.clearExamCountdown(own);
    // Null is what onChange takes as having no countdown.
    return null;
  }

  return (
    <FormSheet visible title="设置倒计时" onClose={onClose}>
      <TextField
        label="名称"
        hint={`名称可以自定义；当前刷题范围仍是【${examLabel}】，不会因为修改倒计时名称而改变。`}
        placeholder="倒计时名称，例如：毕业典礼"
        value={label}
        onChangeText={setLabel}
        maxLength={30}
      />
      <SelectorRow label="日期" value={day || '点此选择日期'} last onPress={() => setPicking(true)} />
      <ErrorLine text={error} />
      <View style={styles.buttons}>
        <Button label="取消" variant="ghost" disabled={busy} onPress={onClose} />
        <Button
          label="保存"
          loading={busy}
          style={styles.save}
          onPress={() => void attempt(save, '请检查网络后重试。')}
        />
      </View>
      {countdown ? (
        <TextLink
          label="清除当前倒计时"
          disabled={busy}
          onPress={() => void attempt(clear, '倒计时还在，请检查网络后重试。')}
        />
      ) : null}
      {picking ? (
        <AppDatePicker
          value={day}
          firstDay={localDayKey()}
          onConfirm={(chosen) => {
            // Choosing a day changes only the sheet; it is sent when the learner saves.
            setDay(chosen);
            setPicking(false);
          }}
          onCancel={() => setPicking(false)}
        />
      ) : null}
    </FormSheet>
  );
}

const styles = { buttons: { flexDirection: 'row', gap: spacing.md }, save: { flex: 1 } } as const;
