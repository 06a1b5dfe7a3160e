/*
 * Holds back the account until a year and month of birth are sent. The picker fills the local
 * state, the button sends it through the session, and a failure comes back as a notice. On success
 * nothing is done here; what follows is up to the session and whoever shows this gate.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { ApiError } from '@/api/errors';
import { Button, Card, createThemedStyles, font, spacing, useAppDialog, useAppTheme } from '@/components/ui';
import { requestErrorText } from '@/components/useAttempt';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { GatePage, LeaveButton } from './GatePage';
import { YearMonthPicker } from './YearMonthPicker';

/** Asks an account without a month of birth for it. Whether it is old enough, the server decides. */
export function BirthYearGate() {
  useAppTheme();
  const { submitBirthYear, logout } = useAuth();
  const { showNotice, dialog } = useAppDialog();
  const { busy, run } = useBusyAction();
  // Null until the picker reports a choice. Year and month are set together, so there is never one
  // without the other, and the button stays disabled until then.
  const [birth, setBirth] = useState<{ year: number; month: number } | null>(null);

  async function submit() {
    if (!birth) return;
    try {
      await submitBirthYear(birth.year, birth.month);
    } catch (error) {
      // A 403 is the server's decision and not a failure to retry, so its own message is shown and
      // the notice's button logs out.
      if (error instanceof ApiError && error.status === 403) {
        showNotice({
          title: '无法继续使用',
          message: error.message,
          tone: 'danger',
          actionLabel: '我知道了',
          // A failed logout is swallowed, as nothing waits for this promise and the rejection
          // would go unhandled.
          onPress: () => void logout().catch(() => undefined),
        });
        return;
      }
      // After other errors the picked month stays, so the same choice can be sent again.
      const message = requestErrorText(error, '网络不太顺畅，请稍后重试。');
      showNotice({ title: '提交失败', message, tone: 'danger' });
    }
  }

  return (
    <GatePage title="请补充你的出生年月">
      <View style={styles.intro}>
        <Text style={styles.text}>
          当前内测包含虚拟学习搭子、持续聊天和养成数值。出于未成年人保护与审慎运营考虑，暂仅向年满 18
          周岁的用户提供，因此需要核对你的年龄信息。
        </Text>
        <Text style={styles.text}>我们只收集年份和月份（不含具体日期），仅用于判断是否成年。</Text>
      </View>
      <Card style={styles.card}>
        <Text style={styles.label}>出生年月</Text>
        <YearMonthPicker
          year={birth?.year ?? null}
          month={birth?.month ?? null}
          onChange={(year, month) => setBirth({ year, month })}
        />
      </Card>
      <View style={styles.actions}>
        <Button
          label={busy ? '提交中…' : '确认并继续'}
          size="lg"
          full
          disabled={!birth || busy}
          onPress={() => run(submit)}
        />
        <LeaveButton label="退出登录" />
      </View>
      {dialog}
    </GatePage>
  );
}

const styles = createThemedStyles((colors) => ({
  intro: { gap: spacing.sm },
  text: { color: colors.inkSoft, fontSize: font.body, lineHeight: 24 },
  card: { gap: spacing.sm },
  label: { color: colors.inkSoft, fontSize: font.small, lineHeight: 18, fontWeight: font.w_medium },
  actions: { gap: spacing.sm },
}));
