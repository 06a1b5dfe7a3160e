/*
 * Draws two sheets for the account's phone number: one works with codes, either to bind a number
 * or to change it in three steps, and the other files a request for manual checking. The state and
 * the handlers that send codes or requests come from the settings object; the components choose
 * texts, fields and handlers by the current step. Both sheets edit the same phone value, so a new
 * number typed in one is still there in the other.
 */
import { FormSheet, TextField, TextLink } from '@/components/ui';
import { codeDigits, VerificationCodeField } from '@/components/VerificationCodeField';
import { normalizeMainlandPhoneInput } from '@/contracts/mainlandPhone';
import { CooldownButton } from './CooldownButton';
import { ReasonField, SheetButtons, SheetHint, SheetText } from './SheetParts';
import type { Settings } from './useSettings';

type Props = { settings: Settings };

/** Binds a number to the account, or moves the account to another one in three steps. */
export function PhoneSheet({ settings }: Props) {
  const { phoneBindFlowStep: step, phoneBindMasked, phoneBindBusy: busy, closePhoneBind } = settings;
  // The fallback also covers an empty mask, so the sentence for the 'current' step still reads
  // properly.
  const current = settings.user?.phoneMasked || '手机号';
  // The entry for the current step is taken from this table on every render. A new step needs its
  // own entry, or there would be nothing to destructure.
  const { progress, text } = {
    bind: {
      progress: null,
      text: '绑定后可以用手机号和短信验证码登录当前账号，原邮箱密码、学习记录、成就和账本均保持不变。验证码不会用于营销。',
    },
    current: {
      progress: '第 1 步，共 3 步',
      text: `先确认当前绑定的 ${current} 仍由你本人掌握。验证通过后才能填写新手机号。`,
    },
    new_phone: {
      progress: '第 2 步，共 3 步',
      text: '当前手机号已经验证。现在填写新的中国大陆手机号，我们会向它发送一条验证码。',
    },
    new_code: {
      progress: '第 3 步，共 3 步',
      text: `验证码已发送到 ${phoneBindMasked || '新手机号'}。验证通过后，新号码会立即接管短信登录，其他账号数据不变。`,
    },
  }[step];

  // Sets the open flags directly instead of calling closePhoneBind, which is the handler for
  // leaving the flow. The goBack of PhoneReviewSheet reverses both flags.
  function openReview() {
    settings.setPhoneBindOpen(false);
    settings.setPhoneRebindManualOpen(true);
  }

  return (
    <FormSheet
      visible={settings.phoneBindOpen}
      title={step === 'bind' ? '绑定手机号' : '更换手机号'}
      onClose={closePhoneBind}
    >
      {progress ? <SheetHint text={progress} /> : null}
      <SheetText text={text} />
      {step === 'current' ? null : (
        <PhoneField settings={settings} placeholder={step === 'bind' ? '中国大陆手机号' : '新的中国大陆手机号'} />
      )}
      {step === 'new_phone' ? (
        <CooldownButton
          variant="confirm"
          deadline={settings.phoneCodeCooldownUntil}
          busy={busy}
          idleLabel="发送到新手机号"
          onPress={settings.sendNewPhoneRebindCode}
        />
      ) : (
        <PhoneCode settings={settings} />
      )}
      {phoneBindMasked && step !== 'new_code' ? (
        <SheetHint text={`验证码已发送到 ${phoneBindMasked}，5 分钟内有效。`} />
      ) : null}
      {step === 'new_phone' ? (
        <>
          <TextLink label="返回重新验证当前手机号" onPress={settings.startRebind} />
          <TextLink label="取消换绑" onPress={closePhoneBind} />
        </>
      ) : (
        <PhoneConfirm settings={settings} />
      )}
      {step === 'current' ? (
        <TextLink
          label="当前手机号已经收不到验证码？申请人工核验"
          accessibilityLabel="当前手机号无法收码，申请人工核验换绑"
          disabled={busy}
          onPress={openReview}
        />
      ) : null}
    </FormSheet>
  );
}

/**
 * Shared by both sheets, which is why it is locked while either of their requests is running. Text
 * that the normalizer does not accept is cut down to its first 11 digits: '138 00a' becomes
 * '13800'.
 */
function PhoneField({ settings, placeholder }: Props & { placeholder: string }) {
  return (
    <TextField
      accessibilityLabel={placeholder}
      placeholder={placeholder}
      value={settings.phoneBindValue}
      // A number copied with its spaces and country code is that number.
      onChangeText={(text) =>
        settings.setPhoneBindValue(normalizeMainlandPhoneInput(text) ?? text.replace(/\D/gu, '').slice(0, 11))
      }
      keyboardType="phone-pad"
      autoComplete="tel"
      editable={!settings.phoneBindBusy && !settings.phoneRebindManualBusy}
    />
  );
}

function PhoneCode({ settings }: Props) {
  const { phoneBindFlowStep: step, phoneBindBusy: busy } = settings;
  // The code for 'new_code' was requested by the button of the step before, so the field is marked
  // as sent and its own sending is disabled. That matters because onSend, for any step but 'bind',
  // is the handler for the current number.
  const sent = step === 'new_code';
  return (
    <VerificationCodeField
      placeholder="6 位验证码"
      entry={{
        code: settings.phoneBindCode,
        type: (text) => settings.setPhoneBindCode(codeDigits(text)),
        until: settings.phoneCodeCooldownUntil,
      }}
      editable={!busy}
      busy={busy}
      idleLabel="获取验证码"
      overrideLabel={sent ? '已发送' : undefined}
      disabledExtra={sent}
      onSend={step === 'bind' ? settings.sendPhoneBindCode : settings.sendCurrentPhoneRebindCode}
    />
  );
}

function PhoneConfirm({ settings }: Props) {
  const { phoneBindFlowStep: step } = settings;
  // Label and handler are chosen as a pair so that they cannot drift apart. The last branch stands
  // for 'new_code', since PhoneSheet shows links instead of this row at 'new_phone'. With "as
  // const" each pair stays a tuple, so the label and the handler keep separate types.
  const [label, confirm] =
    step === 'bind'
      ? (['确认绑定', settings.submitPhoneBind] as const)
      : step === 'current'
        ? (['验证并继续', settings.verifyCurrentPhoneForRebind] as const)
        : (['确认换绑', settings.confirmPhoneRebind] as const);
  return (
    <SheetButtons
      busy={settings.phoneBindBusy}
      onCancel={settings.closePhoneBind}
      confirmLabel={label}
      onConfirm={confirm}
    />
  );
}

/** For whoever gets no codes at the old number any more. */
export function PhoneReviewSheet({ settings }: Props) {
  const { phoneRebindManualBusy: busy } = settings;

  // Serves both the cancel button and the closing of the sheet, so dismissing the request leads
  // back to the code sheet. The flow step is not touched here.
  function goBack() {
    settings.setPhoneRebindManualOpen(false);
    settings.setPhoneBindOpen(true);
  }

  return (
    <FormSheet visible={settings.phoneRebindManualOpen} title="申请人工核验换绑手机号" onClose={goBack}>
      <SheetText
        text={
          '当前号码无法收码时，我们需要人工确认账号确实属于你。会核对大概注册时间、近期学习记录和常用登录方式等信息。\n提交申请不会自动换号；核验完成前，当前账号与登录方式都不会变化。'
        }
      />
      <PhoneField settings={settings} placeholder="希望换成的新手机号" />
      <ReasonField
        placeholder="说一下情况，比如：原号码停机 / 手机号已经注销"
        value={settings.phoneRebindManualReason}
        onChangeText={settings.setPhoneRebindManualReason}
        busy={busy}
      />
      <SheetButtons
        cancelLabel="返回验证码换绑"
        onCancel={goBack}
        confirmLabel="提交申请"
        onConfirm={settings.submitPhoneRebindManualReview}
        busy={busy}
      />
    </FormSheet>
  );
}
