import { useIsFocused } from '@react-navigation/native';
import { Text, View } from 'react-native';
import { createThemedStyles, font, spacing, useAppTheme } from '@/components/ui';
import { CharacterFace } from './CharacterFace';
import { PageBackButton } from './PageBackButton';
import { useServerAvailabilityExperience } from './serverAvailability';

/** The honest place-holder of a screen that is not built yet: it names itself and lets the user go back. */
export function notHereYet(title: string) {
  return () => <NotHereYet title={title} />;
}

function NotHereYet({ title }: { title: string }) {
  useAppTheme();
  const focused = useIsFocused();
  const { mipoSkinId } = useServerAvailabilityExperience();
  return (
    <View style={styles.page}>
      <View style={styles.above} />
      <CharacterFace skinId={mipoSkinId} animation="work" size={148} animated={focused} />
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.text}>这一页还没有建好，珀珀正在搬砖。</Text>
      <View style={styles.back}>
        <PageBackButton />
      </View>
      <View style={styles.below} />
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  page: {
    flex: 1,
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.xxl,
    backgroundColor: colors.bg,
  },
  // From tab to tab the pet keeps its place, though some pages end above the dock and others behind it.
  above: { flexGrow: 1, maxHeight: 200 },
  below: { flexGrow: 1 },
  title: { marginTop: spacing.md, fontSize: font.h1, fontWeight: font.w_bold, color: colors.ink },
  text: { fontSize: font.body, lineHeight: 22, textAlign: 'center', color: colors.muted },
  back: { marginTop: spacing.md },
}));
