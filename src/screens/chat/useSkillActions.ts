/*
 * Carries out the buttons of a chat reply. The returned handler dispatches on the action's kind:
 * navigate goes to go, send_message to sendMessage, and the rest to settle. A confirmed write
 * passes from settle to follow, and for a reminder on to remindOf; each returns the sentence that
 * settle finally shows as a toast. The state they share is room.tokenStates, which holds the
 * progress of each confirmation token and keeps one token from being settled twice.
 */
import { api } from '@/api';
import { ApiError } from '@/api/errors';
import { guideReminderPermissions } from '@/components/guideReminderPermissions';
import type { ChatActionAnswer } from '@/contracts/chat';
import { parseLearningActionQuickLink } from '@/contracts/learningActionLink';
import type { ChatSkillAction } from '@/contracts/skillEnvelope';
import { isRecord } from '@/core/text';
import { chatSkillNavigationParams, chatSkillNavigationScope } from '@/navigation/chatSkillNavigation';
import { openDestination, pushDestination } from '@/navigation/pendingNavigation';
import type { Destination } from '@/navigation/quickLinks';
import { fallbackTaskToOrdinaryNotification } from '@/notifications/ordinaryNotification';
import { plansWithReminders } from '@/notifications/plansWithReminders';
import { syncScheduleReminders } from '@/notifications/scheduleReminders';
import { handoffTaskReminder } from '@/notifications/systemCalendar';
import type { ChatRoom } from './useChatRoom';
import type { SendMessage } from './useChatSend';

/**
 * Tools that open through openStudyToolQuick; other values of openStudyTool fall through to the
 * later branches of go.
 */
const STUDY_TOOLS = ['knowledge-cards', 'diagram-studio', 'wrong-book'];

/** What the user reads once it is written, and when it had been written before. */
const WRITTEN: Readonly<Record<string, readonly [now: string, before: string]>> = {
  create_plan: ['已保存到待确认计划，补充时间后才会提醒', '这项待确认计划之前已经保存过了'],
  save_memory: ['已保存到长期记忆', '这条长期记忆之前已经保存过了'],
  create_footprint: ['已保存到私人足迹，珀珀正在回应', '这条足迹之前已经记录过了'],
  create_bookkeeping_transaction: ['已经记到账本，可以到随手记账里修改', '这笔账之前已经记好了'],
  create_schedule_event: ['已加入珀珀日程，并同步未来提醒', '这项日程之前已经创建过了'],
  update_schedule_occurrence: ['这一次安排已调整，并重新同步提醒', '这次调整之前已经确认过了'],
  cancel_schedule_occurrence: ['这一次安排已取消，后续重复安排不受影响', '这次取消之前已经确认过了'],
  enable_learning_coach_follow: ['动态学习提醒已加入，可在学习目标中调整', '动态学习安排之前已经开启'],
};

/**
 * Checks the untyped result layer by layer and gives null at the first mismatch, which remindOf
 * answers by pointing the user to the plan page.
 */
function taskIdIn(result: unknown): string | null {
  if (!isRecord(result) || result.kind !== 'reminder_created' || !isRecord(result.task)) return null;
  return typeof result.task.id === 'string' ? result.task.id : null;
}

/** The buttons below a reply: they lead somewhere, say something, or settle a write that the server has prepared. */
export function useSkillActions(room: ChatRoom, sendMessage: SendMessage) {
  const { token, tokenStates, showToast } = room;

  function go({ route, params }: Extract<ChatSkillAction, { kind: 'navigate' }>) {
    // A time stamp makes a later press of the same button carry different params from the first.
    const requestId = Date.now();
    // A missing openStudyTool becomes the string 'undefined', which is not in the list, so the
    // branch is skipped without a separate check.
    if (route === '学习' && STUDY_TOOLS.includes(String(params?.openStudyTool))) {
      const openStudyToolQuick = { requestId, tool: params?.openStudyTool };
      return openDestination({ tab: '学习', params: { openStudyToolQuick } } as Destination);
    }
    if (route === '学习' && typeof params?.learningActionLink === 'string') {
      const action = parseLearningActionQuickLink(params.learningActionLink);
      // A link that no longer parses ends here with a toast; the tab is not opened.
      if (!action) return showToast('这条学习建议已经更新，请重新问珀珀一次');
      return openDestination({ tab: '学习', params: { learningActionQuick: { requestId, action } } } as Destination);
    }
    const given = chatSkillNavigationParams({ route, params }, requestId);
    if (chatSkillNavigationScope(route) === 'tab') openDestination({ tab: route, params: given } as Destination);
    else pushDestination({ route, params: given } as Destination);
  }

  /** The phone's own calendar takes the plan where there is one; otherwise the app reminds. */
  async function remindOf(taskId: string | null): Promise<string> {
    if (!token || !taskId) return '计划已保存；请到计划页选择系统提醒方式';
    // A failed fetch and a task absent from the list both end as undefined, so the next line
    // handles them alike.
    const task = await plansWithReminders(token)
      .then((tasks) => tasks.find(({ id }) => id === taskId))
      .catch(() => undefined);
    if (!task) return '计划已保存；请到计划页选择系统提醒方式';
    const guide = () => void guideReminderPermissions({ reason: '这条计划的普通通知' }).catch(() => undefined);
    // The fallback is awaited first, so the permission guide and the success text follow only when
    // it worked; a rejection goes to the caller.
    const remindHere = async (told: string) => {
      await fallbackTaskToOrdinaryNotification(token, task);
      guide();
      return told;
    };
    try {
      const answer = await handoffTaskReminder(task);
      if (answer.kind === 'calendar_saved')
        return `已自动${answer.operation === 'created' ? '创建' : '更新'}系统日历提醒`;
      if (answer.kind === 'calendar_permission_required') return '计划已保存；开启日历权限后可自动同步系统日历';
      // The await keeps a rejection inside this try, so the catch below gets to try the ordinary
      // notification once more.
      if (answer.kind === 'unavailable') return await remindHere('未找到系统应用，已改为仅保存 + 普通通知');
      if (answer.kind === 'none') return '计划已保存；未设置额外提醒';
      guide();
      return '计划已保存，将使用澄屿普通通知';
    } catch {
      // The write is already confirmed by now. Catching the second failure turns it into advice,
      // where a rejection would make settle report the whole operation as failed.
      return remindHere('系统页面未能打开，已改为仅保存 + 普通通知').catch(
        () => '计划已保存；提醒方式切换失败，请联网后到计划页处理',
      );
    }
  }

  async function follow({ actionType, cached, result }: ChatActionAnswer): Promise<string> {
    if (!token) return '';
    if (actionType === 'create_reminder') return remindOf(taskIdIn(result));
    // Matches create_schedule_event, update_schedule_occurrence and cancel_schedule_occurrence.
    // The sync is not awaited, so the toast neither waits for it nor fails with it.
    if (actionType.includes('_schedule_')) void syncScheduleReminders(token, { force: true }).catch(() => undefined);
    if (actionType === 'enable_learning_coach_follow') {
      void plansWithReminders(token).catch(() => undefined);
      void guideReminderPermissions({ reason: '学习教练动态提醒' }).catch(() => undefined);
    }
    // A cached answer picks the second sentence: save_memory with cached set gives
    // '这条长期记忆之前已经保存过了'. An action type without an entry gets the general text.
    return WRITTEN[actionType]?.[cached ? 1 : 0] ?? '操作已确认';
  }

  async function settle(kind: 'confirm' | 'cancel', confirmationToken: string) {
    // Busy, confirmed and cancelled are all truthy, so a token in one of these states cannot be
    // sent again.
    if (!token || tokenStates.get(confirmationToken)) return;
    // Set before the first await, so a second press during the request stops at the guard above.
    tokenStates.set(confirmationToken, 'busy');
    try {
      if (kind === 'cancel') {
        await api.cancelChatAction(token, confirmationToken);
        tokenStates.set(confirmationToken, 'cancelled');
        return showToast('已取消，这次没有写入');
      }
      const answer = await api.confirmChatAction(token, confirmationToken);
      // Recorded before follow runs: if a later step throws, the write still counts as confirmed.
      tokenStates.set(confirmationToken, 'confirmed');
      showToast(await follow(answer));
    } catch (error) {
      // Only a token still busy is released for another try; one already confirmed or cancelled
      // keeps its state.
      if (tokenStates.get(confirmationToken) === 'busy') tokenStates.set(confirmationToken, undefined);
      showToast((error instanceof ApiError && error.message) || '操作失败了，请稍后重试');
    }
  }

  return async function handleSkillAction(action: ChatSkillAction) {
    if (action.kind === 'navigate') return go(action);
    if (action.kind === 'send_message') {
      await sendMessage(action.message);
      return;
    }
    await settle(action.kind, action.confirmationToken);
  };
}
