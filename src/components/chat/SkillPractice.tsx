/*
 * Draws a practice question inside the chat and switches between answering and the result. The
 * choice and the submitted flag live with the parent in practiceAnswers, looked up by question id;
 * a press only reports through onPracticeSelect or onPracticeSubmit, and the new state comes back
 * as props. Until submitted is true the correct answers are not handed to the options, and a hint
 * stands where the result and explanation will be. Only a multiple-choice question gets a submit
 * button; with any other, picking an option is the only step the user has.
 */
import { Text, View } from 'react-native';
import { QuestionExplanation } from '@/components/QuestionExplanation';
import { QuestionOptions } from '@/components/QuestionOptions';
import { Button, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import type { ChatPracticeQuestion } from '@/contracts/skillEnvelope';
import { ownEntry, sameTexts } from '@/core/text';
import { optionLabel } from '@/exam/optionLabels';
import type { SkillEnvelopeCardProps } from './SkillEnvelopeCard';

type SkillPracticeProps = Pick<
  SkillEnvelopeCardProps,
  'sending' | 'practiceAnswers' | 'onPracticeSelect' | 'onPracticeSubmit'
> & { question: ChatPracticeQuestion };

/**
 * Keyed by the outcome that QuestionOptions passes to mark. An option without an outcome keeps its
 * own label.
 */
const MARKS = { right: '✓', wrong: '✕' };

/** A question to answer in the chat. */
export function SkillPractice({
  question,
  sending,
  practiceAnswers,
  onPracticeSelect,
  onPracticeSubmit,
}: SkillPracticeProps) {
  useAppTheme();
  const { options, correctAnswers, answerMode, explanation } = question;
  // A question not touched yet has no entry, so it starts with nothing selected and not submitted.
  const { selected, submitted } = ownEntry(practiceAnswers, question.questionId) ?? { selected: [], submitted: false };
  // Both lists become strings first, so sameTexts compares like with like. The result is worked
  // out at each drawing but shown only after submission.
  const right = sameTexts(selected.map(String), correctAnswers.map(String));
  // Anything other than 'multiple' is treated as single choice, both in the hint and in leaving
  // out the submit button.
  const multiple = answerMode === 'multiple';
  return (
    <View style={styles.practice}>
      <QuestionOptions
        role="button"
        options={options}
        selected={selected}
        correct={submitted ? correctAnswers : undefined}
        locked={submitted || sending}
        mark={(label, outcome) => (outcome ? MARKS[outcome] : label)}
        onPick={(option) => onPracticeSelect(question, option)}
      />
      {submitted ? (
        <>
          <View accessibilityLiveRegion="polite" style={[styles.result, right ? styles.right : styles.wrong]}>
            <Text style={right ? styles.rightText : styles.wrongText}>
              {right ? '回答正确' : `这题没有选对 · 正确答案 ${correctAnswers.map(optionLabel).join('、')}`}
            </Text>
          </View>
          <QuestionExplanation
            compact
            explanation={explanation || '这道题暂时没有更多解析，请以权威教材和题库勘误为准。'}
            options={options}
            correctAnswers={correctAnswers}
            selectedAnswers={selected}
          />
        </>
      ) : (
        <Text style={styles.hint}>
          {multiple ? '这是多选题，选好全部答案后再提交' : '这是单选题，点击一个选项即可作答'}
        </Text>
      )}
      {multiple && !submitted ? (
        <Button
          full
          label="提交答案"
          accessibilityLabel="提交多选答案"
          disabled={selected.length === 0 || sending}
          onPress={() => onPracticeSubmit(question)}
        />
      ) : null}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  practice: { gap: spacing.md },
  hint: { fontSize: font.small, lineHeight: 19, textAlign: 'center', color: colors.muted },
  result: { padding: spacing.md, borderRadius: radius.md },
  right: { backgroundColor: colors.successTint },
  wrong: { backgroundColor: colors.dangerTint },
  rightText: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.successText },
  wrongText: { fontSize: font.body, lineHeight: 21, fontWeight: font.w_semibold, color: colors.dangerText },
}));
