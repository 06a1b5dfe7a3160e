import { Pressable } from 'react-native';
import { RowHead, type RowHeadProps, rowStyles as styles, useRowHint } from './rowParts';
import { SwitchFace } from './Switch';
import { useAppTheme } from './ThemeProvider';

type SwitchRowProps = Omit<RowHeadProps, 'attention'> & {
  /** The switch shows this and nothing else: a press only asks for the other. */
  value: boolean;
  onValueChange(next: boolean): void;
  last?: boolean;
  disabled?: boolean;
  /** Where the title alone would not tell a listener what is switched. */
  accessibilityLabel?: string;
};

/** A row that switches something on and off, wherever it is pressed. */
export function SwitchRow({
  value,
  onValueChange,
  last,
  disabled = false,
  accessibilityLabel,
  ...head
}: SwitchRowProps) {
  useAppTheme();
  const { hint, subtitleId } = useRowHint(head.subtitle);
  return (
    <Pressable
      role="switch"
      aria-checked={value}
      aria-disabled={disabled}
      aria-label={accessibilityLabel ?? head.title}
      {...hint}
      disabled={disabled}
      onPress={() => onValueChange(!value)}
      style={({ pressed }) => [styles.row, !last && styles.line, pressed && styles.pressed]}
    >
      <RowHead {...head} subtitleId={subtitleId} />
      <SwitchFace on={value} disabled={disabled} />
    </Pressable>
  );
}
