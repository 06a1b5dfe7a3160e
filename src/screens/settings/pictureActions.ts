/*
 * Builds the handlers for the two pictures on the settings page: the user's own avatar and the one
 * the pet shows in the chat. A change of the user's avatar goes from consent through the album to
 * one sending helper, which also serves removal by sending null. A change of the pet's picture
 * starts from a list dialog and either clears the custom picture or picks, converts and sends a
 * new one. Failures in picking or sending end as a notice, and each request lowers its busy flag
 * whichever way it ends.
 */
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { avatarData, pickAvatar } from './avatarPicture';
import type { SettingsAccountActionInputs } from './createSettingsAccountActions';
import { createSheetRequests } from './sheetRequests';

const PET_PICTURE = '搭子头像';
/**
 * Title and fallback text as one tuple, so it can be spread into pick and handed to request; both
 * steps then report failure in the same words.
 */
const PET_FAILED = [PET_PICTURE, '换头像失败，稍后再试。'] as const;
const USER_FAILED = ['头像', '更换头像失败，请稍后再试。'] as const;

/** The user's own picture, and the one that the pet shows in the chat. */
export function pictureActions(settings: SettingsAccountActionInputs) {
  const { token, mipoBusy, updateAvatar, showDialog, confirmDialog } = settings;
  const { succeed, fail, request } = createSheetRequests(settings);

  /** Null when nothing was chosen, or nothing that can be read, of which the user is told. */
  async function pick(title: string, fallback: string) {
    try {
      return await pickAvatar();
    } catch (error) {
      fail(title, userFacingErrorMessage(error, fallback));
      return null;
    }
  }

  // Takes a function, not a ready value, so that reading the picture happens inside send: the busy
  // flag is already up, and a failed read reaches the same notice as a failed upload.
  const setUserPicture = (avatar: () => Promise<string | null>) =>
    request({
      setBusy: settings.setAvatarBusy,
      failed: USER_FAILED,
      handled(error) {
        console.error('avatar update failed', error);
        // False leaves the failure unhandled, so request still shows its notice after the log
        // entry.
        return false;
      },
      send: async () => updateAvatar(await avatar()),
    });

  async function followOutfit(session: string) {
    settings.setMipoBusy(true);
    try {
      await api.setMipoAvatar(session, null);
      succeed(PET_PICTURE, '设置好了，聊天头像会跟着当前装扮变化。');
    } catch {
      fail(PET_PICTURE, '没改成，待会儿再试～');
    } finally {
      settings.setMipoBusy(false);
    }
  }

  async function choosePetPicture(session: string) {
    const picture = await pick(...PET_FAILED);
    // Stops before the busy flag is raised; pick has already told the user of any failure.
    if (!picture) return;
    await request({
      setBusy: settings.setMipoBusy,
      failed: PET_FAILED,
      async send() {
        await api.setMipoAvatar(session, await avatarData(picture));
        succeed(PET_PICTURE, '换好啦。自定义头像会优先显示，不会被换装自动覆盖。');
      },
    });
  }

  return {
    async handleChangeAvatar() {
      const agreed = await confirmDialog({
        title: '更换头像',
        message: '需要访问你的相册以选择头像图片，仅在你主动更换头像时使用，不会读取或上传其它照片。',
        confirmLabel: '去选择',
      });
      // A refusal short-circuits here, so the album is not opened without consent.
      const picture = agreed && (await pick(...USER_FAILED));
      if (picture) await setUserPicture(() => avatarData(picture));
    },

    async handleRemoveAvatar() {
      const question = { title: '头像', message: '恢复成默认的昵称首字母头像？', confirmLabel: '确定' };
      if (await confirmDialog(question)) await setUserPicture(async () => null);
    },

    handleChangeMipoAvatar() {
      // The check also narrows token to a string for the callbacks below, which keep using this
      // one.
      if (!token || mipoBusy) return;
      showDialog({
        layout: 'list',
        title: '搭子聊天头像',
        message: '默认跟随珀珀当前装扮。你也可以从相册自定义；自定义后会一直优先显示，直到重新选择跟随装扮。',
        actions: [
          { label: '从相册自定义', icon: 'images-outline', onPress: () => void choosePetPicture(token) },
          { label: '跟随当前装扮', icon: 'sparkles-outline', onPress: () => void followOutfit(token) },
          { label: '取消', cancel: true },
        ],
      });
    },
  };
}
