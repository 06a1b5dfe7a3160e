import { type ReactNode, useState } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { isMotionReduced } from '@/native/motion';

export type ModalLayerProps = {
  visible: boolean;
  /** The back key, Escape or a press beside the content. The owner decides and sets `visible`. */
  onRequestClose(): void;
  /**
   * The content slides up from the bottom edge, fades in while it rises a little, fades in, or grows a little into its
   * place. Nothing moves when the system asks for less motion.
   */
  animation?: 'slide' | 'rise' | 'fade' | 'pop' | 'none';
  /** The content has come to rest, shown or gone. Not called for a movement that another one has overtaken. */
  onSettled?(visible: boolean): void;
  /** The name of the whole layer for screen readers. */
  label?: string;
  /** Turns the area beside the content into a button with this name, which asks to close. */
  backdropLabel?: string;
  /** Dims what lies behind; on unless the content fills the screen. */
  scrim?: boolean;
  /** Places the content: `{ justifyContent: 'center', padding: 20 }`. */
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

const ENTRANCES = { slide: 240, rise: 200, fade: 160, pop: 190, none: 0 };
/** Shorter than the moment after which owners forget what they have closed. */
const EXIT = 160;

/** How long a layer takes to come or go. */
export function layerDuration(animation: keyof typeof ENTRANCES, visible: boolean): number {
  if (isMotionReduced() || animation === 'none') return 0;
  return visible ? ENTRANCES[animation] : EXIT;
}

/** Where the content of a layer that grows into its place comes from. */
export const POP = { below: 14, scale: 0.94 };
export const RISE = { below: 32 };

/** The second of two quick taps, of which the first opened the layer, falls beside its content. */
const SECOND_TAP_MS = 300;

/** The content in its place, with the button behind it. */
export function LayerFrame({
  backdropLabel,
  onRequestClose,
  style,
  children,
}: Pick<ModalLayerProps, 'backdropLabel' | 'onRequestClose' | 'style' | 'children'>) {
  const [openedAt] = useState(Date.now);
  return (
    <View pointerEvents="box-none" style={[styles.fill, style]}>
      {backdropLabel ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={backdropLabel}
          onPress={() => {
            if (Date.now() - openedAt >= SECOND_TAP_MS) onRequestClose();
          }}
          style={StyleSheet.absoluteFill}
        />
      ) : null}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
