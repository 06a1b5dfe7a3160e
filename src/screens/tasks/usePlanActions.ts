import { useState } from 'react';
import type { AppDialogApi } from '@/components/ui';
import type { Task } from '@/contracts/task';
import { useFields, useStableCallback } from '@/core/react';
import { openDestination } from '@/navigation/pendingNavigation';
import { useAuth } from '@/session/authContext';
import { deriveCategory } from '@/tasks/categories';
import { formatDueFull } from '@/tasks/dueTime';
import type { StudyTask } from './StudyTaskDialog';
import { createTaskEditActions, type TaskEditForm } from './taskEditActions';
import { createTaskOpenActions } from './taskOpenActions';
import type { PlanCalendar } from './usePlanCalendar';
import type { Plans } from './usePlans';
import { monthOfDay } from './useTaskCalendarModel';
import { emptyForm, useTaskEntryActions } from './useTaskEntryActions';

/** The forms of the plan tab, and all that can be done with a plan there. */
export function usePlanActions({ tasks, setTasks, page }: Plans, calendar: PlanCalendar, dialog: AppDialogApi) {
  const { token } = useAuth();
  const create = useFields({
    form: emptyForm(),
    dueError: '',
    open: false,
    /** Each opening has a sheet of its own, so that the end of an earlier one does not close it. */
    opening: 0,
    /** The sheet is on its way out: a new wish to create waits for it. */
    closing: false,
    kindPickerVisible: false,
  });
  const [edit, setEdit] = useState<TaskEditForm | null>(null);
  const [notice, setNotice] = useState<Task | null>(null);
  const [study, setStudy] = useState<StudyTask | null>(null);

  function setCreateOpen(open: boolean) {
    create.setOpen(open);
    create.setClosing(false);
    if (open) create.setOpening((count) => count + 1);
  }

  const shared = { token, tasks, setTasks, reload: page.reload, ...dialog };
  const changes = createTaskEditActions({ ...shared, edit, setEdit });
  const entry = useTaskEntryActions({
    ...shared,
    ...changes,
    form: create.form,
    setForm: create.setForm,
    setDueError: create.setDueError,
    createOpen: create.open,
    setCreateOpen,
    setCreateKindPickerVisible: create.setKindPickerVisible,
    selectedKey: calendar.selectedKey,
    todayKey: calendar.todayKey,
    showDay(day) {
      calendar.setSelectedKey(day);
      calendar.setCursor(monthOfDay(day));
    },
  });
  const opening = createTaskOpenActions({
    go: openDestination,
    notice,
    setNotice,
    setStudy,
    handleToggle: entry.handleToggle,
  });

  /** Opens the form that changes a plan. `choose` begins without a way to remind. */
  function startEdit(task: Task, { purpose = 'task', choose = false }: StartEdit = {}) {
    const due = formatDueFull(task.dueAt);
    const reminderDelivery = choose ? 'needs_choice' : (task.reminderDelivery ?? 'needs_choice');
    setEdit({ id: task.id, description: task.description, due, dueOriginal: due, purpose, reminderDelivery });
  }

  return {
    ...changes,
    ...entry,
    ...opening,
    create,
    setCreateOpen,
    edit,
    setEdit,
    startEdit,
    notice,
    closeNotice: () => setNotice(null),
    study,
    closeStudy() {
      setStudy(null);
      // What was answered there may be done by now.
      void page.reload();
    },
    // Rows are drawn anew only when what they are given changes.
    toggleRow: useStableCallback((task: Task) => void entry.handleToggle(task)),
    openRow: useStableCallback((task: Task) => opening.handleCardPress(task, deriveCategory(task))),
  };
}

type StartEdit = { purpose?: TaskEditForm['purpose']; choose?: boolean };
