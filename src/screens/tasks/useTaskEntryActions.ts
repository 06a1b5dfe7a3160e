/*
 * Turns the sheet's form into a plan on the server, and ticks or stars plans that exist. The
 * caller owns the form and the list: this hook reads both from its context and hands back changes
 * through the setters. It keeps just three things itself: the locks for ticking, the request ids
 * of plans being sent, and a queue of forms that failed to save. Adding closes the sheet first and
 * asks the server afterwards, so a failure comes back later as a notice that can reopen the sheet.
 * After a successful change the server's list replaces the old one before any reminder is handed
 * off.
 */
import { useEffect, useRef, useState } from 'react';
import { api } from '@/api';
import { createLearningRequestId } from '@/api/learning';
import { userFacingErrorMessage } from '@/api/userFacingError';
import type { AppDialogApi } from '@/components/ui';
import type { ReminderDelivery, Task, TaskRepeat } from '@/contracts/task';
import { localDayKey, startOfDayMs } from '@/core/days';
import { createKeyedLocks } from '@/core/overlap';
import { fmtDueForInput, parseDueInput } from '@/tasks/dueTime';
import type { TaskCreateKind } from '@/tasks/quickCards';
import { ANNIVERSARY_PREFIX, COUNTDOWN_PREFIX } from '@/tasks/task';
import { type createTaskEditActions, deliveryOf, isInSystemCalendar } from './taskEditActions';

/** The form for new plans. */
export type TaskCreateForm = {
  input: string;
  dueInput: string;
  createKind: TaskCreateKind;
  repeatInput: TaskRepeat;
  importantInput: boolean;
  reminderInput: ReminderDelivery;
};

type Unsaved = { form: TaskCreateForm; message: string };

type TaskEntryContext = Pick<AppDialogApi, 'showNotice'> &
  Pick<ReturnType<typeof createTaskEditActions>, 'finishReminderHandoff' | 'removeCalendarTask'> & {
    token: string | null;
    tasks: readonly Task[];
    setTasks(tasks: Task[]): void;
    /** What could not be changed may be gone: the list is asked for again. */
    reload(): void;
    form: TaskCreateForm;
    setForm(form: TaskCreateForm): void;
    setDueError(error: string): void;
    createOpen: boolean;
    setCreateOpen(open: boolean): void;
    /** Whether the sheet lets the user choose between the three kinds. */
    setCreateKindPickerVisible(visible: boolean): void;
    selectedKey: string;
    todayKey: string;
    /** Shows the day of a new plan. */
    showDay(dayKey: string): void;
  };

/**
 * A `repeat` here overrules the one in the form, and `missing` is the error shown when a kind that
 * needs a date has none. A plan has neither, so it takes the form's repeat and may go without a
 * date.
 */
const KINDS: Record<TaskCreateKind, { category: string; prefix: string; repeat?: TaskRepeat; missing?: string }> = {
  plan: { category: 'manual_task', prefix: '' },
  countdown: {
    category: 'holiday',
    prefix: `${COUNTDOWN_PREFIX} `,
    repeat: 'none',
    missing: '倒数日需要选择日期',
  },
  anniversary: {
    category: 'holiday',
    prefix: `${ANNIVERSARY_PREFIX} `,
    repeat: 'yearly',
    missing: '纪念日需要选择日期',
  },
};

/** What a kind repeats by; a plan's is the user's choice and begins with none. */
export const repeatOf = (kind: TaskCreateKind): TaskRepeat => KINDS[kind].repeat ?? 'none';

export const emptyForm = (createKind: TaskCreateKind = 'plan'): TaskCreateForm => ({
  input: '',
  dueInput: '',
  createKind,
  repeatInput: repeatOf(createKind),
  importantInput: false,
  reminderInput: deliveryOf('needs_choice', Date.now(), 'none'),
});

const HOUR = 3_600_000;

/**
 * Late in the evening this falls on the next day: at 23:30 it gives 00:30 of tomorrow.
 */
export const inAnHour = () => fmtDueForInput(new Date(Date.now() + HOUR));

/** Making plans, ticking them off and starring them. The tab holds the form and the list. */
export function useTaskEntryActions(context: TaskEntryContext) {
  const { token, tasks, setTasks, reload, form, setForm, selectedKey, todayKey, showNotice } = context;
  const {
    setDueError,
    createOpen,
    setCreateOpen,
    setCreateKindPickerVisible,
    finishReminderHandoff,
    removeCalendarTask,
  } = context;
  // Two quick ticks would move a repeating plan on twice.
  const [ticking] = useState(createKeyedLocks);
  /** The name of each plan on its way: one that is sent again after a lost answer is the same plan. */
  const sent = useRef(new Map<string, string>()).current;
  /** What could not be saved. It waits while the next plan is being written. */
  const [unsaved, setUnsaved] = useState<readonly Unsaved[]>([]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: told when there is one, and no form in the way
  useEffect(() => {
    // One failure is told at a time, the oldest first. It leaves the queue when the button is
    // pressed, and the next one then waits until the reopened sheet is closed.
    const [next, ...others] = unsaved;
    if (!next || createOpen) return;
    showNotice({
      title: '没能建这条计划',
      tone: 'danger',
      message: next.message,
      actionLabel: '回去重试',
      onPress() {
        setUnsaved(others);
        setForm(next.form);
        setCreateOpen(true);
      },
    });
  }, [unsaved, createOpen]);

  function openCreate(kind: TaskCreateKind = 'plan', showKindPicker = false) {
    // Today starts with a time an hour ahead; another day starts nine hours after its midnight, so
    // that the new plan lands on the day in sight.
    const dueInput =
      selectedKey === todayKey ? inAnHour() : fmtDueForInput(new Date(startOfDayMs(selectedKey) + 9 * HOUR));
    setForm({ ...emptyForm(kind), dueInput });
    setCreateKindPickerVisible(showKindPicker);
    setDueError('');
    setCreateOpen(true);
  }

  async function handleAdd() {
    const title = form.input.trim();
    if (!token || !title) return;
    // The default applies where the kind sets no repeat, which is the case for a plan alone.
    const { category, prefix, repeat = form.repeatInput, missing } = KINDS[form.createKind];
    const dueAt = parseDueInput(form.dueInput) ?? undefined;
    // Text that cannot be read is refused for every kind, while an empty field gets past this
    // check and is refused below for the kinds that need a date.
    if (dueAt === undefined && form.dueInput.trim()) {
      setDueError('时间没看懂：请写全年份，如 2026-07-16 09:00，或点📅选');
      return;
    }
    if (dueAt === undefined && missing) {
      setDueError(missing);
      return;
    }
    setDueError('');

    const description = prefix + title;
    const delivery = deliveryOf(form.reminderInput, dueAt ?? null, repeat);
    // Everything that is sent makes up the key. Sending the same content again after a failure
    // finds the earlier request id, whereas a changed title or time gets a new one.
    const body = JSON.stringify([description, dueAt, repeat, category, form.importantInput, delivery]);
    const requestId = sent.get(body) ?? createLearningRequestId('plan');
    sent.set(body, requestId);
    // Taken before the request, so that the new plan can be told by its id: with a and b known, an
    // answer of a, c, b means that c was added.
    const known = new Set(tasks.map(({ id }) => id));
    // The sheet is emptied and closed without waiting for the server. `form` still holds the
    // values of this call, and the failure branch below queues them.
    setForm(emptyForm(form.createKind));
    setCreateOpen(false);

    let list: Task[];
    try {
      list = await api.addTask(token, description, dueAt, repeat, category, form.importantInput, delivery, requestId);
    } catch (error) {
      console.error('add task failed', error);
      const message = userFacingErrorMessage(
        error,
        '计划没有保存成功，刚才填的内容已保留。请稍后重试；如果仍然失败，可到设置里的问题反馈提交记录。',
      );
      setUnsaved((others) => [...others, { form: { ...form, input: title }, message }]);
      return;
    }
    // Once saved, the id is forgotten: the same plan made again on purpose must count as a new
    // one.
    sent.delete(body);
    setTasks(list);
    if (dueAt === undefined) return;
    // If no id is new, because the list already held the plan when it was sent again, the most
    // recently created one with the same text and time is taken.
    const added =
      list.find(({ id }) => !known.has(id)) ??
      [...list]
        .sort((a, b) => b.createdAt - a.createdAt)
        .find((task) => task.description === description && task.dueAt === dueAt);
    // A past anniversary is due on its next day.
    context.showDay(localDayKey(added?.dueAt ?? dueAt));
    if (added) await finishReminderHandoff(added);
  }

  const handleToggle = (task: Task) =>
    ticking.run(task.id, async () => {
      if (!token) return;
      let after: Task | undefined;
      try {
        // The wanted state is sent, taken from the task as the row held it.
        const list = await api.toggleTask(token, task.id, !task.done);
        setTasks(list);
        after = list.find(({ id }) => id === task.id);
      } catch (error) {
        console.error('toggle task failed', error);
        const message = userFacingErrorMessage(error, '这条提醒还没有处理成功，请稍后重试。');
        showNotice({ title: '没能更新计划状态', tone: 'danger', message });
        reload();
        return;
      }
      // `task` is the plan as it was before the tick, so this branch is for one that has been
      // reopened. It needs its reminder again if it has a due time.
      if (task.done) {
        if (after?.dueAt) await finishReminderHandoff(after);
      } else if (isInSystemCalendar(task)) {
        // A repeating plan may come back undone with a later due time, say from 16 July 2026 to 16
        // July 2027. Its reminder then moves along with the delivery it had; a plan that is done,
        // or gone from the answer, is taken out of the calendar.
        const movedOn = after && !after.done && after.dueAt && after.dueAt !== task.dueAt ? after : null;
        if (movedOn) await finishReminderHandoff(movedOn, task.reminderDelivery);
        else await removeCalendarTask(task, '计划已完成');
      }
    });

  async function toggleImportant(task: Task) {
    if (!token) return;
    try {
      // Nothing changes on the screen before the answer, so a failure has no star to put back.
      setTasks(await api.editTask(token, task.id, { important: !task.important }));
    } catch (error) {
      console.error('toggle important failed', error);
      showNotice({ title: '没能改成功', tone: 'warning', message: '重要标记没有变化，待会儿再点一下试试～' });
      reload();
    }
  }

  return { openCreate, handleAdd, handleToggle, ticking, toggleImportant };
}
