import { View } from 'react-native';
import { Chip } from './Chip';
import { spacing } from './theme';

type ChipRowProps<T> = {
  /** What is chosen here, for listeners. */
  label: string;
  choices: readonly { value: T; label: string }[];
  chosen: NoInfer<T> | null;
  onChoose(value: NoInfer<T>): void;
  disabled?: boolean;
};

/** One of a few short answers, in one row of equal widths. */
export function ChipRow<T extends string | number>({ label, choices, chosen, onChoose, disabled }: ChipRowProps<T>) {
  return (
    <View role="radiogroup" aria-label={label} style={{ flexDirection: 'row', gap: spacing.sm }}>
      {choices.map((choice) => (
        <Chip
          key={choice.value}
          shared
          role="radio"
          label={choice.label}
          selected={choice.value === chosen}
          disabled={disabled}
          onPress={() => onChoose(choice.value)}
        />
      ))}
    </View>
  );
}
