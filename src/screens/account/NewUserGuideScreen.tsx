import { useNavigation } from '@react-navigation/native';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useResponsiveLayout } from '@/components/ui/responsive';
import { useAppTheme } from '@/components/ui/ThemeProvider';
import { createThemedStyles, font, spacing } from '@/components/ui/theme';
import { pushDestination } from '@/navigation/pendingNavigation';
import type { Destination } from '@/navigation/quickLinks';
import { useBeginOnboardingExploration } from './OnboardingExploration';
import { StartOptions } from './onboarding/StartOptions';

/** The choices of the first start, at any later time. */
export function NewUserGuideScreen() {
  useAppTheme();
  const { goBack } = useNavigation();
  const { bottom } = useSafeAreaInsets();
  const { gutter } = useResponsiveLayout();
  const begin = useBeginOnboardingExploration();

  function choose(destination: Destination) {
    begin(destination);
    pushDestination(destination);
  }

  return (
    <View style={styles.page}>
      <View style={[styles.top, { paddingHorizontal: gutter }]}>
        <Text accessibilityRole="header" style={styles.title}>
          按用途开始
        </Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="关闭新手教程"
          onPress={goBack}
          style={({ pressed }) => [styles.close, pressed && styles.pressed]}
        >
          <Text style={styles.closeText}>关闭</Text>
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
          <Text style={styles.lead}>
            今天想做哪件事？开始后，底部“返回选择”会陪你探索。没做完也能返回选择，已有记录和学习进度都会保留。
          </Text>
          <StartOptions onDone={choose} />
          <Text style={styles.hint}>
            结束探索后，仍可从设置里的新手使用教程重新开始。功能中心可搜索全部功能并管理常用入口。智能服务仅在你主动使用时确认授权，不会因选择用途自动生成内容。
          </Text>
        </View>
      </ScrollView>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  page: { flex: 1, backgroundColor: colors.bg },
  top: { minHeight: 56, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { color: colors.ink, fontSize: font.h1, lineHeight: 30, fontWeight: font.w_bold },
  close: { minWidth: 44, minHeight: 44, alignItems: 'flex-end', justifyContent: 'center' },
  closeText: { color: colors.brand, fontSize: font.h3, fontWeight: font.w_medium },
  pressed: { opacity: 0.6 },
  column: { width: '100%', maxWidth: 560, alignSelf: 'center', gap: spacing.lg },
  lead: { color: colors.inkSoft, fontSize: font.body, lineHeight: 24 },
  hint: { color: colors.muted, fontSize: font.small, lineHeight: 20 },
}));
