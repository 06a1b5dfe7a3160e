/*
 * Runs the e-mail jobs of the settings page: verifying the address on record, binding one, moving
 * the account to another, and asking for a manual change. The handlers that call the server first
 * check their input and the busy flag, then give the call to a shared request helper with a busy
 * setter and failure texts. A change goes through current address, new address and new code in
 * that order. The proof gained in the first step is needed by the later two, and contactChange
 * tells whether a late answer still counts.
 */
import { api } from '@/api';
import type { AppDialogApi } from '@/components/ui';
import { verificationCooldownUntil } from '@/components/VerificationCodeCooldown';
import { isWholeCode } from '@/components/VerificationCodeField';
import type { Generation } from '@/core/generation';
import type { AuthContextValue } from '@/session/authContext';
import { adviseEmail, type DomainCorrections, suggestionFromError } from '@/utils/emailAdvice';
import type { SettingsFields } from './settingsFields';
import { createSheetRequests, isWaiting, reloadApart } from './sheetRequests';

export type SettingsEmailActionInputs = SettingsFields &
  Pick<AppDialogApi, 'showNotice'> &
  Pick<AuthContextValue, 'token' | 'user' | 'refreshSession' | 'changeAccountEmailSequential'> & {
    emailDomainCorrections: DomainCorrections;
    /** Ends when the change of number or address is given up or begun anew. */
    contactChange: Generation;
  };

const BAD_CODE = '验证码不正确或已过期，请重新获取。';
const NOT_SENT = ['验证码发送失败', '请稍后重试。'] as const;

/** Verifies, binds and changes the address of the account, or asks a person to do it. */
export const createSettingsEmailActions = (settings: SettingsEmailActionInputs) => ({
  ...verifying(settings),
  ...binding(settings),
  ...changing(settings),
});

function verifying(settings: SettingsEmailActionInputs) {
  const { token, emailVerifyBusy: busy } = settings;
  const { succeed, warn, request } = createSheetRequests(settings);
  const setBusy = settings.setEmailVerifyBusy;
  return {
    async sendAccountEmailCode() {
      const email = settings.user?.email?.trim();
      // This cooldown is shared with binding and with the password sheet, so a code sent from one
      // of them holds back sending from the others.
      if (!email || busy || isWaiting(settings.emailCodeCooldownUntil)) return;
      await request({
        setBusy,
        failed: NOT_SENT,
        async send() {
          const { maskedEmail, retryAfterSeconds } = await api.requestEmailCode(email, 'bind_email');
          settings.setEmailVerifySentTo(maskedEmail);
          settings.setEmailCodeCooldownUntil(verificationCooldownUntil(retryAfterSeconds));
        },
      });
    },

    async submitAccountEmailVerify() {
      if (!token || busy) return;
      const code = settings.emailVerifyCode.trim();
      if (!isWholeCode(code)) return warn('验证邮箱', '请填写邮件里的 6 位验证码。');
      await request({
        setBusy,
        failed: ['验证失败', BAD_CODE],
        async send() {
          const { alreadyVerified } = await api.verifyAccountEmail(token, code);
          // Not awaited, so closing the sheet and telling the user do not wait for any reload it
          // starts.
          reloadApart(settings);
          settings.setEmailVerifyOpen(false);
          settings.setEmailVerifyCode('');
          settings.setEmailVerifySentTo('');
          // The code has done its work, so the shared wait is lifted and another sheet can ask for
          // its own code at once.
          settings.setEmailCodeCooldownUntil(0);
          succeed(
            '邮箱已验证',
            alreadyVerified
              ? '这个邮箱之前就已经验证过了，不用再验一次。'
              : '以后找回账号会更稳妥。邮箱本身没有变化，登录方式也不受影响。',
          );
        },
      });
    },
  };
}

function binding(settings: SettingsEmailActionInputs) {
  const { token, emailBindBusy: busy } = settings;
  const { succeed, warn, request } = createSheetRequests(settings);
  const setBusy = settings.setEmailBindBusy;

  // Keeps an address suggested by the server's error for the sheet to offer. The answer is false
  // on both paths, so finding a suggestion does not count as having handled the error.
  function takeSuggestion(error: unknown) {
    const suggestion = suggestionFromError(error);
    if (suggestion) settings.setEmailBindSuggestion(suggestion);
    return false;
  }

  // Marks the field as settled, checks the typed address and warns when it is not acceptable.
  // Sending and submitting both go through here, but the warning alone stops nothing: callers have
  // to test ok themselves.
  function settledAdvice() {
    settings.setEmailBindStage('settled');
    const advice = adviseEmail(settings.emailBindValue, settings.emailDomainCorrections);
    if (!advice.ok) warn('邮箱格式', advice.message ?? '请填写正确的邮箱地址。');
    return advice;
  }

  // Resets the sheet but leaves the code cooldown alone, so closing and reopening does not shorten
  // the wait. submitEmailBind lifts the cooldown itself after a success.
  function closeEmailBind() {
    settings.setEmailBindOpen(false);
    settings.setEmailBindValue('');
    settings.setEmailBindCode('');
    settings.setEmailBindSentTo('');
    settings.setEmailBindSuggestion(null);
    settings.setEmailBindStage('typing');
  }

  return {
    closeEmailBind,

    async sendEmailBindCode() {
      if (busy || isWaiting(settings.emailCodeCooldownUntil)) return;
      const { ok, email, suggestion } = settledAdvice();
      // Set before the ok test, so a rejected address can still come with its suggestion, and the
      // result of an earlier try is replaced either way.
      settings.setEmailBindSuggestion(suggestion);
      if (!ok) return;
      await request({
        setBusy,
        failed: NOT_SENT,
        handled: takeSuggestion,
        async send() {
          const { maskedEmail, retryAfterSeconds } = await api.requestEmailCode(email, 'bind_email');
          settings.setEmailBindSentTo(maskedEmail);
          settings.setEmailCodeCooldownUntil(verificationCooldownUntil(retryAfterSeconds));
        },
      });
    },

    async submitEmailBind() {
      if (!token || busy) return;
      // Checked again because the text may have been edited since the code was sent.
      const { ok, email } = settledAdvice();
      if (!ok) return;
      const code = settings.emailBindCode.trim();
      if (!isWholeCode(code)) return warn('补填邮箱', '请填写邮件里的 6 位验证码。');
      await request({
        setBusy,
        failed: ['绑定失败', BAD_CODE],
        handled: takeSuggestion,
        async send() {
          const bound = await api.bindAccountEmail(token, email, code);
          reloadApart(settings);
          closeEmailBind();
          settings.setEmailCodeCooldownUntil(0);
          // Names the address the server reports as bound, not the text in the field.
          succeed(
            '邮箱已绑定',
            `${bound.email} 已经绑好并完成验证。以后忘了密码，收一封发到这个邮箱的验证码就能自己重设。原来的用户名和密码照常能登录。`,
          );
        },
      });
    },
  };
}

function changing(settings: SettingsEmailActionInputs) {
  const { token, emailChangeBusy: busy, emailChangeCurrentProof: proof } = settings;
  const { succeed, warn, request } = createSheetRequests(settings);
  const setBusy = settings.setEmailChangeBusy;
  // Worked out when the handlers are built, so it is as fresh as the last redraw. Only sending
  // looks at the cooldown; verifying and submitting test busy alone, since a code has to be usable
  // while the next one is still barred.
  const held = busy || isWaiting(settings.emailChangeCooldownUntil);
  // Computed on each build without a warning; a bad address is first reported when the user asks
  // for the code to the new address.
  const advice = adviseEmail(settings.emailChangeValue, settings.emailDomainCorrections);

  function closeEmailChange() {
    // Ends the change in progress. An answer still on its way to sendNewEmailChangeCode then finds
    // isWanted() false and cannot put the cleared sheet back at new_code.
    settings.contactChange.bump();
    settings.setEmailChangeOpen(false);
    settings.setEmailChangeValue('');
    settings.setEmailChangeStage('typing');
    settings.setEmailChangeFlowStep('current');
    settings.setEmailChangeCurrentProof('');
    settings.setEmailChangeCurrentCode('');
    settings.setEmailChangeNewCode('');
    settings.setEmailChangeSentTo(null);
    settings.setEmailChangeCooldownUntil(0);
  }

  return {
    closeEmailChange,

    async sendCurrentEmailChangeCode() {
      if (!token || held) return;
      await request({
        setBusy,
        failed: NOT_SENT,
        async send() {
          const { maskedCurrentEmail, retryAfterSeconds } = await api.requestCurrentEmailChangeCode(token);
          // Replaces the whole object, which also drops a next address left from an earlier round.
          settings.setEmailChangeSentTo({ current: maskedCurrentEmail });
          settings.setEmailChangeCooldownUntil(verificationCooldownUntil(retryAfterSeconds));
        },
      });
    },

    async verifyCurrentEmailForChange() {
      if (!token || busy) return;
      const code = settings.emailChangeCurrentCode;
      if (!isWholeCode(code)) return warn('先验证当前邮箱', '请填写当前邮箱收到的 6 位验证码。');
      await request({
        setBusy,
        failed: ['当前邮箱没有验证成功', BAD_CODE],
        async send() {
          const { currentProof } = await api.confirmCurrentEmailChangeCode(token, code);
          // Without this proof both later steps return at their first guard, so it is stored
          // together with the move to new_email.
          settings.setEmailChangeCurrentProof(currentProof);
          settings.setEmailChangeFlowStep('new_email');
          // Both addresses share this one cooldown. The wait for the current address would
          // otherwise hold back the first code to the new one.
          settings.setEmailChangeCooldownUntil(0);
        },
      });
    },

    async sendNewEmailChangeCode() {
      if (!token || !proof || held) return;
      settings.setEmailChangeStage('settled');
      if (!advice.ok) return warn('邮箱格式', advice.message ?? '请填写正确的新邮箱地址。');
      await request({
        setBusy,
        failed: ['新邮箱验证码没有发出', '请稍后重试。'],
        async send() {
          // Taken before the request leaves, so that closing the sheet during the wait is noticed;
          // taken after the answer, it could not tell.
          const isWanted = settings.contactChange.next();
          const answer = await api.requestNewEmailChangeCode(token, advice.email, proof);
          // The last step is of no use without the proof, which went with the change.
          if (!isWanted()) return;
          // The updater keeps what is stored at that moment: { current: 'a' } becomes { current:
          // 'a', next: 'b' }. A null spreads to nothing and leaves just next.
          settings.setEmailChangeSentTo((sentTo) => ({ ...sentTo, next: answer.maskedNewEmail }));
          settings.setEmailChangeFlowStep('new_code');
          settings.setEmailChangeCooldownUntil(verificationCooldownUntil(answer.retryAfterSeconds));
        },
      });
    },

    async submitEmailChange() {
      // An address that fails the check ends the submit without a notice; the step that sends the
      // code is the one that explains it.
      if (!token || !proof || busy || !advice.ok) return;
      const code = settings.emailChangeNewCode;
      if (!isWholeCode(code)) return warn('验证新邮箱', '请填写新邮箱收到的 6 位验证码。');
      await request({
        setBusy,
        failed: ['换绑失败', BAD_CODE],
        async send() {
          // This goes through the session rather than the API module, and no reloadApart follows
          // as it does after verifying and binding.
          const { email } = await settings.changeAccountEmailSequential(advice.email, code, proof);
          closeEmailChange();
          succeed('邮箱已更换', `以后登录和找回密码都用 ${email}。为了安全，其它设备上的登录已经退出，这台不受影响。`);
        },
      });
    },

    async submitEmailChangeManualReview() {
      if (!token || settings.emailChangeManualBusy) return;
      await request({
        setBusy: settings.setEmailChangeManualBusy,
        failed: ['提交失败', '请稍后重试，或者到「问题反馈」里说一声。'],
        async send() {
          // Sent trimmed but without the address check, so an address the check turns down can
          // still reach the person who decides.
          const email = settings.emailChangeValue.trim();
          const reason = settings.emailChangeManualReason.trim();
          const { message } = await api.requestEmailChangeManualReview(token, email, reason);
          // Only the request form closes here; a change in progress keeps its step and its proof.
          settings.setEmailChangeManualOpen(false);
          settings.setEmailChangeManualReason('');
          succeed('已收到申请', message);
        },
      });
    },
  };
}
