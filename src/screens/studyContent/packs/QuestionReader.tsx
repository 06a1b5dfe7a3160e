/*
 * Lets the user work through a pack's questions in a bottom sheet: choose options, confirm, state
 * a confidence, then read the verdict with its explanation and source text. `QuestionReader` finds
 * the current question, turns to its neighbours and keeps the unsent selections, while `Question`
 * runs the steps for a single one. Confirming is a local step; the answer is sent when a
 * confidence is pressed. The server's reply is merged into the owner's pack through `onChanged`,
 * and the attempt found there is what locks the options and ends the answering.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { QuestionOptions } from '@/components/QuestionOptions';
import {
  AppBottomSheet,
  type AppDialogApi,
  Button,
  createThemedStyles,
  font,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { PackConfidence, PersonalStudyPack, PersonalStudyPackQuestion } from '@/contracts/studyPacks';
import { useBusyAction, useLast } from '@/core/react';
import { useAuth } from '@/session/authContext';
import {
  CONFIDENCES,
  confidenceCopy,
  isPersonalStudyPackSelectionComplete,
  personalStudyPackQuestionHint,
  requestId,
} from './packTexts';

type QuestionReaderProps = {
  pack: PersonalStudyPack;
  /**
   * Null hides the sheet. The question itself is looked up through `last`, so visibility and
   * content are decided separately.
   */
  questionId: string | null;
  dialog: AppDialogApi;
  onTurn(questionId: string): void;
  /**
   * Takes a function from the held pack to the next one, not a finished pack, so a reply that
   * arrives late is merged into whatever the owner holds by then.
   */
  onChanged(change: (held: PersonalStudyPack) => PersonalStudyPack): void;
  onClose(): void;
};

/** One question at a time. Whoever has answered says how sure they were, and then sees what stands in the source. */
export function QuestionReader({ pack, questionId, onClose, ...on }: QuestionReaderProps) {
  useAppTheme();
  const { last } = useLast(questionId);
  /** Who leafs on comes back to what was chosen. */
  const [selections, setSelections] = useState<Readonly<Record<string, readonly string[]>>>({});
  // An id that is not in the pack gives -1, the lookup that follows gives undefined, and nothing
  // is rendered.
  const index = pack.questions.findIndex(({ id }) => id === last);
  const question = pack.questions[index];
  if (!question) return null;
  // Past either end this is undefined: at index 0 a step of -1 reads place -1. The footer buttons
  // are disabled in exactly that case, which keeps `turn` from reading the id of a missing
  // question.
  const neighbour = (step: number) => pack.questions[index + step];
  const turn = (step: number) => () => on.onTurn(neighbour(step).id);
  return (
    <AppBottomSheet
      visible={questionId !== null}
      title={`练习题 ${index + 1}/${pack.questions.length}`}
      subtitle={personalStudyPackQuestionHint(question.questionType)}
      onClose={onClose}
      footer={
        <View style={styles.row}>
          <Button label="上一题" variant="ghost" style={styles.fill} disabled={!neighbour(-1)} onPress={turn(-1)} />
          <Button label="下一题" variant="secondary" style={styles.fill} disabled={!neighbour(1)} onPress={turn(1)} />
        </View>
      }
    >
      <Question
        key={question.id}
        pack={pack}
        question={question}
        selected={selections[question.id] ?? []}
        onSelect={(selected) => setSelections({ ...selections, [question.id]: selected })}
        {...on}
      />
    </AppBottomSheet>
  );
}

/**
 * The selection is owned by `QuestionReader`, since `Question` is keyed by question id and loses
 * its own state on every turn of the page.
 */
type QuestionProps = Pick<QuestionReaderProps, 'pack' | 'dialog' | 'onChanged'> & {
  question: PersonalStudyPackQuestion;
  selected: readonly string[];
  onSelect(selected: readonly string[]): void;
};

function Question({ pack, question, selected, dialog, onSelect, onChanged }: QuestionProps) {
  useAppTheme();
  const { token } = useAuth();
  const { busy, run } = useBusyAction();
  // True once the selection is confirmed, which swaps the confirm button for the confidence
  // buttons. It starts out false again when the user turns to another question, even though the
  // selection is kept.
  const [decided, setDecided] = useState(false);
  const { id, questionType, options, answerResult } = question;
  // An attempt recorded in the pack outranks the local selection: its answers are the ones
  // displayed, the options lock, and neither the confirm button nor the confidence buttons appear.
  const attempt = pack.attempts.find(({ questionId }) => questionId === id);
  const keys = options.map(({ key }) => key);
  // `QuestionOptions` works with positions while the pack and the server use keys. With keys A, B,
  // C, D the choice B, D becomes 1, 3; a key that is not among the options becomes -1.
  const placesOf = (chosen: readonly string[]) => chosen.map((key) => keys.indexOf(key));

  // Receives a position and turns it back into a key. Outside multiple choice the new key replaces
  // the old one, so pressing the chosen option again keeps it chosen.
  function toggle(at: number) {
    const key = keys[at];
    if (questionType !== 'multiple') return onSelect([key]);
    const next = selected.includes(key) ? selected.filter((held) => held !== key) : [...selected, key];
    // Sorting makes the result independent of the order of presses: C then A is held as A, C. It
    // sorts in place, which does not touch the `selected` prop because both branches above build a
    // new array.
    onSelect(next.sort());
  }

  const submit = (confidence: PackConfidence) =>
    run(async () => {
      if (!token) return;
      // The answers are copied into a mutable array, and the request id is made once per
      // submission.
      const answer = {
        questionId: id,
        selectedAnswers: [...selected],
        confidence,
        clientRequestId: requestId(`answer-${id}`),
      };
      try {
        const {
          mastery,
          attempt: counted,
          ...result
        } = await api.submitPersonalStudyPackAnswer(token, pack.id, answer);
        // Works on `held` rather than on the `pack` of this render, which may be outdated after
        // the wait. Filtering out the earlier attempt first leaves one attempt for this question,
        // and the attempt and the result go in together, so the options lock in the same update
        // that brings the verdict.
        onChanged((held) => ({
          ...held,
          mastery,
          attempts: [...held.attempts.filter(({ questionId }) => questionId !== id), counted],
          questions: held.questions.map((other) => (other.id === id ? { ...other, answerResult: result } : other)),
        }));
      } catch (error) {
        // Nothing is rolled back on failure: `decided` stays true and no attempt is recorded, so
        // the confidence buttons remain for another try.
        const message = userFacingErrorMessage(error, '操作没有完成，请稍后重试。');
        dialog.showNotice({ title: '答案没有提交成功', tone: 'danger', message });
      }
    });

  // Three stages share this layout. Without an attempt the user sees the confirm button, then the
  // confidence buttons once `decided` is set; with both an attempt and an `answerResult` the
  // verdict box appears. The correct places are passed on as soon as the question carries an
  // `answerResult`.
  return (
    <>
      <Text style={styles.question}>{question.question}</Text>
      <QuestionOptions
        role={questionType === 'multiple' ? 'checkbox' : 'radio'}
        options={options.map(({ text }) => text)}
        selected={placesOf(attempt?.selectedAnswers ?? selected)}
        correct={answerResult && placesOf(answerResult.correctAnswers)}
        locked={attempt !== undefined}
        onPick={toggle}
      />
      {attempt ? null : decided ? (
        <View style={styles.box}>
          <Text style={styles.strong}>作答完成。你有多大把握？</Text>
          <Text style={styles.hint}>用来区分“蒙对”和真正掌握，不会改变本题答案。</Text>
          <View style={styles.row}>
            {CONFIDENCES.map(({ value, label }) => (
              <Button
                key={value}
                label={label}
                size="sm"
                variant="secondary"
                style={styles.fill}
                disabled={busy}
                onPress={() => void submit(value)}
              />
            ))}
          </View>
        </View>
      ) : (
        <Button
          label={questionType === 'multiple' && selected.length > 0 ? `确认所选 ${selected.length} 项` : '确认答案'}
          full
          disabled={!isPersonalStudyPackSelectionComplete(questionType, selected)}
          onPress={() => setDecided(true)}
        />
      )}
      {attempt && answerResult ? (
        <View style={[styles.box, answerResult.correct ? styles.right : styles.wrong]}>
          <Text accessibilityLiveRegion="polite" style={styles.strong}>
            {answerResult.correct ? '回答正确' : `回答有误 · 正确答案 ${answerResult.correctAnswers.join('、')}`}
          </Text>
          <Text style={styles.text}>{answerResult.explanation}</Text>
          <Text style={styles.hint}>原文依据：{answerResult.evidenceText}</Text>
          <Text style={styles.hint}>把握程度：{confidenceCopy(attempt.confidence)}</Text>
        </View>
      ) : null}
    </>
  );
}

/**
 * `right` and `wrong` replace just the ground of `box`, so they must stand after it in the style
 * array.
 */
const styles = createThemedStyles((colors) => ({
  question: { fontSize: font.h3, lineHeight: 28, fontWeight: font.w_semibold, color: colors.ink },
  strong: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  text: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  row: { flexDirection: 'row', gap: spacing.sm },
  fill: { flex: 1 },
  box: { gap: spacing.sm, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.brandTint },
  right: { backgroundColor: colors.successTint },
  wrong: { backgroundColor: colors.warningTint },
}));
