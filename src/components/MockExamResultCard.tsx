/*
 * Draws the score summary of a graded mock exam and, below it, a card for each wrong answer. The
 * summary needs only the result, so it can be shown while the answers are still loading. Once they
 * are there, the wrong ones are picked out and drawn in a growing slice, so that a long list need
 * not be built in one go. An entry gets its question group from itself or else from the lookup
 * map, and hands its options, choice and explanation to QuestionExplanation.
 */
import { useNavigation } from '@react-navigation/native';
import { memo } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import { Button, Card, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import type { ExamQuestionGroupPresentation } from '@/contracts/examQuestion';
import type { MockExamAnswerDetail, MockExamAttemptResult } from '@/contracts/mockExam';
import { correctIndexesOf, correctOptionsText, ktInputForWrongAnswer } from '@/exam/questionExport';
import { isBuilt } from '@/navigation/notHereYet';
import { QuestionExplanation } from './QuestionExplanation';
import { useGrowingCount } from './useGrowingCount';

type MockExamResultCardProps = {
  result: MockExamAttemptResult;
  /** Null while it is not loaded. */
  wrongDetail: readonly MockExamAnswerDetail[] | null;
  /**
   * Brings up the spinner only while wrongDetail is null; a list that is already there stays
   * visible during a reload.
   */
  detailLoading: boolean;
  /** For answers that don't bring their group along. */
  groupContextByQuestionId?: ReadonlyMap<string, ExamQuestionGroupPresentation>;
};

/** A graded mock exam, and every answer that was wrong. */
export function MockExamResultCard({
  result,
  wrongDetail,
  detailLoading,
  groupContextByQuestionId,
}: MockExamResultCardProps) {
  const { colors } = useAppTheme();
  // Null and an all-right paper both give an empty list here. The praise below therefore tests
  // wrongDetail as well; with null and no loading, only the summary remains.
  const wrong = wrongDetail?.filter((entry) => !entry.isCorrect) ?? [];
  // Counts wrong entries, not answers: for 12 answers of which 11 are wrong, the hook gets 11 and
  // AT_ONCE, and the slice below is cut at the number it returns. AT_ONCE can be declared further
  // down because it is read only at render.
  const shownCount = useGrowingCount(wrong.length, AT_ONCE);
  return (
    <View style={styles.column}>
      <Card tone="solid" style={styles.summary}>
        <Text style={styles.score}>
          {result.score}
          <Text style={styles.total}>{` / ${result.totalScore} 分`}</Text>
        </Text>
        <Text style={styles.verdict}>{result.scoreBandMessage}</Text>
        <Text style={styles.quiet}>
          {`答对 ${result.correctCount}/${result.answeredQuestions} 题（已答）· 共 ${result.totalQuestions} 题`}
        </Text>
        {result.expReward > 0 || result.coinReward > 0 ? (
          <Text style={styles.reward}>{`🎁 获得 ${result.expReward} 经验 · ${result.coinReward} 金币`}</Text>
        ) : null}
      </Card>
      {detailLoading && !wrongDetail ? <ActivityIndicator color={colors.brand} style={styles.loading} /> : null}
      {wrongDetail && wrong.length === 0 ? <Text style={styles.allRight}>🎉 全部答对，太棒了！</Text> : null}
      {wrong.length > 0 ? (
        <Text accessibilityRole="header" style={styles.title}>{`本次答错的题目（${wrong.length}）`}</Text>
      ) : null}
      {wrong.slice(0, shownCount).map((entry) => (
        <WrongAnswer
          key={entry.questionId}
          entry={entry}
          group={entry.group ?? groupContextByQuestionId?.get(entry.questionId)}
        />
      ))}
    </View>
  );
}

/** A full paper may hold a hundred wrong answers. */
const AT_ONCE = 5;

type WrongAnswerProps = { entry: MockExamAnswerDetail; group?: ExamQuestionGroupPresentation };

/**
 * Memoized because the list is drawn again whenever shownCount grows. The filter keeps the entry
 * objects themselves, so cards already on screen get the same props and are skipped. Copying
 * entries or rebuilding groups on each render would undo that.
 */
const WrongAnswer = memo(function WrongAnswer({ entry, group }: WrongAnswerProps) {
  useAppTheme();
  const navigation = useNavigation();
  // Both forms of the user's choice are passed on. An empty selectedAnswers becomes undefined
  // below, because QuestionExplanation lets a given list win: with [] and selectedAnswer 2, no
  // option would be marked as the user's.
  const { selectedAnswer, selectedAnswers } = entry;
  return (
    <Card tone="solid" style={styles.entry}>
      {group ? <GroupBox group={group} /> : null}
      <View style={styles.stem}>
        <Text style={styles.subject}>{entry.subject}</Text>
        <Text style={styles.question}>{entry.question}</Text>
      </View>
      <Text style={styles.answer}>{`💡 正确答案：${correctOptionsText(entry)}`}</Text>
      {entry.mnemonic ? <Text style={styles.text}>{`🎵 ${entry.mnemonic}`}</Text> : null}
      <QuestionExplanation
        compact
        explanation={entry.explanation}
        options={entry.options}
        answer={entry.correctAnswer}
        correctAnswers={correctIndexesOf(entry)}
        selectedAnswer={selectedAnswer}
        selectedAnswers={selectedAnswers?.length ? selectedAnswers : undefined}
      />
      {isBuilt('知识树') ? (
        <Button
          full
          variant="secondary"
          label="🌳 生成知识树，理清这个考点"
          onPress={() =>
            navigation.navigate('知识树', {
              prefillInput: ktInputForWrongAnswer(entry, group),
              sourceType: 'wrong_question',
            })
          }
        />
      ) : null}
    </Card>
  );
});

/**
 * itemOrder counts from zero, so order 0 of 3 reads 第 1/3 题. A missing sharedStem is replaced by
 * the sentence on shared options; an empty string is not, as ?? only catches null and undefined.
 */
function GroupBox({ group }: { group: ExamQuestionGroupPresentation }) {
  useAppTheme();
  // Every type other than B1 gets the case-group name, so a further type would need its own branch
  // here.
  const name = group.questionType === 'B1' ? 'B1 共用选项组' : 'A3/A4 病例组';
  return (
    <View style={styles.group}>
      <Text style={styles.groupTitle}>{`${name} · 第 ${group.itemOrder + 1}/${group.itemCount} 题`}</Text>
      <Text style={styles.text}>{group.sharedStem ?? '本组子题共用下列同一组选项，A～E 含义一致。'}</Text>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  column: { gap: spacing.md },
  summary: { alignItems: 'center', gap: spacing.sm },
  score: { fontSize: 44, lineHeight: 52, fontWeight: font.w_bold, color: colors.brand, fontVariant: ['tabular-nums'] },
  total: { fontSize: font.h3, fontWeight: font.w_medium, color: colors.muted },
  verdict: { fontSize: font.h3, lineHeight: 24, fontWeight: font.w_semibold, textAlign: 'center', color: colors.ink },
  quiet: { fontSize: font.small, textAlign: 'center', color: colors.muted },
  reward: {
    marginTop: spacing.xs,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: radius.pill,
    fontSize: font.small,
    fontWeight: font.w_semibold,
    color: colors.ink,
    backgroundColor: colors.goldTint,
  },
  loading: { marginVertical: spacing.lg },
  allRight: {
    paddingVertical: spacing.lg,
    fontSize: font.h3,
    fontWeight: font.w_semibold,
    textAlign: 'center',
    color: colors.ink,
  },
  title: { marginTop: spacing.sm, fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  entry: { gap: spacing.md },
  stem: { gap: spacing.xs },
  subject: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  question: { fontSize: font.h3, lineHeight: 25, fontWeight: font.w_semibold, color: colors.ink },
  answer: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_semibold, color: colors.successText },
  text: { fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
  group: { gap: spacing.xs, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.brandTint },
  groupTitle: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
}));
