/*
 * Provides the surfaces that pages are built from: cards, section headings, a line that opens a
 * guide, and the page itself. Each takes its colours from the theme and most sizes from the
 * responsive layout. Paddings that a caller may override run through `merged`, where the later
 * record wins, so a given style beats the component's own value. `FeatureGuideCard` alone has
 * state, namely whether its sheet is open.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, ScrollView, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { dragToHideKeyboard } from './dragToHideKeyboard';
import { Icon } from './Icon';
import { useResponsiveLayout } from './responsive';
import { AppBottomSheet } from './sheets';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, iconSize, radius, shadow, spacing } from './theme';

/** In one record, since in a browser `paddingTop` of a style sheet loses against a `padding` given while drawing. */
const merged = (own: ViewStyle, given: StyleProp<ViewStyle>) => StyleSheet.flatten([own, given]);

type CardProps = {
  children?: ReactNode;
  /** "glass" follows the theme's card, "solid" is plain, "flat" is a quiet tint. */
  tone?: 'glass' | 'solid' | 'flat';
  /**
   * Before scaling: 10 becomes 11 on a tablet, rounded from 11.3. A padding in `style` is taken as
   * it is and replaces this one.
   */
  padding?: number;
  style?: StyleProp<ViewStyle>;
};

export function Card({ children, tone = 'glass', padding = spacing.lg, style }: CardProps) {
  const { glassSurface } = useAppTheme();
  const { uiScale } = useResponsiveLayout();
  // The other tones are looked up by name, so each of them needs an entry of the same name in
  // `styles`.
  const look = tone === 'glass' ? glassSurface : styles[tone];
  return <View style={[look, merged({ padding: Math.round(padding * uiScale) }, style)]}>{children}</View>;
}

type SectionHeaderProps = { title: string; subtitle?: string; right?: ReactNode };

export function SectionHeader({ title, subtitle, right }: SectionHeaderProps) {
  // Called for its effect alone: the style sheet changes in place, and this ties the heading to
  // the theme it is drawn with.
  useAppTheme();
  const { uiScale } = useResponsiveLayout();
  return (
    <View style={styles.section}>
      <View style={styles.fill}>
        <Text accessibilityRole="header" style={[styles.sectionTitle, { fontSize: font.h2 * uiScale }]}>
          {title}
        </Text>
        {subtitle ? (
          <Text style={[styles.sectionSubtitle, { fontSize: font.small * uiScale, marginTop: 2 * uiScale }]}>
            {subtitle}
          </Text>
        ) : null}
      </View>
      {right}
    </View>
  );
}

/**
 * Each point also serves as its React key, so no two points of one card may have the same text.
 */
type FeatureGuideCardProps = { title: string; description: string; points?: readonly string[] };

/** One quiet line that opens how a feature is meant to be used. */
export function FeatureGuideCard({ title, description, points = [] }: FeatureGuideCardProps) {
  const { colors } = useAppTheme();
  const [open, setOpen] = useState(false);
  // The sheet stands beside the line and not inside it, so a press within the sheet is not also a
  // press on the line that opens it.
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${title}，使用说明`}
        onPress={() => setOpen(true)}
        style={({ pressed }) => [styles.guide, pressed && styles.guidePressed]}
      >
        <Icon name="information-circle-outline" size={iconSize.md} color={colors.muted} />
        <Text style={styles.guideTitle}>{title}</Text>
        <Text style={styles.guideMore}>说明</Text>
      </Pressable>
      <AppBottomSheet visible={open} title={title} onClose={() => setOpen(false)}>
        <Text style={styles.guideText}>{description}</Text>
        {points.map((point) => (
          <Text key={point} style={styles.guidePoint}>{`• ${point}`}</Text>
        ))}
      </AppBottomSheet>
    </>
  );
}

/**
 * `style` belongs to the page itself, `contentStyle` to the content that scrolls within it and
 * therefore counts only while `scroll` is on.
 */
type ScreenProps = {
  children?: ReactNode;
  scroll?: boolean;
  style?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
};

/** The plain page: its content keeps to a readable width on every window. */
export function Screen({ children, scroll = true, style, contentStyle }: ScreenProps) {
  useAppTheme();
  const { gutter, contentMaxWidth } = useResponsiveLayout();
  // A page that does not scroll is a single view: it fills the window, has the gutter on all four
  // sides and applies no `contentMaxWidth`. Lists that scroll by themselves can be placed in it.
  if (!scroll) return <View style={[styles.page, merged({ padding: gutter }, style)]}>{children}</View>;
  // With `handled`, a tap on a button works at once while the keyboard is open instead of only
  // closing it. The content has more room at its end than at its sides; a `contentStyle` that
  // gives only `padding` replaces the gutter but leaves that `paddingBottom`.
  return (
    <ScrollView
      {...dragToHideKeyboard}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      style={[styles.page, style]}
      contentContainerStyle={[
        styles.content,
        merged({ maxWidth: contentMaxWidth, padding: gutter, paddingBottom: spacing.xxxl }, contentStyle),
      ]}
    >
      {children}
    </ScrollView>
  );
}

/**
 * `solid` and `flat` are reached through the `tone` of a card. `content` takes the full width and
 * is centred, which shows once `maxWidth` holds it narrower than the window.
 */
const styles = createThemedStyles((colors) => ({
  solid: {
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
    ...shadow.soft,
  },
  flat: { borderRadius: radius.lg, backgroundColor: colors.brandTint },
  section: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, marginTop: 4, marginBottom: 12 },
  fill: { flex: 1 },
  sectionTitle: { fontWeight: font.w_bold, color: colors.ink },
  sectionSubtitle: { color: colors.muted },
  guide: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: 48 },
  guidePressed: { opacity: 0.7 },
  guideTitle: { flex: 1, fontSize: font.small, color: colors.inkSoft },
  guideMore: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  guideText: { fontSize: font.body, lineHeight: 24, color: colors.inkSoft },
  guidePoint: { marginTop: spacing.sm, fontSize: font.small, lineHeight: 22, color: colors.inkSoft },
  page: { flex: 1, backgroundColor: colors.bg },
  content: { width: '100%', alignSelf: 'center' },
}));
