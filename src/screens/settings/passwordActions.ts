/*
 * Changes the login password by means of a code mailed to the account's address. One handler asks
 * for the code and starts the wait; the other checks the code, the length and the repetition
 * before it sends anything. Both turn a missing address into a state of the sheet instead of a
 * plain failure, and a successful change wipes the fields the same way closing does.
 */
import { verificationCooldownUntil } from '@/components/VerificationCodeCooldown';
import { isWholeCode } from '@/components/VerificationCodeField';
import type { SettingsAccountActionInputs } from './createSettingsAccountActions';
import { createSheetRequests, isWaiting } from './sheetRequests';

const MIN_LENGTH = 8;

/** A new password by a code to the account's address; the old one is not asked for. */
export function passwordActions(settings: SettingsAccountActionInputs) {
  const { passwordBusy: busy, newPassword } = settings;
  const { succeed, warn, request } = createSheetRequests(settings);
  const setBusy = settings.setPasswordBusy;

  // The code cooldown is left out, so closing and reopening the sheet does not shorten the wait.
  function closePasswordModal() {
    settings.setPasswordOpen(false);
    settings.setPasswordCode('');
    settings.setPasswordCodeSentTo('');
    settings.setPasswordNoEmail(false);
    settings.setNewPassword('');
    settings.setConfirmPassword('');
  }

  /** Without an address there is no code: the sheet then leads to binding one. */
  function missesEmail(error: unknown) {
    // The result tells request whether the error has been dealt with; on false the ordinary
    // failure text is still needed.
    const missing = settings.isNoEmailError(error);
    if (missing) settings.setPasswordNoEmail(true);
    return missing;
  }

  return {
    closePasswordModal,

    async sendPasswordChangeCode() {
      if (busy || isWaiting(settings.emailCodeCooldownUntil)) return;
      await request({
        setBusy,
        failed: ['验证码发送失败', '请稍后重试。'],
        handled: missesEmail,
        async send() {
          const { maskedEmail, retryAfterSeconds } = await settings.requestLoginPasswordChangeCode();
          settings.setPasswordCodeSentTo(maskedEmail);
          settings.setEmailCodeCooldownUntil(verificationCooldownUntil(retryAfterSeconds));
          // A code that went out shows there is an address, so an earlier no-address state is
          // taken back.
          settings.setPasswordNoEmail(false);
        },
      });
    },

    async submitPasswordChange() {
      if (busy) return;
      const code = settings.passwordCode.trim();
      if (!isWholeCode(code)) return warn('修改密码', '请填写邮件里的 6 位验证码。');
      // The password is not trimmed, so spaces count: 'abc 1234' has length 8 and passes,
      // 'abc1234' has 7 and is turned down.
      if (newPassword.length < MIN_LENGTH) return warn('修改密码', '新密码至少需要 8 位。');
      if (newPassword !== settings.confirmPassword) return warn('修改密码', '两次输入的新密码不一致。');
      await request({
        setBusy,
        failed: ['修改失败', '验证码不正确或已过期，请重新获取。'],
        handled: missesEmail,
        async send() {
          const { emailVerifiedByThisChange } = await settings.changeLoginPassword(code, newPassword);
          closePasswordModal();
          // Closing does not lift the wait, so it is done here; the e-mail sheets share it.
          settings.setEmailCodeCooldownUntil(0);
          const more = emailVerifiedByThisChange ? '顺带一提：你的邮箱也因为这次验证码完成验证了 🌱' : '请记好新密码。';
          succeed('密码已修改', `其它设备上的旧会话已经失效，这台设备会继续保持登录。${more}`);
        },
      });
    },
  };
}
