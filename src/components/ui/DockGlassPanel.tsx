import { type ReactNode, useLayoutEffect, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { type BlurTargetRef, BlurView } from '@/native/blur';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles } from './theme';

/** The one glass that floats over pages. A real lens is left to phones that have one. */
export const PRODUCT_DOCK_GLASS_PRESET = { intensity: 58, layerOpacity: 0.92, liquidStrength: 0.75 } as const;

const MOST_FRAMES = 20;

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

const styles = createThemedStyles((colors) => ({
  panel: { overflow: 'hidden', borderWidth: 1, borderColor: colors.glassLine },
}));
