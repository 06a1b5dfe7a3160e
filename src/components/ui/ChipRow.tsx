import { View } from 'react-native';
import { Chip } from './Chip';
import { spacing } from './theme';

type ChipRowProps<T> = {
  /** What is chosen here, for listeners. */
  label: string;
  /** A choice of null stands for no answer. */
  choices: readonly { value: T; label: string }[];
  chosen: NoInfer<T> | null;
  onChoose(value: NoInfer<T>): void;
  disabled?: boolean;
  /** For more or longer answers than one row holds: each takes the width of its words. */
  flow?: boolean;
};

/** One of a few short answers, in one row of equal widths. */
export function ChipRow<T extends string | number | null>({
  label,
  choices,
  chosen,
  onChoose,
  disabled,
  flow = false,
}: ChipRowProps<T>) {
  return (
    <View
      role="radiogroup"
      aria-label={label}
      style={{ flexDirection: 'row', flexWrap: flow ? 'wrap' : 'nowrap', gap: spacing.sm }}
    >
      {choices.map((choice) => (
        <Chip
          key={choice.value}
          shared={!flow}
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
