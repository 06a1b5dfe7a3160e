/*
 * Draws the bar under a question: back on the left, the way on at the right, and above them two
 * memory ratings when memorizing. The session bundle decides everything, and the buttons only call
 * its handlers. Which button stands on the right depends on the mode first, then on whether the
 * question is answered and whether it is the last.
 */
import { Pressable, Text, View } from 'react-native';
import { Button, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import { isCorrectSelection } from '@/exam/answerSelection';
import type { BlurTargetRef } from '@/native/blur';
import { ExamGlassNavBar } from './ExamGlassNavBar';
import type { ExamSessionViewBundle } from './sessionBundle';

type BarProps = { session: ExamSessionViewBundle };

/** Whether the user is asked how well they remembered the question. */
export const asksForMemory = ({ s, isSA, isPending }: ExamSessionViewBundle) =>
  s.mode === 'memorize' && !isSA && !isPending;

/** Back and on, at the thumb. */
export function SessionNavBar({ session, blurTarget }: BarProps & { blurTarget: BlurTargetRef }) {
  useAppTheme();
  // `examFloor` is the lowest index that can be gone back to: with a floor of 3, the button works
  // at index 4 and is disabled at 3. Loading and a pending confidence rating block it as well.
  const { s, examFloor, loadingMore, confidencePendingForCurrent, prev } = session;
  return (
    <ExamGlassNavBar blurTarget={blurTarget} marginBottom={session.dockAvoidance}>
      <View style={styles.rows}>
        {asksForMemory(session) ? <MemoryRow session={session} /> : null}
        <View style={styles.row}>
          <Button
            size="lg"
            variant="ghost"
            label="‹ 上一题"
            disabled={s.currentIdx <= examFloor || loadingMore || confidencePendingForCurrent}
            onPress={prev}
            style={styles.half}
          />
          <Onward session={session} />
        </View>
      </View>
    </ExamGlassNavBar>
  );
}

/**
 * Chooses the right-hand button. An exam has its own branch that always returns, so the code after
 * it deals with daily practice and memorizing only.
 */
function Onward({ session }: BarProps) {
  useAppTheme();
  const { s, fb, isSA, loadingMore, activeLearningTask, answeredCount, next, submitExam } = session;
  const total = s.questions.length;
  const isLast = s.currentIdx >= total - 1;
  // An empty half keeps the back button at its width when there is no way on.
  const none = <View style={styles.half} />;
  if (s.mode === 'exam') {
    // A submitted paper offers nothing here. Before that, questions may be passed unanswered, and
    // the last one turns the button into the hand-in, which works with gaps too: 48 of 50 answered
    // only changes its variant.
    if (s.submitted) return none;
    if (!isLast) return <Button size="lg" label="下一题 ›" onPress={next} style={styles.half} />;
    return (
      <Button
        size="lg"
        variant={answeredCount === total ? 'primary' : 'secondary'}
        label={s.loading ? '交卷中…' : `交卷（${answeredCount}/${total}）`}
        disabled={s.loading}
        onPress={submitExam}
        style={styles.half}
      />
    );
  }
  // Daily practice goes on once the question is answered.
  if (s.mode === 'daily' && !fb && !isSA) return none;
  // The label changes but the action doesn't: `next` is called in each case and has to handle the
  // end of the list itself.
  let label = '下一题 ›';
  // The order matters. Loading comes first because the button is disabled then, and a learning
  // task names the last step even when the session is also a redo.
  if (loadingMore) label = '正在加载下一批…';
  else if (isLast && activeLearningTask) label = '完成本次任务';
  else if (isLast && s.isRedo) label = '查看结果';
  return <Button size="lg" label={label} disabled={loadingMore} onPress={next} style={styles.half} />;
}

/**
 * Shows the two ratings and, once one is given, which it was.
 */
function MemoryRow({ session }: BarProps) {
  useAppTheme();
  const { q, sel, loadingMore, recordMemorizeResult } = session;
  // A rating is stored as a selection, so any selection means the question is already judged. Both
  // buttons are then disabled, which keeps it to one judgement per question.
  const isRated = q !== undefined && sel !== undefined;
  // The judgement is read back from the stored selection: a correct one stands for remembered.
  // With an incorrect one, 没记住 gets the tick and 记住了 fades to half opacity.
  const wasRemembered = isRated && isCorrectSelection(q, sel);
  return (
    <View style={styles.row}>
      {[false, true].map((remembered) => {
        const label = remembered ? '记住了' : '没记住';
        const isMarked = isRated && wasRemembered === remembered;
        const disabled = isRated || loadingMore;
        return (
          <Pressable
            key={label}
            accessibilityRole="button"
            accessibilityLabel={isMarked ? `${label}，已标记` : label}
            accessibilityState={{ selected: isMarked, disabled }}
            disabled={disabled}
            onPress={() => recordMemorizeResult(remembered)}
            style={({ pressed }) => [
              styles.rating,
              isMarked && styles.marked,
              isRated && !isMarked && styles.other,
              pressed && styles.pressed,
            ]}
          >
            <Text style={[styles.ratingText, isMarked && styles.markedText]}>{isMarked ? `✓ ${label}` : label}</Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  rows: { flex: 1, gap: spacing.sm },
  row: { flexDirection: 'row', gap: spacing.sm },
  half: { flex: 1, borderRadius: radius.xl - spacing.xs },
  rating: {
    flex: 1,
    minHeight: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.xl - spacing.xs,
    backgroundColor: colors.surface,
  },
  ratingText: { fontSize: font.h3, fontWeight: font.w_semibold, color: colors.ink },
  marked: { borderColor: colors.success, backgroundColor: colors.successTint },
  markedText: { color: colors.successText },
  other: { opacity: 0.5 },
  pressed: { opacity: 0.7 },
}));
