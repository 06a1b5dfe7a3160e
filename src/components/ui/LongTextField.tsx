import { StyleSheet, TextInput } from 'react-native';
import type { LongTextFieldProps } from './LongTextField.types';
import { useAppTheme } from './ThemeProvider';
import { spacing } from './theme';

/** For texts of whole chapters. Anything shorter is written in a `TextField`. */
export function LongTextField({ initialText, style, ...field }: LongTextFieldProps) {
  const { colors } = useAppTheme();
  return (
    <TextInput
      {...field}
      multiline
      defaultValue={initialText}
      placeholderTextColor={colors.faint}
      selectionColor={colors.brandSoft}
      underlineColorAndroid="transparent"
      style={[styles.field, style]}
    />
  );
}

// A field of a given size is not measured anew with each key.
const styles = StyleSheet.create({
  field: { flex: 1, paddingHorizontal: spacing.xl, paddingVertical: spacing.md, textAlignVertical: 'top' },
});
