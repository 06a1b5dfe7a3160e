/**
 * Tracks which sessions, exam or focus, hold the user in place, and turns that into one reason, a
 * dock rule and a message. Flags go in through an update; the active reason is read from them and
 * handed to the last two functions.
 */
export type BlockingSessionKind = 'exam' | 'focus';
export type BlockingSessions = Readonly<Record<BlockingSessionKind, boolean>>;

export const EMPTY_BLOCKING_SESSIONS: BlockingSessions = { exam: false, focus: false };

export function updateBlockingSession(
  sessions: BlockingSessions,
  kind: BlockingSessionKind,
  flag: boolean,
): BlockingSessions {
  // An unchanged flag returns the same object, so a comparison by reference sees no change.
  return sessions[kind] === flag ? sessions : { ...sessions, [kind]: flag };
}

/** What keeps the user from wandering off; an exam counts for more than a focus session. */
export function activeBlockingSession(sessions: BlockingSessions): BlockingSessionKind | null {
  if (sessions.exam) return 'exam';
  return sessions.focus ? 'focus' : null;
}

export const shouldHideDockForBlockingSession = (reason: BlockingSessionKind | null) => reason === 'exam';

export function blockingSessionMessage(reason: BlockingSessionKind | null) {
  // Any reason but focus, null included, gets the exam text.
  return reason === 'focus'
    ? { title: '专注进行中', message: '请先结束或中断这次专注，再切换到其他页面。' }
    : {
        title: '考试进行中',
        message: '请先点“结束”或“保存进度并退出”，再切换到其他页面。计时和进度都会保留在当前考试里。',
      };
}
