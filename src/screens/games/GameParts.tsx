/*
 * Supplies the building blocks for game pages: a status row, a question card, the feedback on an
 * answer, and centred pages for messages and waiting. Nothing here keeps state; the look depends
 * on props and theme, and taps go back through the caller's callbacks. The caller judges the
 * answer and moves the round on, while the feedback only picks colours and wording to suit.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import { Button, Card, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';

/** What the top row of a game tells, side by side. A warning stands out. */
export function GameStatus({ texts, warning }: { texts: readonly string[]; warning?: string }) {
  useAppTheme();
  // Empty texts are dropped, so a caller may pass '' for a part with nothing to say. The text is
  // also the key, so two equal texts in one row would clash. The warning is found by comparing
  // whole strings: to mark "⏱ 2s", the caller passes that same text again, and undefined marks
  // nothing.
  return (
    <View style={styles.status}>
      {texts.filter(Boolean).map((text) => (
        <Text key={text} style={[styles.statusText, text === warning && styles.warning]}>
          {text}
        </Text>
      ))}
    </View>
  );
}

/** The question itself, large enough to be read at arm's length. */
export function GameQuestion({ lead, text, large = false }: { lead?: string; text: string; large?: boolean }) {
  useAppTheme();
  // The ternary turns an empty lead into null. With `lead &&` the empty string itself would land
  // outside a Text, which React Native does not allow.
  return (
    <Card tone="solid" style={styles.card}>
      {lead ? <Text style={styles.lead}>{lead}</Text> : null}
      <Text style={[styles.question, large && styles.large]}>{text}</Text>
    </Card>
  );
}

/**
 * wrongTitle is read only when right is false, so callers can pass it in both cases. isLast
 * changes just the button's label; onNext is called either way, and its owner decides whether that
 * means another question or the end.
 */
type FeedbackProps = { right: boolean; wrongTitle: string; explanation: string; isLast: boolean; onNext(): void };

/** Whether the answer was right and why, and the way on. */
export function GameFeedback({ right, wrongTitle, explanation, isLast, onNext }: FeedbackProps) {
  useAppTheme();
  // The live region lets Android's screen reader announce the verdict and the explanation when
  // they appear. The button stands outside it and is not part of that.
  return (
    <>
      <View accessibilityLiveRegion="polite" style={[styles.feedback, right ? styles.right : styles.wrong]}>
        <Text style={[styles.feedbackTitle, right ? styles.rightText : styles.wrongText]}>
          {right ? '✓ 答对了！' : wrongTitle}
        </Text>
        <Text style={styles.explanation}>{explanation}</Text>
      </View>
      <Button full size="lg" label={isLast ? '查看结果' : '下一题'} onPress={onNext} />
    </>
  );
}

type MessageProps = { face: string; text: string; children?: ReactNode };

/** A page that says one thing, with what can be done about it below. */
export function GameMessage({ face, text, children }: MessageProps) {
  useAppTheme();
  // Only the text is a live region, so the face is not read out with it.
  return (
    <View style={styles.message}>
      <Text style={styles.face}>{face}</Text>
      <Text accessibilityLiveRegion="polite" style={styles.messageText}>
        {text}
      </Text>
      {children}
    </View>
  );
}

export function GameWaiting({ text }: { text: string }) {
  // ActivityIndicator takes its colour as a prop, so the colours are needed here and not just in
  // the styles.
  const { colors } = useAppTheme();
  return (
    <View accessibilityLiveRegion="polite" style={styles.message}>
      <ActivityIndicator size="large" color={colors.brand} />
      <Text style={styles.lead}>{text}</Text>
    </View>
  );
}

/**
 * Tabular figures give digits the same width, so a running clock does not shift its neighbours. In
 * GameQuestion, large comes after question in the style array and so overrides its size, line
 * height and weight but keeps its colour.
 */
const styles = createThemedStyles((colors) => ({
  status: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', gap: spacing.sm },
  statusText: {
    fontSize: font.body,
    fontWeight: font.w_semibold,
    fontVariant: ['tabular-nums'],
    color: colors.inkSoft,
  },
  warning: { color: colors.dangerText },
  card: { gap: spacing.sm, paddingVertical: spacing.xl },
  lead: { fontSize: font.small, textAlign: 'center', color: colors.muted },
  question: { fontSize: font.h3, lineHeight: 27, fontWeight: font.w_medium, color: colors.ink },
  large: { fontSize: font.display, lineHeight: 36, textAlign: 'center', fontWeight: font.w_bold },
  feedback: { gap: 6, padding: spacing.lg, borderRadius: radius.lg },
  right: { backgroundColor: colors.successTint },
  wrong: { backgroundColor: colors.dangerTint },
  feedbackTitle: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_bold },
  rightText: { color: colors.successText },
  wrongText: { color: colors.dangerText },
  explanation: { fontSize: font.small, lineHeight: 21, color: colors.inkSoft },
  message: { alignItems: 'center', gap: spacing.lg, paddingVertical: spacing.xxxl },
  face: { fontSize: 54 },
  messageText: { fontSize: font.body, lineHeight: 24, textAlign: 'center', color: colors.inkSoft },
}));
