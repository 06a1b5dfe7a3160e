/*
 * Takes a written answer and shows what came of it, either graded by AI or compared by the user
 * with the reference. Which of the two applies depends on the live AI switch. Texts, grades and
 * revealed answers live in the session, keyed by question id, so they outlast the input. The input
 * keeps its own draft and commits it on blur, on submit and on unmount; a grade or a reveal then
 * takes the input's place.
 */
import { memo, useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { useLiveAiDisabled } from '@/ai/appConfig';
import { QuestionExplanation } from '@/components/QuestionExplanation';
import {
  Button,
  createThemedStyles,
  font,
  ProgressBar,
  radius,
  spacing,
  TextField,
  useAppTheme,
} from '@/components/ui';
import type { ExamQuestion } from '@/contracts/examQuestion';
import type { SaGrade } from '@/contracts/practice';
import { useStableCallback } from '@/core/react';
import { SA_PASS_PERCENT } from '@/exam/saGrade';
import type { ExamSessionViewBundle } from './sessionBundle';

type ShortAnswerProps = { session: ExamSessionViewBundle; question: ExamQuestion };

/**
 * Stands in for an empty reference text as well as a missing one.
 */
const NO_REFERENCE = '（这道题还没有参考答案，晚点再来看看）';

/** A question that is answered in one's own words, and what became of the answer. */
export function ShortAnswer({ session, question }: ShortAnswerProps) {
  useAppTheme();
  const isSelfCheck = useLiveAiDisabled();
  const { s, saInputs, setSaInputs, saResults, setSaResults, saRevealed, setSaRevealed, saGrading, submitSa } = session;
  const { id } = question;
  // Returns the same object when nothing changed, so that a blur without an edit causes no update.
  // A missing entry equals an empty text here, so merely visiting a question adds no key.
  const commit = useStableCallback((qId: string, text: string) =>
    setSaInputs((held) => (text === (held[qId] ?? '') ? held : { ...held, [qId]: text })),
  );
  // Gets the text as an argument because the commit just before it is a state update, which isn't
  // visible in `saInputs` until the next render.
  const submit = useStableCallback((qId: string, text: string) => {
    if (isSelfCheck) setSaRevealed((held) => ({ ...held, [qId]: true }));
    else void submitSa(text);
  });

  // Memorizing shows the reference at once and never reaches the input or a grade.
  if (s.mode === 'memorize') {
    return (
      <View style={styles.box}>
        <Reference title="📖 参考答案" text={question.referenceAnswer} />
        <Why question={question} explanation={question.explanation} />
      </View>
    );
  }
  const own = saInputs[id] ?? '';
  // Answering again removes only this id from the revealed set. The text stays in `saInputs`, so
  // the input comes back filled with the earlier answer.
  if (isSelfCheck && saRevealed[id]) {
    return (
      <View style={styles.box}>
        <OwnAnswer text={own} />
        <Reference title="参考答案" text={question.referenceAnswer} />
        <Why question={question} explanation={question.explanation} />
        <Text style={styles.quiet}>💡 对照参考答案，给自己判断掌握程度；拿不准的可以「加入复习」下次再练。</Text>
        <Again onPress={() => setSaRevealed(({ [id]: _, ...others }) => others)} />
      </View>
    );
  }
  // A grade from earlier is ignored in self-check, but it stays in the session and shows again if
  // live AI returns.
  const grade = isSelfCheck ? undefined : saResults[id];
  if (grade) {
    return (
      <View style={styles.box}>
        <Grade grade={grade} />
        <OwnAnswer text={own} />
        <Reference title="参考答案" text={grade.referenceAnswer} />
        <Why question={question} explanation={grade.explanation} />
        <Again onPress={() => setSaResults(({ [id]: _, ...others }) => others)} />
      </View>
    );
  }
  // The key gives each question a fresh input. Without it, React would reuse the component and the
  // draft of one question would show under the next.
  return (
    <SaAnswerInput
      key={id}
      qId={id}
      value={own}
      mode={isSelfCheck ? 'selfCheck' : 'aiGrade'}
      grading={saGrading}
      onCommit={commit}
      onSubmit={submit}
    />
  );
}

type SaAnswerInputProps = {
  qId: string;
  value: string;
  mode: 'selfCheck' | 'aiGrade';
  grading: boolean;
  onCommit(qId: string, text: string): void;
  onSubmit(qId: string, text: string): void;
};

const PLACEHOLDERS = {
  selfCheck: '先把你的答案写在这里，再点下面对照参考答案自测（选填）',
  aiGrade: '把你的答案写在这里，AI 会对照参考答案给你打分（0-100%）',
};

/** Keeps its text to itself, so that a key draws nothing else; the session gets it when the field is left. */
export const SaAnswerInput = memo(function SaAnswerInput({
  qId,
  value,
  mode,
  grading,
  onCommit,
  onSubmit,
}: SaAnswerInputProps) {
  useAppTheme();
  // `value` is only the starting text; later changes to the prop don't reach a mounted input.
  const [text, setText] = useState(value);
  const latest = useRef(text);
  // Refreshed on each render so that the cleanup below, which closes over an older render, still
  // finds the newest text.
  latest.current = text;
  // The effect does nothing but return a cleanup, which saves the draft when the input goes away
  // without a blur. It relies on `onCommit` keeping its identity: a new function on each render
  // would run the cleanup, and so a commit, every time.
  useEffect(() => () => onCommit(qId, latest.current), [qId, onCommit]);

  // Grading locks the field and the button only in AI mode; self-check has nothing to wait for.
  const isGrading = mode === 'aiGrade' && grading;
  const label = isGrading ? '🐾 珀珀请 AI 阅卷中…' : '提交作答';
  return (
    <View style={styles.input}>
      <TextField
        multiline
        value={text}
        maxLength={2000}
        editable={!isGrading}
        accessibilityLabel="我的作答"
        placeholder={PLACEHOLDERS[mode]}
        onChangeText={setText}
        onBlur={() => onCommit(qId, text)}
        inputStyle={styles.field}
      />
      <Button
        full
        size="lg"
        label={mode === 'selfCheck' ? '📖 对照参考答案' : label}
        disabled={isGrading}
        onPress={() => {
          // The commit comes first because the view that replaces the input reads the user's
          // answer from the session, not from this draft.
          onCommit(qId, text);
          onSubmit(qId, text);
        }}
        // Dimmed, not shut: a press then says what is missing.
        style={mode === 'aiGrade' && !text.trim() ? styles.dimmed : undefined}
      />
    </View>
  );
});

// ── What came of it ──────────────────────────────────────────────────────────────────────────────────────────────────

function Grade({ grade }: { grade: SaGrade }) {
  const { colors } = useAppTheme();
  const { scorePercent, feedback, keyPointsHit, keyPointsMissed } = grade;
  // The threshold is inclusive: a score equal to `SA_PASS_PERCENT` passes. It only picks the
  // colours; the number shown is the same either way.
  const hasPassed = scorePercent >= SA_PASS_PERCENT;
  return (
    <View accessibilityLiveRegion="polite" style={styles.part}>
      <Text style={[styles.score, hasPassed ? styles.passed : styles.failed]}>{`AI 判分：${scorePercent}%`}</Text>
      <ProgressBar label="得分" value={scorePercent} color={hasPassed ? colors.success : colors.danger} />
      {feedback ? <Text style={styles.text}>{`🐾 ${feedback}`}</Text> : null}
      {keyPointsHit.length > 0 ? (
        <Text style={[styles.text, styles.passed]}>{`✓ 命中要点：${keyPointsHit.join('、')}`}</Text>
      ) : null}
      {keyPointsMissed.length > 0 ? (
        <Text style={[styles.text, styles.failed]}>{`✗ 遗漏要点：${keyPointsMissed.join('、')}`}</Text>
      ) : null}
    </View>
  );
}

function Part({ title, text }: { title: string; text: string }) {
  useAppTheme();
  return (
    <View style={styles.part}>
      <Text style={styles.title}>{title}</Text>
      <Text selectable style={styles.text}>
        {text}
      </Text>
    </View>
  );
}

/**
 * An answer of nothing but spaces counts as none and gets the placeholder.
 */
const OwnAnswer = ({ text }: { text: string }) => <Part title="我的作答" text={text.trim() || '（未作答）'} />;

const Reference = ({ title, text }: { title: string; text?: string }) => (
  <Part title={title} text={text || NO_REFERENCE} />
);

const Why = ({ question, explanation }: { question: ExamQuestion; explanation: string }) => (
  <QuestionExplanation compact explanation={explanation} options={question.options} />
);

const Again = ({ onPress }: { onPress(): void }) => <Button variant="secondary" label="✏️ 再答一次" onPress={onPress} />;

const styles = createThemedStyles((colors) => ({
  input: { gap: spacing.md },
  field: { minHeight: 160, maxHeight: 320 },
  dimmed: { opacity: 0.5 },
  box: { gap: spacing.lg, padding: spacing.lg, borderRadius: radius.lg, backgroundColor: colors.infoTint },
  part: { gap: spacing.xs },
  title: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.muted },
  text: { fontSize: font.body, lineHeight: 24, color: colors.ink },
  quiet: { fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
  score: { fontSize: font.h2, fontWeight: font.w_bold },
  passed: { color: colors.successText },
  failed: { color: colors.dangerText },
}));
