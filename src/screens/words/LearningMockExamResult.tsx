/*
 * Shows the grade of a finished paper: the score, the count for each kind of question, and on
 * request the questions that were missed. Everything is read from the `grade` object, so nothing
 * is loaded or graded here. The list of missed questions is derived on each render and folded away
 * until the learner asks for it; `Missed` renders one of them. The header's back button and the
 * button at the bottom both call `onExit`.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import {
  Button,
  Card,
  createThemedStyles,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Screen,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { LEARNING_QUESTION_KINDS } from '@/contracts/words';
import { optionLabel } from '@/exam/optionLabels';
import type { LearningMockExamGrade } from '@/words/learningMockExam';
import { QUESTION_KIND_LABELS } from '@/words/questionKinds';

type ResultProps = { grade: LearningMockExamGrade; onExit(): void };

/** How the paper went, and what there is to learn from it. */
export function LearningMockExamResult({ grade, onExit }: ResultProps) {
  useAppTheme();
  const [reviewing, setReviewing] = useState(false);
  const { total, correct, answered, percent, byKind, marked } = grade;
  // A question without a result counts as missed too, since `undefined` is not correct. This is
  // how unanswered questions get into the list along with the wrong ones. If 14 of 17 marked
  // questions have a correct result, the button shows 3 and the list has three cards.
  const missed = marked.filter(({ result }) => !result?.correct);
  return (
    <GlassHeaderScreen title="模拟考成绩" onBack={onExit}>
      <Screen contentStyle={styles.page}>
        <Card style={styles.score}>
          <Text style={styles.small}>本次得分</Text>
          <Text style={styles.points}>
            {percent}
            <Text style={styles.unit}> 分</Text>
          </Text>
          <Text style={styles.small}>{`答对 ${correct} / ${total} · 作答 ${answered} 题`}</Text>
        </Card>
        <View style={styles.kinds}>
          {LEARNING_QUESTION_KINDS.map((kind) => (
            <Card key={kind} padding={spacing.md} style={styles.kind}>
              <Text style={styles.kindCount}>{`${byKind[kind].correct}/${byKind[kind].total}`}</Text>
              <Text style={styles.small}>{QUESTION_KIND_LABELS[kind]}</Text>
            </Card>
          ))}
        </View>
        <Button
          label={reviewing ? '收起错题解析' : `查看错题与未答（${missed.length}）`}
          variant="secondary"
          full
          onPress={() => setReviewing(!reviewing)}
        />
        {reviewing ? missed.map((one, at) => <Missed key={one.item.key} number={at + 1} {...one} />) : null}
        <Button label="返回单词学习" size="lg" full onPress={onExit} />
      </Screen>
    </GlassHeaderScreen>
  );
}

/**
 * One entry of the grade's `marked` list, spread into props, plus its place in the list of missed
 * questions.
 */
type MissedProps = LearningMockExamGrade['marked'][number] & { number: number };

/**
 * `number` counts the missed questions, not those of the paper: if the 4th and the 9th were
 * missed, they appear as 1 and 2.
 */
function Missed({ number, item, selectedIndex, result }: MissedProps) {
  useAppTheme();
  const { kind, prompt, options, explanation, evidenceSpan } = item;
  // Writes an option as its label and text. An index outside the options leaves the text empty
  // instead of printing `undefined`.
  const named = (index: number) => `${optionLabel(index)}. ${options[index] ?? ''}`;
  // Stays undefined when there is no result, or when the result does not name the right option.
  // The line with the right answer is then left out. The check there is for a number and not for
  // truth, because index 0 is the first option; for the same reason the learner's choice is
  // compared with null. The explanation of the result goes before the one stored with the
  // question.
  const correct = result?.correctAnswer;
  return (
    <Card style={styles.missed}>
      <Text style={styles.small}>{`${number} · ${QUESTION_KIND_LABELS[kind]}`}</Text>
      <Text style={styles.prompt}>{prompt}</Text>
      <Text style={styles.chosen}>{`你的答案：${selectedIndex === null ? '未作答' : named(selectedIndex)}`}</Text>
      {typeof correct === 'number' ? <Text style={styles.correct}>{`正确答案：${named(correct)}`}</Text> : null}
      <Text style={styles.text}>{result?.explanation ?? explanation}</Text>
      {evidenceSpan ? <Text style={styles.small}>{`原文依据：${evidenceSpan}`}</Text> : null}
    </Card>
  );
}

const styles = createThemedStyles((colors) => ({
  page: { gap: spacing.md, paddingTop: HEADER_CONTENT_INSET },
  score: { alignItems: 'center', gap: spacing.xs },
  small: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  points: { fontSize: 56, lineHeight: 66, fontWeight: font.w_bold, color: colors.brand },
  unit: { fontSize: font.h3, color: colors.muted },
  kinds: { flexDirection: 'row', gap: spacing.sm },
  kind: { flex: 1, alignItems: 'center' },
  kindCount: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  missed: { gap: spacing.sm },
  prompt: { fontSize: font.body, lineHeight: 24, fontWeight: font.w_semibold, color: colors.ink },
  chosen: { fontSize: font.body, lineHeight: 22, color: colors.dangerText },
  correct: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_semibold, color: colors.successText },
  text: { fontSize: font.body, lineHeight: 24, color: colors.inkSoft },
}));
