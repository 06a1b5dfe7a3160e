/*
 * Draws a fixed keyboard of capital letters and passes taps up to its parent. No typed text is
 * held here: a letter key calls onLetter with its letter, the backspace key calls onBackspace, and
 * the owner decides what that does to the word. While disabled is set, the keys take no presses
 * and the whole keyboard fades.
 */
import { Pressable, Text, View } from 'react-native';
import { createThemedStyles, Icon, radius, spacing, useAppTheme } from '@/components/ui';

type MipoAlphabetKeyboardProps = { disabled: boolean; onLetter(letter: string): void; onBackspace(): void };

/**
 * A letter serves as React key, as label and as the argument of onLetter, so none may repeat
 * within a row. The last row also gets the backspace key and extra side padding.
 */
const ROWS = ['QWERTYUIOP', 'ASDFGHJKL', 'ZXCVBNM'];

/** Letters of the app's own: the phone's keyboard would suggest the word. */
export function MipoAlphabetKeyboard({ disabled, onLetter, onBackspace }: MipoAlphabetKeyboardProps) {
  const { colors } = useAppTheme();
  return (
    <View accessibilityLabel="珀珀字母键盘" style={[styles.keyboard, disabled && styles.disabled]}>
      {ROWS.map((row, index) => (
        <View key={row} style={[styles.row, index === ROWS.length - 1 && styles.lastRow]}>
          {[...row].map((letter) => (
            <Pressable
              key={letter}
              accessibilityRole="button"
              accessibilityLabel={`字母 ${letter}`}
              disabled={disabled}
              onPress={() => onLetter(letter)}
              style={({ pressed }) => [styles.key, pressed && styles.pressed]}
            >
              <Text allowFontScaling={false} style={styles.letter}>
                {letter}
              </Text>
            </Pressable>
          ))}
          {index === ROWS.length - 1 ? (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel="删除上一个字母"
              disabled={disabled}
              onPress={onBackspace}
              style={({ pressed }) => [styles.key, styles.backspace, pressed && styles.pressed]}
            >
              <Icon name="backspace-outline" size={20} color={colors.ink} />
            </Pressable>
          ) : null}
        </View>
      ))}
      <Text style={styles.note}>使用珀珀内建键盘，不调用系统联想</Text>
    </View>
  );
}

/**
 * Ten keys of at least 29 with nine gaps of 4 need 326 points of width; a narrower parent makes
 * the top row overflow. The backspace style follows key in the style list, so its maxWidth of 52
 * wins over 38.
 */
const styles = createThemedStyles((colors) => ({
  keyboard: { alignSelf: 'stretch', gap: 6 },
  disabled: { opacity: 0.45 },
  row: { flexDirection: 'row', justifyContent: 'center', gap: 4 },
  lastRow: { paddingHorizontal: spacing.md },
  key: {
    flexGrow: 1,
    flexShrink: 1,
    minWidth: 29,
    maxWidth: 38,
    height: 43,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.sm,
    backgroundColor: colors.surface,
  },
  backspace: { maxWidth: 52, marginLeft: spacing.sm },
  pressed: { backgroundColor: colors.brandTint, borderColor: colors.brand },
  letter: { fontSize: 17, fontWeight: '600', color: colors.ink },
  note: { fontSize: 11, textAlign: 'center', color: colors.muted },
}));
