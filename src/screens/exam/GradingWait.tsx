/*
 * Fills the screen with a spinner and a message while a paper is graded. The optional callback is
 * the single switch: once it is passed, the note changes and a button to leave appears. There is
 * no timer here, so the parent decides when that happens.
 */
import { ActivityIndicator, Text, View } from 'react-native';
import { Button, createThemedStyles, font, spacing, useAppTheme } from '@/components/ui';

/** A paper has been handed in. `onLeave` is there once nobody should have to wait any longer. */
export function GradingWait({ onLeave }: { onLeave?(): void }) {
  const { colors } = useAppTheme();
  // The text sits in a polite live region, so a screen reader announces the changed note without
  // interrupting.
  return (
    <View style={styles.page}>
      <ActivityIndicator size="large" color={colors.brand} />
      <View accessibilityLiveRegion="polite" style={styles.texts}>
        <Text style={styles.title}>试卷已提交，正在进行智能阅卷，请稍候…</Text>
        <Text style={styles.note}>
          {onLeave
            ? '这次比平时久一些。你可以先离开，成绩出来后会在「计划」里告诉你。'
            : '珀珀正在核对每一道题，马上就好～'}
        </Text>
      </View>
      {onLeave ? <Button variant="secondary" label="先离开" onPress={onLeave} style={styles.leave} /> : null}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.xl,
    padding: spacing.xxl,
    backgroundColor: colors.bg,
  },
  texts: { gap: spacing.sm },
  title: { fontSize: font.h3, lineHeight: 25, fontWeight: font.w_semibold, textAlign: 'center', color: colors.ink },
  note: { fontSize: font.body, lineHeight: 23, textAlign: 'center', color: colors.muted },
  leave: { alignSelf: 'center' },
}));
