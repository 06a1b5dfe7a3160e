/*
 * Collects a written report from a signed-in user and sends it with local run records attached.
 * One component serves both ordinary feedback and content reports: the chosen category selects the
 * wording, and route parameters can preset the category and the text. Sending runs under a busy
 * guard and records its own outcome as a diagnostic action. It ends in a success dialog that leads
 * back, a quiet return after a crisis intervention, or an error notice that leaves the text in
 * place for another try.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { Text, View } from 'react-native';
import { api } from '@/api';
import { startLocalDiagnosticAction } from '@/api/diagnostics';
import { CrisisInterventionError } from '@/api/errors';
import {
  Button,
  ChipRow,
  createThemedStyles,
  font,
  radius,
  spacing,
  TextField,
  useAppDialog,
  useAppTheme,
  userFacingErrorMessage,
} from '@/components/ui';
import { useBusyAction } from '@/core/react';
import { clipboard } from '@/native/clipboard';
import { floatingOverlay } from '@/native/floatingOverlay';
import { useAuth } from '@/session/authContext';
import { collectFeedbackDiagnostics, reportOrigin } from '@/utils/feedbackDiagnostics';
import { SettingsPage } from './SettingsPage';

/**
 * The values stay literal through "as const", so Category below follows this list by itself. A new
 * entry gets the FEEDBACK wording unless the choice of texts in the screen is extended too.
 */
const CATEGORIES = [
  { value: 'bug', label: '问题反馈' },
  { value: 'suggestion', label: '功能建议' },
  { value: 'content_report', label: '内容举报' },
  { value: 'other', label: '其它' },
] as const;
type Category = (typeof CATEGORIES)[number]['value'];

const FEEDBACK = {
  title: '问题反馈',
  hint: '内测阶段，发现问题或者有想法都欢迎告诉我们～提交时会附上本机最近的页面卡顿、操作耗时、连接结果与错误类型，仅用于定位和处理本次反馈。运行记录不含聊天正文、图片或密钥。',
  placeholder: '说说遇到的问题或者你的想法…',
  submit: '提交反馈',
  done: '反馈已提交',
  thanks: '已收到，谢谢你帮忙测试！处理结果会通过应用内的系统通知告诉你。',
};
/**
 * Typed after FEEDBACK so that a key missing here fails to compile; the screen reads either set
 * through the same variable.
 */
const REPORT: typeof FEEDBACK = {
  title: '内容举报与投诉',
  hint: '如果珀珀生成的回复、题目或解析有不当、错误或让你不适的内容，请在这里举报。我们会尽快核实处理，提交时会附上你标记的内容与最近运行记录，便于排查。',
  placeholder: '说说哪条内容有问题、问题出在哪里…',
  submit: '提交举报',
  done: '举报已提交',
  thanks: '已收到你的举报，我们会尽快核实处理，谢谢你帮珀珀把关内容。处理结果会通过应用内的系统通知告诉你。',
};

/**
 * Runs once the report has been accepted. An exception let through here would land in the catch of
 * submit and announce a failure for a report that was in fact sent.
 */
function clearNativeDiagnostics() {
  try {
    floatingOverlay.clearNativeDiagnostics();
  } catch {
    // They only grow a little longer.
  }
}

export function FeedbackScreen() {
  useAppTheme();
  const navigation = useNavigation();
  const { token } = useAuth();
  // Typed as unknown because any caller can navigate here with any values; both are checked before
  // use.
  const { initialCategory, prefill } = (useRoute().params ?? {}) as { initialCategory?: unknown; prefill?: unknown };
  // Looked up by value, so 'content_report' opens the report wording while an unlisted value falls
  // back to 'bug'. It sets the initial state only.
  const [category, setCategory] = useState<Category>(
    CATEGORIES.find(({ value }) => value === initialCategory)?.value ?? 'bug',
  );
  const [description, setDescription] = useState(typeof prefill === 'string' ? prefill : '');
  const { showDialog, showNotice, dialog } = useAppDialog();
  const { busy, run } = useBusyAction();
  // Must be one of the two objects itself, not a copy, since the reward line below compares it
  // with FEEDBACK by identity.
  const texts = category === 'content_report' ? REPORT : FEEDBACK;

  // An empty ticket drops the number from the message and the copy button from the actions, and
  // the remaining button becomes the primary one.
  function tellSuccess(ticket: string) {
    const leave = navigation.goBack;
    function copyAndLeave() {
      // Not awaited, and a rejected copy is ignored: leaving does not depend on the clipboard.
      void clipboard.setText(ticket).catch(() => undefined);
      leave();
    }
    showDialog({
      title: texts.done,
      tone: 'success',
      message: ticket ? `${texts.thanks}\n\n工单号：${ticket}` : texts.thanks,
      actions: [
        { label: '好', cancel: true, tone: ticket ? 'neutral' : 'primary', onPress: leave },
        ...(ticket ? [{ label: '复制工单号', onPress: copyAndLeave }] : []),
      ],
    });
  }

  async function submit() {
    if (!token) return;
    // The trimmed text is both tested and sent, so a description of spaces alone counts as empty.
    const written = description.trim();
    if (!written) {
      showNotice({ title: '反馈', tone: 'warning', message: '请先填写问题描述或建议内容。' });
      return;
    }
    // Still running while the records are read, so that they tell of it.
    const action = startLocalDiagnosticAction('feedback_submit');
    try {
      const { ticketNo } = await api.submitFeedback(token, {
        category,
        description: written,
        ...reportOrigin,
        logs: collectFeedbackDiagnostics(),
      });
      action.finish('success');
      clearNativeDiagnostics();
      // Cleared only after success; the failure paths below leave the state as typed.
      setDescription('');
      tellSuccess(typeof ticketNo === 'string' ? ticketNo.trim() : '');
    } catch (error) {
      // Tested before the general handling, so this case finishes as 'blocked' and shows neither
      // the failure notice nor a console error.
      if (error instanceof CrisisInterventionError) {
        action.finish('blocked');
        // Whoever has left already must not be taken further.
        if (navigation.isFocused()) navigation.goBack();
        return;
      }
      action.finish('error');
      const message = userFacingErrorMessage(error, '提交失败，请检查网络后再试。');
      showNotice({ title: '反馈', tone: 'danger', message });
      console.error('submit feedback failed', error);
    }
  }

  return (
    <SettingsPage eyebrow="帮助与支持" title={texts.title} layers={dialog}>
      <View style={styles.form}>
        <Text style={styles.hint}>{texts.hint}</Text>
        {texts === FEEDBACK ? (
          <Text style={styles.reward}>🎁 一旦被采纳，就有神秘奖励等着你！快来帮珀珀变得更好～</Text>
        ) : null}
        <ChipRow label="反馈类型" choices={CATEGORIES} chosen={category} onChoose={setCategory} />
        <TextField
          multiline
          accessibilityLabel="描述"
          placeholder={texts.placeholder}
          value={description}
          onChangeText={setDescription}
          editable={!busy}
          inputStyle={styles.description}
        />
        <Button
          full
          size="lg"
          label={busy ? '提交中…' : texts.submit}
          disabled={busy}
          onPress={() => void run(submit)}
        />
      </View>
    </SettingsPage>
  );
}

const styles = createThemedStyles((colors) => ({
  form: { gap: spacing.lg },
  hint: { fontSize: font.small, lineHeight: 21, color: colors.inkSoft },
  reward: {
    padding: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.brandTint,
    fontSize: font.small,
    lineHeight: 21,
    color: colors.brandDark,
  },
  // Six lines.
  description: { minHeight: 168 },
}));
