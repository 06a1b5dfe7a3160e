import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useEffect, useLayoutEffect, useReducer, useRef, useState } from 'react';
import {
  type LayoutChangeEvent,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { BlurTarget, type BlurTargetRef, BlurView } from '@/native/blur';
import { Icon } from './Icon';
import { useResponsiveLayout } from './responsive';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius, spacing } from './theme';

/** The one glass that floats over pages. A real lens is left to phones that have one. */
export const PRODUCT_DOCK_GLASS_PRESET = { intensity: 58, layerOpacity: 0.92, liquidStrength: 0.75 } as const;

/** Where a page's scrolling content begins, so that its first line clears the floating header. */
export const HEADER_CONTENT_INSET = 88;

const MOST_FRAMES = 20;

/** The titles are large already. Growing further with the phone's text size, the panel would cover the first line below. */
const MOST_TEXT_GROWTH = 1.2;

/** Whether a blur may be bound to the target: one that is bound too early stays empty. */
function useBlurTargetReady(target: BlurTargetRef | null | undefined): boolean {
  const attached = !target || target.current !== null;
  const [readyFor, setReadyFor] = useState(attached ? target : undefined);
  useLayoutEffect(() => {
    if (!target || target.current) {
      setReadyFor(target);
      return;
    }
    let frames = 0;
    let frame = requestAnimationFrame(function look() {
      frames += 1;
      if (target.current || frames > MOST_FRAMES) setReadyFor(target);
      else frame = requestAnimationFrame(look);
    });
    return () => cancelAnimationFrame(frame);
  }, [target]);
  return attached || readyFor === target;
}

type DockGlassPanelProps = {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  radius?: number;
  /** The page that shows through; without one the panel is a plain tint. */
  blurTarget?: BlurTargetRef | null;
  liquidRefraction?: boolean;
  /** Where across the panel the glass bends the light, from 0 to 1. */
  liquidFocus?: number;
  /** Each new value throws the blur away and builds a fresh one. */
  remountKey?: number;
};

export function DockGlassPanel({
  children,
  style,
  radius: corner = 28,
  blurTarget,
  remountKey = 0,
}: DockGlassPanelProps) {
  const { colors } = useAppTheme();
  const ready = useBlurTargetReady(blurTarget);
  const layer = [StyleSheet.absoluteFill, { borderRadius: corner, overflow: 'hidden' as const }];
  const { intensity, layerOpacity } = PRODUCT_DOCK_GLASS_PRESET;
  return (
    <View style={[styles.panel, { borderRadius: corner }, style]}>
      {blurTarget?.current && ready ? (
        <View pointerEvents="none" style={layer}>
          <BlurView key={remountKey} blurTarget={blurTarget} intensity={intensity} style={StyleSheet.absoluteFill} />
          <View style={[StyleSheet.absoluteFill, { backgroundColor: colors.glass, opacity: layerOpacity }]} />
        </View>
      ) : (
        <View pointerEvents="none" style={[...layer, { backgroundColor: colors.glass }]} />
      )}
      {children}
    </View>
  );
}

type AppHeaderProps = {
  title: string;
  eyebrow?: string;
  onBack?(): void;
  right?: ReactNode;
  blurTarget?: BlurTargetRef | null;
  remountKey?: number;
};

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
            onPress={onBack}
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

type GlassHeaderScreenProps = Pick<AppHeaderProps, 'title' | 'eyebrow' | 'onBack' | 'right'> & {
  children?: ReactNode;
  /** The content scrolls under the header and begins at `HEADER_CONTENT_INSET`; off, it begins below the header. */
  contentUnderHeader?: boolean;
  onHeaderClearanceChange?(clearance: number): void;
};

export function GlassHeaderScreen({
  children,
  contentUnderHeader = true,
  onHeaderClearanceChange,
  ...header
}: GlassHeaderScreenProps) {
  useAppTheme();
  const target: BlurTargetRef = useRef(null);
  const [clearance, setClearance] = useState(HEADER_CONTENT_INSET);
  const remountKey = useReturns();
  const measured = !contentUnderHeader || onHeaderClearanceChange !== undefined;

  function measure({ nativeEvent }: LayoutChangeEvent) {
    const next = nativeEvent.layout.height + spacing.md;
    setClearance(next);
    onHeaderClearanceChange?.(next);
  }

  return (
    <View style={styles.page}>
      <BlurTarget ref={target} style={styles.page}>
        {contentUnderHeader ? children : <View style={[styles.below, { marginTop: clearance }]}>{children}</View>}
      </BlurTarget>
      <View pointerEvents="box-none" onLayout={measured ? measure : undefined} style={styles.layer}>
        <AppHeader {...header} blurTarget={target} remountKey={remountKey} />
      </View>
    </View>
  );
}

/** Counts how often the user has come back to this page: its blur then shows a stale picture. */
function useReturns(): number {
  const focused = useIsFocused();
  const left = useRef(false);
  const [returns, comeBack] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (!focused) left.current = true;
    else if (left.current) {
      left.current = false;
      comeBack();
    }
  }, [focused]);
  return returns;
}

const styles = createThemedStyles((colors) => ({
  panel: { overflow: 'hidden', borderWidth: 1, borderColor: colors.glassLine },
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
  page: { flex: 1, backgroundColor: colors.bg },
  below: { flex: 1, overflow: 'hidden' },
  layer: { position: 'absolute', top: 4, left: 0, right: 0, zIndex: 10 },
}));
