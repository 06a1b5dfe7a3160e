/*
 * Gives the detail sheet its actions for one occurrence: restoring, cancelling, deleting, linking
 * a note, adding a plan and writing to the phone's calendar. What changes the server goes through
 * schedule.change, which supplies the token, reports failures and tells whether it worked. The
 * first three ask for confirmation before they send and close the sheet on success. Note and plan
 * are made first and then linked to the event, so a half-finished attempt has to be repeatable.
 * The calendar entry bypasses the schedule and reports its own outcome.
 */
import { useRef } from 'react';
import { api } from '@/api';
import { errorCodeOf } from '@/api/errors';
import { AppAlert, type AppDialogApi, userFacingErrorMessage } from '@/components/ui';
import type { ScheduleOccurrence } from '@/contracts/schedule';
import { links } from '@/native/links';
import { getSystemCalendarBridge, upsertScheduleOccurrenceInSystemCalendar } from '@/notifications/systemCalendar';
import { dateLabel } from '@/schedule/scheduleDays';
import { type Schedule, useRequestNames } from './useSchedule';

const MINUTE = 60_000;

type Occasion = { occurrence: ScheduleOccurrence; schedule: Schedule; dialog: AppDialogApi; onClose(): void };
/**
 * Keep marks a question whose answer destroys nothing; without it, the dialog and its button
 * appear as dangerous.
 */
type Question = { title: string; message: string; confirm: string; keep?: boolean };

/** What is done with one time of an arrangement on the server. */
export function useOccurrenceActions({ occurrence, schedule, dialog, onClose }: Occasion) {
  // Within this hook, links means the event's links and hides the imported module of that name.
  // The functions below the hook see the import.
  const { eventId, exceptionId, originalStartAt, startAt, title, kind, links, isCancelled } = occurrence;
  // Plans and notes keep separate names, so finishing one leaves a pending request of the other
  // alone.
  const requests = useRequestNames('schedule-plan');
  const notes = useRequestNames('schedule-note');
  /** By event. Back from a new note, the schedule does not know of it at once. */
  const newNotes = useRef(new Map<string, string>()).current;

  /** Asks, sends, and closes the sheet once it is done. */
  function ask(
    { title: asked, message, confirm, keep }: Question,
    send: (token: string) => Promise<unknown>,
    failed: { title: string; fallback: string },
  ) {
    const act = async () => {
      // On failure the sheet stays open, so the user can try again from the same place.
      if (await schedule.change(send, failed)) onClose();
    };
    dialog.showDialog({
      title: asked,
      message,
      tone: keep ? 'default' : 'danger',
      actions: [
        { label: '返回', cancel: true },
        { label: confirm, tone: keep ? 'primary' : 'danger', onPress: () => void act() },
      ],
    });
  }

  return {
    // Cancelling and moving a single time are both stored as an exception, so deleting it undoes
    // either. Only the wording differs; a cancelled time is named by its original date, where it
    // will reappear.
    restore: () =>
      ask(
        isCancelled
          ? {
              title: '恢复这次安排？',
              message: `${dateLabel(originalStartAt)}的“${title}”会重新显示并恢复提醒。`,
              confirm: '恢复',
              keep: true,
            }
          : {
              title: '恢复原来的安排？',
              message: `“${title}”将撤销临时调整，回到原来的日期和时间。`,
              confirm: '恢复',
              keep: true,
            },
        (token) => api.deleteScheduleException(token, exceptionId ?? ''),
        { title: '恢复失败', fallback: '这次安排还没有恢复，请稍后再试。' },
      ),

    // The question shows the current time, but the exception is filed under the original one. A
    // lesson moved from Monday to Wednesday is asked about as Wednesday and sent as Monday, the
    // time that its rule produces.
    cancelOnce: () =>
      ask(
        {
          title: '只取消这一次？',
          message: `${dateLabel(startAt)}的“${title}”将不再显示，其他重复安排不受影响。`,
          confirm: '取消本次',
        },
        (token) => api.upsertScheduleException(token, eventId, { originalStartAt, action: 'cancel' }),
        { title: '操作失败', fallback: '这次安排没有取消，请稍后再试。' },
      ),

    // Goes by the event's id, not the occurrence's, and so takes every repetition with it.
    remove: () =>
      ask(
        {
          title: '删除整项安排？',
          message: `“${title}”的全部重复安排和临时调整都会删除，无法恢复。`,
          confirm: '删除整项',
        },
        (token) => api.deleteScheduleEvent(token, eventId),
        { title: '删除失败', fallback: '这项安排还在，请稍后再试。' },
      ),

    /** Null in a build that has no way into the phone's calendar. */
    addToSystemCalendar: getSystemCalendarBridge() && (() => void handToSystemCalendar(occurrence, dialog, onClose)),

    /** The note that belongs to a course, made when it is first asked for and again once it is gone. */
    async linkedNote(): Promise<string | undefined> {
      // Filled from inside the change; it stays undefined if that fails before a note is known.
      let noteId: string | undefined;
      await schedule.change(
        async (token) => {
          // The link on the event comes first, then the one remembered here. A blank link counts
          // as none.
          noteId = await knownNote(token, links.noteBookId?.trim() || newNotes.get(eventId));
          if (noteId) return;
          // Creating comes before linking, as the link needs the new id. If linking throws,
          // neither the map nor done() is reached, and the next attempt asks for the note under a
          // name that has not been finished.
          const { note } = await api.createNote(token, notes.named({ title, body: '', source: 'user' }));
          // The existing links are spread in first so that a plan linked earlier is kept.
          await api.updateScheduleEvent(token, eventId, {
            links: { ...links, noteBookId: note.id, focusSubject: title },
          });
          newNotes.set(eventId, note.id);
          notes.done();
          noteId = note.id;
        },
        { title: '打开笔记失败', fallback: '请稍后再试。' },
      );
      return noteId;
    },

    async makePlan() {
      const description = `${title} · ${kind === 'shift' ? '上班准备' : '课前准备'}`;
      // Due half an hour before the start, but at least a minute from now. For a lesson at 10:00
      // that is 9:30 when asked at 9:00, and 9:46 when asked at 9:45, since 9:30 has passed.
      const dueAt = Math.max(Date.now() + MINUTE, startAt - 30 * MINUTE);
      const made = await schedule.change(
        async (token) => {
          // The occurrence is part of the name because the description is the same for each
          // repetition of a course, and each may have its own plan.
          const { clientRequestId } = requests.named({ description, occurrence: occurrence.occurrenceId });
          const tasks = await api.addTask(
            token,
            description,
            dueAt,
            'none',
            'manual_task',
            true,
            undefined,
            clientRequestId,
          );
          // Finished before the linking, since the plan exists by now and a failed link must not
          // count as a failed plan.
          requests.done();
          // The answer is a list of tasks, so the new one is found by its text and due time. If
          // several match, the latest created is taken; if none does, the link is skipped and the
          // change still succeeds.
          const same = tasks.filter((task) => task.description === description && task.dueAt === dueAt);
          const [plan] = same.sort((a, b) => b.createdAt - a.createdAt);
          if (!plan) return;
          // The plan is there, whether or not the arrangement knows it.
          await api
            .updateScheduleEvent(token, eventId, { links: { ...links, planId: plan.id, focusSubject: title } })
            .catch((error: unknown) => console.warn('[schedule] plan not linked', error));
        },
        { title: '没有加入计划', fallback: '请稍后再试。' },
      );
      if (!made) return;
      dialog.showNotice({
        title: '已加入计划',
        tone: 'success',
        message: '会在计划页显示，并沿用澄屿现有的提醒能力。',
      });
    },
  };
}

/** Only a note that is gone makes room for another: one that could not be read would lose its course. */
async function knownNote(token: string, id: string | undefined): Promise<string | undefined> {
  if (!id) return undefined;
  try {
    return (await api.getNote(token, id)).note.id;
  } catch (error) {
    if (errorCodeOf(error) === 'not_found') return undefined;
    // Passes through linkedNote into the change, which reports it, so createNote is not reached.
    throw error;
  }
}

const SAVED = '这次安排已经直接保存，不需要再到日历页面确认。澄屿只会管理自己创建的对应条目。';

/**
 * Success closes the sheet before the notice appears. Missing permission, no writable calendar and
 * errors leave it open, so the user can try again after putting things right.
 */
async function handToSystemCalendar(
  occurrence: ScheduleOccurrence,
  { showNotice }: Pick<AppDialogApi, 'showNotice'>,
  onClose: () => void,
) {
  try {
    const answer = await upsertScheduleOccurrenceInSystemCalendar(occurrence);
    if (answer === 'created' || answer === 'updated') {
      onClose();
      const title = answer === 'created' ? '已加入系统日历' : '系统日程已更新';
      showNotice({ title, tone: 'success', message: SAVED });
    } else if (answer === 'permission_required') {
      // Permission already refused may have to be granted in the system's settings, hence the
      // button that leads there.
      AppAlert.alert(
        '需要日历访问权限',
        '请允许澄屿新增和更新自己创建的日程；拒绝授权不会影响澄屿内的排班表或课程表。',
        [
          { text: '取消', style: 'cancel' },
          { text: '去应用设置', onPress: () => void links.openAppSettings() },
        ],
      );
    } else {
      showNotice({
        title: '没有可写入的系统日历',
        tone: 'warning',
        message: '请先在系统日历中启用一个可写入的日历账户；澄屿内的安排没有受到影响。',
      });
    }
  } catch (error) {
    const message = userFacingErrorMessage(error, '请稍后再试。');
    showNotice({ title: '写入系统日历失败', tone: 'danger', message });
  }
}
