import { Pressable } from 'react-native';
import { Icon } from './Icon';
import { TextField, type TextFieldProps } from './TextField';
import { useAppTheme } from './ThemeProvider';
import { iconSize, spacing } from './theme';

type SearchFieldProps = Omit<TextFieldProps, 'left' | 'right' | 'label' | 'onChangeText'> & {
  /** Also gets the empty text of the control that clears the field. */
  onChangeText(text: string): void;
  /** For a search that only runs when it is submitted: the field was cleared by its control. */
  onClear?(): void;
  /** The name for listeners, if the placeholder does not tell it. */
  accessibilityLabel?: string;
  clearLabel?: string;
};

/** A field that filters or finds. Once there is text in it, one press clears it. */
export function SearchField({
  value,
  onChangeText,
  onClear,
  placeholder,
  accessibilityLabel,
  clearLabel = '清空搜索',
  ...rest
}: SearchFieldProps) {
  const { colors } = useAppTheme();
  return (
    <TextField
      autoCorrect={false}
      autoCapitalize="none"
      returnKeyType="search"
      {...rest}
      value={value}
      onChangeText={onChangeText}
      placeholder={placeholder}
      accessibilityLabel={accessibilityLabel ?? placeholder}
      boxStyle={[{ paddingHorizontal: spacing.md }, rest.boxStyle]}
      left={<Icon name="search" size={iconSize.md} color={colors.muted} />}
      right={
        value ? (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={clearLabel}
            hitSlop={12}
            onPress={() => {
              onChangeText('');
              onClear?.();
            }}
          >
            <Icon name="close-circle" size={iconSize.md} color={colors.faint} />
          </Pressable>
        ) : undefined
      }
    />
  );
}
