/*
 * Carries out edits, deletions and reminder changes of plans and tells the user how they went.
 * Saving reads the form, sends the changes, then removes the old calendar entry or hands the
 * stored plan over, as its new state requires; deleting asks first and then clears the calendar.
 * Failures of the server and calendar calls are caught here and become notices, dialogs or a
 * fallback. The actions close over the context they were made with, so they must be made anew when
 * the token, the tasks or the form change.
 */
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { guideReminderPermissions } from '@/components/guideReminderPermissions';
import type { AppDialogApi } from '@/components/ui';
import type { ReminderDelivery, Task, TaskRepeat } from '@/contracts/task';
import { links } from '@/native/links';
import { fallbackTaskToOrdinaryNotification } from '@/notifications/ordinaryNotification';
import {
  deleteTaskFromSystemCalendar,
  handoffTaskReminder,
  openSystemCalendarApp,
  recommendedReminderDelivery,
} from '@/notifications/systemCalendar';
import { parseDueInput } from '@/tasks/dueTime';
import { KNOWLEDGE_TREE_REVIEW_MARKER } from '@/tasks/task';

/** The form that changes a plan. */
export type TaskEditForm = {
  id: string;
  description: string;
  /**
   * The due time as text; an empty one means that the plan has none.
   */
  due: string;
  /** The due time is sent only when its text has changed. */
  dueOriginal: string;
  /** A plan that the server has proposed is confirmed with the same form. */
  purpose: 'task' | 'soft_plan';
  reminderDelivery: ReminderDelivery;
};

type TaskEditContext = Pick<AppDialogApi, 'showNotice' | 'showDialog' | 'confirmDialog'> & {
  /**
   * While this is null, saving, deleting and the change to ordinary notifications return without a
   * word.
   */
  token: string | null;
  tasks: readonly Task[];
  setTasks(tasks: Task[]): void;
  /** What could not be changed may be gone: the list is asked for again. */
  reload(): void;
  edit: TaskEditForm | null;
  setEdit(edit: TaskEditForm | null): void;
};

/**
 * Used unless a caller passes its own set. The type of this object also says which functions such
 * a set must have, as in the tests.
 */
const planReminders = {
  handoffTaskReminder,
  deleteTaskFromSystemCalendar,
  openSystemCalendarApp,
  fallbackTaskToOrdinaryNotification,
  guideReminderPermissions,
};

/** How a plan will remind once its form is saved. */
export function deliveryOf(choice: ReminderDelivery, dueAt: number | null, repeat: TaskRepeat): ReminderDelivery {
  // Without a time there is nothing to remind of, so this overrides even an explicit choice.
  if (dueAt === null) return 'none';
  return choice === 'needs_choice' ? recommendedReminderDelivery(dueAt, repeat) : choice;
}

/**
 * 'system_alarm' counts as well, because its entries are removed through the same calendar call.
 */
export const isInSystemCalendar = ({ reminderDelivery }: Pick<Task, 'reminderDelivery'>) =>
  reminderDelivery === 'system_calendar' || reminderDelivery === 'system_alarm';

/**
 * Names for the question before a deletion. A category that isn't listed, and isn't a knowledge
 * tree review, gets the question about permanent deletion instead.
 */
const DAILY_ITEMS: Partial<Record<string, string>> = {
  wrong_question_review: '每日错题复习',
  game_daily_task: '每日趣味练习',
  coach_daily_plan: '学习教练「今天最值得做」',
};

/** What the server makes anew each day is only deleted for today. */
function automaticReminderDeleteCopy({ category = '', description }: Task): string | null {
  // 'study_review' alone isn't enough: the marker in the description sets these reviews apart from
  // others of that category.
  const isTreeReview = category === 'study_review' && description.includes(KNOWLEDGE_TREE_REVIEW_MARKER);
  const name = isTreeReview ? KNOWLEDGE_TREE_REVIEW_MARKER : DAILY_ITEMS[category];
  return name
    ? `会删除当前「${name}」提醒，今天不再自动补回。明天仍会按实际需要生成，不会关闭这一类提醒，也不会删除学习内容或练习记录。`
    : null;
}

const openAppSettings = () => void links.openAppSettings().catch(() => undefined);

/**
 * Changing and deleting plans, with their copies in the phone's calendar. The server comes first; what the calendar then
 * cannot do never undoes that, but the user hears of it.
 */
export function createTaskEditActions(context: TaskEditContext, reminders: typeof planReminders = planReminders) {
  const { token, tasks, setTasks, reload, edit, setEdit, showNotice, showDialog, confirmDialog } = context;

  async function openExternalReminderManager() {
    // A rejection counts like `false`, so both end in the notice below.
    if (await reminders.openSystemCalendarApp().catch(() => false)) return;
    showNotice({
      title: '没有找到系统日历',
      tone: 'warning',
      message: '这台设备当前没有可打开的对应系统应用。澄屿内的计划状态不受影响。',
    });
  }

  const guide = () => void reminders.guideReminderPermissions({ alarm: false, reason: '这条计划的普通通知' });

  async function fallBackToOrdinaryNotification(task: Task, previous?: ReminderDelivery) {
    if (!token) return;
    try {
      // If the call rejects, `setTasks` is never reached and the list on screen stays as it was.
      setTasks(await reminders.fallbackTaskToOrdinaryNotification(token, task));
    } catch (error) {
      console.warn('ordinary notification fallback failed', error);
      showNotice({
        title: '提醒方式没能切换',
        tone: 'warning',
        message: '计划仍保存在澄屿，但当前无法改为普通通知。请联网后编辑提醒方式；澄屿不会把本次操作显示为已完成。',
      });
      return;
    }
    // A plan that was in a calendar before may have left an entry there, which this change doesn't
    // remove; the message then says so.
    const left = previous ? ' 原先交给系统应用的条目仍需到系统日历处理。' : '';
    showNotice({
      title: '已改为仅保存 + 普通通知',
      message: `没有找到可接收的系统应用，这条计划已明确改由澄屿普通通知提醒，不会持续响铃。${left}`,
    });
    // Permissions come up only once the change has worked; the failing path has returned before
    // this.
    guide();
  }

  /** Hands over how a plan reminds, as the server now has it. `previous` is the calendar that it reminded through before. */
  async function finishReminderHandoff(task: Task, previous?: ReminderDelivery) {
    // A failed handoff becomes 'unavailable' and so takes the same way as a phone without a usable
    // calendar: the plan changes to ordinary notifications.
    const result = await reminders.handoffTaskReminder(task).catch((error: unknown) => {
      console.warn('external reminder handoff failed', error);
      return { kind: 'unavailable' } as const;
    });
    switch (result.kind) {
      case 'calendar_saved':
        showNotice({
          title: result.operation === 'created' ? '已创建系统日程' : '系统日程已更新',
          tone: 'success',
          message: '澄屿已直接同步这条计划；以后在澄屿完成、修改或删除时，会继续同步本安装创建的对应日程。',
        });
        return;
      // Here the user decides: ordinary notifications take over only if that button is pressed,
      // whereas 'unavailable' below changes to them unasked.
      case 'calendar_permission_required':
        showDialog({
          title: '需要日历访问权限',
          tone: 'warning',
          message: '计划已经保存在澄屿，但尚未写入系统日历。开启日历权限后可以自动创建、更新和删除，不再每次跳转确认。',
          actions: [
            { label: '去应用设置', onPress: openAppSettings },
            {
              label: '改用普通通知',
              tone: 'neutral',
              onPress: () => void fallBackToOrdinaryNotification(task, previous),
            },
            { label: '暂不处理', cancel: true },
          ],
        });
        return;
      case 'app_notification_ready':
        guide();
        return;
      case 'unavailable':
        await fallBackToOrdinaryNotification(task, previous);
    }
  }

  /** Takes a plan out of the phone's calendar. `summary` says what has happened to it in the app. */
  async function removeCalendarTask(task: Task, summary: string) {
    // 'failed' matches neither check below, so a rejection leads to the last dialog, which offers
    // to open the calendar.
    const answer = await reminders.deleteTaskFromSystemCalendar(task.id).catch((error: unknown) => {
      console.warn('system calendar removal failed', error);
      return 'failed';
    });
    // For a 'system_calendar' plan a missing entry is as good as a deleted one. For 'system_alarm'
    // it proves nothing, as an older entry may remain, so the user is told.
    if (answer === 'deleted' || (answer === 'not_found' && task.reminderDelivery !== 'system_alarm')) return;
    if (answer === 'permission_required') {
      showDialog({
        title: '澄屿计划已更新',
        tone: 'warning',
        message: `${summary}，但日历权限已经关闭，澄屿无法同步删除对应日程。重新开启权限后可再次编辑计划，或到系统日历手动处理。`,
        actions: [
          { label: '去应用设置', onPress: openAppSettings },
          { label: '稍后', cancel: true },
        ],
      });
      return;
    }
    showDialog({
      title: `${summary}，${answer === 'not_found' ? '旧版日历条目可能仍在' : '系统日历同步未完成'}`,
      icon: 'calendar-outline',
      message: '澄屿无法确认或改动已经交给系统日历的条目。如需关闭、修改或删除，请到系统日历处理。',
      actions: [
        { label: '打开系统日历', onPress: () => void openExternalReminderManager() },
        { label: '稍后处理', cancel: true },
      ],
    });
  }

  async function handleDelete(task: Task) {
    if (!token) return;
    // Null means an ordinary plan. The same value picks title, message and button label, so the
    // three can't contradict each other.
    const copy = automaticReminderDeleteCopy(task);
    const confirmed = await confirmDialog({
      title: copy ? '删除今天这条提醒？' : '删除这条计划？',
      message: copy ?? `「${task.description}」会被永久删除，计划没有回收站，删除后无法恢复。`,
      confirmLabel: copy ? '删除今天这条' : '删除',
      destructive: true,
    });
    if (!confirmed) return;
    try {
      // Must succeed before the calendar is touched: on failure the `return` below leaves the
      // calendar entry in place together with the plan.
      setTasks(await api.deleteTask(token, task.id));
    } catch (error) {
      console.error('delete task failed', error);
      const message = userFacingErrorMessage(error, '删除没有成功，这条计划还在。请检查网络后再试一次。');
      showNotice({ title: '没能删除', tone: 'danger', message });
      reload();
      return;
    }
    // `task` is the copy from before the deletion, so its id and way of reminding are still at
    // hand.
    if (isInSystemCalendar(task)) await removeCalendarTask(task, '计划已从澄屿删除');
  }

  /** What the form changes, or null when its due time cannot be read. */
  function changesOf(form: TaskEditForm, repeat: TaskRepeat, heldDueAt: number | undefined) {
    const due = form.due.trim();
    // Both sides are trimmed, so stray blanks don't count as a change.
    const changed = due !== form.dueOriginal.trim();
    const typed = changed && due ? parseDueInput(due) : null;
    // An emptied field isn't an error, it clears the due time. Just text that can't be parsed ends
    // here.
    if (changed && due && typed === null) return null;
    // With unchanged text the held time still decides on the reminder, but isn't sent. With an
    // emptied field this is null, which is sent, and the delivery becomes 'none'.
    const dueAt = changed ? typed : (heldDueAt ?? null);
    return {
      description: form.description.trim(),
      ...(changed && { dueAt }),
      reminderDelivery: deliveryOf(form.reminderDelivery, dueAt, repeat),
    };
  }

  async function handleSaveEdit() {
    if (!token || !edit?.description.trim()) return;
    // The plan as it was before saving; its old way of reminding tells later whether a calendar
    // entry has to go.
    const before = tasks.find(({ id }) => id === edit.id);
    const changes = changesOf(edit, before?.repeat ?? 'none', before?.dueAt);
    if (!changes) {
      const message = '请写全年份，如 2026-07-16 09:00，或点📅选择。';
      showNotice({ title: '时间没看懂', tone: 'warning', message });
      return;
    }
    // Comes after the check of the due time, so that the form is still open for correcting a time
    // that couldn't be read.
    setEdit(null);
    let after: Task | undefined;
    try {
      const list = await api.editTask(token, edit.id, changes);
      setTasks(list);
      // What the server returned, not what the form asked for, decides about the calendar from
      // here on.
      after = list.find(({ id }) => id === edit.id);
    } catch (error) {
      console.error('edit task failed', error);
      const message = userFacingErrorMessage(error, '这条计划还是原来的样子，请检查网络后重新修改一次。');
      showNotice({ title: '没能保存修改', tone: 'danger', message });
      reload();
      return;
    }
    const previous = before && isInSystemCalendar(before) ? before : null;
    // The entry goes if the plan changed from 'system_calendar' to 'app_notification', lost its
    // due time or is missing from the new list. If it stays in the calendar, the handoff below
    // brings the entry up to date instead.
    if (previous && !(after?.dueAt && isInSystemCalendar(after))) {
      await removeCalendarTask(previous, '计划已在澄屿修改');
    }
    if (after?.dueAt) await finishReminderHandoff(after, previous?.reminderDelivery);
  }

  return { finishReminderHandoff, removeCalendarTask, openExternalReminderManager, handleDelete, handleSaveEdit };
}
