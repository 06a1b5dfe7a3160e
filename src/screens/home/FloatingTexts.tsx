/*
 * Lets short texts rise and fade over the pet. useFloats owns the list and FloatingTexts draws it;
 * each text runs its own animation and, when that is over, calls drop with its id, which removes
 * it from the list.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, View } from 'react-native';
import { createThemedStyles, font, useAppTheme } from '@/components/ui';
import { useStableCallback } from '@/core/react';
import { useNativeDriver } from '@/native/animation';

const RISE_MS = 1_100;

export type Floats = { texts: readonly { id: number; text: string }[]; drop(id: number): void };

/** The texts that rise over the pet; each leaves the list by itself. */
export function useFloats(): Floats & { float(text: string): void } {
  // Kept in a ref so that each call gets a new id, even several before the next render. Equal
  // texts thus stay separate, and drop removes just one.
  const count = useRef(0);
  const [texts, setTexts] = useState<Floats['texts']>([]);
  return {
    texts,
    float: useStableCallback((text: string) => {
      count.current++;
      const added = { id: count.current, text };
      setTexts((held) => [...held, added]);
    }),
    drop: useStableCallback((id: number) => setTexts((held) => held.filter((text) => text.id !== id))),
  };
}

export function FloatingTexts({ floats: { texts, drop } }: { floats: Floats }) {
  useAppTheme();
  return (
    <View pointerEvents="none" style={styles.layer}>
      {texts.map(({ id, text }) => (
        <FloatingText key={id} text={text} onDone={() => drop(id)} />
      ))}
    </View>
  );
}

function FloatingText({ text, onDone }: { text: string; onDone(): void }) {
  useAppTheme();
  const progress = useRef(new Animated.Value(0)).current;
  // The parent passes a new arrow on each render. Depending on this wrapper instead of onDone
  // keeps a render from restarting the rise.
  const done = useStableCallback(onDone);
  useEffect(() => {
    const rise = Animated.timing(progress, { toValue: 1, duration: RISE_MS, useNativeDriver });
    // Stopping the animation on unmount also calls back, but with finished false, so only a
    // completed rise drops its text.
    rise.start(({ finished }) => finished && done());
    return () => rise.stop();
  }, [progress, done]);
  // Fully opaque up to progress 0.7, then fading: at 0.85 the opacity is 0.5.
  const opacity = progress.interpolate({ inputRange: [0, 0.7, 1], outputRange: [1, 1, 0] });
  // Negative values move up, 40 points in all.
  const translateY = progress.interpolate({ inputRange: [0, 1], outputRange: [0, -40] });
  return <Animated.Text style={[styles.text, { opacity, transform: [{ translateY }] }]}>{text}</Animated.Text>;
}

/**
 * Layer and texts are positioned absolutely, so a rising text doesn't push the content below it.
 */
const styles = createThemedStyles((colors) => ({
  layer: { position: 'absolute', top: 96, left: 0, right: 0, alignItems: 'center' },
  text: {
    position: 'absolute',
    fontSize: font.h3,
    fontWeight: font.w_bold,
    color: colors.brand,
    textShadowColor: 'rgba(255,255,255,0.9)',
    textShadowRadius: 4,
  },
}));
