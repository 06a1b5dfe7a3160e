/**
 * Builds the diagnostic text of a feedback report from four sources, each cut to its own budget.
 * Native lines are first reduced to time and event name; the other three are only cut.
 */
const NATIVE_LINES = 20;
const CUT_MARK = '\n[本段已截断]';
/**
 * Room for CUT_MARK, which takes 8 characters. A section cut at 800 keeps 788 and ends at 796; its
 * title is not counted.
 */
const CUT_RESERVE = 12;

const NATIVE_EVENTS = new Set([
  'rhythm_state_suppressed_today',
  'rhythm_state_suppressed_suppressed',
  'rhythm_state_suppressed_own_app',
  'rhythm_state_screen_locked',
  'rhythm_restored_configure',
  'rhythm_restored_floating_companion_created',
  'rhythm_restored_floating_companion_started',
  'rhythm_service_created',
  'screenshot_prompt_shown_separate_window',
  'screenshot_prompt_failed',
  'screenshot_assistant_overlay_failed',
  'screenshot_question_composer_failed',
  'focus_countdown_add_failed',
  'focus_countdown_shown',
  'overlay_rebuild_stale_reference',
  'overlay_add_failed',
  'overlay_added_on_main_thread',
  'companion_hidden_for_current_app',
  'companion_restored_after_app_exit',
]);

/** Native lines reduced to their time and a known event name, newest first: anything else could be personal. */
export function safeNativeDiagnostics(text: string): string {
  // The last 20 lines are taken before filtering, so fewer may remain.
  return text
    .split(/\r?\n/u)
    .slice(-NATIVE_LINES)
    .toReversed()
    .flatMap((line) => {
      const match = /^(\d{13}) ([a-z_]{1,100})(?:\s|$)/u.exec(line);
      if (!match) return [];
      // An unlisted name is replaced, so the time of the event is kept but not its wording.
      const event = NATIVE_EVENTS.has(match[2]) ? match[2] : 'native_event';
      // Of the text behind ' | ' only its presence is told, as ' error'.
      return [`${new Date(Number(match[1])).toISOString()} ${event}${line.includes(' | ') ? ' error' : ''}`];
    })
    .join('\n');
}

function boundedSection(title: string, text: string, budget: number): string {
  // An empty section gives '', which the caller filters out, so no bare title appears.
  if (!text) return '';
  const body = text.length <= budget ? text : text.slice(0, budget - CUT_RESERVE) + CUT_MARK;
  return `【${title}】\n${body}`;
}

export type FeedbackDiagnostics = { network: string; jank: string; logs: string; native: string };

/** What a feedback report tells about the app's last minutes: bounded, and free of anything a user wrote. */
export function buildFeedbackDiagnosticsText({ network, jank, logs, native }: FeedbackDiagnostics): string {
  return [
    boundedSection('请求与操作', network, 3900),
    boundedSection('流畅度', jank, 1800),
    boundedSection('JavaScript 分类记录', logs, 1100),
    boundedSection('悬浮搭子原生层', safeNativeDiagnostics(native), 800),
  ]
    .filter(Boolean)
    .join('\n\n');
}
