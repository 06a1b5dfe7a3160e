import { Text, View } from 'react-native';
import { createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';

/** One heading of an explanation, with its text. */
export function SheetSection({ title, text, plain = false }: { title: string; text: string; plain?: boolean }) {
  useAppTheme();
  return (
    <View style={[styles.section, plain && styles.plain]}>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  section: { gap: 6, padding: spacing.lg, borderRadius: radius.lg, backgroundColor: colors.cardTint },
  plain: { borderWidth: 1, borderColor: colors.line, backgroundColor: colors.surface },
  title: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  text: { fontSize: font.small, lineHeight: 21, color: colors.inkSoft },
}));
