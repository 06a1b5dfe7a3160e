/*
 * Draws one page of a guide: progress bars, an icon, the words, some bullets and one action. The
 * host holds the page number and is asked through callbacks to change it, to finish or to go
 * somewhere. Normally the page sits in a scroller with the footer under it; a host that does both
 * itself gets the bare content and can place the exported footer. The scroller collects its
 * measurements and shows a hint while the page goes on below its edge.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import {
  accentWash,
  Button,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { guideScrollState } from '@/utils/guideScrollState';
import { DiagnosticFeedbackButton } from './DiagnosticFeedbackButton';
import type { FeatureGuideDestination } from './featureGuide';
import type { FeatureGuideStep } from './featureGuideSteps';

export type GuideContentProps = {
  /**
   * Must not be empty. The titles serve as React keys for the bars, so no two may be alike; the
   * same goes for the bullets within a step.
   */
  steps: readonly FeatureGuideStep[];
  index: number;
  /**
   * Only asks for a page; nothing changes until the host passes the new index.
   */
  onIndexChange(index: number): void;
  onFinish(): void;
  /**
   * Not called for the feedback step, which shows its own button instead of a way to another
   * place.
   */
  onNavigate(destination: FeatureGuideDestination): void;
  /** The host scrolls the content and places a footer itself. */
  detachFooter?: boolean;
  /**
   * Makes the tile, icon and title smaller and leaves the bullets out.
   */
  compact?: boolean;
};

/** One page of the guide. */
export function GuideContent({
  steps,
  index: wanted,
  onIndexChange,
  onFinish,
  onNavigate,
  detachFooter = false,
  compact = false,
}: GuideContentProps) {
  const { colors } = useAppTheme();
  // Keeps a number out of range on a real page: with five steps, 9 becomes 4 and -1 becomes 0. The
  // bars, the footer and the scroller all use this value and not the one passed in.
  const index = Math.min(Math.max(0, wanted), steps.length - 1);
  const step = steps[index];
  // Built once for both layouts, so a page looks the same with and without the scroller.
  const content = (
    <View style={styles.content}>
      <View accessibilityLabel={`第 ${index + 1} 页，共 ${steps.length} 页`} style={styles.progress}>
        {steps.map(({ title }, at) => (
          <View
            key={title}
            style={[
              styles.bar,
              at < index && { backgroundColor: colors.brandSoft },
              at === index && { backgroundColor: colors.brand },
            ]}
          />
        ))}
      </View>
      <View style={[styles.tile, compact && styles.tileCompact, { backgroundColor: step.tint }]}>
        <Icon name={step.icon} size={compact ? 30 : 38} color={step.color} />
      </View>
      <View style={styles.words}>
        <Text style={[styles.eyebrow, { color: step.color }]}>{step.eyebrow}</Text>
        <Text accessibilityRole="header" style={[styles.title, compact && styles.titleCompact]}>
          {step.title}
        </Text>
        <Text style={styles.body}>{step.body}</Text>
      </View>
      {compact ? null : (
        <View style={styles.bullets}>
          {step.bullets.map((bullet) => (
            <View key={bullet} style={styles.bullet}>
              <View style={[styles.check, { backgroundColor: step.tint }]}>
                <Icon name="checkmark" size={iconSize.xs} color={step.color} />
              </View>
              <Text style={styles.bulletText}>{bullet}</Text>
            </View>
          ))}
        </View>
      )}
      {step.destination === 'feedback' ? (
        <DiagnosticFeedbackButton />
      ) : (
        <StepAction step={step} onPress={() => onNavigate(step.destination)} />
      )}
    </View>
  );
  // Here neither the scroller nor the footer is drawn, so onIndexChange and onFinish go unused.
  // The host has to wire them to its own footer.
  if (detachFooter) return content;
  return (
    <>
      <GuideScrollableBody stepIndex={index}>{content}</GuideScrollableBody>
      <GuideFooter
        index={index}
        isLast={index === steps.length - 1}
        onIndexChange={onIndexChange}
        onFinish={onFinish}
      />
    </>
  );
}

/**
 * Filled with the colour of its step, so the button changes with the page as the icon does.
 */
function StepAction({ step, onPress }: { step: FeatureGuideStep; onPress(): void }) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.action, { backgroundColor: step.color }, pressed && styles.pressed]}
    >
      <Text style={styles.actionText}>{step.action}</Text>
      <Icon name="arrow-forward" size={iconSize.md} color={colors.onBrand} />
    </Pressable>
  );
}

/** Scrolls a page and says so when it goes on below. */
function GuideScrollableBody({ stepIndex, children }: { stepIndex: number; children: ReactNode }) {
  useAppTheme();
  const scroller = useRef<ScrollView>(null);
  // The three numbers arrive through separate events, so they are gathered here. A ref, because a
  // new offset alone needs no render; only the answer to whether more follows is state.
  const measured = useRef({ viewportHeight: 0, contentHeight: 0, offsetY: 0 });
  const [goesOn, setGoesOn] = useState(false);

  // Takes the part that just changed, joins it to the others and decides again. Until both heights
  // have been reported, the missing one counts as 0.
  function measure(part: Partial<typeof measured.current>) {
    Object.assign(measured.current, part);
    setGoesOn(guideScrollState(measured.current).showMoreAffordance);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: every page starts at its top
  useEffect(() => {
    // The same ScrollView stays mounted from page to page and would keep the old offset. The jump
    // is not animated, so the new page does not slide past.
    scroller.current?.scrollTo({ y: 0, animated: false });
    // Sets the offset at once instead of waiting for a scroll event. The height of the new content
    // arrives separately, through onContentSizeChange.
    measure({ offsetY: 0 });
  }, [stepIndex]);

  // The hint lies beside the ScrollView and not in it, so it stays at the lower edge while the
  // text moves.
  return (
    <View style={styles.scrollable}>
      <ScrollView
        ref={scroller}
        showsVerticalScrollIndicator
        nestedScrollEnabled
        scrollEventThrottle={16}
        onLayout={({ nativeEvent }) => measure({ viewportHeight: nativeEvent.layout.height })}
        onContentSizeChange={(_, contentHeight) => measure({ contentHeight })}
        onScroll={({ nativeEvent }) => measure({ offsetY: nativeEvent.contentOffset.y })}
        style={styles.scroller}
      >
        {children}
      </ScrollView>
      {goesOn ? <MoreBelow /> : null}
    </View>
  );
}

/** Bands of the ground, from thin to thick, let the text fade out. */
const FADE = [0.25, 0.5, 0.78, 0.95];
/**
 * Four bands of 11 make 44, the height of the box that holds them in the styles. Change one and
 * the others have to follow.
 */
const BAND_HEIGHT = 11;

/**
 * The bands are stacked without gaps: the thinnest sits at 3 * 11 = 33 from the bottom, the
 * thickest at 0. The opacities are also the keys, so they must differ. Touches pass through to the
 * text below, which can still be scrolled there.
 */
function MoreBelow() {
  const { colors } = useAppTheme();
  return (
    <View pointerEvents="none" style={styles.more}>
      {FADE.map((opacity, index) => (
        <View key={opacity} style={[styles.band, { bottom: (FADE.length - 1 - index) * BAND_HEIGHT, opacity }]} />
      ))}
      <View style={styles.morePill}>
        <Text style={styles.moreText}>下面还有</Text>
        <Icon name="chevron-down" size={iconSize.xs} color={colors.muted} />
      </View>
    </View>
  );
}

/**
 * Steps back and forth by one and holds no state. On the first page going back is disabled; on the
 * last the second button finishes instead of going on, so neither asks for a page outside the
 * guide.
 */
export function GuideFooter({
  index,
  isLast,
  onIndexChange,
  onFinish,
}: {
  /**
   * Counted from 0 and expected within range, as it is not clamped here.
   */
  index: number;
  /**
   * Has to agree with the index, because the footer does not know how many steps there are.
   */
  isLast: boolean;
  onIndexChange(index: number): void;
  onFinish(): void;
}) {
  useAppTheme();
  return (
    <View style={styles.footer}>
      <Button
        label="上一步"
        variant="ghost"
        disabled={index === 0}
        onPress={() => onIndexChange(index - 1)}
        style={styles.footerButton}
      />
      <Button
        label={isLast ? '完成导览' : '下一步'}
        onPress={isLast ? onFinish : () => onIndexChange(index + 1)}
        style={styles.footerButton}
      />
    </View>
  );
}

/**
 * The scroller may shrink but not grow: a short page takes only the height it needs, with the
 * footer right below, while a long one gives way to the footer and scrolls. The bands have the
 * colour of the surface, so the text seems to fade into the ground; on another ground they would
 * show as stripes.
 */
const styles = createThemedStyles((colors) => ({
  content: { gap: spacing.lg },
  progress: { flexDirection: 'row', gap: spacing.xs },
  bar: { flex: 1, height: 4, borderRadius: radius.pill, backgroundColor: colors.line },
  tile: { width: 70, height: 70, alignItems: 'center', justifyContent: 'center', borderRadius: radius.xl },
  tileCompact: { width: 56, height: 56, borderRadius: radius.lg },
  words: { gap: spacing.xs },
  eyebrow: { fontSize: font.small, lineHeight: 18, fontWeight: font.w_semibold },
  title: { color: colors.ink, fontSize: font.h2, lineHeight: 27, fontWeight: font.w_bold },
  titleCompact: { fontSize: 17, lineHeight: 25 },
  body: { color: colors.inkSoft, fontSize: font.body, lineHeight: 23 },
  bullets: { gap: spacing.md, padding: spacing.lg, borderRadius: radius.lg, backgroundColor: colors.cardTint },
  bullet: { flexDirection: 'row', gap: spacing.sm },
  check: { width: 22, height: 22, alignItems: 'center', justifyContent: 'center', borderRadius: radius.pill },
  bulletText: { flex: 1, color: colors.inkSoft, fontSize: font.body, lineHeight: 22 },
  action: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.lg,
    borderRadius: radius.md,
  },
  actionText: { color: colors.onBrand, fontSize: font.body, fontWeight: font.w_semibold },
  pressed: { opacity: 0.88 },
  scrollable: { flexShrink: 1 },
  scroller: { flexGrow: 0, flexShrink: 1 },
  more: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 44, alignItems: 'center' },
  band: { position: 'absolute', left: 0, right: 0, height: BAND_HEIGHT, backgroundColor: colors.surface },
  morePill: {
    position: 'absolute',
    bottom: spacing.xs,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: spacing.sm,
    paddingVertical: 3,
    borderRadius: radius.pill,
    backgroundColor: accentWash(colors),
  },
  moreText: { color: colors.muted, fontSize: font.tiny, lineHeight: 16 },
  footer: { flexDirection: 'row', gap: spacing.md },
  footerButton: { flex: 1 },
}));
