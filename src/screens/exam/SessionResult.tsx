/*
 * Draws the end of a session: a heading, the state of a learning task if one is active, a summary
 * and the way to the wrong-answer book. Exams and practice part ways here. An exam shows the
 * graded result held in the session state, while practice is summed up on the spot from the
 * session's answers and confidence ratings. The task card also follows the answer sync, since its
 * wording depends on whether the answers have left the device.
 */
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useMemo } from 'react';
import { ActivityIndicator, ScrollView, Text, View } from 'react-native';
import { MockExamResultCard } from '@/components/MockExamResultCard';
import { PracticeAnswerSyncStatus } from '@/components/PracticeAnswerSyncStatus';
import {
  Button,
  Card,
  createThemedStyles,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Icon,
  spacing,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { usePracticeAnswerSync } from '@/components/usePracticeAnswerSync';
import { groupedQuestionPresentationMap } from '@/exam/groupedQuestions';
import { percentOf, summarizeSession } from '@/exam/sessionSummary';
import { isBuilt } from '@/navigation/notHereYet';
import { modeLabel } from './SessionTopBar';
import type { ExamSessionViewBundle } from './sessionBundle';

type ResultProps = { session: ExamSessionViewBundle };

/** What a session came to, and where to go from it. */
export function SessionResult({ session }: ResultProps) {
  const { colors } = useAppTheme();
  const { gutter, contentMaxWidth } = useResponsiveLayout();
  // `loadWrong` serves twice: as the button at the bottom, and as the way back when the session
  // was a redo. Other sessions go back to the catalog.
  const { s, dispatch, loadWrong, dockAvoidance } = session;
  const isExam = s.mode === 'exam';
  // The sync status is left out for exams, and the running total is left out for memorizing, which
  // doesn't count towards accuracy. The bottom padding adds `dockAvoidance` so that the last
  // button can be scrolled clear of the dock.
  return (
    <GlassHeaderScreen
      title="答题完成"
      onBack={() => (s.isRedo ? loadWrong() : dispatch({ type: 'SET_SCREEN', screen: 'catalog' }))}
    >
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[
          styles.content,
          { maxWidth: contentMaxWidth, paddingHorizontal: gutter, paddingBottom: dockAvoidance + spacing.xl },
        ]}
      >
        <View style={styles.head}>
          <Icon name="trophy-outline" size={44} color={colors.brand} />
          <Text style={styles.title}>答题完成</Text>
          <Text style={styles.quiet}>{modeLabel(session)}</Text>
        </View>
        {isExam ? null : <PracticeAnswerSyncStatus />}
        <LearningTaskCard session={session} />
        {isExam ? <ExamSummary session={session} /> : <PracticeSummary session={session} />}
        {s.stats && s.mode !== 'memorize' ? (
          <Text style={styles.quiet}>
            {`历史累计 ${s.stats.total} 题 · 正确率 ${percentOf(s.stats.correct, s.stats.total)}%`}
          </Text>
        ) : null}
        <Button
          full
          size="lg"
          variant="secondary"
          label={s.isRedo ? '回到错题本' : '去错题本看看'}
          onPress={loadWrong}
        />
      </ScrollView>
    </GlassHeaderScreen>
  );
}

/**
 * Shows one of three states: an error, no result yet, or the result card. The error is tested
 * first, so it wins even if a result is also held.
 */
function ExamSummary({ session }: ResultProps) {
  const { colors } = useAppTheme();
  const { s, isMiniTest, fullMockTotal } = session;
  // Computed before the early returns because hooks must run in the same order on each render. The
  // map is rebuilt only when the question array is replaced.
  const groups = useMemo(() => groupedQuestionPresentationMap(s.questions), [s.questions]);
  if (s.mockError) {
    return (
      <View style={styles.head}>
        <Icon name="alert-circle-outline" size={32} color={colors.danger} />
        <Text style={styles.error}>{s.mockError}</Text>
      </View>
    );
  }
  if (!s.mockResult) return <Text style={styles.text}>结果暂时无法加载，请稍后重试。</Text>;
  // Only a `mockDetail` of exactly null counts as still loading, so the score can appear before
  // the wrong-answer detail does. An empty detail counts as loaded.
  return (
    <View style={styles.part}>
      {isMiniTest ? (
        <Text style={styles.quiet}>
          {`模拟小测 · 题库不足时的替代方案，不计入完整模拟考成绩（完整卷需 ${fullMockTotal} 题，题库正在后台补充）`}
        </Text>
      ) : null}
      <MockExamResultCard
        result={s.mockResult}
        wrongDetail={s.mockDetail}
        detailLoading={s.mockDetail === null}
        groupContextByQuestionId={groups}
      />
    </View>
  );
}

/**
 * Sums up a session that isn't an exam. Memorizing shows how many items were covered and how many
 * were forgotten; other modes show right against answered.
 */
function PracticeSummary({ session: { s, answerConfidence } }: ResultProps) {
  useAppTheme();
  // Skipped questions don't lower the rate, because it is taken over `answered`: 8 right of 10
  // answered shows 8 / 10, however many were seen. With nothing answered, a sentence replaces the
  // percentage.
  const { counted, answered, right, sure, unsure, forgotten } = summarizeSession(s, answerConfidence);
  if (s.mode === 'memorize') {
    return (
      <Card tone="solid" style={styles.summary}>
        <Text style={styles.score}>{counted}</Text>
        <Text style={styles.text}>
          {`本次背诵 ${counted} 个考点 · 其中 ${forgotten} 个标记为没记住（已加入错题复习）`}
        </Text>
        <Text style={styles.quiet}>背诵模式不计入正式正确率</Text>
      </Card>
    );
  }
  // `unsure > 0 &&` leaves `false` in the array when there are none, and `filter(Boolean)` drops
  // it before joining. The line is drawn only if either count is above zero, so 0 sure and 2
  // unsure still shows both parts.
  const felt = [`真正有把握答对 ${sure} 题`, unsure > 0 && `不确定但答对 ${unsure} 题（暂不算稳固掌握）`];
  return (
    <Card tone="solid" style={styles.summary}>
      <Text style={styles.score}>
        {right}
        <Text style={styles.total}>{` / ${answered}`}</Text>
      </Text>
      <Text style={styles.text}>
        {answered === 0
          ? '本次没有作答的题目～下次做几道试试吧'
          : `本次已答 ${answered} 题 · 答对 ${right} 题 · 正确率 ${percentOf(right, answered)}%`}
      </Text>
      {sure + unsure > 0 ? <Text style={styles.quiet}>{felt.filter(Boolean).join(' · ')}</Text> : null}
    </Card>
  );
}

// ── The learning task ────────────────────────────────────────────────────────────────────────────────────────────────

function LearningTaskCard({ session }: ResultProps) {
  const { colors } = useAppTheme();
  const navigation = useNavigation();
  // All hooks stand above the check for a task, since returning before one of them would change
  // the hook order once a task appears or goes.
  const { ready, pending, error } = usePracticeAnswerSync();
  const { activeLearningTask: task, s, dispatch, startLearningRetest } = session;
  if (!task) return null;

  // Sets the exam state back to the catalog before navigating, so this finished result is not what
  // the exam screens hold afterwards.
  function openCoach() {
    // The coach's next step starts from the learning home.
    dispatch({ type: 'SET_SCREEN', screen: 'catalog' });
    // Navigates only if that destination is built; otherwise the user just ends up in the catalog.
    if (isBuilt('学习目标')) navigation.navigate('学习目标');
  }

  // The learning part is done but its retest hasn't begun. The button is disabled while loading,
  // so a second press can't start another retest.
  if (task.phase === 'learning') {
    const target = task.retestQuestionTarget;
    return (
      <TaskCard
        title="学习完成，下一步做一次复测"
        text={`只需再做 ${target} 题；结果会直接交给学习教练重排，不需要重新设置范围。`}
      >
        <Button
          full
          label={s.loading ? '正在准备复测…' : `复测 ${target} 题并更新安排`}
          disabled={s.loading}
          onPress={() => void startLearningRetest()}
        />
      </TaskCard>
    );
  }
  // From here on the task is past its learning phase. Loading has to be checked before the sync
  // state: with no answers pending yet, the code below would announce a finished retest while its
  // questions are still being fetched.
  if (s.loading) {
    return (
      <TaskCard title="正在准备极短复测" text="正在从同一学习范围挑选 3 道题，不会重复刚做过的题。">
        <ActivityIndicator color={colors.brand} />
      </TaskCard>
    );
  }
  // The handover is announced only when the sync is ready, nothing is pending and there is no
  // error. Two pending answers, or an error with none pending, keep the waiting card. Both cards
  // lead to the coach, so a failed sync doesn't trap the user here.
  return !ready || pending > 0 || error ? (
    <TaskCard title="复测完成，等待同步到学习教练" text="作答还在本机。同步成功后，学习教练才会按这些结果更新安排。">
      <Button full label="返回学习教练" onPress={openCoach} />
    </TaskCard>
  ) : (
    <TaskCard
      title="复测结果已交给学习教练"
      text="新的作答证据已经记下。回到学习教练后，会看到按本次结果重新安排的下一步。"
    >
      <Button full label="查看重新安排" onPress={openCoach} />
    </TaskCard>
  );
}

/**
 * The common frame of the task states; the caller supplies the button or spinner as children.
 */
function TaskCard({ title, text, children }: { title: string; text: string; children: ReactNode }) {
  useAppTheme();
  return (
    <Card tone="solid" style={styles.part}>
      <Text style={styles.taskTitle}>{title}</Text>
      <Text style={styles.taskText}>{text}</Text>
      {children}
    </Card>
  );
}

const styles = createThemedStyles((colors) => ({
  content: {
    width: '100%',
    alignSelf: 'center',
    gap: spacing.lg,
    paddingTop: HEADER_CONTENT_INSET + spacing.sm,
  },
  head: { alignItems: 'center', gap: spacing.xs },
  part: { gap: spacing.md },
  title: { fontSize: font.h1, fontWeight: font.w_bold, color: colors.ink },
  quiet: { fontSize: font.small, lineHeight: 20, textAlign: 'center', color: colors.muted },
  text: { fontSize: font.body, lineHeight: 23, textAlign: 'center', color: colors.inkSoft },
  error: { fontSize: font.body, lineHeight: 23, textAlign: 'center', color: colors.dangerText },
  summary: { alignItems: 'center', gap: spacing.sm },
  score: { fontSize: 44, lineHeight: 52, fontWeight: font.w_bold, color: colors.brand, fontVariant: ['tabular-nums'] },
  total: { fontSize: font.h2, fontWeight: font.w_medium, color: colors.muted },
  taskTitle: { fontSize: font.h3, fontWeight: font.w_semibold, color: colors.ink },
  taskText: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
}));
