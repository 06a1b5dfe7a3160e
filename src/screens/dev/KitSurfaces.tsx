/*
 * Shows the parts that frame a page: headers, cards in three tones, a folding settings block, a
 * guide card, and the empty and failed states. It keeps no state of its own and its buttons do
 * nothing, so every sample looks the same on each visit apart from the theme.
 */
import { Text, View } from 'react-native';
import {
  AppHeader,
  Button,
  Card,
  createThemedStyles,
  DisclosureNote,
  EmptyState,
  ErrorView,
  FeatureGuideCard,
  font,
  SectionHeader,
  SettingsDisclosure,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { KitSection } from './KitSection';

const nothing = () => {};
/**
 * Maps each tone to the title shown on its card, while the tone's own name goes below as the
 * subtitle. The tones drawn are listed separately in the markup, so a new one has to be added in
 * both places.
 */
const TONES = { glass: '卡片', solid: '安静的卡片', flat: '一块淡色' } as const;

/**
 * The two headers cover the extremes, a title alone and a long title between a back button and an
 * action. The empty and error cards set padding to 0, which leaves the inner spacing to the view
 * they hold.
 */
export function KitSurfaces() {
  useAppTheme();
  return (
    <KitSection title="页面的骨架" note="标题、卡片、说明，以及还没有内容和没加载出来的时候。">
      <View style={styles.headers}>
        <AppHeader title="只有标题" />
        <AppHeader
          title="标题很长的时候在这里收尾，不会挤走旁边的按钮"
          eyebrow="第三章 · 循环系统"
          onBack={nothing}
          right={<Button label="保存" size="sm" onPress={nothing} />}
        />
      </View>
      {(['glass', 'solid', 'flat'] as const).map((tone) => (
        <Card key={tone} tone={tone}>
          <SectionHeader title={TONES[tone]} subtitle={tone} right={<Text style={styles.more}>更多</Text>} />
          <Text style={styles.text}>今天复习了 12 张卡片，比昨天多 3 张。明早 7:30 再见。</Text>
          <DisclosureNote separated>内容由 AI 整理，重要的地方请再核实一次。</DisclosureNote>
        </Card>
      ))}
      <SettingsDisclosure title="提醒与通知" summary="每天 22:00，只在有计划的日子">
        <Text style={styles.text}>这里放这一组设置。</Text>
      </SettingsDisclosure>
      <FeatureGuideCard
        title="间隔复习"
        description="快要忘记的时候再看一眼，记得最牢。"
        points={['每天打开一次就好', '不确定就选“模糊”', '漏掉的日子不用补']}
      />
      <Card tone="solid" padding={0}>
        <EmptyState
          title="还没有收藏"
          hint="在聊天里长按一条回复，就能收进这里。"
          action={<Button label="去聊聊" size="sm" onPress={nothing} />}
        />
      </Card>
      <Card tone="solid" padding={0}>
        <ErrorView onRetry={nothing} />
      </Card>
    </KitSection>
  );
}

/**
 * The negative margin lets the headers reach spacing.md beyond the section's content on both
 * sides.
 */
const styles = createThemedStyles((colors) => ({
  headers: { marginHorizontal: -spacing.md },
  text: { marginBottom: spacing.md, color: colors.inkSoft, fontSize: font.body, lineHeight: 22 },
  more: { color: colors.brandDark, fontSize: font.small, fontWeight: font.w_semibold },
}));
