/*
 * Counts what a user did in learning, focus, chat, papers and the calendar, and writes the totals
 * into the pet. createCounters prepares the statements once and gives a mark and a count for each
 * subject. The function from createCounts compares each mark with the one the pet remembers, and
 * runs the count only where they differ. It changes the pet in place and leaves saving to the
 * caller.
 */
import { cnDayKey } from '@/core/days';
import type { Db } from './database';
import { createCareers } from './exam/careers';
import { streaks } from './focus/rules';
import { EVIDENCE_DAY } from './learning/evidence';
import { findWord, WORDBOOKS } from './learning/wordbooks';
import type { Pet } from './pet/care';
import { DAY, dayOf, occurrencesOf, weekOf } from './schedule/occurrences';
import { createSchedule } from './schedule/store';
import type { FiledEvent } from './schedule/writeCalendar';

/**
 * These pieces start at FROM and end inside WHERE, so a query can put its own columns in front and
 * append further conditions. Each takes the user id as its one parameter.
 */
const ANSWERS = "FROM learning_evidence WHERE user_id = ? AND source_kind = 'exam_answer'";
const REVIEWS = "FROM learning_evidence WHERE user_id = ? AND source_kind = 'memory_review'";
const FOCUS = "FROM focus_sessions WHERE user_id = ? AND result_kind = 'completed'";
/**
 * The column holds milliseconds. They become seconds and are moved eight hours ahead, so 16:30 UTC
 * on 1 May falls on 2 May.
 */
const dayIn = (column: string) => `strftime('%Y-%m-%d', ${column} / 1000 + 8 * 3600, 'unixepoch')`;

/**
 * What one subject counts, under the names of `achievements.json`. A name with a scope is written "name:scope". They are
 * counted anew when the mark has changed, which has to be cheap: it is read each time that the pet is.
 */
export type Counter = {
  /**
   * Compared with ===, so it has to be a plain value; a new object would look changed each time.
   */
  mark(userId: string): number | string | null;
  count(userId: string): Record<string, number>;
};

/** Every subject that has something to count. */
export function createCounters(db: Db, now: () => number): Record<string, Counter> {
  // Reads the first column of the first row. No row, or the null that max gives for no rows,
  // becomes 0.
  const one = (sql: string) => {
    const statement = db.prepare(sql).pluck();
    return (userId: string) => (statement.get(userId) as number | string | null) ?? 0;
  };
  const number = (sql: string) => {
    const read = one(sql);
    return (userId: string) => Number(read(userId));
  };
  const list = <T>(sql: string) => {
    const statement = db.prepare(sql).pluck();
    return (userId: string) => statement.all(userId) as T[];
  };
  const longest = (days: readonly string[]) => streaks(days, now()).longestStreakDays;

  // A question answered five times in one day counts once, and once more on the next day. It
  // counts as right if any answer of that day was correct.
  const answered = {
    items: number(`SELECT count(*) FROM (SELECT DISTINCT item_id, ${EVIDENCE_DAY} ${ANSWERS})`),
    right: number(`SELECT count(*) FROM (SELECT DISTINCT item_id, ${EVIDENCE_DAY} ${ANSWERS} AND outcome = 'correct')`),
    outcomes: list<string>(`SELECT outcome ${ANSWERS} ORDER BY occurred_at, id`),
    days: list<string>(`SELECT DISTINCT ${EVIDENCE_DAY} AS day ${ANSWERS} ORDER BY day`),
    reviews: number(`SELECT count(*) ${REVIEWS}`),
    learningDays: list<string>(
      `SELECT DISTINCT ${EVIDENCE_DAY} AS day FROM learning_evidence WHERE user_id = ? ORDER BY day`,
    ),
  };
  // Seconds are added up before the division: three sessions of 50 seconds make 150 seconds, so
  // two full minutes, where dividing each one first would lose them all.
  const focus = {
    minutes: number(`SELECT sum(actual_seconds) / 60 ${FOCUS}`),
    days: list<string>(`SELECT DISTINCT ${dayIn('settled_at')} AS day ${FOCUS} ORDER BY day`),
  };
  const chatDays = list<string>(
    `SELECT DISTINCT ${dayIn('asked_at')} AS day FROM chat_turns WHERE user_id = ? ORDER BY day`,
  );
  // Where the result lacks both numbers, null is compared with null, which SQL does not hold to be
  // true, so the paper is left out.
  const fullScores = number(
    "SELECT count(*) FROM exam_papers WHERE user_id = ? AND json_extract(result, '$.correctCount') = json_extract(result, '$.totalQuestions')",
  );
  // The outer SELECT drops the day but keeps the row: a card remembered on three days is listed
  // three times and counts as three recalls.
  const remembered = list<string>(
    `SELECT item_id FROM (SELECT DISTINCT item_id, ${EVIDENCE_DAY} FROM learning_evidence
     WHERE user_id = ? AND source_kind = 'memory_card_review' AND outcome = 'remembered')`,
  );
  const masteredWords = list<string>(
    "SELECT item_id FROM review_items WHERE user_id = ? AND kind = 'word_card' AND status = 'mastered'",
  );
  const learned = one('SELECT max(id) FROM learning_evidence WHERE user_id = ?');
  const focused = one(`SELECT max(settle_revision) ${FOCUS}`);
  // total gives 0.0 when there are no events; sum would give null, and joining with || would then
  // make the whole mark null.
  const events = one("SELECT count(*) || ':' || total(length(event)) FROM schedule_events WHERE user_id = ?");
  const quizCorrect = number('SELECT count(*) FROM quiz_answers WHERE user_id = ? AND correct = 1');
  const schedule = createSchedule(db);
  const careers = createCareers(db, now);

  return {
    learning: {
      mark: learned,
      count(userId) {
        const days = answered.days(userId);
        let run = 0;
        let correctRun = 0;
        // Needs the outcomes in order of time. Correct, correct, wrong, correct takes run through
        // 1, 2, 0, 1 and leaves correctRun at 2.
        for (const outcome of answered.outcomes(userId)) {
          run = outcome === 'correct' ? run + 1 : 0;
          correctRun = Math.max(correctRun, run);
        }
        return {
          answers: answered.items(userId),
          correctAnswers: answered.right(userId),
          correctRun,
          answerDays: days.length,
          answerStreak: longest(days),
          reviews: answered.reviews(userId),
        };
      },
    },
    studyDays: {
      mark: (userId) => `${learned(userId)}:${focused(userId)}`,
      // A day with both learning and focus counts once, which relies on both queries writing a day
      // the same way.
      count: (userId) => ({ studyDays: new Set([...answered.learningDays(userId), ...focus.days(userId)]).size }),
    },
    words: {
      mark: learned,
      count(userId) {
        const recalled = countByScope(remembered(userId));
        const mastered = countByScope(masteredWords(userId));
        // Each wordbook gets both names, with 0 if need be, since a name left out would keep its
        // old number in the pet. Percentages are rounded down: 39 of 40 words give 97, and 100
        // means the whole book.
        const ofScopes = WORDBOOKS.flatMap(({ scope, words }) => [
          [`wordRecalls:${scope}`, recalled.get(scope) ?? 0],
          [`wordbookPercent:${scope}`, Math.floor(((mastered.get(scope) ?? 0) / words.length) * 100)],
        ]);
        const wordRecalls = [...recalled.values()].reduce((sum, count) => sum + count, 0);
        return { wordRecalls, ...Object.fromEntries(ofScopes) };
      },
    },
    quizzes: {
      mark: one("SELECT count(*) || ':' || max(answered_at) FROM quiz_answers WHERE user_id = ?"),
      count: (userId) => ({ quizCorrect: quizCorrect(userId) }),
    },
    career: { mark: learned, count: (userId) => ({ promotions: careers.promotions(userId) }) },
    papers: {
      mark: one('SELECT count(*) FROM exam_papers WHERE user_id = ?'),
      count: (userId) => ({ fullScoreExams: fullScores(userId) }),
    },
    focus: {
      mark: focused,
      count(userId) {
        const days = focus.days(userId);
        return { focusMinutes: focus.minutes(userId), focusDays: days.length, focusStreak: longest(days) };
      },
    },
    chat: {
      mark: one(`SELECT max(${dayIn('asked_at')}) FROM chat_turns WHERE user_id = ?`),
      // Only days are counted, so it is enough that the mark changes with the first question of a
      // new day.
      count(userId) {
        const days = chatDays(userId);
        return { chatDays: days.length, chatStreak: longest(days) };
      },
    },
    schedule: {
      // What took place grows with each day.
      mark: (userId) => `${events(userId)}:${cnDayKey(now())}`,
      count: (userId) => countSchedule(schedule.filedEvents(userId), now()),
    },
  };
}

/** Of cards, those that are words. */
function countByScope(cardIds: readonly string[]): ReadonlyMap<string, number> {
  const counts = new Map<string, number>();
  for (const id of cardIds) {
    // Cards that belong to no wordbook find nothing here and are passed over.
    const scope = findWord(id)?.book.scope;
    if (scope) counts.set(scope, (counts.get(scope) ?? 0) + 1);
  }
  return counts;
}

/** Enough for every goal, and quick with the fullest calendar. */
const LOOKS_BACK = 400 * DAY;
/** Shifts are put down ahead, mostly for a month. */
const LOOKS_AHEAD = 40 * DAY;

function countSchedule(events: readonly FiledEvent[], now: number) {
  const shifts = new Map<number, number>();
  const weeks = new Set<number>();
  let nightShifts = 0;
  for (const event of events) {
    const isShift = event.kind === 'shift';
    // Shifts are followed into the coming weeks for the fullest week; other events only up to now.
    const until = now + (isShift ? LOOKS_AHEAD : 0);
    for (const { startAt, endAt, exception } of occurrencesOf(event, event.exceptions, now - LOOKS_BACK, until)) {
      if (exception?.action === 'cancel') continue;
      const week = weekOf(dayOf(startAt));
      // Counted before the check on the end, because planned shifts belong to their week too.
      // Weeks and night shifts below count only what is over.
      if (isShift) shifts.set(week, (shifts.get(week) ?? 0) + 1);
      if (endAt > now) continue;
      weeks.add(week);
      // The millisecond taken off keeps a shift that ends at midnight on its own day: 16:00 to
      // 24:00 is no night shift, 22:00 to 06:00 is one.
      if (isShift && dayOf(endAt - 1) > dayOf(startAt)) nightShifts++;
    }
  }
  // Courses go by title, so several events with one title are one course. The 0 given to Math.max
  // covers a calendar without shifts, which would otherwise yield -Infinity.
  return {
    courses: new Set(events.filter(({ kind }) => kind === 'course').map(({ title }) => title)).size,
    linkedEvents: events.filter(({ links }) => links.planId || links.noteBookId).length,
    scheduleWeeks: weeks.size,
    shiftsInWeek: Math.max(0, ...shifts.values()),
    nightShifts,
  };
}

/** Brings what was done elsewhere into the pet's own counts. */
export function createCounts(db: Db, now: () => number) {
  const counters = Object.entries(createCounters(db, now));
  return function bringIn(userId: string, pet: Pet) {
    pet.countedUpTo ??= {};
    for (const [name, { mark, count }] of counters) {
      // For a subject the pet has never counted, the remembered mark is undefined and differs from
      // every mark, so the first call counts it.
      const seen = mark(userId);
      if (pet.countedUpTo[name] === seen) continue;
      pet.countedUpTo[name] = seen;
      // Replaces the names this subject counts and leaves all others in the pet as they were.
      Object.assign(pet.counts, count(userId));
    }
  };
}
