import { Pressable, Text, View } from 'react-native';
import { createThemedStyles, font, Icon, iconSize, radius, spacing, useAppTheme } from '@/components/ui';
import { optionLabel, optionTextsWithoutLabels } from '@/exam/optionLabels';

export type OptionOutcome = 'right' | 'wrong';

export type QuestionOptionsProps = {
  /** As received; letters of their own are left out. */
  options: readonly string[];
  selected: readonly number[];
  /** The right options once they may be seen. Without them no option is right or wrong. */
  correct?: readonly number[];
  /** No option can be pressed any more. */
  locked?: boolean;
  /** One of them, several of them (with a box to tick), or each a button that answers at once. */
  role?: 'radio' | 'checkbox' | 'button';
  /** What stands before the option. */
  mark?(label: string, outcome?: OptionOutcome): string;
  /** Without it the options are only shown. */
  onPick?(index: number): void;
};

/** The options of a question, from the first look to the answer. */
export function QuestionOptions({
  options,
  selected,
  correct,
  locked = false,
  role = 'radio',
  mark = (label) => `${label}.`,
  onPick,
}: QuestionOptionsProps) {
  const { colors } = useAppTheme();
  const texts = optionTextsWithoutLabels(options);
  return (
    <View role={role === 'radio' && onPick ? 'radiogroup' : undefined} style={styles.list}>
      {texts.map((text, index) => {
        const label = optionLabel(index);
        const isSelected = selected.includes(index);
        const outcome = correct && (correct.includes(index) ? 'right' : isSelected ? 'wrong' : undefined);
        const look = outcome ?? (isSelected && !correct ? 'picked' : undefined);
        const disabled = locked || !onPick;
        return (
          <Pressable
            // biome-ignore lint/suspicious/noArrayIndexKey: an option is its place in the question
            key={index}
            accessibilityRole={onPick && role}
            accessibilityLabel={`${label}，${text}`}
            accessibilityState={{
              disabled,
              ...(role === 'button' ? { selected: isSelected } : { checked: isSelected }),
            }}
            aria-checked={onPick && role !== 'button' ? isSelected : undefined}
            aria-pressed={onPick && role === 'button' ? isSelected : undefined}
            disabled={disabled}
            onPress={() => onPick?.(index)}
            style={({ pressed }) => [styles.option, look && styles[look], pressed && styles.pressed]}
          >
            <Text style={[styles.mark, look && styles[`${look}Text`]]}>{mark(label, outcome)}</Text>
            <Text style={[styles.text, look && styles[`${look}Text`]]}>{text}</Text>
            {role === 'checkbox' ? (
              <Icon
                name={isSelected ? 'checkbox' : 'square-outline'}
                size={iconSize.lg}
                color={isSelected ? colors.brand : colors.faint}
              />
            ) : null}
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  list: { gap: spacing.sm },
  option: {
    flexDirection: 'row',
    gap: spacing.sm,
    minHeight: 48,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.md,
    borderWidth: 1.5,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.glassStrong,
  },
  pressed: { opacity: 0.75 },
  picked: { borderColor: colors.brand, backgroundColor: colors.brandTint },
  right: { borderColor: colors.success, backgroundColor: colors.successTint },
  wrong: { borderColor: colors.danger, backgroundColor: colors.dangerTint },
  mark: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_bold, color: colors.muted },
  text: { flex: 1, fontSize: font.body, lineHeight: 22, color: colors.ink },
  pickedText: { color: colors.brandDark },
  rightText: { color: colors.successText, fontWeight: font.w_semibold },
  wrongText: { color: colors.dangerText },
}));
