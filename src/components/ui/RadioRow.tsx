import { Pressable } from 'react-native';
import { Icon } from './Icon';
import { RowHead, type RowHeadProps, rowStyles as styles } from './rowParts';
import { useAppTheme } from './ThemeProvider';
import { iconSize } from './theme';

type RadioRowProps = Pick<RowHeadProps, 'title' | 'subtitle'> & {
  selected: boolean;
  onPress(): void;
  last?: boolean;
  disabled?: boolean;
  /** Where title and subtitle would not tell a listener what is chosen. */
  accessibilityLabel?: string;
};

/** One of several answers, each with room for a sentence, in a `radiogroup`. */
export function RadioRow({ selected, onPress, last, disabled = false, accessibilityLabel, ...head }: RadioRowProps) {
  const { colors } = useAppTheme();
  const { title, subtitle } = head;
  return (
    <Pressable
      role="radio"
      aria-checked={selected}
      aria-disabled={disabled}
      aria-label={accessibilityLabel ?? (subtitle ? `${title}，${subtitle}` : title)}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        !last && styles.line,
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
    >
      <Icon
        name={selected ? 'radio-button-on' : 'radio-button-off'}
        size={iconSize.lg}
        color={selected ? colors.brand : colors.faint}
      />
      <RowHead {...head} />
    </Pressable>
  );
}
