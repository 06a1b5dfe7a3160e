/*
 * Offers a button that collects the recorded diagnostics, sends them and shows the answer below
 * it. The outer component only ties the state to the account; the inner one sends and keeps the
 * result. An answer is shown only if the session that asked for it is still the current one.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { api } from '@/api';
import { Button, createThemedStyles, font, spacing, useAppTheme } from '@/components/ui';
import { useGeneration } from '@/core/generation';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';

const CAMPAIGN = 'experience-2026-09';

/**
 * done closes the button for good; a result without it is a failure that leaves the button open
 * for another try.
 */
type Result = { done: boolean; message: string };

/** Sends what the app recorded about its own last minutes, with one tap and only then. */
export function DiagnosticFeedbackButton() {
  // With a new key React mounts a fresh Report, so a result is not carried over to the next
  // account.
  const { accountId } = useAuth();
  // What was sent and answered belongs to one account.
  return <Report key={accountId} accountId={accountId} />;
}

function Report({ accountId }: { accountId: string | null }) {
  useAppTheme();
  const { token } = useAuth();
  const session = useGeneration(token);
  const { busy: sending, run } = useBusyAction();
  const [result, setResult] = useState<Result | null>(null);

  async function submit() {
    if (!token || !accountId || result?.done) return;
    // Taken before the first wait and asked after each one, as the session can change while the
    // module loads or the request runs.
    const isCurrent = session.next();
    try {
      // Loaded at the press and not with the screen. It stands inside the try, so a failed load is
      // told like a failed request.
      const { collectFeedbackDiagnostics, reportOrigin } = await import('@/utils/feedbackDiagnostics');
      if (!isCurrent()) return;
      const { alreadySubmitted, reward } = await api.submitDiagnosticFeedback(token, {
        campaign: CAMPAIGN,
        logs: collectFeedbackDiagnostics(),
        ...reportOrigin,
      });
      if (!isCurrent()) return;
      // A report that had already been sent counts as done too, but without naming a reward.
      // Otherwise the amounts come from the answer, with 0 where it names none.
      const message = alreadySubmitted
        ? '珀珀收到过这次记录啦，谢谢你！本次参与奖励只领取一次。'
        : `收到啦，谢谢你帮我变得更好！${reward?.coins ?? 0} 金币和 ${reward?.exp ?? 0} 经验已到账。`;
      setResult({ done: true, message });
    } catch {
      // A failure of an earlier session is dropped as well, so it can't appear under the current
      // one.
      if (!isCurrent()) return;
      const message = '暂时没能发送，你可以稍后重试，也可以先跳过。不会重复发放奖励。';
      setResult({ done: false, message });
    }
  }

  // Sending goes first, so a retry shows its progress while the text of the last failure still
  // stands below.
  const label = sending ? '正在发送…' : result?.done ? '已发送，谢谢你' : '一键发送运行记录';
  return (
    <View style={styles.column}>
      <Text style={styles.note}>
        点击下方按钮才会发送最近的卡顿、操作耗时和错误类型，不含聊天正文、图片或密钥。无需填写；本次征集每个账号可获 50
        金币＋20 经验，也可以跳过。
      </Text>
      <Button
        full
        label={label}
        disabled={sending || result?.done || !token}
        onPress={() => void run(submit)}
        style={sending || result?.done ? styles.settled : undefined}
      />
      {result ? (
        <Text accessibilityLiveRegion="polite" style={styles.result}>
          {result.message}
        </Text>
      ) : null}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  column: { gap: spacing.md },
  note: { color: colors.muted, fontSize: font.small, lineHeight: 20 },
  settled: { opacity: 0.65 },
  result: { color: colors.inkSoft, fontSize: font.small, lineHeight: 20 },
}));
