/*
 * Supplies the buttons around a flashcard: three grades for below it and a small tool button for
 * above it. Neither keeps state of its own; the caller passes what is disabled, highlighted or
 * checked and gets the presses back through callbacks. Pressed and disabled buttons share the same
 * dimmed look.
 */
import { Pressable, Text, View } from 'react-native';
import { createThemedStyles, font, Icon, type IconName, radius, spacing, useAppTheme } from '@/components/ui';
import { pageText } from '@/components/ui/themeGrounds';
import type { RecallAssessment } from '@/contracts/recall';
import { ASSESSMENT_LABELS } from '@/memoryCards/memoryCardsUi';

/**
 * The order is the one on screen and matches the swipes: forgotten on the left, fuzzy between,
 * remembered on the right. With bestFirst a reversed copy is drawn, so this shared list keeps its
 * order.
 */
const GRADES: readonly [RecallAssessment, IconName, 'danger' | 'gold' | 'brand'][] = [
  ['forgotten', 'refresh', 'danger'],
  ['fuzzy', 'help-circle-outline', 'gold'],
  ['remembered', 'checkmark', 'brand'],
];

type GradeButtonsProps = {
  /**
   * Blocks all three answers together, as while one is being saved.
   */
  disabled: boolean;
  hint: string;
  /** Begins with "remembered"; else the answers lie where a card is swiped for them. */
  bestFirst?: boolean;
  onGrade(assessment: RecallAssessment): void;
};

/** The three answers to "did it come back to you?", from not at all to at once. */
export function GradeButtons({ disabled, hint, bestFirst = false, onGrade }: GradeButtonsProps) {
  const { colors } = useAppTheme();
  return (
    <View style={styles.grades}>
      <Text style={styles.question}>刚才想起来了吗？</Text>
      <Text style={styles.hint}>{hint}</Text>
      <View style={styles.row}>
        {(bestFirst ? GRADES.toReversed() : GRADES).map(([assessment, icon, tone]) => {
          // The label holds answer and consequence in one text: '有点模糊 · 2天后' is drawn as '有点模糊'
          // above '2天后'. Screen readers get the whole label, and the split relies on ' · ' with a
          // space on both sides.
          const label = ASSESSMENT_LABELS[assessment];
          const [answer, consequence] = label.split(' · ');
          // Text and icon take their colour through pageText, while the border uses the tone as it
          // is.
          const color = pageText(colors[tone], colors);
          return (
            <Pressable
              key={assessment}
              accessibilityRole="button"
              accessibilityLabel={label}
              accessibilityState={{ disabled }}
              disabled={disabled}
              onPress={() => onGrade(assessment)}
              style={({ pressed }) => [
                styles.grade,
                { borderColor: colors[tone] },
                (disabled || pressed) && styles.dimmed,
              ]}
            >
              <Icon name={icon} size={20} color={color} />
              <Text maxFontSizeMultiplier={1.3} numberOfLines={1} style={[styles.answer, { color }]}>
                {answer}
              </Text>
              <Text maxFontSizeMultiplier={1.2} numberOfLines={1} style={styles.consequence}>
                {consequence}
              </Text>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

type ToolProps = {
  icon: IconName;
  label: string;
  /**
   * What a screen reader says in place of the short label, such as '朗读当前卡片' for '朗读'.
   */
  spoken: string;
  disabled: boolean;
  /**
   * Gold ground and border for a tool that is at work, such as listening.
   */
  highlighted?: boolean;
  /** Set for a switch. */
  checked?: boolean;
  onPress(): void;
};

/** A small button above the card. */
export function CardTool({ icon, label, spoken, disabled, highlighted = false, checked, onPress }: ToolProps) {
  // Leaving checked out makes a plain button. A value of false still makes a switch, one that is
  // off, so callers must not pass false for a tool without a state.
  const { colors } = useAppTheme();
  return (
    <Pressable
      role={checked === undefined ? 'button' : 'switch'}
      aria-checked={checked}
      aria-disabled={disabled}
      accessibilityLabel={spoken}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.tool,
        highlighted && { backgroundColor: colors.goldTint, borderColor: colors.gold },
        (pressed || disabled) && styles.dimmed,
      ]}
    >
      <Icon name={icon} size={16} color={colors.inkSoft} />
      <Text maxFontSizeMultiplier={1.2} style={styles.toolText}>
        {label}
      </Text>
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  grades: { alignItems: 'center', gap: spacing.xs },
  question: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: 12, textAlign: 'center', color: colors.muted },
  row: { flexDirection: 'row', alignSelf: 'stretch', gap: spacing.sm, marginTop: spacing.xs },
  grade: {
    flex: 1,
    alignItems: 'center',
    gap: 2,
    paddingVertical: spacing.md,
    borderWidth: 1.5,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  answer: { fontSize: font.body, fontWeight: font.w_bold },
  consequence: { fontSize: 11, color: colors.muted },
  dimmed: { opacity: 0.5 },
  tool: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    minHeight: 38,
    paddingHorizontal: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.pill,
    backgroundColor: colors.surface,
  },
  toolText: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.inkSoft },
}));
