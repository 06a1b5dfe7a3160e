/*
 * Draws the strip above a question: place, session name, clock, progress and the actions that fit
 * the mode. The bar takes its data from the session bundle and adds rows by mode, while the clock
 * is a separate memoized component so that its ticking doesn't redraw the rest. Turning seconds
 * into text is kept in plain functions without hooks. The result screen uses the session's name
 * from here too.
 */
import { memo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import {
  Button,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  ProgressBar,
  radius,
  spacing,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { MODES } from '@/exam/modes';
import { currentSessionElapsed } from '@/exam/sessionClock';
import { useClock } from '@/native/useClock';
import type { ExamSessionViewBundle } from './sessionBundle';

type BarProps = { session: ExamSessionViewBundle };

/** What a session is called. */
export function modeLabel({ s, isMiniTest }: ExamSessionViewBundle): string {
  // The order sets the priority: a redo is named as such whatever its mode, and a mini test must
  // be caught before the lookup, which would give it the label of its plain mode.
  if (s.isRedo) return '错题重做';
  if (isMiniTest) return '模拟小测';
  // A mode missing from `MODES` gives an empty label instead of an error.
  return MODES.find(({ id }) => id === s.mode)?.label ?? '';
}

/** Where the user is, how long it takes, and the ways out. */
export function SessionTopBar({ session }: BarProps) {
  useAppTheme();
  const { s, activeLearningTask: task, examDurationMin } = session;
  const { gutter, contentMaxWidth } = useResponsiveLayout();
  const isExam = s.mode === 'exam';
  const total = s.questions.length;
  // The index counts from zero, the place from one: index 4 is shown as 5.
  const place = s.currentIdx + 1;
  // Only these sessions have a fixed end, so only they show a total and a progress bar. Open
  // practice loads further batches, and a total would keep moving; it shows just the number
  // reached.
  const isBounded = isExam || s.isRedo || task !== null;
  // A task is named by its length in minutes, but a redo keeps its own name even while a task is
  // active.
  const label = task && !s.isRedo ? `${task.durationMinutes}分钟学习任务` : modeLabel(session);
  // The exam duration is passed only in exam mode; 0 makes the clock count up. The button that
  // ends a session is missing in an exam, where leaving goes through saving or handing in. A redo
  // can't be saved and gets an exit strip in place of the save row.
  return (
    <View style={styles.edge}>
      <View style={[styles.header, { paddingHorizontal: gutter, maxWidth: contentMaxWidth }]}>
        <View style={styles.row}>
          <Text numberOfLines={2} style={styles.progress}>
            <Text style={styles.place}>{isBounded ? `${place}/${total}` : `已刷 ${place} 题`}</Text>
            {` · ${label}`}
          </Text>
          {s.mode === 'memorize' ? null : (
            <LiveSessionTimer
              running={!s.submitted}
              fallbackElapsed={s.elapsed}
              examDurationMin={isExam ? examDurationMin : 0}
            />
          )}
          {isExam ? null : <Button label="结束" size="sm" variant="secondary" onPress={session.stopUnbounded} />}
        </View>
        {isBounded ? <ProgressBar value={place} max={total} label="答题进度" /> : null}
        {s.mode !== 'memorize' && !s.isRedo ? <SaveRow place={place} onPress={session.saveAndExit} /> : null}
        {isExam && !s.submitted ? <ExamTools session={session} /> : null}
        {s.isRedo ? (
          <Pressable
            accessibilityRole="button"
            onPress={session.loadWrong}
            style={({ pressed }) => [styles.strip, pressed && styles.pressed]}
          >
            <Text style={styles.stripTitle}>🔁 错题重做中 · 点此退出</Text>
          </Pressable>
        ) : null}
      </View>
    </View>
  );
}

// ── The clock ────────────────────────────────────────────────────────────────────────────────────────────────────────

/** "75:05": minutes go on past the hour. */
const fmtSessionSeconds = (seconds: number) => `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;

/**
 * Counts down when there is a duration and up when there isn't. For 90 minutes, 4500 seconds
 * elapsed leaves 900 and reads 剩余 15:00; at 5405 it reads 已超时 0:05.
 */
export function sessionTimeText(elapsed: number, examDurationMin: number): { text: string; isOver: boolean } {
  const left = examDurationMin * 60 - elapsed;
  // Must come before the test of `left`: without a duration `left` is zero or negative, and every
  // untimed session would look overdue.
  if (examDurationMin <= 0) return { text: fmtSessionSeconds(elapsed), isOver: false };
  // Exactly zero left already counts as over and reads 已超时 0:00. The sign is flipped there because
  // the formatter expects a value that isn't negative.
  return left > 0
    ? { text: `剩余 ${fmtSessionSeconds(left)}`, isOver: false }
    : { text: `已超时 ${fmtSessionSeconds(-left)}`, isOver: true };
}

/**
 * All three props are primitives, so the memo comparison holds whenever the bar redraws with the
 * same values. An object or inline function added here would defeat it.
 */
type TimerProps = { running: boolean; fallbackElapsed: number; examDurationMin: number };

/** Only this text is drawn anew each second. */
export const LiveSessionTimer = memo(function LiveSessionTimer({
  running,
  fallbackElapsed,
  examDurationMin,
}: TimerProps) {
  useAppTheme();
  // The return value is ignored; the time itself is worked out below. A stopped session passes 0
  // in place of an unlimited run.
  useClock(running ? Number.POSITIVE_INFINITY : 0);
  // While running, the elapsed time is computed afresh from the stored value on each draw. Once
  // submitted, the stored value is shown as it is, so the clock stands still.
  const elapsed = running ? currentSessionElapsed(fallbackElapsed) : fallbackElapsed;
  const { text, isOver } = sessionTimeText(elapsed, examDurationMin);
  return (
    <Text accessibilityRole="timer" style={[styles.clock, isOver && styles.over]}>
      {text}
    </Text>
  );
});

// ── The rows below ───────────────────────────────────────────────────────────────────────────────────────────────────

function SaveRow({ place, onPress }: { place: number; onPress(): void }) {
  // The place is the question now on screen, so saving at the fifth promises to resume at the
  // fifth, not after it.
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="保存本次进度"
      accessibilityHint={`退出后可从第 ${place} 题继续`}
      onPress={onPress}
      style={({ pressed }) => [styles.strip, pressed && styles.pressed]}
    >
      <Icon name="bookmark-outline" size={iconSize.sm} color={colors.brandDark} />
      <View style={styles.stripTexts}>
        <Text style={styles.stripTitle}>保存本次进度</Text>
        <Text style={styles.stripNote}>{`退出后可从第 ${place} 题继续`}</Text>
      </View>
      <Icon name="exit-outline" size={iconSize.sm} color={colors.muted} />
    </Pressable>
  );
}

/**
 * Offers the doubt flag for the current question and opens the answer card; shown only until the
 * paper is submitted.
 */
function ExamTools({ session }: BarProps) {
  useAppTheme();
  const { s, q, dispatch, answeredCount, flaggedCount, setCardOpen } = session;
  // Flags are kept by question id, not by position. A missing entry reads as unflagged, and
  // without a current question the press does nothing.
  const isFlagged = q !== undefined && s.flagged[q.id] === true;
  // Left empty at zero so the card label stays short: 12 of 50 answered with 2 flagged reads 12/50
  // · 疑2, and without flags just 12/50.
  const flagged = flaggedCount > 0 ? ` · 疑${flaggedCount}` : '';
  return (
    <View style={styles.tools}>
      <Pressable
        accessibilityRole="button"
        aria-pressed={isFlagged}
        onPress={() => q && dispatch({ type: 'TOGGLE_FLAG', questionId: q.id })}
        style={({ pressed }) => [styles.tool, isFlagged && styles.flagged, pressed && styles.pressed]}
      >
        <Text style={[styles.toolText, isFlagged && styles.flaggedText]}>{isFlagged ? '🚩 已标疑' : '⚑ 标疑'}</Text>
      </Pressable>
      <Pressable
        accessibilityRole="button"
        onPress={() => setCardOpen(true)}
        style={({ pressed }) => [styles.tool, styles.wide, pressed && styles.pressed]}
      >
        <Text style={styles.toolText}>{`🗂️ 答题卡（${answeredCount}/${s.questions.length}${flagged}）`}</Text>
      </Pressable>
    </View>
  );
}

/**
 * The hairline belongs to the outer view and spans the full width, while the header inside is
 * centred and limited to the content width.
 */
const styles = createThemedStyles((colors) => ({
  edge: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: colors.line },
  header: { width: '100%', alignSelf: 'center', gap: spacing.sm, paddingVertical: spacing.sm },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, minHeight: 40 },
  progress: { flex: 1, fontSize: font.small, lineHeight: 20, color: colors.muted },
  place: { fontSize: font.h3, fontWeight: font.w_bold, fontVariant: ['tabular-nums'], color: colors.ink },
  clock: {
    fontSize: font.body,
    fontWeight: font.w_semibold,
    fontVariant: ['tabular-nums'],
    color: colors.inkSoft,
  },
  over: { color: colors.dangerText },
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: 44,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.xs,
    borderRadius: radius.md,
    backgroundColor: colors.glass,
  },
  stripTexts: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: spacing.sm },
  stripTitle: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  stripNote: { fontSize: font.tiny, color: colors.muted },
  tools: { flexDirection: 'row', gap: spacing.sm },
  tool: {
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.lg,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.pill,
    backgroundColor: colors.glass,
  },
  wide: { flex: 1 },
  toolText: { fontSize: font.small, fontWeight: font.w_medium, color: colors.inkSoft },
  flagged: { borderColor: colors.gold, backgroundColor: colors.goldTint },
  flaggedText: { color: colors.gold },
  pressed: { opacity: 0.7 },
}));
