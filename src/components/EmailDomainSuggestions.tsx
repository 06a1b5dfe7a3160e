/*
 * Offers one-tap chips that finish the e-mail address being typed. The parent owns the text: it
 * passes the value in, suggestEmailDomains turns it into completions on each render, and a tap
 * hands the chosen address back through onSelect. Nothing is stored here, so the chips change only
 * when the parent renders again.
 */
import { Pressable, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { accentWash, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import { suggestEmailDomains } from '@/utils/emailAdvice';

export type EmailDomainSuggestionsProps = {
  /** The text in the e-mail field. */
  value: string;
  /**
   * Gets the whole completed address, not just the domain that the chip shows, so the parent can
   * put it in the field as it is.
   */
  onSelect(email: string): void;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** Common mail domains that complete the address being typed, one tap each. */
export function EmailDomainSuggestions({ value, onSelect, disabled = false, style }: EmailDomainSuggestionsProps) {
  useAppTheme();
  const completions = suggestEmailDomains(value);
  // With nothing to suggest there is no row at all, not even an empty one that carries the
  // caller's style. The domain is the key of a chip, so a domain may come up only once in the
  // list.
  if (completions.length === 0) return null;
  return (
    <View style={[styles.row, style]}>
      {completions.map(({ domain, email }) => (
        <Pressable
          key={domain}
          accessibilityRole="button"
          accessibilityLabel={`使用 ${email}`}
          accessibilityState={{ disabled }}
          disabled={disabled}
          focusable={!disabled}
          hitSlop={4}
          onPress={() => onSelect(email)}
          style={({ pressed }) => [styles.chip, pressed && styles.pressed, disabled && styles.disabled]}
        >
          <Text numberOfLines={1} style={styles.text}>{`@${domain}`}</Text>
        </Pressable>
      ))}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  chip: {
    minHeight: 36,
    justifyContent: 'center',
    paddingHorizontal: spacing.md,
    borderRadius: radius.pill,
    backgroundColor: accentWash(colors),
  },
  text: { color: colors.brandDark, fontSize: font.small, fontWeight: font.w_medium },
  pressed: { opacity: 0.7 },
  disabled: { opacity: 0.5 },
}));
