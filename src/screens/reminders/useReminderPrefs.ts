/*
 * Checks the edited preferences, sends them to the server, and lets the device follow. After the
 * server has answered, `replan` hands the saved record to `keepReminderPrefs`, then syncs the
 * schedule, and shows the notice last.
 */
import { api } from '@/api';
import { type AppDialogApi, userFacingErrorNotice } from '@/components/ui';
import { DEFAULT_REMINDER_PREFS, type ReminderPrefs } from '@/contracts/reminders';
import { isTimeOfDay } from '@/core/days';
import { keepReminderPrefs } from '@/notifications/reminderPrefs';
import { syncScheduleReminders } from '@/notifications/scheduleReminders';
import { useServerForm } from './useServerForm';

/**
 * Null means that the record may be saved. The start may be later than the end, so 22:00 to 08:00
 * passes, while 22:00 to 22:00 is refused. With quiet hours off, the times are not looked at.
 */
function problemOf({ quietEnabled, quietStart, quietEnd }: ReminderPrefs): [title: string, message: string] | null {
  if (!quietEnabled) return null;
  if (!isTimeOfDay(quietStart) || !isTimeOfDay(quietEnd)) {
    return ['请填写有效时间', '免打扰的开始和结束请使用 24 小时制 HH:mm，例如 22:00。'];
  }
  if (quietStart !== quietEnd) return null;
  return ['这样等于没开启', '开始和结束是同一时刻时免打扰不会生效。请把结束时间改成别的时刻，或者直接关掉上面的开关。'];
}

/** Quiet hours and how often a missed plan is reminded of, as the page edits them. */
export function useReminderPrefs({ showNotice }: AppDialogApi) {
  const form = useServerForm<ReminderPrefs>(DEFAULT_REMINDER_PREFS, api.getReminderPrefs);

  async function replan(saved: ReminderPrefs, token: string) {
    // The plans follow within a minute, with the next round of their own.
    await keepReminderPrefs(saved).catch(() => undefined);
    // A failure in this step or the one before is dropped, because the server has already accepted
    // the preferences and the notice about saving still holds.
    await syncScheduleReminders(token, { force: true }).catch(() => undefined);
    const { quietEnabled, quietStart, quietEnd } = saved;
    showNotice({
      title: '提醒设置已保存',
      tone: 'success',
      message: quietEnabled
        ? `${quietStart}–${quietEnd} 之间的提醒会顺延到 ${quietEnd} 再响，不会被丢掉。已排好的计划提醒最多一分钟内按新设置重排。`
        : '免打扰已关闭，提醒会按原定时间响。已排好的计划提醒最多一分钟内按新设置重排。',
    });
  }

  async function save() {
    const trimmed = (prefs: ReminderPrefs) => ({
      ...prefs,
      quietStart: prefs.quietStart.trim(),
      quietEnd: prefs.quietEnd.trim(),
    });
    // The check sees the times trimmed just as they are sent, so a stray space around 22:00
    // neither blocks the save nor reaches the server.
    const problem = problemOf(trimmed(form.value));
    if (problem) {
      showNotice({ title: problem[0], tone: 'warning', message: problem[1] });
      return;
    }
    await form
      .save((token, prefs) => api.setReminderPrefs(token, trimmed(prefs)), replan)
      .catch((error) =>
        showNotice({
          title: '保存失败',
          tone: 'danger',
          message: userFacingErrorNotice(error, { impact: '提醒设置没有改动。', fallback: '请稍后重试。' }),
        }),
      );
  }

  return { ...form, save };
}
