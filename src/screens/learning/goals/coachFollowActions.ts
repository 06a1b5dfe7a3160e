/*
 * Builds the handlers for switching the daily reminder on or off and for requesting AI advice.
 * Switching on runs from the dialog through the notification permission to the server; switching
 * off needs only the dialog. Results and errors are written to the page's state. The page's values
 * are read when the handlers are created, so they must be created anew after the page changes.
 */
import { api } from '@/api';
import { type AiEntryHandlers, runAiEntry } from '@/components/aiEntryDialogs';
import { AppAlert, type AppDialogApi } from '@/components/ui';
import type { AiEntryResolution } from '@/contracts/aiEntryAvailability';
import { LEARNING_COACH_FOLLOW_DEFAULT_TIME } from '@/contracts/learning/coachFollow';
import { links } from '@/native/links';
import { requestNotificationPermissionInteractive } from '@/notifications/reminderChannel';
import { aiCoachAdviceFailureView } from './coachAdvice';
import { messageOf } from './coachModel';
import type { GoalsPage } from './useGoalsPage';

type Inputs = {
  page: GoalsPage;
  dialog: AppDialogApi;
  coachEntry: AiEntryResolution;
  aiEntryHandlers: AiEntryHandlers;
};

const openSettings = () =>
  void links
    .openAppSettings()
    .catch(() => AppAlert.alert('在浏览器里开启通知', '请在浏览器的网站设置里允许澄屿发送通知，再回来开启提醒。'));

/** The coach's daily reminder, and its advice in a model's words. */
export function createCoachFollowActions({ page, dialog, coachEntry, aiEntryHandlers }: Inputs) {
  const { token, coachFollow, coachFollowBusy, recommendations, coachLoading } = page;
  const { showNotice, showDialog } = dialog;
  const time = coachFollow?.reminderTime ?? LEARNING_COACH_FOLLOW_DEFAULT_TIME;

  // The shown setting changes only with the server's answer, so after a failure the previous one
  // stays, next to the error. Both outcomes reach the last line, which lifts the busy flag.
  async function updateCoachFollow(enabled: boolean, reminderTime: string) {
    if (coachFollowBusy) return;
    page.setCoachFollowBusy(true);
    try {
      page.setCoachFollow(await api.updateLearningCoachFollow(token, { confirmed: true, enabled, reminderTime }));
      page.setCoachFollowError(null);
    } catch (error) {
      const message = messageOf(error);
      page.setCoachFollowError(message);
      showNotice({ title: '学习提醒没有更新', tone: 'danger', message });
    }
    page.setCoachFollowBusy(false);
  }

  // The server is asked only once permission is granted, so no reminder is switched on that the
  // device would not show. A permanent denial offers the way to the system settings, because
  // asking again would bring up no prompt; any other refusal just gets a message.
  async function enable() {
    const permission = await requestNotificationPermissionInteractive();
    if (permission === 'granted') return updateCoachFollow(true, time);
    if (permission === 'denied_permanently') {
      const message = '系统已不再弹出授权框。澄屿暂未创建自动学习提醒；你可以到系统设置开启通知后再回来。';
      return AppAlert.alert('需要开启通知权限', message, [
        { text: '暂不开启', style: 'cancel' },
        { text: '去系统设置', onPress: openSettings },
      ]);
    }
    AppAlert.alert('暂未开启提醒', '你没有授予通知权限，因此澄屿没有创建自动学习提醒。需要时可再次开启。');
  }

  const confirmCoachFollowEnable = () =>
    showDialog({
      title: '开启“跟随学习进度”？',
      message: `澄屿会在每天 ${time} 维护一条系统学习提醒，并根据主目标和新的答题、复习证据更新“下一步”。不会修改你自己创建的计划，随时可以关闭。`,
      actions: [
        { label: '取消', cancel: true },
        { label: '同意并开启', onPress: () => void enable() },
      ],
    });

  const confirmCoachFollowDisable = () =>
    showDialog({
      title: '关闭自动学习提醒？',
      tone: 'danger',
      message: '只会移除学习教练维护的这一条提醒，你自己创建的计划不会变化。',
      actions: [
        { label: '取消', cancel: true },
        { label: '关闭', tone: 'danger', onPress: () => void updateCoachFollow(false, time) },
      ],
    });

  async function requestCoachAdvice() {
    // runAiEntry comes first so that its handlers run even when the later checks would end the
    // request silently.
    if (!runAiEntry(coachEntry, aiEntryHandlers) || coachLoading || recommendations?.state !== 'ready') return;
    // Every write after the request asks isCurrent first. An answer that no longer counts changes
    // nothing, not even the loading flag, which then belongs to a newer request.
    const isCurrent = page.advices.next();
    page.setCoachLoading(true);
    page.setCoachFailure(null);
    try {
      const advice = await api.requestAiCoachAdvice(token);
      if (isCurrent()) page.setCoachAdvice(advice);
    } catch (error) {
      if (!isCurrent()) return;
      // Earlier advice stays in place during loading and is removed only here, so advice and
      // failure are not left side by side.
      page.setCoachAdvice(null);
      page.setCoachFailure(aiCoachAdviceFailureView(error));
    }
    if (isCurrent()) page.setCoachLoading(false);
  }

  return { confirmCoachFollowEnable, confirmCoachFollowDisable, updateCoachFollow, requestCoachAdvice };
}

export type CoachFollowActions = ReturnType<typeof createCoachFollowActions>;
