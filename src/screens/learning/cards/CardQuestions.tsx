/*
 * Shows a card's questions in a bottom sheet and marks each answer as soon as it is picked. Every
 * question keeps its own pick in local state, so one answer doesn't touch the others, and nothing
 * is reported to the caller. Closing the sheet for good drops the picks.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { QuestionExplanation } from '@/components/QuestionExplanation';
import { QuestionOptions } from '@/components/QuestionOptions';
import { AppBottomSheet, createThemedStyles, font, spacing, useAppTheme } from '@/components/ui';
import type { KnowledgeCardQuestion } from '@/contracts/knowledgeCard';

type CardQuestionsProps = { title: string; questions: readonly KnowledgeCardQuestion[]; onClose(): void };

/** Some questions on a card, answered on the spot. They count for nothing. */
export function CardQuestions({ title, questions, onClose }: CardQuestionsProps) {
  // The sheet is always visible while mounted, so the parent opens and closes it by mounting this
  // component. An empty title falls back to a general one.
  useAppTheme();
  return (
    <AppBottomSheet visible title={title || '练习题'} maxHeight="80%" onClose={onClose}>
      {questions.length === 0 ? <Text style={styles.none}>这张卡暂时没出到题，稍后再试试～</Text> : null}
      {questions.map((question, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a question is its place in the list
        <OneQuestion key={at} place={at + 1} question={question} />
      ))}
    </AppBottomSheet>
  );
}

function OneQuestion({ place, question }: { place: number; question: KnowledgeCardQuestion }) {
  useAppTheme();
  // Null means unanswered. Option 0 is a real pick, so the tests below compare with null and not
  // with truthiness.
  const [picked, setPicked] = useState<number | null>(null);
  const { options, answer, explanation } = question;
  // The right answer is held back until there is a pick. With answer 2 and a tap on option 0,
  // selected becomes [0], correct becomes [2], the options lock and the explanation appears; the
  // first pick is final.
  return (
    <View style={styles.question}>
      <Text style={styles.text}>
        {place}. {question.question}
      </Text>
      <QuestionOptions
        options={options}
        selected={picked === null ? [] : [picked]}
        correct={picked === null ? undefined : [answer]}
        locked={picked !== null}
        role="button"
        onPick={setPicked}
      />
      {picked === null ? null : (
        <QuestionExplanation
          compact
          explanation={explanation}
          options={options}
          answer={answer}
          selectedAnswer={picked}
        />
      )}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  none: { fontSize: font.body, color: colors.muted },
  question: { gap: spacing.sm, paddingBottom: spacing.lg },
  text: { fontSize: font.body, lineHeight: 23, fontWeight: font.w_semibold, color: colors.ink },
}));
