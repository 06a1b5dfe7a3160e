/*
 * Serves the focus timer: stats, history, a snapshot of the present state, and the two commands
 * that start and settle a session. Both commands take the same path: check the request, answer
 * from the stored row if its request id was seen before, compare the expected revision with the
 * account's, then write through the store made by createFocus. Refusals are built in one place and
 * carry the current revision, so the client learns it from the error itself.
 */
import { randomUUID } from 'node:crypto';
import type { JsonRecord } from '@/core/text';
import { ApiFailure } from '../errors';
import type { Family } from '../family';
import type { Timer } from '../focus/rules';
import { activeAnswer, createFocus, focusTables, type Row, resultAnswer } from '../focus/sessions';

/**
 * Lower case only: an id in capitals is refused. The third group must open with 1 to 8 and the
 * fourth with 8, 9, a or b, so the all-zero id fails as well.
 */
const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-8][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/;
/**
 * Both commands recognise a repeated request by the ids kept on the session rows and rebuild the
 * answer from there.
 */
const OWN_RECEIPTS = { ownReceipts: true };
const OUTCOMES = ['finish', 'give_up', 'interrupt'] as const;

type Code =
  | 'request_invalid'
  | 'revision_conflict'
  | 'active_session_exists'
  | 'session_not_found'
  | 'finish_too_early'
  | 'request_conflict';

/**
 * The text must be trimmed, hold at least one character and no control characters, so no tabs or
 * line breaks. Length counts code points: an emoji that `.length` counts as 2 is 1 here.
 */
const isCleanText = (value: unknown, max: number): value is string =>
  typeof value === 'string' && value.trim() === value && /^\P{Cc}+$/u.test(value) && [...value].length <= max;

/**
 * A stopwatch has to say null outright; a missing duration is refused. A countdown takes whole
 * minutes from 1 to 120: 1500 seconds make 25 and pass, 90 make 1.5 and do not. The typeof check
 * stops the string "1500", which Number would accept.
 */
function readTimer({ timerKind, durationSeconds }: JsonRecord): Timer | null {
  if (timerKind === 'stopwatch' && durationSeconds === null) return { timerKind, durationSeconds };
  const minutes = Number(durationSeconds) / 60;
  const valid = typeof durationSeconds === 'number' && Number.isInteger(minutes) && minutes >= 1 && minutes <= 120;
  return timerKind === 'countdown' && valid ? { timerKind, durationSeconds } : null;
}

/** Time spent on one thing. The server keeps the clock, so closing the app changes nothing. */
export default {
  name: 'focus',
  migrations: [focusTables],
  routes(route, { db, now }) {
    const focus = createFocus(db, now);
    const envelope = () => ({ schemaVersion: 1, serverTime: now() });

    const refuse = (userId: string, status: number, code: Code) => {
      const exactBody = { ...envelope(), code: `native_focus_${code}`, revision: focus.revision(userId) };
      return new ApiFailure(status, exactBody.code, exactBody.code, { exactBody });
    };
    // Checks what both commands share. The revision is only checked for its form here; comparing
    // it has to wait until a repeated request has been looked for.
    function readCommand(userId: string, body: JsonRecord): string {
      const { schemaVersion, clientRequestId, expectedRevision } = body;
      const valid = schemaVersion === 1 && typeof clientRequestId === 'string' && UUID.test(clientRequestId);
      if (!valid || !Number.isSafeInteger(expectedRevision)) throw refuse(userId, 400, 'request_invalid');
      return clientRequestId;
    }

    route('GET', '/focus/stats', ({ userId }) => {
      const row = focus.running(userId);
      const activeSession = row && {
        sessionId: row.id,
        startedAt: row.started_at,
        plannedMinutes: (row.duration_seconds ?? 0) / 60,
        serverNow: now(),
      };
      return { ...focus.stats(userId), activeSession: activeSession ?? null };
    });

    route('GET', '/focus/history', ({ userId, query }) => {
      // Missing, unreadable and 0 all become 30, "-5" becomes 1, "2.9" becomes 2 and "500" becomes
      // 100.
      const limit = Math.min(100, Math.max(1, Math.floor(Number(query.limit)) || 30));
      const status = ({ result_kind: kind }: Row) =>
        kind === 'completed' || kind === 'given_up' ? kind : 'interrupted';
      // A session still running may be among the rows and is dropped here; the one extra row keeps
      // the page full in that case.
      const settled = focus.history(userId, limit + 1).filter((row) => row.settled_at !== null);
      return {
        items: settled.slice(0, limit).map((row) => ({
          id: row.id,
          taskDesc: row.task_desc,
          startedAt: row.started_at,
          plannedMinutes: (row.duration_seconds ?? 0) / 60,
          actualMinutes: Math.floor((row.actual_seconds ?? 0) / 60),
          status: status(row),
          interruptReason: row.result_kind === 'short_session' ? 'short_session' : row.interrupt_reason,
        })),
      };
    });

    // The revision is the one stored when the row was settled, not the account's current one.
    const settlement = (row: Row, replayed: boolean) => ({
      clientRequestId: row.settle_request_id,
      sessionId: row.id,
      replayed,
      revision: row.settle_revision,
      result: resultAnswer(row),
    });

    route('GET', '/focus/native/v1', ({ userId }) => {
      const [active, last] = [focus.running(userId), focus.lastSettled(userId)];
      return {
        ...envelope(),
        revision: focus.revision(userId),
        activeSession: active ? activeAnswer(active) : null,
        lastSettlement: last ? settlement(last, false) : null,
        stats: focus.stats(userId),
      };
    });

    route(
      'POST',
      '/focus/native/v1/start',
      ({ userId, body }) => {
        const requestId = readCommand(userId, body);
        const timer = readTimer(body);
        const taskDesc = body.taskDesc;
        if (!timer || body.mode !== 'gentle' || !(taskDesc === null || isCleanText(taskDesc, 120))) {
          throw refuse(userId, 400, 'request_invalid');
        }
        const receipt = (row: Row, replayed: boolean) => ({
          ...envelope(),
          clientRequestId: requestId,
          replayed,
          revision: row.start_revision,
          activeSession: activeAnswer(row),
          stats: focus.stats(userId),
        });
        // Comes before the revision check: a retry after a lost answer still carries the revision
        // from before its first try, and could be refused as a conflict.
        const earlier = focus.startedBy(userId, requestId);
        if (earlier) {
          // Comparing durations covers the kind too, since null means stopwatch and a number means
          // countdown.
          const same = earlier.duration_seconds === timer.durationSeconds && earlier.task_desc === taskDesc;
          if (!same) throw refuse(userId, 409, 'request_conflict');
          return receipt(earlier, true);
        }
        if (body.expectedRevision !== focus.revision(userId)) throw refuse(userId, 409, 'revision_conflict');
        const running = focus.running(userId);
        if (running) {
          // A session that nobody ended in time must not stand in the way for good.
          if (now() <= activeAnswer(running).hardCapAt) throw refuse(userId, 409, 'active_session_exists');
          // Closed under a fresh id, because the request's own id belongs to the start below.
          focus.settle(userId, running, randomUUID(), 'interrupt', '超时没有结算');
        }
        return receipt(focus.start(userId, requestId, timer, taskDesc), false);
      },
      OWN_RECEIPTS,
    );

    route(
      'POST',
      '/focus/native/v1/settle',
      ({ userId, body }) => {
        const requestId = readCommand(userId, body);
        const outcome = OUTCOMES.find((known) => known === body.outcome);
        const reason = body.interruptReason;
        // An interruption needs a readable reason; the other outcomes need an explicit null.
        const reasoned = outcome === 'interrupt' ? isCleanText(reason, 120) : reason === null;
        if (!outcome || !reasoned || typeof body.sessionId !== 'string') throw refuse(userId, 400, 'request_invalid');
        const receipt = (row: Row, replayed: boolean) => ({
          ...envelope(),
          ...settlement(row, replayed),
          stats: focus.stats(userId),
        });
        // Looked up before the running session, since a settled one no longer runs and its retry
        // would end in a 404.
        const earlier = focus.settledBy(userId, requestId);
        if (earlier) {
          const same = earlier.id === body.sessionId && earlier.outcome === outcome;
          if (!same) throw refuse(userId, 409, 'request_conflict');
          return receipt(earlier, true);
        }
        const running = focus.running(userId);
        if (running?.id !== body.sessionId) throw refuse(userId, 404, 'session_not_found');
        if (body.expectedRevision !== focus.revision(userId)) throw refuse(userId, 409, 'revision_conflict');
        const { deadlineAt } = activeAnswer(running);
        // Only finishing waits for the deadline, and the exact moment of it is enough. Giving up
        // and interrupting are possible at once, and a null deadline holds nobody back.
        if (outcome === 'finish' && deadlineAt !== null && now() < deadlineAt) {
          throw refuse(userId, 409, 'finish_too_early');
        }
        return receipt(focus.settle(userId, running, requestId, outcome, reason as string | null), false);
      },
      OWN_RECEIPTS,
    );
  },
} satisfies Family;
