import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { createThemedStyles, font, spacing, useAppTheme, useResponsiveLayout } from '@/components/ui';
import type { Destination } from '@/navigation/quickLinks';
import { StartOptions } from './StartOptions';

type StartPageProps = {
  title: string;
  /** The way back without a choice. */
  leave: { label: string; accessibilityLabel?: string; onPress(): void };
  lead: string;
  hint: string;
  onChoose(destination: Destination): void;
};

/** The choices of the first start as a page of their own, to come back to. */
export function StartPage({ title, leave, lead, hint, onChoose }: StartPageProps) {
  useAppTheme();
  const { bottom } = useSafeAreaInsets();
  const { gutter } = useResponsiveLayout();
  return (
    <View style={styles.page}>
      <View style={[styles.top, { paddingHorizontal: gutter }]}>
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={leave.accessibilityLabel}
          onPress={leave.onPress}
          style={({ pressed }) => [styles.leave, pressed && styles.pressed]}
        >
          <Text style={styles.leaveText}>{leave.label}</Text>
        </Pressable>
      </View>
      <ScrollView
        contentContainerStyle={{
          paddingTop: spacing.sm,
          paddingHorizontal: gutter,
          paddingBottom: bottom + spacing.xxl,
        }}
      >
        <View style={styles.column}>
          <Text style={styles.lead}>{lead}</Text>
          <StartOptions onDone={onChoose} />
          <Text style={styles.hint}>{hint}</Text>
        </View>
      </ScrollView>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  page: { flex: 1, backgroundColor: colors.bg },
  top: { minHeight: 56, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { color: colors.ink, fontSize: font.h1, lineHeight: 30, fontWeight: font.w_bold },
  leave: { minWidth: 44, minHeight: 44, alignItems: 'flex-end', justifyContent: 'center' },
  leaveText: { color: colors.brand, fontSize: font.body, fontWeight: font.w_semibold },
  pressed: { opacity: 0.6 },
  column: { width: '100%', maxWidth: 560, alignSelf: 'center', gap: spacing.lg },
  lead: { color: colors.inkSoft, fontSize: font.body, lineHeight: 23 },
  hint: { color: colors.muted, fontSize: font.small, lineHeight: 20 },
}));
