/*
 * Lets the user work through a set of questions in a dialog, one at a time, and shows the solution
 * after each is submitted. The session hook owns the questions, the position and the answers; the
 * dialog reads them and reports each choice, submission and step back to it. The card for the
 * current question is purely derived from the question and its answer state. Until an answer is
 * submitted, neither the verdict nor the explanation is drawn.
 */
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import {
  isPracticeSelectionCorrect,
  practiceAnswerMode,
  practiceCorrectAnswers,
  practiceTypeLabel,
} from '@/chat/practiceQuestions';
import { DialogText, ShellDialog } from '@/components/dialogs/ShellDialog';
import { Button, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import type { ChatGeneratedQuestion, PracticeAnswerState } from '@/contracts/chat';
import type { useChatQuestionSession } from './useChatQuestionSession';

/**
 * Taken from the hook's return type, so the dialog follows any change in what the session offers.
 */
type Session = ReturnType<typeof useChatQuestionSession>;

/**
 * Turns a zero-based option place into its letter, 65 being the code of 'A': 0 gives A and 2 gives
 * C. Beyond 25 the results are no longer letters.
 */
const letterOf = (index: number) => String.fromCharCode(65 + index);

/**
 * One question from elsewhere is enough for the whole set to carry the note about generated
 * content: four from the pool and one generated still give that note. A question without a source
 * type counts as generated too.
 */
function sourceNote(questions: readonly ChatGeneratedQuestion[]): string | null {
  // Without this check an empty set would be described as coming from the question pool, since
  // some() is false on an empty list.
  if (questions.length === 0) return null;
  return questions.some(({ sourceType }) => sourceType !== 'exam_question_pool')
    ? '本组含 AI 即时生成题 · 请核对答案'
    : '📖 来自澄屿现有题库 · 作答会计入学习记录';
}

/** Questions about what was just talked about. */
export function ChatQuestionsModal({ session }: { session: Session }) {
  const { colors } = useAppTheme();
  const { modal, position, setPosition, modalAnswers, closeModal } = session;
  const { visible, loading, error, questions } = modal;
  // Undefined while there are no questions, as during loading or after a failure; the card is then
  // left out.
  const question = questions[position];
  const note = sourceNote(questions);
  // Positions count from zero, and the step buttons are disabled at both ends, so stepping stays
  // within the set. Keying the card by position mounts a fresh one for each question, while the
  // answers live in the session, so going back shows the earlier choice. A question not yet
  // touched gets an empty, unsubmitted answer.
  return (
    <ShellDialog
      visible={visible}
      title="📚 聊天答题"
      onBack={closeModal}
      actions={
        <>
          {questions.length > 1 ? (
            <View style={styles.steps}>
              <Button
                label="上一题"
                variant="secondary"
                disabled={position === 0}
                onPress={() => setPosition(position - 1)}
                style={styles.step}
              />
              <Button
                label="下一题"
                disabled={position === questions.length - 1}
                onPress={() => setPosition(position + 1)}
                style={styles.step}
              />
            </View>
          ) : null}
          <Button full variant="ghost" label="关闭" onPress={closeModal} />
        </>
      }
    >
      <DialogText quiet>先选答案，提交后再看正确答案和解析。</DialogText>
      {note ? <DialogText quiet>{note}</DialogText> : null}
      {loading ? (
        <View style={styles.loading}>
          <ActivityIndicator size="large" color={colors.brand} />
          <DialogText quiet>珀珀正在出题…</DialogText>
        </View>
      ) : null}
      {error ? <DialogText>{error}</DialogText> : null}
      {question ? (
        <QuestionCard
          key={position}
          question={question}
          place={`第 ${position + 1} / ${questions.length} 题`}
          answer={modalAnswers[position] ?? { selected: [], submitted: false }}
          onSelect={(option) => session.selectOption(position, option)}
          onSubmit={() => void session.submitAnswer(position)}
        />
      ) : null}
    </ShellDialog>
  );
}

/**
 * The answer comes in from outside and the card keeps no copy, so a press becomes visible only
 * once the session has passed a new answer down.
 */
type QuestionCardProps = {
  question: ChatGeneratedQuestion;
  place: string;
  answer: PracticeAnswerState;
  onSelect(option: number): void;
  onSubmit(): void;
};

function QuestionCard({ question, place, answer: { selected, submitted }, onSelect, onSubmit }: QuestionCardProps) {
  useAppTheme();
  // These are option places, not texts, so they can be compared with the selection and turned into
  // letters.
  const right = practiceCorrectAnswers(question);
  const multiple = practiceAnswerMode(question) === 'multiple';
  // Worked out on every render, even for a half-made selection, but used only after submission so
  // that it gives nothing away.
  const isCorrect = isPracticeSelectionCorrect(question, selected);
  return (
    <View style={styles.question}>
      <Text style={styles.place}>{`${place} · ${practiceTypeLabel(question)}`}</Text>
      <Text style={styles.stem}>{question.question}</Text>
      {question.options.map((option, index) => {
        // With A and C right and A and B chosen, submission marks A and C with a tick and B with a
        // cross. C is marked although it was not chosen, so the full solution is visible; a wrong
        // option that was not chosen stays plain.
        const chosen = selected.includes(index);
        const isRight = submitted && right.includes(index);
        const isWrong = submitted && chosen && !isRight;
        // Options are locked once submitted, which keeps the shown verdict in step with the
        // selection. Later styles override earlier ones, so the right or wrong border replaces the
        // chosen one. Below the options, a multiple-choice question needs at least one choice
        // before its submit button works; a single-choice question has no such button and reports
        // only through onSelect.
        return (
          <Pressable
            // biome-ignore lint/suspicious/noArrayIndexKey: options have no name but their place
            key={index}
            accessibilityRole="button"
            accessibilityState={{ selected: chosen, disabled: submitted }}
            disabled={submitted}
            onPress={() => onSelect(index)}
            style={({ pressed }) => [
              styles.option,
              chosen && styles.chosen,
              isRight && styles.right,
              isWrong && styles.wrong,
              pressed && styles.pressed,
            ]}
          >
            <Text style={styles.optionText}>
              {`${isRight ? '✓ ' : isWrong ? '✕ ' : ''}${letterOf(index)}. ${option}`}
            </Text>
          </Pressable>
        );
      })}
      {submitted ? (
        <>
          <Text accessibilityLiveRegion="polite" style={[styles.verdict, isCorrect ? styles.good : styles.bad]}>
            {isCorrect ? '回答正确' : `正确答案：${right.map(letterOf).join('、')}`}
          </Text>
          <View style={styles.explanation}>
            <Text style={styles.place}>解析</Text>
            <DialogText>{question.explanation || '这道题暂时没有更多解析。'}</DialogText>
          </View>
        </>
      ) : (
        <>
          <DialogText quiet>
            {multiple ? '这是多选题，请选出全部正确答案后提交' : '这是单选题，点击一个选项即可作答'}
          </DialogText>
          {multiple ? (
            <Button
              label="提交答案"
              accessibilityLabel="提交多选答案"
              disabled={selected.length === 0}
              onPress={onSubmit}
            />
          ) : null}
        </>
      )}
    </View>
  );
}

/**
 * Each option has the same border width in every state and only its colours change, so choosing or
 * submitting does not shift the layout.
 */
const styles = createThemedStyles((colors) => ({
  steps: { flexDirection: 'row', gap: spacing.sm },
  step: { flex: 1 },
  loading: { alignItems: 'center', gap: spacing.md, paddingVertical: spacing.xl },
  question: { gap: spacing.sm },
  place: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.muted },
  stem: { fontSize: font.h3, lineHeight: 25, fontWeight: font.w_semibold, color: colors.ink },
  option: {
    minHeight: 48,
    justifyContent: 'center',
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderWidth: 1.5,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.cardTint,
  },
  optionText: { fontSize: font.body, lineHeight: 22, color: colors.ink },
  pressed: { opacity: 0.75 },
  chosen: { borderColor: colors.brand },
  right: { borderColor: colors.success, backgroundColor: colors.successTint },
  wrong: { borderColor: colors.danger, backgroundColor: colors.dangerTint },
  verdict: { fontSize: font.body, fontWeight: font.w_bold },
  good: { color: colors.successText },
  bad: { color: colors.dangerText },
  explanation: { gap: 4, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.cardTint },
}));
