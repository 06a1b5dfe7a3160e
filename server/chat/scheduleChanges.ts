/*
 * Turns a sentence into an offer to cancel or to move one occurrence in the user's schedule. What
 * stands before the verb of moving must hold the event's title and may name its day; what stands
 * after it is read as the new time. The schedule is only read here: the result is a draft from
 * offer, or null when the sentence, the event or the new time does not fit.
 */
import type { ScheduleOccurrence } from '@/contracts/schedule';
import type { Db } from '../database';
import { DAY, dayOf, ZONE } from '../schedule/occurrences';
import { createSchedule } from '../schedule/store';
import { offer, openSchedule } from './drafts';
import { type Said, words } from './said';
import { clockText, saidMoment } from './saidTimes';
import { readTime } from './times';

const DAYS_AHEAD = 30;
const CANCEL = /取消|不去了|不上了|不开了|停(课|一次)/;
const MOVE = /(?:改|挪|调|换|推迟|延|提前)(?:到|至|成)/;
const NAMES_A_DAY = /[今明后]天|[今明]晚|明早|周|星期|礼拜|[号日月]/;

/** Takes one coming event out of the schedule, or moves it: "明天的组会改到四点", "取消周五的班". */
export function createScheduleChanges(db: Db, now: () => number) {
  const schedule = createSchedule(db);

  /** The next one that the words name, on the day that they name. */
  function meant(userId: string, said: string): ScheduleOccurrence | undefined {
    // Read only when a day is named: "下午的组会" would otherwise be taken for today and hide
    // tomorrow's. "取消周会" passes the test by its 周 but yields no time, so the day is left open.
    const day = NAMES_A_DAY.test(said) ? readTime(said, now()) : null;
    return schedule
      .occurrences(userId, now(), now() + DAYS_AHEAD * DAY)
      .find(({ title, startAt }) => said.includes(title) && (!day || dayOf(startAt) === dayOf(day.at)));
  }

  function moved({ startAt, endAt }: ScheduleOccurrence, to: string) {
    // "四点" alone is on the day that the event has now.
    const midnight = dayOf(startAt) * DAY - ZONE;
    // With tomorrow's midnight as the present, "四点" becomes 16:00 tomorrow. For an event of today
    // the real time is the later one and counts.
    const time = readTime(to, NAMES_A_DAY.test(to) ? now() : Math.max(midnight, now()));
    // "改到明天" names no hour and is refused. A day that was said can also lie in the past, which
    // readTime lets through.
    if (!time?.exact || time.at <= now()) return null;
    // Without a new end the length is kept: 15:00 to 16:30, moved to 16:00, ends at 17:30.
    return { startAt: time.at, endAt: time.endAt ?? time.at + endAt - startAt };
  }

  return function changeFrom(userId: string, sentence: string): Said | null {
    // A sentence with both kinds of verb is a move, as the words of cancelling are then not looked
    // at.
    const move = MOVE.exec(sentence);
    if (sentence.length > 100 || !(move || CANCEL.test(sentence))) return null;
    const event = meant(userId, move ? sentence.slice(0, move.index) : sentence);
    if (!event) return null;
    const { eventId, originalStartAt, title, location, note } = event;
    const before = saidMoment(event.startAt, now());
    const shown = { label: '日程调整', title, open: openSchedule };
    if (!move) {
      return offer(
        { type: 'cancel_schedule_occurrence', eventId, originalStartAt },
        words('scheduleCancel', { title, time: before }),
        { ...shown, id: 'schedule_cancel_draft', confirm: '取消这一次', items: [{ label: '取消', value: before }] },
      );
    }
    const times = moved(event, sentence.slice(move.index + move[0].length));
    if (!times) return null;
    const after = saidMoment(times.startAt, now());
    return offer(
      {
        type: 'update_schedule_occurrence',
        eventId,
        originalStartAt,
        ...times,
        location: location ?? '',
        note: note ?? '',
      },
      words('scheduleMove', { title, time: after }),
      {
        ...shown,
        id: 'schedule_move_draft',
        confirm: '调整这一次',
        items: [
          { label: '原来', value: before },
          { label: '改到', value: `${after} 到 ${clockText(times.endAt)}` },
        ],
      },
    );
  };
}
