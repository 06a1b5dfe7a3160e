/*
 * Shows the guide's pages as a normal screen, with the page text in a scrolling card and the
 * buttons in a bar fixed below it. The screen owns the page index and hands it to both parts, so
 * that a step taken in either one moves the other. Leaving by the header or finishing the last
 * page both go back, and a page's destination is translated into a route before it is opened.
 * Nothing here reads or writes whether the guide was seen.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  Card,
  createThemedStyles,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  spacing,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { openDestination } from '@/navigation/pendingNavigation';
import { GuideContent, GuideFooter } from './FeatureGuideContent';
import { FEATURE_GUIDE_ROUTES } from './featureGuide';
import { useGuideSteps } from './featureGuideSteps';

/**
 * Bottom padding of the scrolled page. The footer is positioned absolutely and takes no room in
 * the layout, so without this the end of the card would stay hidden behind it.
 */
const FOOTER_SPACE = 112;

/** The same tour to reread at any time, with its details. */
export function FeatureGuideScreen() {
  useAppTheme();
  const { goBack } = useNavigation();
  const { bottom } = useSafeAreaInsets();
  const { gutter } = useResponsiveLayout();
  const steps = useGuideSteps();
  // Counted from zero. With three steps, 0 and 1 give isLast false and 2 gives true; the >= also
  // holds for an index beyond the end, should the list become shorter.
  const [index, setIndex] = useState(0);
  return (
    <GlassHeaderScreen eyebrow="版本与功能" title="新功能介绍" onBack={goBack}>
      <ScrollView contentContainerStyle={[styles.page, { paddingHorizontal: gutter }]}>
        <View style={styles.column}>
          <Text accessibilityRole="header" style={styles.title}>
            欢迎认识现在的澄屿
          </Text>
          <Text style={styles.lead}>这里随时可以重看，是否体验或分享运行记录由你选择。</Text>
          <Card>
            <GuideContent
              detachFooter
              steps={steps}
              index={index}
              onIndexChange={setIndex}
              onFinish={goBack}
              onNavigate={(destination) => openDestination(FEATURE_GUIDE_ROUTES[destination])}
            />
          </Card>
        </View>
      </ScrollView>
      <View style={[styles.footer, { paddingHorizontal: gutter, paddingBottom: bottom + spacing.md }]}>
        <View style={styles.column}>
          <GuideFooter index={index} isLast={index >= steps.length - 1} onIndexChange={setIndex} onFinish={goBack} />
        </View>
      </View>
    </GlassHeaderScreen>
  );
}

const styles = createThemedStyles((colors) => ({
  page: { paddingTop: HEADER_CONTENT_INSET, paddingBottom: FOOTER_SPACE },
  column: { width: '100%', maxWidth: 560, alignSelf: 'center', gap: spacing.md },
  title: { color: colors.ink, fontSize: font.h1, lineHeight: 30, fontWeight: font.w_bold },
  lead: { color: colors.inkSoft, fontSize: font.body, lineHeight: 23 },
  footer: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingTop: spacing.md,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.line,
    backgroundColor: colors.bg,
  },
}));
