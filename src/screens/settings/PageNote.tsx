/*
 * Draws a tinted box with an information icon beside a passage of text; the text takes the width
 * that is left, so a long note wraps next to the icon.
 */
import { Text, View } from 'react-native';
import { createThemedStyles, font, Icon, iconSize, radius, spacing, useAppTheme } from '@/components/ui';

/** Something to keep in mind about the whole page. */
export function PageNote({ text }: { text: string }) {
  const { colors } = useAppTheme();
  return (
    <View style={styles.note}>
      <Icon name="information-circle-outline" size={iconSize.md} color={colors.info} style={styles.icon} />
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  note: {
    flexDirection: 'row',
    gap: spacing.sm,
    padding: spacing.lg,
    borderRadius: radius.lg,
    backgroundColor: colors.infoTint,
  },
  icon: { marginTop: 2 },
  text: { flex: 1, fontSize: font.small, lineHeight: 21, color: colors.inkSoft },
}));
