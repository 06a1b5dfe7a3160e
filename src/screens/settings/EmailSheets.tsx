/*
 * Draws the sheets with which an account's email address is verified, added, changed or, when the
 * old one is out of reach, put forward for a check by hand. What is typed goes straight into
 * `settings`, whose handlers send and check the codes, so the sheets can be closed or switch steps
 * without holding anything themselves. Verifying and binding share one waiting time between codes;
 * the change keeps another for its own codes. The request for a check by hand opens from the
 * change sheet and reads the new address typed there.
 */
import { Text } from 'react-native';
import { EmailCodeHelp } from '@/components/CodeHelp';
import { EmailDomainSuggestions } from '@/components/EmailDomainSuggestions';
import { emailInput } from '@/components/emailInput';
import { Button, createThemedStyles, FormSheet, font, TextField, TextLink, useAppTheme } from '@/components/ui';
import { codeDigits, VerificationCodeField } from '@/components/VerificationCodeField';
import { type EmailStage, EXAMPLE_ADDRESS, liveEmailAdvice } from '@/utils/emailAdvice';
import { CooldownButton } from './CooldownButton';
import { EmailCodeSent, ReasonField, SheetButtons, SheetHint, SheetText } from './SheetParts';
import type { Settings } from './useSettings';

type Props = { settings: Settings };

/** Confirms that the account's address belongs to the user. */
export function EmailVerifySheet({ settings }: Props) {
  // `sentTo` doubles as a flag: while it is empty no code counts as sent, and the button offers a
  // first code instead of another one.
  const { emailVerifyBusy: busy, emailVerifySentTo: sentTo } = settings;

  // Drops the code and the address it went to, but not emailCodeCooldownUntil. Closing and
  // reopening the sheet therefore does not cut the wait for the next code short.
  function close() {
    settings.setEmailVerifyOpen(false);
    settings.setEmailVerifyCode('');
    settings.setEmailVerifySentTo('');
  }

  return (
    <FormSheet visible={settings.emailVerifyOpen} title="验证邮箱" onClose={close}>
      <SheetText
        text={`我们会把 6 位验证码发到 ${settings.user?.email || '你的邮箱'}。验证只是确认这个邮箱确实是你的，邮箱、密码和学习记录都不会变。`}
      />
      <VerificationCodeField
        placeholder="邮件里的 6 位数字"
        entry={{
          code: settings.emailVerifyCode,
          type: (text) => settings.setEmailVerifyCode(codeDigits(text)),
          until: settings.emailCodeCooldownUntil,
        }}
        editable={!busy}
        busy={busy}
        idleLabel={sentTo ? '重新发送' : '获取验证码'}
        onSend={settings.sendAccountEmailCode}
      />
      <EmailCodeSent sentTo={sentTo} />
      <SheetButtons
        busy={busy}
        onCancel={close}
        confirmLabel="确认验证"
        onConfirm={settings.submitAccountEmailVerify}
      />
    </FormSheet>
  );
}

/** Gives the account an address. */
export function EmailBindSheet({ settings }: Props) {
  const { emailBindBusy: busy, emailBindSentTo: sentTo, closeEmailBind } = settings;

  /** A code that was sent to another address is of no use any more. */
  function change(email: string, stage: EmailStage) {
    // Text and stage are stored together, as the advice on the address depends on both.
    settings.setEmailBindValue(email);
    settings.setEmailBindStage(stage);
    // The suggestion was made for the earlier text, so it goes with the first edit, whether or not
    // a code is out.
    settings.setEmailBindSuggestion(null);
    // With no code sent from this sheet there is nothing to take back. Stopping here also leaves
    // alone a waiting time that another sheet began, since it is the same field.
    if (!sentTo) return;
    settings.setEmailBindCode('');
    settings.setEmailBindSentTo('');
    // Zero ends the wait, so the new address can get its code at once.
    settings.setEmailCodeCooldownUntil(0);
  }

  // Leaving the field sets only the stage and does not go through `change`. Otherwise a mere loss
  // of focus would throw away a code that was sent to an unchanged address.
  return (
    <FormSheet visible={settings.emailBindOpen} title="补填邮箱" onClose={closeEmailBind}>
      <SheetText
        text={
          '绑定并验证邮箱后，可用邮箱验证码登录，无需设置或记住密码。\n已有的登录方式继续可用，学习记录、成就和账本都不变。'
        }
      />
      <AddressField
        settings={settings}
        placeholder={`要绑定的邮箱，例如 ${EXAMPLE_ADDRESS}`}
        value={settings.emailBindValue}
        stage={settings.emailBindStage}
        kept={settings.emailBindSuggestion}
        asksForSuggestion
        busy={busy}
        onChange={change}
        onSettled={() => settings.setEmailBindStage('settled')}
      />
      <VerificationCodeField
        placeholder="邮件里的 6 位数字"
        entry={{
          code: settings.emailBindCode,
          type: (text) => settings.setEmailBindCode(codeDigits(text)),
          until: settings.emailCodeCooldownUntil,
        }}
        editable={!busy}
        busy={busy}
        idleLabel={sentTo ? '重新发送' : '获取验证码'}
        onSend={settings.sendEmailBindCode}
      />
      <EmailCodeSent sentTo={sentTo} canChangeAddress />
      <SheetButtons
        busy={busy}
        onCancel={closeEmailBind}
        confirmLabel="确认绑定"
        onConfirm={settings.submitEmailBind}
      />
    </FormSheet>
  );
}

type AddressFieldProps = Props & {
  placeholder: string;
  value: string;
  /**
   * "typing" while keys come in, "settled" once the field is left or submitted or a ready address
   * is picked. The advice is asked for with this stage.
   */
  stage: EmailStage;
  /** An address that was suggested for an earlier try. */
  kept?: string | null;
  /**
   * Adds only the question above the button; the button that takes over a suggestion appears
   * without it too.
   */
  asksForSuggestion?: boolean;
  busy: boolean;
  /**
   * Brings the address and its stage in one call, so the parent can store both before the next
   * render.
   */
  onChange(email: string, stage: EmailStage): void;
  /**
   * Reports that typing has ended. It carries no text, because the parent already has the latest.
   */
  onSettled(): void;
};

/** An address with what can be said about it while it is typed. */
function AddressField({
  settings,
  placeholder,
  value,
  stage,
  kept = null,
  asksForSuggestion,
  busy,
  onChange,
  onSettled,
}: AddressFieldProps) {
  useAppTheme();
  // Worked out afresh on each render from the value and its stage, so it cannot lag behind what is
  // typed.
  const advice = liveEmailAdvice(value, { stage, corrections: settings.emailDomainCorrections });
  const typed = value.trim() !== '';
  // A suggestion for the present text goes before one kept from an earlier try, and `??` turns to
  // the kept one only when there is no present one. A blank field offers neither, so a kept
  // address does not linger after everything was deleted.
  const suggestion = typed ? (advice.suggestion ?? kept) : null;
  // Picking an address, from the list or from the button, counts as settled at once, since it is
  // complete and not in the middle of being typed.
  return (
    <>
      <TextField
        accessibilityLabel="邮箱地址"
        placeholder={placeholder}
        value={value}
        onChangeText={(text) => onChange(text, 'typing')}
        onBlur={onSettled}
        onSubmitEditing={onSettled}
        editable={!busy}
        {...emailInput}
      />
      <EmailDomainSuggestions value={value} disabled={busy} onSelect={(email) => onChange(email, 'settled')} />
      {advice.showProblem ? (
        <Text accessibilityLiveRegion="polite" style={styles.problem}>
          {advice.message}
        </Text>
      ) : null}
      {asksForSuggestion && typed && advice.ok && advice.suggestion ? (
        <SheetHint text={`你是不是想写 ${advice.suggestion}？`} />
      ) : null}
      {suggestion ? (
        <Button
          label={`改成 ${suggestion}`}
          variant="secondary"
          size="sm"
          disabled={busy}
          onPress={() => onChange(suggestion, 'settled')}
        />
      ) : null}
    </>
  );
}

/**
 * The keys are the values of emailChangeFlowStep. The total of three is written out in the sheet's
 * text, so a further step needs an entry here, one in the lookup of components and a change to
 * that text.
 */
const STEP_NUMBERS = { current: 1, new_email: 2, new_code: 3 };

/** Moves the account to another address: prove the old one, name the new one, prove that. */
export function EmailChangeSheet({ settings }: Props) {
  const { emailChangeFlowStep: step, emailChangeBusy: busy, closeEmailChange } = settings;
  // The capital letter makes JSX take this as a component. The three functions stand at module
  // level and keep their identity between renders, so a field is not mounted anew, and does not
  // lose focus, while somebody types. Another step is another component, and React drops the old
  // one; the drafts outlast that because they live in `settings`.
  const Step = { current: ProveCurrentEmail, new_email: NameNewEmail, new_code: ProveNewEmail }[step];
  // The way to a check by hand and the cancel button stand outside the step, so they are there in
  // all three; a running request disables both.
  return (
    <FormSheet visible={settings.emailChangeOpen} title="邮箱与账号找回" onClose={closeEmailChange}>
      <SheetHint text={`第 ${STEP_NUMBERS[step]} 步，共 3 步`} />
      <Step settings={settings} />
      <TextLink
        label="原来那个邮箱已经收不到信了？点这里申请人工核验"
        disabled={busy}
        onPress={() => settings.setEmailChangeManualOpen(true)}
      />
      <Button label="取消" variant="ghost" size="lg" full disabled={busy} onPress={closeEmailChange} />
    </FormSheet>
  );
}

function ProveCurrentEmail({ settings }: Props) {
  const { emailChangeBusy: busy } = settings;
  // Nothing is recorded before the first code goes out, hence the optional access. Until then the
  // step shows only the send button; the code field and the button to go on appear once there is a
  // code to enter.
  const sentTo = settings.emailChangeSentTo?.current;
  return (
    <>
      <SheetText
        text={`先确认当前邮箱 ${settings.user?.email || '（无）'} 仍由你本人掌握。验证通过后，下一步才会让你填写新邮箱。`}
      />
      <CooldownButton
        deadline={settings.emailChangeCooldownUntil}
        busy={busy}
        idleLabel={sentTo ? '重新发送' : '发送到当前邮箱'}
        onPress={settings.sendCurrentEmailChangeCode}
      />
      {sentTo ? (
        <>
          <CodeField
            placeholder="当前邮箱收到的 6 位数字"
            value={settings.emailChangeCurrentCode}
            onChangeText={settings.setEmailChangeCurrentCode}
            busy={busy}
          />
          <EmailCodeSent sentTo={sentTo} />
          <Button label="验证并继续" size="lg" full loading={busy} onPress={settings.verifyCurrentEmailForChange} />
        </>
      ) : null}
    </>
  );
}

/**
 * The confirm variant waits on the same deadline as the send button of the first step, so the
 * deadline set for one code applies to the other as long as it stands. No earlier suggestion is
 * passed on here: only one for the present text is offered.
 */
function NameNewEmail({ settings }: Props) {
  const { emailChangeBusy: busy } = settings;
  return (
    <>
      <SheetText text="当前邮箱已验证。现在填写一个能长期收信的新邮箱，我们只会把第二封验证码发到这里。" />
      <AddressField
        settings={settings}
        placeholder={`新邮箱，例如 ${EXAMPLE_ADDRESS}`}
        value={settings.emailChangeValue}
        stage={settings.emailChangeStage}
        busy={busy}
        onChange={(email, stage) => {
          // Unlike the edit in the binding sheet, this clears no code, because the field for the
          // new address's code belongs to the next step.
          settings.setEmailChangeValue(email);
          settings.setEmailChangeStage(stage);
        }}
        onSettled={() => settings.setEmailChangeStage('settled')}
      />
      <CooldownButton
        variant="confirm"
        deadline={settings.emailChangeCooldownUntil}
        busy={busy}
        idleLabel="发送到新邮箱"
        onPress={settings.sendNewEmailChangeCode}
      />
    </>
  );
}

function ProveNewEmail({ settings }: Props) {
  const { emailChangeBusy: busy, emailChangeValue } = settings;
  // The address the code went to is preferred. Without it, the help falls back on what was typed
  // and the text on a general word.
  const sentTo = settings.emailChangeSentTo?.next;
  return (
    <>
      <SheetText
        text={`最后验证新邮箱。验证码已发到 ${sentTo || '新邮箱'}；成功后其它设备会退出登录，这台设备会保持登录。`}
      />
      <CodeField
        placeholder="新邮箱收到的 6 位数字"
        value={settings.emailChangeNewCode}
        onChangeText={settings.setEmailChangeNewCode}
        busy={busy}
      />
      <EmailCodeHelp sentTo={sentTo || emailChangeValue} canChangeAddress />
      <Button label="确认更换邮箱" size="lg" full loading={busy} onPress={settings.submitEmailChange} />
    </>
  );
}

/**
 * onChangeText receives what codeDigits has made of the text, not the raw input.
 */
type CodeFieldProps = { placeholder: string; value: string; onChangeText(code: string): void; busy: boolean };

/**
 * A code field without a send button, for the steps where sending is a control of its own or
 * already done. The placeholder is also the spoken label, so it has to say which mailbox is meant.
 * `one-time-code` lets the system offer a code it has received.
 */
function CodeField({ placeholder, value, onChangeText, busy }: CodeFieldProps) {
  return (
    <TextField
      accessibilityLabel={placeholder}
      placeholder={placeholder}
      value={value}
      onChangeText={(text) => onChangeText(codeDigits(text))}
      keyboardType="number-pad"
      autoComplete="one-time-code"
      editable={!busy}
    />
  );
}

/** For whoever gets no mail at the old address any more. It lies over the change, which stays as it is. */
export function EmailReviewSheet({ settings }: Props) {
  const { emailChangeManualBusy: busy } = settings;
  // Only hides the sheet. The reason stays in `settings`, so closing it does not discard what was
  // written, and the step of the change underneath is not touched.
  const close = () => settings.setEmailChangeManualOpen(false);
  // The new address cannot be edited here; it is taken from the draft of the change. If that is
  // blank after trimming, a note in its place asks for it to be filled in there.
  return (
    <FormSheet visible={settings.emailChangeManualOpen} title="申请人工核验换绑" onClose={close}>
      <SheetText
        text={[
          '旧邮箱收不到信的话，正常的换绑流程走不通——那一步是用来确认"是你本人在换"的。',
          '这种情况我们只能人工核对：会问你一些只有本人答得上来的事（大概什么时候注册的、最近在学什么）， 核实之后由我们帮你改。',
          '提交之后账号不会有任何变化，我们联系上你之前，你现在的登录方式照常能用。',
        ].join('\n')}
      />
      <SheetHint text={`想换成的新邮箱：${settings.emailChangeValue.trim() || '（还没填，上一步填一下更好办）'}`} />
      <ReasonField
        placeholder="说一下情况，比如：原来的公司邮箱注销了 / 学校邮箱毕业停用了"
        value={settings.emailChangeManualReason}
        onChangeText={settings.setEmailChangeManualReason}
        busy={busy}
      />
      <SheetButtons
        busy={busy}
        onCancel={close}
        confirmLabel="提交申请"
        onConfirm={settings.submitEmailChangeManualReview}
      />
    </FormSheet>
  );
}

/**
 * Only AddressField draws with these; the rest of the sheets take their look from shared parts.
 */
const styles = createThemedStyles((colors) => ({
  problem: { fontSize: font.small, lineHeight: 19, color: colors.warning },
}));
