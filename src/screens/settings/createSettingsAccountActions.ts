/*
 * Gathers the handlers for the account part of the settings page into one object and defines the
 * inputs they share. Picture, consent, password and deletion handlers come from their own modules;
 * the launcher icon, data export, logout and pet renaming are handled here. State values are read
 * as they stood when the object was built and written through setters, so the object must be
 * rebuilt after a redraw for its busy checks and fields to be current.
 */
import { api } from '@/api';
import type { AppDialogApi } from '@/components/ui';
import type { Generation } from '@/core/generation';
import { shareUserDataExport } from '@/export/userData';
import { syncEffectiveMipoAppearance } from '@/pet/appearance';
import { DEFAULT_LAUNCHER_SKIN_ID, setLauncherIconFollowingOutfit, syncLauncherIcon } from '@/pet/launcherIcon';
import type { AuthContextValue } from '@/session/authContext';
import { consentActions } from './consentActions';
import { deletionActions } from './deletionActions';
import { passwordActions } from './passwordActions';
import { pictureActions } from './pictureActions';
import type { SettingsFields } from './settingsFields';
import { createSheetRequests } from './sheetRequests';

export type SettingsAccountActionInputs = SettingsFields &
  Pick<AppDialogApi, 'showNotice' | 'showDialog' | 'confirmDialog'> &
  Pick<
    AuthContextValue,
    | 'token'
    | 'user'
    | 'updateAvatar'
    | 'logout'
    | 'setAiAuthorization'
    | 'setPublicContentContributionAuthorization'
    | 'requestLoginPasswordChangeCode'
    | 'changeLoginPassword'
  > & {
    isSuperAdmin: boolean;
    isNoEmailError(error: unknown): boolean;
    /** Ends with the session, and when the user leaves the page. */
    visit: Generation;
  };

/** What the rows and sheets of the settings page do to the account and its pet. */
export const createSettingsAccountActions = (settings: SettingsAccountActionInputs) => ({
  ...pictureActions(settings),
  ...consentActions(settings),
  ...passwordActions(settings),
  ...deletionActions(settings),
  ...rowActions(settings),
});

const MAX_NAME = 2;

function rowActions(settings: SettingsAccountActionInputs) {
  const { token, exportBusy, logoutBusy, renameBusy } = settings;
  const { succeed, warn, request } = createSheetRequests(settings);
  return {
    async onToggleLauncherFollow(on: boolean) {
      settings.setLauncherFollowOutfit(on);
      await setLauncherIconFollowingOutfit(on);
      if (!on) syncLauncherIcon(DEFAULT_LAUNCHER_SKIN_ID);
      else if (token) {
        // A failed fetch becomes null and skips the icon update, so a lost connection neither
        // raises an error here nor moves the switch back.
        const pet = await api.getPet(token).catch(() => null);
        // Reads the switch again, which may be off by now.
        if (pet) await syncEffectiveMipoAppearance(pet);
      }
    },

    async handleExportData() {
      if (!token || exportBusy) return;
      await request({
        setBusy: settings.setExportBusy,
        failed: ['导出失败', '网络不太顺，待会儿再试～'],
        async send() {
          // Taken before the download starts. The callback below throws once this turn is over,
          // which stops an export that was fetched for a session that has since ended.
          const isCurrent = settings.visit.next();
          await shareUserDataExport(await api.exportMyData(token), () => {
            if (!isCurrent()) throw new Error('登录状态已变化，请在当前账号重试');
          });
        },
      });
    },

    async handleLogoutPress() {
      if (logoutBusy) return;
      const leaving = await settings.confirmDialog({
        title: '退出当前账号？',
        message: '账号和云端数据都会保留，下次仍可用原来的方式登录。',
        icon: 'log-out-outline',
        confirmLabel: '退出登录',
      });
      if (!leaving) return;
      await request({
        setBusy: settings.setLogoutBusy,
        failed: ['暂时没能退出', '本机登录凭据没有清理完成，请稍后重试。'],
        send: () => settings.logout(),
      });
    },

    async submitRename() {
      const name = settings.renameVal.trim();
      if (!name || !token || renameBusy) return;
      // Spreading counts code points, not UTF-16 units: 🌱 counts as 1 here, where length would
      // give 2. An emoji joined from several code points still counts as several.
      if ([...name].length > MAX_NAME) return warn('名字最多 2 个字哦～');
      await request({
        setBusy: settings.setRenameBusy,
        failed: ['没改成', '网络不太顺，待会儿再试～'],
        async send() {
          const { charged } = await api.setPetName(token, name);
          // The sheet closes only after the server has taken the name, so a failed request leaves
          // the typed text in place for another try.
          settings.setRenameOpen(false);
          settings.setRenameVal('');
          // A charge of 0 leaves out the remark about coins; a charge of 5 adds it with that
          // number.
          succeed('改好啦', `以后就叫它「${name}」啦～${charged ? `（扣了 ${charged} 金币）` : ''}`);
        },
      });
    },
  };
}
