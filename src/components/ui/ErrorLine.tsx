import { Text } from 'react-native';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font } from './theme';

/** What went wrong, in its place on the page; nothing when all is well. */
export function ErrorLine({ text }: { text: string | null }) {
  useAppTheme();
  if (!text) return null;
  return (
    <Text accessibilityRole="alert" accessibilityLiveRegion="polite" style={styles.error}>
      {text}
    </Text>
  );
}

const styles = createThemedStyles((colors) => ({
  error: { color: colors.dangerText, fontSize: font.body, lineHeight: 21 },
}));
