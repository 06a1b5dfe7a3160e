import { useRef } from 'react';
import { Text, type TextInput, View } from 'react-native';
import { EmailCodeHelp } from '@/components/CodeHelp';
import { emailInput } from '@/components/emailInput';
import { supportDialog } from '@/components/supportDialog';
import {
  type AppDialogApi,
  Button,
  createThemedStyles,
  ErrorLine,
  FormSheet,
  font,
  radius,
  spacing,
  TextField,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import { VerificationCodeField } from '@/components/VerificationCodeField';
import type { KnownCapabilities } from '@/contracts/account';
import { PUBLIC_LINKS } from '@/legal/publicLinks';
import { signInStyles } from './signInStyles';
import type { Recovery } from './useRecovery';

const SUPPORT = PUBLIC_LINKS.supportDouyinName;

type Props = {
  recovery: Recovery;
  capabilities: KnownCapabilities;
  showDialog: AppDialogApi['showDialog'];
};

/** The two ways back for someone who forgot the password: a code by e-mail, or a person who checks. */
export function RecoverySheet({ recovery, capabilities, showDialog }: Props) {
  useAppTheme();
  const { visible, busy, close } = recovery;
  const openManualRecovery = () =>
    showDialog(
      supportDialog(
        `联系${SUPPORT}人工核验`,
        '选择平台打开主页后，请私信说明“澄屿忘记密码”，并提供注册邮箱或用户名；请不要发送密码、验证码或其他账号的隐私信息。管理员核验后会协助重置。',
      ),
    );

  return (
    <FormSheet visible={visible} title="找回登录密码" onClose={close}>
      {capabilities.sms ? (
        <Text style={signInStyles.hint}>
          验证过手机号的账号可以不用重置：回登录页选「手机号」，收个短信验证码就能直接登录。
        </Text>
      ) : null}
      <Text style={signInStyles.hint}>
        {capabilities.emailCode
          ? '用账号绑定的邮箱重置密码；没有邮箱或已无法收信，可在下方联系人工。'
          : '自助重置暂时用不了（服务器现在发不出邮件），请走下面的人工核验。'}
      </Text>
      {capabilities.emailCode ? <ResetByEmail recovery={recovery} /> : null}
      <TextLink label="取消" onPress={close} disabled={busy} />
      <View style={styles.manual}>
        <WayTitle way={capabilities.emailCode ? '方式二' : '方式一'} title="用不了上面那条，联系人工核验" amber />
        <Text style={signInStyles.hint}>
          没有绑定邮箱或已无法收信时，提供注册邮箱或用户名申请核验。请勿发送密码或验证码。
        </Text>
        <Button label={`联系${SUPPORT} · 人工核验`} variant="secondary" full onPress={openManualRecovery} />
      </View>
    </FormSheet>
  );
}

function ResetByEmail({ recovery }: { recovery: Recovery }) {
  useAppTheme();
  const { form, edit, code, busy, sendEmailResetCode, submitEmailReset } = recovery;
  const codeInput = useRef<TextInput>(null);
  const password = useRef<TextInput>(null);
  const repeated = useRef<TextInput>(null);
  return (
    <>
      <WayTitle way="方式一" title="用账号绑定的邮箱，收验证码重置" />
      <Text style={signInStyles.hint}>填写当前绑定的邮箱。之前未验证过也可以使用；重置成功后会同时完成邮箱验证。</Text>
      <TextField
        accessibilityLabel="注册时用的邮箱"
        placeholder="注册时用的邮箱"
        value={form.email}
        onChangeText={(email) => edit({ email })}
        editable={!busy}
        {...emailInput}
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={() => codeInput.current?.focus()}
      />
      <VerificationCodeField
        ref={codeInput}
        placeholder="6 位验证码"
        entry={code}
        busy={busy}
        editable={!busy}
        onSend={sendEmailResetCode}
        idleLabel={code.sentTo ? '重新发送' : '获取验证码'}
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={() => password.current?.focus()}
      />
      {code.sentTo ? (
        <>
          <Text style={signInStyles.hint}>
            {`如果 ${code.sentTo} 绑定了澄屿账号，验证码已发送，10 分钟内有效。未收到可查看下方帮助。`}
          </Text>
          <EmailCodeHelp sentTo={code.sentTo} />
        </>
      ) : null}
      <TextField
        ref={password}
        accessibilityLabel="新密码"
        placeholder="新密码（至少 8 位）"
        value={form.password}
        onChangeText={(text) => edit({ password: text })}
        editable={!busy}
        secureTextEntry
        autoComplete="new-password"
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={() => repeated.current?.focus()}
      />
      <TextField
        ref={repeated}
        accessibilityLabel="再次输入新密码"
        placeholder="再次输入新密码"
        value={form.repeated}
        onChangeText={(text) => edit({ repeated: text })}
        editable={!busy}
        secureTextEntry
        autoComplete="new-password"
        returnKeyType="go"
        onSubmitEditing={submitEmailReset}
      />
      <ErrorLine text={form.error} />
      <Button label="用邮箱验证码重置" size="lg" full loading={busy} onPress={submitEmailReset} />
      <Text style={signInStyles.hint}>重置成功后，其他设备上的登录状态会全部退出，需要重新登录。</Text>
      <View style={styles.divider} />
    </>
  );
}

function WayTitle({ way, title, amber }: { way: string; title: string; amber?: boolean }) {
  useAppTheme();
  return (
    <View style={styles.way}>
      <Text style={[styles.badge, amber && styles.amberBadge]}>{way}</Text>
      <Text style={styles.wayTitle}>{title}</Text>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  way: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  badge: {
    paddingHorizontal: spacing.sm,
    paddingVertical: 2,
    borderRadius: radius.pill,
    overflow: 'hidden',
    color: colors.brandDark,
    backgroundColor: colors.brandTintStrong,
    fontSize: font.tiny,
    lineHeight: 18,
    fontWeight: font.w_semibold,
  },
  amberBadge: { color: colors.ink, backgroundColor: colors.surface },
  wayTitle: { flex: 1, color: colors.ink, fontSize: font.body, lineHeight: 21, fontWeight: font.w_semibold },
  divider: { height: 1, backgroundColor: colors.line },
  manual: {
    gap: spacing.md,
    padding: spacing.lg,
    borderWidth: 1,
    borderColor: colors.warning,
    borderRadius: radius.lg,
    backgroundColor: colors.warningTint,
  },
}));
