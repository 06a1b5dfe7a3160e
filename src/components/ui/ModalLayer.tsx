import { useEffect, useRef, useState } from 'react';
import { Animated, Easing, KeyboardAvoidingView, Modal, StyleSheet, useWindowDimensions } from 'react-native';
import { useStableCallback } from '@/core/react';
import { LayerFrame, layerDuration, type ModalLayerProps, POP, RISE } from './ModalLayerFrame';
import { useAppTheme } from './ThemeProvider';

export type { ModalLayerProps } from './ModalLayerFrame';

/**
 * Everything that lies over the whole screen is drawn in one of these: dialogs, alerts, sheets, pickers, full pages.
 *
 *     <ModalLayer visible={open} onRequestClose={close} animation="fade" label="删除任务" backdropLabel="关闭弹窗"
 *       style={{ justifyContent: 'center', padding: 20 }}>
 *       <View style={styles.card}>…</View>
 *     </ModalLayer>
 *
 * It draws the scrim, keeps the content's last picture while it leaves, and may be opened over another: the back key
 * (Escape in the browser) reaches only the one on top, and what lies below can be neither focused nor scrolled. In the
 * browser the focus goes into the layer and afterwards back to what opened it. A plain `Modal` beside it knows nothing of
 * the stack and could not be reached from a layer.
 */
export function ModalLayer({
  visible,
  animation = 'fade',
  scrim = true,
  label,
  onSettled,
  children,
  ...frame
}: ModalLayerProps) {
  const { colors } = useAppTheme();
  const { height } = useWindowDimensions();
  const progress = useRef(new Animated.Value(0)).current;
  const [present, setPresent] = useState(visible);
  if (visible && !present) setPresent(true);
  const lastShown = useRef(children);
  if (visible) lastShown.current = children;

  const settled = useStableCallback((shown: boolean) => onSettled?.(shown));
  useEffect(() => {
    if (!present) return;
    const duration = layerDuration(animation, visible);
    const easing = visible ? Easing.out(Easing.cubic) : Easing.in(Easing.quad);
    const run = Animated.timing(progress, { toValue: visible ? 1 : 0, duration, easing, useNativeDriver: true });
    run.start(({ finished }) => {
      if (!finished) return;
      if (!visible) setPresent(false);
      settled(visible);
    });
    return () => run.stop();
  }, [visible, present, animation, progress, settled]);

  if (!present) return null;
  const between = (from: number, to: number) => progress.interpolate({ inputRange: [0, 1], outputRange: [from, to] });
  const motion = {
    slide: { transform: [{ translateY: between(height, 0) }] },
    rise: { opacity: progress, transform: [{ translateY: between(RISE.below, 0) }] },
    fade: { opacity: progress },
    // It only fades when it leaves.
    pop: {
      opacity: progress,
      transform: visible ? [{ translateY: between(POP.below, 0) }, { scale: between(POP.scale, 1) }] : [],
    },
    none: null,
  };
  return (
    <Modal
      visible
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      animationType="none"
      supportedOrientations={['portrait', 'landscape']}
      onRequestClose={visible ? frame.onRequestClose : undefined}
    >
      {scrim ? (
        <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: colors.overlay, opacity: progress }]} />
      ) : null}
      <Animated.View
        accessibilityViewIsModal
        accessibilityLabel={label}
        pointerEvents={visible ? 'box-none' : 'none'}
        style={[styles.fill, motion[animation]]}
      >
        <KeyboardAvoidingView behavior="padding" pointerEvents="box-none" style={styles.fill}>
          <LayerFrame {...frame}>{lastShown.current}</LayerFrame>
        </KeyboardAvoidingView>
      </Animated.View>
    </Modal>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
