/*
 * Adds checks, notices and the planning of reminders to the general server form. `save` checks the
 * input first, then `form.save` sends the record and hands the server's answer to `replan`, which
 * plans the notifications and reports the result.
 */
import { api } from '@/api';
import { type AppDialogApi, userFacingErrorMessage } from '@/components/ui';
import {
  type CycleCare,
  defaultWellbeingCarePreferences,
  type PartnerCare,
  type WellbeingCarePreferences,
} from '@/contracts/wellbeingCare';
import { isCalendarDay, isTimeOfDay } from '@/core/days';
import { syncWellbeingCareNotifications } from '@/wellbeing/careReminders';
import { useServerForm } from './useServerForm';

/** What came of the reminders after a save. */
const SAVED = {
  scheduled: '珀珀会按你的选择发送普通通知；系统省电或权限设置可能影响送达。',
  disabled: '关怀提醒已关闭，生理期日期也已从服务器清除。',
  permission_required: '系统通知权限尚未开启，因此手机不会显示关怀通知。你可以稍后在本页开启权限。',
  failed: '手机上的关怀提醒暂时没有排好，下次回到澄屿时会再排一次。',
};

export type CareSettings = ReturnType<typeof useCareSettings>;

/** The care record as the page edits it. Saving it plans the reminders anew. */
export function useCareSettings({ showNotice }: AppDialogApi, loaded: (care: WellbeingCarePreferences) => void) {
  const form = useServerForm(defaultWellbeingCarePreferences(), api.getWellbeingCare, loaded);
  const { cycle, partner } = form.value;

  function problem(): [title: string, message: string] | null {
    // The date is required only while cycle care is on.
    if (cycle.enabled && !isCalendarDay(cycle.lastPeriodStart ?? '')) {
      return ['请填写有效日期', '开启生理期关怀前，请按 YYYY-MM-DD 填写最近一次开始日期。'];
    }
    // Both times must be valid even when their care is off, because both parts are sent on every
    // save.
    if (!isTimeOfDay(cycle.reminderTime) || !isTimeOfDay(partner.reminderTime)) {
      return ['请填写有效时间', '提醒时间请使用 24 小时制 HH:mm，例如 20:00。'];
    }
    return null;
  }

  async function replan(saved: WellbeingCarePreferences) {
    // When both are off there is nothing to show, so no permission is requested.
    const wanted = saved.cycle.enabled || saved.partner.enabled;
    // The server has the record by now. A rejection let through from here would reach the catch in
    // `save` and be reported as a failed save.
    const planned = await syncWellbeingCareNotifications(saved, { requestPermission: wanted }).catch((error) => {
      console.warn('wellbeing care notification sync deferred', error);
      return 'failed' as const;
    });
    const complete = planned === 'scheduled' || planned === 'disabled';
    showNotice({
      title: complete ? '关怀设置已保存' : '设置已保存',
      tone: complete ? 'success' : 'warning',
      message: SAVED[planned],
    });
  }

  async function save() {
    const wrong = problem();
    if (wrong) {
      showNotice({ title: wrong[0], tone: 'warning', message: wrong[1] });
      return;
    }
    await form
      .save((token, care) => api.updateWellbeingCare(token, { cycle: care.cycle, partner: care.partner }), replan)
      .catch((error) =>
        showNotice({
          title: '保存失败',
          tone: 'danger',
          message: userFacingErrorMessage(error, '请稍后重试。'),
        }),
      );
  }

  return {
    ...form,
    cycle,
    partner,
    // The form merges top-level fields only, so the whole `cycle` has to go in: { reminderTime:
    // '21:00' } alone would lose the start date. Changes made together belong in one call, as each
    // starts from the `cycle` of the current render.
    changeCycle: (changes: Partial<CycleCare>) => form.change({ cycle: { ...cycle, ...changes } }),
    changePartner: (changes: Partial<PartnerCare>) => form.change({ partner: { ...partner, ...changes } }),
    save,
  };
}
