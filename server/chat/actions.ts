/*
 * Keeps what the chat proposes as a draft until the user confirms or cancels it. A draft is stored
 * as JSON under a token; confirm reads it back, carries it out through the task, memory or
 * schedule store, and keeps the result beside it. The status moves from open to confirmed or
 * cancelled, and a confirmed draft is never carried out again. All stores work on the same
 * database handle, so the caller's transaction covers both the write and the change of status.
 */
import { randomBytes } from 'node:crypto';
import type { ChatActionAnswer } from '@/contracts/chat';
import type { ScheduleEvent } from '@/contracts/schedule';
import type { Task, TaskRepeat } from '@/contracts/task';
import type { Db } from '../database';
import { badRequest, notFound } from '../errors';
import { createMemories } from '../memory/memories';
import { DAY, dayOf, weekdayOf, ZONE } from '../schedule/occurrences';
import { createSchedule } from '../schedule/store';
import { createTasks } from '../tasks';

/** What a sentence asks to be written, until the user has confirmed it. */
export type Draft =
  | { type: 'create_reminder'; title: string; dueAt: number; repeat: TaskRepeat }
  | { type: 'create_plan'; title: string }
  | { type: 'create_schedule_event'; title: string; startAt: number; endAt: number; repeat: 'none' | 'weekly' }
  | { type: 'cancel_schedule_occurrence'; eventId: string; originalStartAt: number }
  | {
      type: 'update_schedule_occurrence';
      eventId: string;
      originalStartAt: number;
      startAt: number;
      endAt: number;
      location: string;
      note: string;
    }
  | { type: 'save_memory'; content: string };

/**
 * Draft and result hold JSON. Result stays null unless the draft was confirmed.
 */
export const actionTables = `CREATE TABLE chat_actions (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    draft TEXT NOT NULL,
    status TEXT NOT NULL DEFAULT 'open',
    result TEXT,
    created_at INTEGER NOT NULL
  ) WITHOUT ROWID;
  CREATE INDEX chat_actions_by_user ON chat_actions (user_id, created_at);`;

type Row = { draft: string; status: 'open' | 'confirmed' | 'cancelled'; result: string | null };

/**
 * 24 random bytes make 32 characters that need no escaping in a URL. The token serves as the
 * primary key of its draft.
 */
export const newToken = () => randomBytes(24).toString('base64url');

const OWN_BOOK = {
  kind: 'custom',
  name: '我的安排',
  color: '#4F7CAC',
  semesterStartDate: undefined,
  semesterEndDate: undefined,
  archived: false,
} as const;
const REMIND_MINUTES_BEFORE = 20;

/** Drafts, each under the token that confirms or cancels it. Call all of it within a transaction. */
export function createActions(db: Db, now: () => number) {
  const tasks = createTasks(db, now);
  const memories = createMemories(db, now);
  const schedule = createSchedule(db);
  const insert = db.prepare('INSERT INTO chat_actions (id, user_id, draft, created_at) VALUES (?, ?, ?, ?)');
  const find = db.prepare('SELECT draft, status, result FROM chat_actions WHERE user_id = ? AND id = ?');
  // Asks for no user, so own must have found the row for this user first.
  const settle = db.prepare('UPDATE chat_actions SET status = ?, result = ? WHERE id = ?');
  const dropOpen = db.prepare("DELETE FROM chat_actions WHERE user_id = ? AND id = ? AND status = 'open'");
  // Catches open drafts by time alone, those created exactly at the given moment included.
  const dropSince = db.prepare("DELETE FROM chat_actions WHERE user_id = ? AND created_at >= ? AND status = 'open'");

  function own(userId: string, token: string): Row {
    // The user is part of the query, so a token of somebody else gets the same answer as one that
    // does not exist.
    const row = find.get(userId, token) as Row | undefined;
    if (!row) throw notFound('这张草稿');
    return row;
  }

  function createEvent(userId: string, { title, startAt, endAt, repeat }: Draft & { type: 'create_schedule_event' }) {
    const open = schedule.booksOf(userId).filter(({ archived }) => !archived);
    // The first custom book that is not archived takes the event. The fallback is created at most
    // once while it stays open, since the next event finds it here.
    const book = open.find(({ kind }) => kind === 'custom') ?? schedule.addBook(userId, OWN_BOOK);
    // This day number sets both the weekday and the week anchor, so a weekly event repeats on the
    // weekday it starts on. The rule is filled in even when repeat is 'none'.
    const day = dayOf(startAt);
    const id = schedule.addEvent(userId, book.id, {
      kind: book.kind,
      title,
      startAt,
      endAt,
      repeatMode: repeat,
      recurrence: {
        weekAnchorAt: day * DAY - ZONE,
        weekdays: [weekdayOf(day)],
        weekParity: 'all',
        weekNumbers: [],
        intervalWeeks: 1,
        until: undefined,
      },
      color: book.color,
      location: '',
      note: '',
      teacher: '',
      department: '',
      position: '',
      shiftType: '',
      reminders: [REMIND_MINUTES_BEFORE],
      links: {},
    });
    return { kind: 'schedule_event_created', event: schedule.ownEvent(userId, id) satisfies ScheduleEvent };
  }

  type Change = Draft & { type: 'cancel_schedule_occurrence' | 'update_schedule_occurrence' };
  function changeOccurrence(userId: string, draft: Change) {
    const { originalStartAt } = draft;
    // Comes first because keepException is given only an event id and no user.
    const { id } = schedule.ownEvent(userId, draft.eventId);
    // The occurrence is named by its original start, even when the override moves it to another
    // time. The title goes in empty, as the draft carries none.
    const exceptionId = schedule.keepException(
      id,
      draft.type === 'cancel_schedule_occurrence'
        ? { originalStartAt, action: 'cancel' }
        : {
            originalStartAt,
            action: 'override',
            overrideStartAt: draft.startAt,
            overrideEndAt: draft.endAt,
            title: '',
            location: draft.location,
            note: draft.note,
          },
    );
    return { kind: 'schedule_occurrence_changed', exceptionId };
  }

  function carryOut(userId: string, draft: Draft): object {
    if (draft.type === 'save_memory') {
      return { kind: 'memory_saved', memory: memories.add(userId, draft.content) };
    }
    if (draft.type === 'create_schedule_event') return createEvent(userId, draft);
    if (draft.type === 'cancel_schedule_occurrence' || draft.type === 'update_schedule_occurrence') {
      return changeOccurrence(userId, draft);
    }
    const plan = { description: draft.title };
    // Only plans and reminders get this far. A plan has no due time and asks for no delivery; a
    // reminder brings its time and repeat along.
    const id =
      draft.type === 'create_plan'
        ? tasks.add(userId, { ...plan, reminderDelivery: 'none' })
        : tasks.add(userId, {
            ...plan,
            dueAt: draft.dueAt,
            repeat: draft.repeat,
            reminderDelivery: 'system_calendar',
          });
    const kind = draft.type === 'create_plan' ? 'plan_created' : 'reminder_created';
    // Read back from the store, so that the answer shows the task as it was saved.
    return { kind, task: tasks.find(userId, id) as Task };
  }

  /** A reminder for a time that is over would never come. */
  function refuseIfOver(draft: Draft) {
    // Only a reminder that does not repeat can be over; one due exactly now already is. A
    // repeating one passes even if its first time has gone by.
    if (draft.type !== 'create_reminder' || draft.repeat !== 'none' || draft.dueAt > now()) return;
    throw badRequest('这个提醒的时间已经过去了，重新告诉珀珀一个时间吧。', 'reminder_over');
  }

  return {
    add(userId: string, token: string, draft: Draft) {
      insert.run(token, userId, JSON.stringify(draft), now());
    },
    confirm(userId: string, token: string): ChatActionAnswer {
      const { draft: kept, status, result } = own(userId, token);
      const draft: Draft = JSON.parse(kept);
      if (status === 'cancelled') throw badRequest('这张草稿已经取消了，需要的话再跟珀珀说一次。', 'action_cancelled');
      // Stands before the time check, so a repeated confirm still succeeds later. A reminder for
      // 10:00 confirmed at 9:50 gives its stored result at 10:05, with cached true and nothing
      // written twice.
      if (status === 'confirmed') return { actionType: draft.type, cached: true, result: JSON.parse(result ?? 'null') };
      // Throws before anything is written, so the draft stays open and can still be cancelled.
      refuseIfOver(draft);
      // This write and the settling below must commit together. If only the first were kept, the
      // draft would still be open and another confirm would write it again.
      const written = carryOut(userId, draft);
      settle.run('confirmed', JSON.stringify(written), token);
      return { actionType: draft.type, cached: false, result: written };
    },
    cancel(userId: string, token: string) {
      const { status } = own(userId, token);
      if (status === 'confirmed')
        throw badRequest('这件事已经保存了，可以到对应的页面里修改或删除。', 'action_confirmed');
      // A draft that is already cancelled comes through here again without an error.
      settle.run('cancelled', null, token);
      return { cancelled: true };
    },
    /** With the talk that they came from, drafts go that nobody has confirmed. */
    forget(userId: string, tokens: readonly string[], since: number) {
      // The tokens reach drafts older than since; the time reaches those whose tokens were not
      // passed. Confirmed and cancelled rows stay in both cases.
      for (const token of tokens) dropOpen.run(userId, token);
      dropSince.run(userId, since);
    },
  };
}
