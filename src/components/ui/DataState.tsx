import { ActivityIndicator, Text, View } from 'react-native';
import { ErrorView } from './ErrorView';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, spacing } from './theme';

/** What a page knows of the data that it shows, as `useServerData` tells it. */
export type PageData = { data: unknown; error: string | null; reload(): unknown };

type DataStateProps = {
  page: PageData;
  /** "正在读取…" */
  loading?: string;
  /** The title above the sentence that says what went wrong. */
  failed?: string;
};

/** Stands where the data will be: it is on its way, or it did not come and can be asked for again. */
export function DataState({ page: { error, reload }, loading = '正在读取…', failed }: DataStateProps) {
  const { colors } = useAppTheme();
  if (error) return <ErrorView title={failed} hint={error} onRetry={() => void reload()} />;
  return (
    <View aria-live="polite" style={styles.loading}>
      <ActivityIndicator color={colors.brandSoft} />
      <Text style={styles.text}>{loading}</Text>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  loading: { alignItems: 'center', gap: spacing.md, paddingVertical: spacing.xxxl },
  text: { fontSize: font.small, textAlign: 'center', color: colors.muted },
}));
