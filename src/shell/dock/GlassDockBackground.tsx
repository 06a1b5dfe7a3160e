import { memo, useEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { DockGlassPanel } from '@/components/ui';
import { useNativeDriver } from '@/native/animation';
import type { BlurTargetRef } from '@/native/blur';
import { SpringView } from './SpringView';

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
  reducedMotion: boolean;
};

export const GlassDockBackground = memo(function GlassDockBackground({
  blurTarget,
  remountKey,
  rebindMaskNonce,
  liquidFocus,
  liquidStrength,
  fallbackColor,
  reducedMotion,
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
      <DockLight focus={liquidFocus} reducedMotion={reducedMotion} />
      <DockRebindMask nonce={rebindMaskNonce} />
    </View>
  );
});

/** What makes a tinted blur look like glass: light on its rim, and a glint that glides to the focused button. */
const DockLight = memo(function DockLight({ focus, reducedMotion }: { focus: number; reducedMotion: boolean }) {
  const [width, setWidth] = useState(0);
  return (
    <View style={styles.rim} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      {width > 0 ? <SpringView pose={{ x: focus * width }} reducedMotion={reducedMotion} style={styles.glint} /> : null}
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
  rim: {
    ...StyleSheet.absoluteFill,
    borderRadius: 28,
    boxShadow: 'inset 0px 1px 1px rgba(255,255,255,0.95), inset 0px 0px 10px rgba(255,255,255,0.5)',
  },
  // A point without a size of its own: all that shows is its glow.
  glint: { position: 'absolute', top: 2, width: 0, height: 0, boxShadow: '0px 0px 22px 18px rgba(255,255,255,0.75)' },
});
