/*
 * Draws what follows an answered question: the verdict, a promotion if one was earned, the
 * mnemonic, the stored explanation, a detailed explanation on request, and buttons for further
 * work. Everything comes from the session bundle and the question; no state is kept here. The
 * short and the detailed explanation both take their options and marked choices from `choicesOf`,
 * so they agree on what the user picked. The detailed one moves through the statuses of
 * `session.detail`, which `openDetail` is asked to load.
 */
import { Text, View } from 'react-native';
import { useLiveAiDisabled } from '@/ai/appConfig';
import { QuestionExplanation } from '@/components/QuestionExplanation';
import { Button, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import type { ExamQuestion } from '@/contracts/examQuestion';
import { questionDetailFailureLabel } from '@/exam/questionDetail';
import { correctLines } from '@/exam/questionExport';
import { isBuilt } from '@/navigation/notHereYet';
import type { ExamSessionViewBundle } from './sessionBundle';

type FeedbackProps = { session: ExamSessionViewBundle; question: ExamQuestion };

/** What was right, why, and what can be done with the question. */
export function AnswerFeedback({ session, question }: FeedbackProps) {
  useAppTheme();
  // This changes just the verb on the knowledge tree button, 打开 instead of 生成; whether the button
  // appears at all depends on `isBuilt`.
  const liveAiDisabled = useLiveAiDisabled();
  const { s, isCorrectSelection, openKnowledgeTreeForQuestion, openQuestionSaveActions } = session;
  // A mnemonic shown here also suppresses the memory tip of the detailed explanation, so the user
  // isn't given two.
  const { mnemonic } = question;
  return (
    <>
      <View
        accessibilityLiveRegion="polite"
        style={[styles.verdict, isCorrectSelection ? styles.right : styles.informed]}
      >
        <Text style={[styles.answer, isCorrectSelection && styles.rightText]}>
          {isCorrectSelection ? '✓ 正确！' : `💡 正确答案：${correctLines(question).join('；')}`}
        </Text>
        {s.petMsg && s.mode !== 'memorize' ? <Text style={styles.pet}>{s.petMsg}</Text> : null}
      </View>
      {s.careerUp ? <Promotion careerUp={s.careerUp} /> : null}
      {mnemonic ? <Text style={styles.mnemonic}>{`🎵 记忆口诀：${mnemonic}`}</Text> : null}
      <QuestionExplanation
        explanation={question.explanation}
        optionAnalysisMode="reason_only"
        {...choicesOf(session, question)}
        explanationLayout={question.explanationLayout}
      />
      <DetailedExplanation session={session} question={question} />
      <View style={styles.actions}>
        {isBuilt('知识树') ? (
          <Button
            full
            variant="secondary"
            label={`🌳 ${liveAiDisabled ? '打开' : '生成'}知识树，理清这个考点`}
            onPress={openKnowledgeTreeForQuestion}
          />
        ) : null}
        <Button full variant="secondary" label="🔖 收藏或保存到珀珀笔记" onPress={openQuestionSaveActions} />
      </View>
    </>
  );
}

/** While memorising nothing was chosen: the stored answer only stands for what the user said of their memory. */
function choicesOf({ s, correctIndexes, selectedIndexes }: ExamSessionViewBundle, { options, answer }: ExamQuestion) {
  // In memorize mode an empty list keeps the explanation from marking an option as the user's
  // pick.
  const selectedAnswers = s.mode === 'memorize' ? [] : selectedIndexes;
  return { options, answer, correctAnswers: correctIndexes, selectedAnswers };
}

/**
 * Derived from the session state, so the shape of a promotion is declared in one place;
 * `NonNullable` fits the check made before `Promotion` is rendered.
 */
type CareerUp = NonNullable<ExamSessionViewBundle['s']['careerUp']>;

/**
 * The border colour gets `22` appended as an alpha channel for the background, which needs a
 * six-digit hex colour: `#ff8800` becomes `#ff880022`, about 13% opaque. Empty parts of the title
 * line are filtered out, so a missing badge leaves no trailing space.
 */
function Promotion({ careerUp: { newTitle, newBorder, badge } }: { careerUp: CareerUp }) {
  useAppTheme();
  return (
    <View style={[styles.promotion, { backgroundColor: `${newBorder}22`, borderColor: newBorder }]}>
      <Text style={styles.promotionTitle}>
        {['🎉 晋升！', newTitle, badge && ` ${badge}`].filter(Boolean).join('')}
      </Text>
      <Text style={styles.pet}>珀珀：恭喜你！新的里程碑～</Text>
    </View>
  );
}

function DetailedExplanation({ session, question }: FeedbackProps) {
  useAppTheme();
  const { openDetail } = session;
  // The session holds one detail at a time. If it belongs to question `a` while `b` is on screen,
  // it counts as absent and `b` gets the button to load its own.
  const detail = session.detail?.qId === question.id ? session.detail : null;
  const open = () => void openDetail(question.id);
  // With no detail the status is undefined and falls to the default branch, which offers the first
  // load.
  switch (detail?.status) {
    case 'ready':
      // The detail may bring its own layout; without one the layout of the question applies. The
      // memory tip is left out when the question has a mnemonic, since that already stands above.
      return (
        <QuestionExplanation
          compact
          title="详细解析"
          explanation={detail.detailExplanation}
          commonMistake={detail.commonMistake}
          memoryTip={question.mnemonic ? undefined : detail.memoryTip}
          {...choicesOf(session, question)}
          explanationLayout={detail.explanationLayout ?? question.explanationLayout}
        />
      );
    case 'loading':
      return <Text style={styles.waiting}>正在加载详细解析…</Text>;
    case 'generating':
      return <Text style={styles.waiting}>🐾 珀珀正在整理详细解析，你可以先继续下一题，回头再来看～</Text>;
    // The button names the reason of the failure and calls the same `open` as the first request,
    // so a retry takes no separate path.
    case 'failed':
      return (
        <Button full variant="secondary" label={questionDetailFailureLabel(detail.failureReason)} onPress={open} />
      );
    default:
      return <Button full variant="secondary" label="📖 查看详细解析 / 易错点" onPress={open} />;
  }
}

/**
 * `right` and `informed` are alternatives for the verdict box, while `rightText` is laid over
 * `answer` and must come after it in the style array to win the colour.
 */
const styles = createThemedStyles((colors) => ({
  verdict: { gap: spacing.xs, padding: spacing.lg, borderRadius: radius.lg },
  right: { backgroundColor: colors.successTint },
  informed: { backgroundColor: colors.infoTint },
  answer: { fontSize: font.h3, lineHeight: 25, fontWeight: font.w_semibold, color: colors.ink },
  rightText: { color: colors.successText },
  pet: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  promotion: { gap: spacing.xs, padding: spacing.lg, borderWidth: 1, borderRadius: radius.lg },
  promotionTitle: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  mnemonic: {
    padding: spacing.lg,
    borderRadius: radius.lg,
    fontSize: font.body,
    lineHeight: 24,
    color: colors.ink,
    backgroundColor: colors.violetTint,
  },
  waiting: { paddingVertical: spacing.sm, fontSize: font.small, lineHeight: 20, color: colors.muted },
  actions: { gap: spacing.sm },
}));
