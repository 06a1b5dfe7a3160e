/*
 * Drives the phone sheet of the settings page: a plain binding, or a move to another number
 * through the steps current, new_phone and new_code. The steps share one number field, one code
 * field, one busy flag and one cooldown, so moving on clears what the next step must not inherit.
 * Verifying the current number yields a proof that both later steps send along. Restarting or
 * closing ends contactChange, so a late answer is dropped.
 */
import { api } from '@/api';
import type { AppDialogApi } from '@/components/ui';
import { verificationCooldownUntil } from '@/components/VerificationCodeCooldown';
import { isWholeCode } from '@/components/VerificationCodeField';
import type { PhoneCodeSent } from '@/contracts/account';
import { normalizeMainlandPhoneInput } from '@/contracts/mainlandPhone';
import type { Generation } from '@/core/generation';
import type { AuthContextValue } from '@/session/authContext';
import type { SettingsFields } from './settingsFields';
import { createSheetRequests, isWaiting, reloadApart } from './sheetRequests';

export type SettingsPhoneActionInputs = SettingsFields &
  Pick<AppDialogApi, 'showNotice'> &
  Pick<AuthContextValue, 'token' | 'refreshSession' | 'requestPhoneBindCode' | 'bindPhone'> & {
    /** Ends when the change of number or address is given up or begun anew. */
    contactChange: Generation;
  };

/** Binds a phone number, moves the account to another one, or asks a person to do it. */
export function createSettingsPhoneActions(settings: SettingsPhoneActionInputs) {
  const { token, phoneBindBusy: busy, phoneCodeCooldownUntil, phoneRebindProof: proof } = settings;
  const { succeed, warn, request } = createSheetRequests(settings);
  // A falsy result stands for a number that is not acceptable, and the handlers that need a number
  // turn it down. The two steps for the current number do not look at it, since the server works
  // from the token.
  const phone = normalizeMainlandPhoneInput(settings.phoneBindValue);
  const code = settings.phoneBindCode.trim();
  const setBusy = settings.setPhoneBindBusy;
  const held = busy || isWaiting(phoneCodeCooldownUntil);

  // Shared by the three senders. It runs on the server's answer, so a failed request starts no
  // wait and leaves the shown number as it was.
  function sent({ maskedPhone, retryAfterSeconds }: PhoneCodeSent) {
    settings.setPhoneBindMasked(maskedPhone);
    settings.setPhoneCodeCooldownUntil(verificationCooldownUntil(retryAfterSeconds));
  }

  // Leaves the step, the proof and the cooldown alone; startRebind resets those itself, and a
  // plain binding keeps its running wait.
  function clearFields() {
    settings.setPhoneBindValue('');
    settings.setPhoneBindCode('');
    settings.setPhoneBindMasked('');
  }

  function startRebind() {
    // Makes isWanted() false for a code request still under way, which could otherwise move the
    // sheet to new_code after the proof was cleared.
    settings.contactChange.bump();
    settings.setPhoneBindFlowStep('current');
    clearFields();
    settings.setPhoneRebindProof('');
    settings.setPhoneCodeCooldownUntil(0);
  }

  function closePhoneBind() {
    // The reset sets the step to current, so the change to bind has to come after it; in the other
    // order the sheet would reopen in the middle of a rebind.
    startRebind();
    settings.setPhoneBindFlowStep('bind');
    settings.setPhoneBindOpen(false);
  }

  return {
    /** Back to the first step of a change: the current number has to be verified again. */
    startRebind,
    closePhoneBind,

    async sendPhoneBindCode() {
      if (held) return;
      if (!phone) return warn('绑定手机号', '请输入有效的中国大陆手机号。');
      await request({
        setBusy,
        failed: ['验证码发送失败', '请稍后重试。'],
        send: async () => sent(await settings.requestPhoneBindCode(phone)),
      });
    },

    async submitPhoneBind() {
      if (busy) return;
      if (!phone || !isWholeCode(code)) return warn('绑定手机号', '请填写手机号和 6 位验证码。');
      await request({
        setBusy,
        failed: ['绑定失败', '验证码不正确或网络异常，请稍后重试。'],
        async send() {
          // Goes through the session, and no reload is asked for afterwards; confirmPhoneRebind
          // calls the API directly and does ask for one.
          await settings.bindPhone(phone, code);
          settings.setPhoneBindOpen(false);
          clearFields();
          succeed('手机号已绑定', '以后可以使用手机号和短信验证码登录同一个账号，原邮箱密码登录仍然保留。');
        },
      });
    },

    async sendCurrentPhoneRebindCode() {
      if (!token || held) return;
      await request({
        setBusy,
        failed: ['验证码发送失败', '请稍后重试。'],
        send: async () => sent(await api.requestCurrentPhoneRebindCode(token)),
      });
    },

    async verifyCurrentPhoneForRebind() {
      if (!token || busy) return;
      if (!isWholeCode(code)) return warn('验证当前手机号', '请填写当前手机号收到的 6 位验证码。');
      await request({
        setBusy,
        failed: ['验证失败', '验证码不正确或已过期，请重新获取。'],
        async send() {
          const { rebindToken } = await api.verifyCurrentPhoneForRebind(token, code);
          settings.setPhoneRebindProof(rebindToken);
          // The same field takes the new number's code later, so the used one has to go, along
          // with the mask and the wait that belonged to the current number.
          settings.setPhoneBindCode('');
          settings.setPhoneBindMasked('');
          settings.setPhoneCodeCooldownUntil(0);
          settings.setPhoneBindFlowStep('new_phone');
        },
      });
    },

    async sendNewPhoneRebindCode() {
      if (!token || !proof || held) return;
      if (!phone) return warn('填写新手机号', '请输入有效的中国大陆手机号。');
      await request({
        setBusy,
        failed: ['验证码发送失败', '请检查新手机号后重试。'],
        async send() {
          const isWanted = settings.contactChange.next();
          const answer = await api.requestNewPhoneRebindCode(token, proof, phone);
          // The last step is of no use without the proof, which went with the change.
          if (!isWanted()) return;
          sent(answer);
          // Empties the field for the code just sent. The number stays, because confirmPhoneRebind
          // sends it again together with the proof and the code.
          settings.setPhoneBindCode('');
          settings.setPhoneBindFlowStep('new_code');
        },
      });
    },

    async confirmPhoneRebind() {
      if (!token || !proof || busy) return;
      if (!phone || !isWholeCode(code)) return warn('验证新手机号', '请填写新手机号收到的 6 位验证码。');
      await request({
        setBusy,
        failed: ['换绑失败', '验证码不正确或验证已过期，请重新开始。'],
        async send() {
          await api.confirmPhoneRebind(token, proof, phone, code);
          reloadApart(settings);
          // Besides closing the sheet this discards the used proof, so another change has to begin
          // with the current number.
          closePhoneBind();
          succeed('手机号已换好', '新手机号已经可以接收登录验证码；原邮箱、密码、学习记录、成就和账本都没有变化。');
        },
      });
    },

    async submitPhoneRebindManualReview() {
      if (!token || settings.phoneRebindManualBusy) return;
      // A valid new number is needed but no proof, so this way is open to someone who cannot
      // receive codes on the current number.
      if (!phone) return warn('填写新手机号', '请填写希望换成的中国大陆手机号。');
      await request({
        setBusy: settings.setPhoneRebindManualBusy,
        failed: ['提交失败', '请稍后重试，或者到「问题反馈」里说一声。'],
        async send() {
          const reason = settings.phoneRebindManualReason.trim();
          const { message } = await api.requestPhoneRebindManualReview(token, phone, reason);
          settings.setPhoneRebindManualOpen(false);
          settings.setPhoneRebindManualReason('');
          closePhoneBind();
          succeed('已收到申请', message);
        },
      });
    },
  };
}
