/*
 * Greets a new account and lets it pick a starting point, from the options or with the button in
 * the footer. Either way leads into finish, which notes the feature guide as seen, completes the
 * onboarding and only then hands the destination to onDone. Since the noting takes time, finish
 * guards against a second tap and against an account that changed in the meantime.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { CharacterFace } from '@/components/CharacterFace';
import { Button, createThemedStyles, font, spacing, useAppTheme, useResponsiveLayout } from '@/components/ui';
import { useGeneration } from '@/core/generation';
import type { Destination } from '@/navigation/quickLinks';
import { markCurrentFeatureGuideSeen } from '@/onboarding/featureGuideSeen';
import { useAuth } from '@/session/authContext';
import { StartOptions } from './onboarding/StartOptions';

/**
 * Room below the scrolled content. The footer lies over it, so without this the last lines would
 * stay hidden behind the button.
 */
const FOOTER_SPACE = 112;

/** Asks a new account once what it wants to begin with. */
export function OnboardingScreen({ onDone }: { onDone(destination: Destination): void }) {
  useAppTheme();
  const { gutter } = useResponsiveLayout();
  const { token, accountId: userId, user, completeOnboarding } = useAuth();
  // Bound to token and account: a check taken from it turns false once either changes.
  const session = useGeneration(token, userId);
  // Locks at once, whereas finishing changes only with the next render and serves to disable the
  // controls.
  const running = useRef(false);
  const [finishing, setFinishing] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the choice was made by the account before
  useEffect(() => {
    // Unlocks for the next account. The abandoned run returns early and never resets these itself.
    running.current = false;
    setFinishing(false);
  }, [token, userId]);

  // The first destination wins; later calls return without effect. After a success the lock stays
  // on, since the screen has done its work.
  async function finish(destination: Destination) {
    if (running.current) return;
    running.current = true;
    setFinishing(true);
    // Taken before the wait, so that it stands for the account that made the choice.
    const isCurrent = session.next();
    // To a new account nothing is new. Whether the device remembers that changes nothing here.
    if (userId) await markCurrentFeatureGuideSeen(userId).catch(() => undefined);
    // If 'lin' chose and 'zhou' is signed in by now, neither the onboarding of 'zhou' is completed
    // nor the choice of 'lin' opened.
    if (!isCurrent()) return;
    completeOnboarding();
    onDone(destination);
  }

  // While finishing, the options are disabled and the footer button shows that it is loading. The
  // greeting falls back to 同学 when there is no user or the name holds only blanks.
  return (
    <View style={styles.page}>
      <View style={[styles.top, { paddingHorizontal: gutter }]}>
        <Text style={styles.greeting}>{`你好，${user?.displayName.trim() || '同学'}`}</Text>
      </View>
      <ScrollView contentContainerStyle={[styles.content, { paddingHorizontal: gutter }]}>
        <View style={styles.column}>
          <View style={styles.welcome}>
            <CharacterFace animation="happy" size={96} />
            <Text accessibilityRole="header" style={styles.title}>
              你想先用澄屿做什么？
            </Text>
            <Text style={styles.lead}>账号准备好了。选一个起点，直接开始；不确定也可以先看看。</Text>
          </View>
          <StartOptions onDone={finish} disabled={finishing} />
          <Text style={styles.hint}>用途随时可换。中途或完成后，点底部“返回选择”；也可以结束探索，正常使用。</Text>
        </View>
      </ScrollView>
      <View style={[styles.footer, { paddingHorizontal: gutter }]}>
        <View style={styles.column}>
          <Button
            label="先看看搭子主页"
            size="lg"
            full
            loading={finishing}
            onPress={() => void finish({ tab: '宠物' })}
          />
        </View>
      </View>
    </View>
  );
}

/**
 * The footer is placed absolutely over the page and needs its own background, or the text
 * scrolling beneath would show through.
 */
const styles = createThemedStyles((colors) => ({
  page: { flex: 1 },
  top: { minHeight: 48, justifyContent: 'center', paddingTop: spacing.sm },
  greeting: { color: colors.ink, fontSize: font.h2, lineHeight: 25, fontWeight: font.w_bold },
  // The pet hops a little.
  content: { paddingTop: spacing.md, paddingBottom: FOOTER_SPACE },
  column: { width: '100%', maxWidth: 560, alignSelf: 'center', gap: spacing.lg },
  welcome: { alignItems: 'center', gap: spacing.sm },
  title: { color: colors.ink, fontSize: font.h1, lineHeight: 30, fontWeight: font.w_bold, textAlign: 'center' },
  lead: { color: colors.inkSoft, fontSize: font.body, lineHeight: 23, textAlign: 'center' },
  hint: { color: colors.muted, fontSize: font.small, lineHeight: 20, textAlign: 'center' },
  footer: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingVertical: spacing.md,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.line,
    backgroundColor: colors.bg,
  },
}));
