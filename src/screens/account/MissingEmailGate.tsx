/*
 * Shows the page that holds an account back until it has proven a phone number or an email
 * address. All input, sending and checking lives in useRecoveryContact; this component draws its
 * state and passes events back to it. Around that it steers tellingTheNews, a flag shared with
 * useMissingEmailGate, so that the page stays until the good news has been read. Support and
 * logging out remain as ways out for someone who can prove neither.
 */
import { useEffect } from 'react';
import { Text, View } from 'react-native';
import { CharacterFace } from '@/components/CharacterFace';
import { emailInput } from '@/components/emailInput';
import { supportDialog } from '@/components/supportDialog';
import {
  Button,
  Card,
  createThemedStyles,
  ErrorLine,
  font,
  spacing,
  Tabs,
  TextField,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import { VerificationCodeField } from '@/components/VerificationCodeField';
import { PUBLIC_LINKS } from '@/legal/publicLinks';
import { missingEmailGateCopy, missingEmailGateExitTestID } from '@/onboarding/missingEmailGate';
import { GatePage, LeaveButton } from './GatePage';
import { tellingTheNews } from './useMissingEmailGate';
import { type ContactMethod, useRecoveryContact } from './useRecoveryContact';

/**
 * Keyed by ContactMethod, so a further method does not compile until it has its own message.
 */
const NEWS: Record<ContactMethod, string> = {
  phone: '手机号已验证。以后忘记密码或换设备时，可以用短信验证码回到这个账号。',
  email: '邮箱已验证。以后忘记密码或换设备时，可以用邮箱验证码回到这个账号。',
};

export function MissingEmailGate() {
  useAppTheme();
  const { showNotice, showDialog, dialog } = useAppDialog();
  // Lowers the flag; used after a failure and when the success notice is closed.
  const release = () => tellingTheNews.set(false);
  // The flag lives outside the component and would outlast it. If the page goes while the flag is
  // up, for instance by logging out, this lowers it again.
  useEffect(() => () => tellingTheNews.set(false), []);
  // Three moments steer the flag: the start raises it, a failure lowers it, and a success leaves
  // it up until the notice is pressed.
  const contact = useRecoveryContact({
    // Raised at the start and not at the success, because the session may learn of the new contact
    // before onVerified runs, and the page would then vanish without its notice.
    onStart: () => tellingTheNews.set(true),
    onFailed: release,
    // Takes the method from the call, so the message fits what was proven.
    onVerified: (method) =>
      showNotice({ title: '已经留好啦', message: NEWS[method], tone: 'success', onPress: release }),
  });
  const { method, capabilities, ready, busy, submitting, code } = contact;
  // While the answer is awaited both tabs stay open and the line about an unavailable way is held
  // back; otherwise it would flash up on each visit.
  const asking = capabilities.status === 'loading';
  // A code counts as sent once sentTo is filled, so a request that failed before any success still
  // reads 获取验证码.
  const sendLabel = code.sentTo ? '重新发送' : '获取验证码';

  // Only opens a dialog, so the entries on the page stay as they are.
  const contactSupport = () =>
    showDialog(
      supportDialog(
        `联系${PUBLIC_LINKS.supportDouyinName}`,
        '如果原来的邮箱或手机号已经不能用了，可以联系人工核验。请说明账号情况，但不要发送密码或验证码。',
      ),
    );

  // Two conditions lock the parts. busy stops typing, sending, submitting and leaving while
  // something runs. A way that is not ready blocks only the sending of a code and leaves out the
  // submit button, while the tabs, support and logging out stay usable.
  return (
    <GatePage>
      <Card style={styles.card}>
        <View style={styles.heading}>
          <CharacterFace animation="happy" size={56} />
          <View style={styles.headings}>
            <Text style={styles.eyebrow}>珀珀提醒</Text>
            <Text accessibilityRole="header" style={styles.title}>
              {missingEmailGateCopy.title}
            </Text>
          </View>
        </View>
        <Text style={styles.text}>{missingEmailGateCopy.body}</Text>
      </Card>
      <Tabs
        choices={[
          { value: 'phone', label: missingEmailGateCopy.phoneLabel, available: asking || capabilities.sms },
          { value: 'email', label: missingEmailGateCopy.emailLabel, available: asking || capabilities.emailCode },
        ]}
        chosen={method}
        onChoose={contact.choose}
      />
      <Card style={styles.card}>
        {method === 'phone' ? (
          <TextField
            label="手机号"
            placeholder="中国大陆手机号"
            value={contact.phone}
            onChangeText={contact.typePhone}
            keyboardType="phone-pad"
            autoComplete="tel"
            maxLength={18}
            editable={!busy}
          />
        ) : (
          <EmailField contact={contact} />
        )}
        <VerificationCodeField
          label="验证码"
          placeholder="6 位数字"
          entry={{ ...code, type: contact.typeCode }}
          editable={!busy}
          busy={busy || !ready}
          onSend={contact.send}
          idleLabel={sendLabel}
          accessibilityIdleLabel={sendLabel}
          accessibilityCooldownSuffix="验证码"
          returnKeyType="done"
          onSubmitEditing={contact.submit}
        />
        {code.sentTo ? <Text style={styles.hint}>{`已发往 ${code.sentTo}，请在有效期内填写。`}</Text> : null}
        {asking ? <Text style={styles.hint}>正在确认可用的验证方式…</Text> : null}
        {!asking && !ready ? (
          <Text style={styles.hint}>这条验证通道暂时不可用，请选择另一种方式或联系人工帮助。</Text>
        ) : null}
        <ErrorLine text={contact.error} />
        {ready ? (
          <View testID={missingEmailGateExitTestID(method === 'phone' ? 'bind_phone' : 'bind_email')}>
            <Button
              label={method === 'phone' ? '验证手机号并继续' : '验证邮箱并继续'}
              size="lg"
              full
              disabled={busy}
              loading={submitting}
              onPress={contact.submit}
            />
          </View>
        ) : null}
      </Card>
      <View style={styles.actions}>
        <View testID={missingEmailGateExitTestID('contact_support')}>
          <Button
            label={missingEmailGateCopy.supportLabel}
            variant="secondary"
            full
            disabled={busy}
            onPress={contactSupport}
          />
        </View>
        <LeaveButton
          label={missingEmailGateCopy.logoutLabel}
          disabled={busy}
          testID={missingEmailGateExitTestID('logout')}
        />
      </View>
      {dialog}
    </GatePage>
  );
}

/**
 * Has two forms. An account that already has an address sees it under 当前邮箱 and cannot change it,
 * only prove it; without one the field is open for typing.
 */
function EmailField({ contact }: { contact: ReturnType<typeof useRecoveryContact> }) {
  const { accountEmail, email, suggestion, busy, typeEmail } = contact;
  return (
    <>
      <TextField
        label={accountEmail ? '当前邮箱' : '邮箱地址'}
        placeholder="xiaoyu@qq.com"
        value={email}
        onChangeText={typeEmail}
        {...emailInput}
        editable={!busy && !accountEmail}
      />
      {suggestion ? (
        <Button
          label={`改成 ${suggestion}`}
          variant="secondary"
          size="sm"
          disabled={busy}
          onPress={contact.takeSuggestion}
        />
      ) : null}
    </>
  );
}

const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.md },
  heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  headings: { flex: 1, gap: 2 },
  eyebrow: { color: colors.brand, fontSize: font.small, lineHeight: 18, fontWeight: font.w_semibold },
  title: { color: colors.ink, fontSize: font.h2, lineHeight: 26, fontWeight: font.w_bold },
  text: { color: colors.inkSoft, fontSize: font.body, lineHeight: 24 },
  hint: { color: colors.muted, fontSize: font.small, lineHeight: 19 },
  actions: { gap: spacing.sm },
}));
