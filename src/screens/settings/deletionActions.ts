/*
 * Deletes the account on the server, then signs the device out, and keeps the two results apart in
 * what it tells the user. The way the account signs in decides whether an SMS code or a password
 * is asked for. The device is touched only after the server call has resolved; a failure before
 * that is told as unreachable, refused or unknown. Super administrators are turned away both when
 * opening the sheet and when confirming.
 */
import { api } from '@/api';
import { isRefusal, NetworkError } from '@/api/errors';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { AppAlert } from '@/components/ui';
import { verificationCooldownUntil } from '@/components/VerificationCodeCooldown';
import { isWholeCode } from '@/components/VerificationCodeField';
import type { SettingsAccountActionInputs } from './createSettingsAccountActions';
import { createSheetRequests, isWaiting } from './sheetRequests';

const PROTECTED = '超级管理员账号受保护';
const REFUSED = '密码不正确或网络异常，账号未被删除。';
const UNKNOWN = '没有收到服务器的明确答复，账号可能已经注销。请稍后再点一次「永久注销」确认结果。';

/** Without a marker on the phone the next start knows of nothing to finish. */
const leavesNoMarker = (error: unknown) =>
  error instanceof Error && /_(?:barrier_unavailable|user_unavailable|user_invalid)$/u.test(error.message);

/** How an account proves that it may be deleted. One that came by e-mail code has to set a password first. */
export type DeletionProof = 'sms' | 'password' | 'none';
/**
 * Any other provider, undefined included, falls back to password.
 */
export function deletionProofOf(authProvider: string | undefined): DeletionProof {
  if (authProvider === 'phone_sms') return 'sms';
  return authProvider === 'email_code' ? 'none' : 'password';
}

/** Deletes the account for good, and what this device holds of it. */
export function deletionActions(settings: SettingsAccountActionInputs) {
  const { token, deleteBusy: busy, deletePassword, isSuperAdmin } = settings;
  const { succeed, warn, fail, request } = createSheetRequests(settings);
  const setBusy = settings.setDeleteBusy;
  const proof = deletionProofOf(settings.user?.authProvider);

  function clearFields() {
    settings.setDeletePassword('');
    settings.setDeleteSmsCode('');
  }
  function closeDeleteAccount() {
    settings.setDeleteModalOpen(false);
    clearFields();
  }

  /** The account is gone; now the device forgets it. Gives what to tell about that. */
  async function leave(): Promise<string> {
    try {
      await settings.logout({ accountDeleted: true });
      return '你的账号与业务数据已永久删除，无法恢复；为证明曾取得同意，最小同意凭证会按隐私政策继续保留。感谢你的使用。';
    } catch (error) {
      // A second, plain logout is tried because the first one failed. Its own error is swallowed,
      // so the first error decides the message.
      await settings.logout().catch(() => undefined);
      // For example, bookkeeping_local_erasure_user_unavailable matches and leads to clearing the
      // app data by hand, while account_erasure_incomplete does not and announces a retry at the
      // next start.
      return leavesNoMarker(error)
        ? '云端账号已经永久删除，但本机两处安全存储都暂时不可写。请在系统设置中清除澄屿的应用数据，避免旧的本地草稿或凭证副本残留。'
        : '云端账号已经永久删除。本机仍有一项清理需要重试，退出并重新打开澄屿后会在恢复登录前继续处理。';
    }
  }

  return {
    closeDeleteAccount,

    openDeleteAccount() {
      if (isSuperAdmin) {
        return warn(
          PROTECTED,
          '超级管理员不能在 App 内自助注销，避免后台失去唯一管理者。如确需注销，请先把超级管理员身份转移给另一个账号。',
        );
      }
      clearFields();
      settings.setDeleteModalOpen(true);
    },

    async sendDeleteSmsCode() {
      if (!token || busy || isWaiting(settings.deleteSmsCooldownUntil)) return;
      await request({
        setBusy,
        failed: ['验证码发送失败', '请稍后重试。'],
        async send() {
          const { maskedPhone, retryAfterSeconds } = await api.requestDeleteAccountSmsCode(token);
          settings.setDeleteSmsCooldownUntil(verificationCooldownUntil(retryAfterSeconds));
          succeed('验证码已发送', `已发送到 ${maskedPhone}，请在 5 分钟内完成确认。`);
        },
      });
    },

    async handleDeleteAccount() {
      if (!token || busy) return;
      if (isSuperAdmin) {
        settings.setDeleteModalOpen(false);
        return warn(PROTECTED, '请先把超级管理员身份转移给另一个账号，再申请注销。');
      }
      const code = settings.deleteSmsCode.trim();
      if (proof === 'sms' && !isWholeCode(code)) return warn('注销账号', '请先获取并输入 6 位短信验证码。');
      // The proof none lands here too, so such an account also needs a password before it can go
      // on.
      if (proof !== 'sms' && deletePassword === '') return warn('注销账号', '请输入登录密码以确认。');

      // Set by hand rather than through request, so that it stays on while leave() is still
      // clearing the device.
      setBusy(true);
      try {
        await (proof === 'sms' ? api.deleteAccount(token, undefined, code) : api.deleteAccount(token, deletePassword));
      } catch (error) {
        setBusy(false);
        if (error instanceof NetworkError) return fail('注销失败', userFacingErrorMessage(error, UNKNOWN));
        // A refusal is a clear no, so the account still stands. After other errors the deletion
        // may have gone through, and neither result may be claimed.
        return isRefusal(error) ? fail('注销失败', REFUSED) : fail('还不能确认是否注销', UNKNOWN);
      }
      const told = await leave();
      // A failed logout comes back from leave() as text, not as an error, so the sheet still
      // closes and busy still ends.
      closeDeleteAccount();
      setBusy(false);
      AppAlert.alert('账号已注销', told);
    },
  };
}
