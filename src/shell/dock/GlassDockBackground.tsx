import { memo, useEffect, useRef } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { DockGlassPanel } from '@/components/ui/AppHeader';
import { useNativeDriver } from '@/native/animation';
import type { BlurTargetRef } from '@/native/blur';

const MASK_COLOR = '#f7f9fb';
const MASK_HOLD_MS = 1150;
const MASK_FADE_MS = 260;

type GlassDockBackgroundProps = {
  blurTarget: BlurTargetRef | null;
  remountKey: number;
  rebindMaskNonce: number;
  /** Where along the bar the glass bends the light: under the focused button. */
  liquidFocus: number;
  liquidStrength: number;
  fallbackColor: string;
};

export const GlassDockBackground = memo(function GlassDockBackground({
  blurTarget,
  remountKey,
  rebindMaskNonce,
  liquidFocus,
  liquidStrength,
  fallbackColor,
}: GlassDockBackgroundProps) {
  return (
    <View pointerEvents="none" style={styles.shell}>
      {blurTarget ? (
        <DockGlassPanel
          style={StyleSheet.absoluteFill}
          radius={28}
          blurTarget={blurTarget}
          remountKey={remountKey}
          liquidRefraction={liquidStrength > 0}
          liquidFocus={liquidFocus}
        />
      ) : (
        <View style={[StyleSheet.absoluteFill, { backgroundColor: fallbackColor }]} />
      )}
      <DockRebindMask nonce={rebindMaskNonce} />
    </View>
  );
});

/** Covers the glass while its blur view is built anew, and then fades away. */
export const DockRebindMask = memo(function DockRebindMask({ nonce }: { nonce: number }) {
  const opacity = useRef(new Animated.Value(0)).current;
  useEffect(() => {
    if (nonce === 0) return;
    opacity.setValue(1);
    const fade = setTimeout(() => {
      Animated.timing(opacity, { toValue: 0, duration: MASK_FADE_MS, useNativeDriver }).start();
    }, MASK_HOLD_MS);
    return () => clearTimeout(fade);
  }, [nonce, opacity]);
  return (
    <Animated.View pointerEvents="none" style={[StyleSheet.absoluteFill, { backgroundColor: MASK_COLOR, opacity }]} />
  );
});

const styles = StyleSheet.create({
  shell: { ...StyleSheet.absoluteFill, borderRadius: 28, overflow: 'hidden' },
});
