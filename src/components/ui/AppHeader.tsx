import type { ReactNode } from 'react';
import { type GestureResponderEvent, Pressable, StyleSheet, Text, View } from 'react-native';
import type { BlurTargetRef } from '@/native/blur';
import { DockGlassPanel } from './DockGlassPanel';
import { Icon } from './Icon';
import { useResponsiveLayout } from './responsive';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius, spacing } from './theme';

/** Where a page's scrolling content begins, so that its first line clears the floating header. */
export const HEADER_CONTENT_INSET = 88;

/** The titles are large already. Growing further with the phone's text size, the panel would cover the first line below. */
const MOST_TEXT_GROWTH = 1.2;

export type AppHeaderProps = {
  title: string;
  eyebrow?: string;
  onBack?(): void;
  right?: ReactNode;
  blurTarget?: BlurTargetRef | null;
  remountKey?: number;
};

const DOUBLE_TAP_MS = 300;
let leftAt = 0;

/** In a browser the next page is there at once, and the second of two quick taps would leave that too. */
function isSecondTap({ nativeEvent }: GestureResponderEvent) {
  const { detail: taps = 1 } = nativeEvent as { detail?: number };
  const before = leftAt;
  leftAt = Date.now();
  return taps > 1 && leftAt - before < DOUBLE_TAP_MS;
}

/** The floating row at the top of a page. The title keeps its place whether or not there are controls beside it. */
export function AppHeader({ title, eyebrow, onBack, right, blurTarget, remountKey }: AppHeaderProps) {
  const { colors } = useAppTheme();
  const { isTablet, uiScale } = useResponsiveLayout();
  return (
    <View style={styles.outer}>
      <DockGlassPanel blurTarget={blurTarget} remountKey={remountKey} liquidRefraction={false} style={styles.row}>
        {onBack ? (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="返回"
            hitSlop={10}
            onPress={(event) => {
              if (!isSecondTap(event)) onBack();
            }}
            style={({ pressed }) => [styles.control, pressed && styles.pressed]}
          >
            <View style={styles.controlTint} />
            <Icon name="chevron-back" size={Math.round(22 * uiScale)} color={colors.ink} />
          </Pressable>
        ) : (
          <View style={styles.control} />
        )}
        <View style={styles.texts}>
          {eyebrow ? (
            <Text numberOfLines={1} maxFontSizeMultiplier={MOST_TEXT_GROWTH} style={styles.eyebrow}>
              {eyebrow}
            </Text>
          ) : null}
          <Text
            numberOfLines={1}
            maxFontSizeMultiplier={MOST_TEXT_GROWTH}
            accessibilityRole="header"
            style={[styles.title, { fontSize: isTablet ? 21 : font.h2 }]}
          >
            {title}
          </Text>
        </View>
        <View style={styles.right}>{right}</View>
      </DockGlassPanel>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  outer: { paddingHorizontal: spacing.md, paddingTop: spacing.xs, paddingBottom: spacing.sm },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, paddingHorizontal: 16, paddingVertical: 12 },
  control: { width: 42, height: 42, alignItems: 'center', justifyContent: 'center', borderRadius: radius.pill },
  controlTint: {
    ...StyleSheet.absoluteFill,
    borderRadius: radius.pill,
    backgroundColor: colors.brandTint,
    opacity: 0.54,
  },
  pressed: { opacity: 0.72 },
  texts: { flex: 1, gap: 1 },
  eyebrow: { fontSize: font.tiny, fontWeight: font.w_semibold, color: colors.muted },
  title: { fontWeight: font.w_bold, color: colors.ink },
  right: { minWidth: 42, minHeight: 42, alignItems: 'flex-end', justifyContent: 'center' },
}));
