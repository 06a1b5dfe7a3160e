/*
 * Runs a timed paper from a stored draft to its grade. The draft holds the answers, the position
 * and the deadline, and each change of it is passed to `onPersist`, so leaving and coming back
 * loses nothing. The paper is handed in by the learner or by the timer chip, both through
 * `submitExam`. On success the grade replaces the questions and the draft is cleared; on failure
 * the draft stays and a notice appears. Answers and position are locked while the paper is on its
 * way.
 */
import { useEffect, useMemo, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import {
  Button,
  createThemedStyles,
  font,
  radius,
  spacing,
  useAppDialog,
  useAppTheme,
  userFacingErrorMessage,
} from '@/components/ui';
import { useGeneration } from '@/core/generation';
import { useBusyAction, useStableCallback } from '@/core/react';
import {
  answersForLearningMockExam,
  boundedIndex,
  flattenLearningMockExam,
  gradeLearningMockExam,
  type LearningMockExamAnswer,
  type LearningMockExamDraft,
  type LearningMockExamGrade,
  type LearningMockExamItem,
  type LearningMockExamReplies,
} from '@/words/learningMockExam';
import { QUESTION_KIND_LABELS } from '@/words/questionKinds';
import { LearningMockExamResult } from './LearningMockExamResult';
import { MockExamTimerChip } from './MockExamTimerChip';
import { QuizPage } from './QuizPage';

type LearningMockExamSessionProps = {
  /** Read once. */
  initialDraft: LearningMockExamDraft;
  /** Gets every state of the paper until it is graded. */
  onPersist(draft: LearningMockExamDraft): void;
  /** The paper is graded. */
  onClearDraft(): Promise<void>;
  /**
   * A rejected promise is shown to the learner as a failed hand-in, and the paper stays open for
   * another try.
   */
  onSubmit(answers: LearningMockExamAnswer[]): Promise<LearningMockExamReplies>;
  onExit(): void;
};

/** A paper against the clock: no right and wrong until it is handed in, which happens by itself at the end. */
export function LearningMockExamSession({
  initialDraft,
  onPersist,
  onClearDraft,
  onSubmit,
  onExit,
}: LearningMockExamSessionProps) {
  useAppTheme();
  const dialog = useAppDialog();
  const { busy, run } = useBusyAction();
  const visit = useGeneration();
  // From here on this component owns the draft; a parent that passes a newer `initialDraft` does
  // not change it without a remount.
  const [draft, setDraft] = useState(initialDraft);
  const [grade, setGrade] = useState<LearningMockExamGrade | null>(null);
  const { bundle, answers, currentIndex, deadlineAt } = draft;
  // Puts the questions of the bundle into one list, and `currentIndex` counts in this list. The
  // bundle stays the same object when answers or position change, so the list is not rebuilt on a
  // pick.
  const items = useMemo(() => flattenLearningMockExam(bundle), [bundle]);
  const total = items.length;
  // Answers are stored under the question's key, so changing an answer replaces it and the count
  // stays the same.
  const answered = Object.keys(answers).length;
  const item = items[currentIndex];

  const persist = useStableCallback(onPersist);
  // Runs on mount and after each change of the draft. It must go quiet once there is a grade, or
  // it could store a paper that `onClearDraft` has removed. The stable callback keeps a new
  // `onPersist` function from the parent from triggering another write.
  useEffect(() => {
    if (!grade) persist(draft);
  }, [draft, grade, persist]);

  // Sends the answers and grades the paper from the replies. `automatic` merely selects the title
  // of the failure notice. After a failed automatic attempt the timer chip does not call again
  // while it stays mounted, so the next attempt comes from the learner's button.
  const submitExam = (automatic: boolean) =>
    run(async () => {
      // A paper that already has its grade is not sent a second time.
      if (grade) return;
      // Whoever leaves meanwhile comes back to the paper, and hands it in again under the same ids.
      const isCurrent = visit.next();
      try {
        const replies = await onSubmit(answersForLearningMockExam(draft));
        // Leaves before `setGrade` and `onClearDraft`, so an outdated reply cannot remove the
        // stored draft.
        if (!isCurrent()) return;
        // The timer can hand in while the question about submitting or leaving is still open. It
        // is closed here, before the result takes the place of the page.
        dialog.closeDialog();
        // Uses the same `answers` that were sent above, as both come from the render in which the
        // submission began.
        setGrade(gradeLearningMockExam(bundle, answers, replies));
      } catch (error) {
        if (!isCurrent()) return;
        const reason = userFacingErrorMessage(error, '请检查网络后重试。');
        dialog.showNotice({
          title: automatic ? '时间已到，答卷还没交上' : '答卷还没交上',
          tone: 'danger',
          message: `${reason}\n\n已选答案仍保存在本机。`,
        });
        // Without this return a failed submission would go on to clear the draft and lose the
        // answers.
        return;
      }
      // Comes after the grade is set, so the draft is given up once its result is at hand.
      await onClearDraft();
    });

  // Both early returns have to stay below the hooks, because React needs the same hooks to run in
  // each render.
  if (grade) return <LearningMockExamResult grade={grade} onExit={onExit} />;
  // There is no question at this index, for instance in an empty paper. The code below relies on
  // `item` being present.
  if (!item) return null;

  // Ignored while the paper is being sent: a pick made then would show on the page but be neither
  // sent nor graded. The update starts from the held draft, so two changes in quick succession do
  // not overwrite each other.
  function selectAnswer(answer: number) {
    if (!busy) setDraft((held) => ({ ...held, answers: { ...held.answers, [item.key]: answer } }));
  }
  // The position is part of the draft and is persisted with it, so a resumed paper opens at the
  // question where it was left.
  function goTo(index: number) {
    if (!busy) setDraft((held) => ({ ...held, currentIndex: boundedIndex(index, total) }));
  }

  function confirmSubmit() {
    // With 17 questions and 15 answers `open` is 2, and the title warns about those 2. At 0 a
    // plain confirmation is asked instead. Unanswered questions do not prevent handing in.
    const open = total - answered;
    dialog.showDialog({
      ...(open > 0
        ? {
            title: `还有 ${open} 题未作答`,
            message: '未作答题会按未得分计，交卷后再统一看解析。',
            tone: 'warning' as const,
          }
        : { title: '确认交卷？', message: '交卷后会显示分项成绩与错题解析。' }),
      actions: [
        { label: '继续检查', cancel: true },
        { label: '确认交卷', onPress: () => void submitExam(false) },
      ],
    });
  }
  // Leaving needs no save of its own, because the effect above has already passed on the latest
  // draft.
  async function confirmExit() {
    const sure = await dialog.confirmDialog({
      title: '暂时离开模拟考？',
      message: '进度已保存在本机，回到单词学习可以继续，计时不会暂停。',
      cancelLabel: '继续答题',
      confirmLabel: '保存并离开',
    });
    if (sure) onExit();
  }

  return (
    <QuizPage
      title={bundle.title}
      onBack={() => void confirmExit()}
      position={currentIndex}
      total={total}
      section={QUESTION_KIND_LABELS[item.kind]}
      count={`第 ${currentIndex + 1} / ${total} 题`}
      badge={<MockExamTimerChip deadlineAt={deadlineAt} onExpire={() => void submitExam(true)} />}
      kind={item.kind}
      passage={item.passage}
      prompt={item.prompt}
      options={item.options}
      selected={item.key in answers ? [answers[item.key]] : []}
      locked={busy}
      onPick={selectAnswer}
      footer={
        <View style={styles.buttons}>
          <Button
            label="上一题"
            size="lg"
            variant="secondary"
            disabled={currentIndex === 0}
            style={styles.button}
            onPress={() => goTo(currentIndex - 1)}
          />
          {currentIndex + 1 < total ? (
            <Button label="下一题" size="lg" style={styles.button} onPress={() => goTo(currentIndex + 1)} />
          ) : (
            <Button label="交卷" size="lg" loading={busy} style={styles.button} onPress={confirmSubmit} />
          )}
        </View>
      }
      dialog={dialog.dialog}
    >
      <AnswerSheet items={items} answers={answers} currentIndex={currentIndex} onGo={goTo} />
      <Button label="提前交卷" variant="ghost" full loading={busy} onPress={confirmSubmit} />
      <Footnote />
    </QuizPage>
  );
}

function Footnote() {
  useAppTheme();
  return <Text style={styles.footnote}>答题期间不显示对错；交卷后统一评分和看解析。进度仅保存在本机。</Text>;
}

/**
 * The sheet keeps no state: it reads the answers and the position of the draft, and a press on a
 * cell goes back through `onGo`.
 */
type AnswerSheetProps = {
  items: readonly LearningMockExamItem[];
  answers: Readonly<Record<string, number>>;
  currentIndex: number;
  onGo(index: number): void;
};

/** Every question of the paper at a glance. */
function AnswerSheet({ items, answers, currentIndex, onGo }: AnswerSheetProps) {
  useAppTheme();
  return (
    <View style={styles.sheet}>
      <View style={styles.sheetHead}>
        <Text accessibilityRole="header" style={styles.sheetTitle}>
          答题卡
        </Text>
        <Text style={styles.footnote}>{`已答 ${Object.keys(answers).length}/${items.length}`}</Text>
      </View>
      <View style={styles.cells}>
        {items.map(({ key }, index) => {
          // The current style comes last in the style arrays, so a question that is both answered
          // and current looks current.
          const isCurrent = index === currentIndex;
          // Looks for the key and not for a truthy value, since the first option is stored as 0.
          const isAnswered = key in answers;
          return (
            <Pressable
              key={key}
              accessibilityRole="button"
              accessibilityLabel={`第 ${index + 1} 题，${isAnswered ? '已答' : '未答'}`}
              accessibilityState={{ selected: isCurrent }}
              hitSlop={3}
              onPress={() => onGo(index)}
              style={[styles.cell, isAnswered && styles.answered, isCurrent && styles.current]}
            >
              <Text style={[styles.number, isAnswered && styles.answeredNumber, isCurrent && styles.currentNumber]}>
                {index + 1}
              </Text>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  buttons: { flexDirection: 'row', gap: spacing.md },
  button: { flex: 1 },
  footnote: { fontSize: font.small, lineHeight: 20, textAlign: 'center', color: colors.muted },
  sheet: {
    gap: spacing.md,
    marginTop: spacing.md,
    padding: spacing.lg,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  sheetHead: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  sheetTitle: { fontSize: font.body, fontWeight: font.w_bold, color: colors.ink },
  cells: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  cell: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.pill,
  },
  answered: { borderColor: colors.brandTintStrong, backgroundColor: colors.brandTintStrong },
  current: { borderColor: colors.brand, backgroundColor: colors.brand },
  number: { fontSize: font.small, fontVariant: ['tabular-nums'], color: colors.muted },
  answeredNumber: { fontWeight: font.w_bold, color: colors.brandDark },
  currentNumber: { fontWeight: font.w_bold, color: colors.onBrand },
}));
