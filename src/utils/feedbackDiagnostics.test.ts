/*
 * Checks that feedback reports carry categories, times and counts but not the words a user may
 * have written. The log test puts a spy on console.warn, installs the capture over it and reads
 * the kept lines back, so the spy has to be there before the install. The stall test drives its
 * own recorder with a hand-moved clock and route, without a real timer. The remaining tests feed
 * made-up text to the functions that filter native lines and assemble the report.
 */
import { describe, expect, it, vi } from 'vitest';
import { buildFeedbackDiagnosticsText, safeNativeDiagnostics } from './feedbackDiagnosticText';
import { createJankRecorder } from './jankRecorder';
import { getRecentLogsText, installLogCapture, summarizeConsoleArguments } from './logBuffer';

class ApiError extends Error {
  override name = 'ApiError';
}
/**
 * Its name is not among the listed error classes, so the summary has to say OtherError.
 */
class Odd extends Error {
  override name = 'Odd';
}

describe('logs', () => {
  // The area is read from a leading string alone: the third row starts with an error, so its area
  // is other although the message mentions the network.
  it.each<[unknown[], string]>([
    [['Weather refresh timed out', { city: '上海' }], 'weather notice timeout'],
    [['submit feedback failed', new ApiError('手机号 13800138000 已注册')], 'feedback ApiError unspecified'],
    [[new Odd('Network request failed')], 'other OtherError unreachable'],
    [[{ token: 'secret' }], 'other notice unspecified'],
  ])('%j becomes its kind', (args, summary) => {
    expect(summarizeConsoleArguments(args)).toBe(summary);
  });

  it('keep nothing that was written, and pass everything on', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    installLogCapture();
    installLogCapture();
    expect(getRecentLogsText()).toBe('');
    // That makes 41 calls, one more than the buffer keeps: the spy sees 41, the report has 40
    // lines.
    for (let call = 0; call <= 40; call++) console.warn('chat draft', '我今天很难过');
    expect(warn).toHaveBeenCalledTimes(41);
    expect(warn).toHaveBeenLastCalledWith('chat draft', '我今天很难过');
    const lines = getRecentLogsText().split('\n');
    expect(lines).toHaveLength(40);
    expect(lines[0]).toMatch(/^\[[\dT:.-]+Z\] WARN page=\S+ action=none: chat notice unspecified$/u);
  });
});

it('lets through times and known names of native lines, newest first', () => {
  const at = Date.UTC(2026, 0, 1);
  const lines = [
    `${at} overlay_add_failed | token=abc`,
    `${at + 1} private_name 13800138000`,
    `${at} Overlay_add_failed`,
    '176722560000 overlay_add_failed',
  ];
  // The unlisted name turns into native_event and loses its number; the capitalised name and the
  // twelve-digit time yield no line.
  expect(safeNativeDiagnostics(lines.join('\r\n'))).toBe(
    '2026-01-01T00:00:00.001Z native_event\n2026-01-01T00:00:00.000Z overlay_add_failed error',
  );
});

it('bounds each part of a report and leaves out the empty ones', () => {
  const text = buildFeedbackDiagnosticsText({
    network: '',
    jank: 'x'.repeat(1800),
    logs: 'y'.repeat(1101),
    native: '',
  });
  expect(text).toBe(`【流畅度】\n${'x'.repeat(1800)}\n\n【JavaScript 分类记录】\n${'y'.repeat(1088)}\n[本段已截断]`);
});

describe('stalls', () => {
  function setUp() {
    const state = { now: 1_000_000, route: '设置' };
    const recorder = createJankRecorder(
      () => state.route,
      () => state.now,
    );
    // Each tick sets the next due time from its own time, so the delay given here is exactly the
    // lateness measured.
    const tick = (late: number) => {
      state.now += 200 + late;
      recorder.tick();
    };
    return { state, recorder, tick };
  }

  it('count from 150 ms to 10 s, not after the app was away, and by page', () => {
    const { recorder, state, tick } = setUp();
    // One millisecond outside the accepted range on either side.
    for (const late of [149, 10_001]) tick(late);
    recorder.appStateChanged();
    // Both fall on the two ticks skipped after a state change.
    for (const late of [500, 500]) tick(late);
    expect(recorder.report()).toContain('未记录');
    for (const late of [150, 300]) tick(late);
    state.route = '用户写的名字';
    // The upper bound itself still counts, and its total puts this page ahead of the one with 150
    // + 300 = 450 ms.
    tick(10_000);
    const report = recorder.report();
    expect(report).toContain(
      '按页面聚合：\nother: 1 次 / 最长 10000ms / 累计 10000ms\n设置: 2 次 / 最长 300ms / 累计 450ms\n',
    );
    expect(report).not.toContain('用户写的名字');
  });
});
