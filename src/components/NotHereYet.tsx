import { useNavigation } from '@react-navigation/native';
import { Pressable, Text, View } from 'react-native';
import { useAppTheme } from '@/components/ui/ThemeProvider';
import { createThemedStyles } from '@/components/ui/theme';

/** The honest place-holder of a screen that is not built yet: it names itself and lets the user go back. */
export function notHereYet(title: string) {
  return () => <NotHereYet title={title} />;
}

function NotHereYet({ title }: { title: string }) {
  useAppTheme();
  const navigation = useNavigation();
  return (
    <View style={styles.page}>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.text}>这一页还没有建好，珀珀正在搬砖。</Text>
      {navigation.canGoBack() ? (
        <Pressable accessibilityRole="button" onPress={navigation.goBack} style={styles.back}>
          <Text style={styles.backText}>返回</Text>
        </Pressable>
      ) : null}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: 24, backgroundColor: colors.bg },
  title: { fontSize: 22, fontWeight: '600', color: colors.ink },
  text: { fontSize: 15, color: colors.muted, textAlign: 'center' },
  back: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 24 },
  backText: { fontSize: 16, color: colors.brand },
}));
