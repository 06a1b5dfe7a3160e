import { useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useStableCallback } from '@/core/react';
import { backHandler } from '@/native/backHandler';
import { LayerFrame, layerDuration, type ModalLayerProps, POP, RISE } from './ModalLayerFrame';
import { useAppTheme } from './ThemeProvider';

type OpenLayer = { host: HTMLElement; requestClose(): void };

/** The open layers, the one on top last. */
const open: OpenLayer[] = [];
let stopBackKey = () => {};

/**
 * Only the top layer can be focused, pressed or read aloud. One on its way out answers nothing, but still keeps the second
 * of two quick taps from what lies below, which the browser would not let it do as `inert`.
 */
function shutWhatLiesBelow() {
  const top = open.at(-1);
  for (const element of document.body.children) {
    const leaving = element.ariaHidden === 'true';
    element.toggleAttribute('inert', !!top && element !== top.host && !leaving);
  }
}

function closeTop() {
  open.at(-1)?.requestClose();
  return true;
}

function closeTopOnEscape(event: KeyboardEvent) {
  // While a word is being composed, Escape belongs to the input method.
  if (event.key !== 'Escape' || event.isComposing) return;
  event.preventDefault();
  event.stopPropagation();
  closeTop();
}

function enter(layer: OpenLayer) {
  if (open.length === 0) {
    // On the way down, because text fields keep their keys from bubbling.
    document.addEventListener('keydown', closeTopOnEscape, true);
    stopBackKey = backHandler.subscribe(closeTop);
  }
  open.push(layer);
  shutWhatLiesBelow();
}

function leave(layer: OpenLayer) {
  open.splice(open.indexOf(layer), 1);
  if (open.length === 0) {
    document.removeEventListener('keydown', closeTopOnEscape, true);
    stopBackKey();
  }
  shutWhatLiesBelow();
}

/** What had the focus each time a layer opened, from the page to the latest. */
let trail: Element[] = [];

const isInLayer = (element: Element) => element.closest('[role="dialog"]') !== null;

function rememberFocus(before: Element) {
  // A layer that takes the place of another is left by the way that led to the first.
  if (open.length === 0 && !isInLayer(before)) trail = [];
  trail.push(before);
}

/** In the top layer, or on the page when none is open: a layer on its way out is no place for the focus. */
function canTakeFocus(element: Element) {
  const top = open.at(-1)?.host;
  return element.isConnected && (top ? top.contains(element) : !isInLayer(element));
}

/** Gives the focus back to what opened a layer; if that went with a layer of its own, to what opened that one. */
function returnFocusFrom(host: Element) {
  const top = open.at(-1)?.host;
  const focused = document.activeElement;
  if (top?.contains(focused)) return;
  if (focused instanceof HTMLElement && host.contains(focused)) focused.blur();
  const target = trail.findLast(canTakeFocus) ?? top;
  if (target instanceof HTMLElement) target.focus({ preventScroll: true });
}

const hidden = {
  slide: { transform: 'translateY(100%)' },
  rise: { opacity: 0, transform: `translateY(${RISE.below}px)` },
  fade: { opacity: 0 },
  pop: { opacity: 0, transform: `translateY(${POP.below}px) scale(${POP.scale})` },
};
const inPlace = { opacity: 1, transform: 'none' };
const shown = { slide: { transform: 'none' }, rise: inPlace, fade: { opacity: 1 }, pop: inPlace };

type Motion = keyof typeof hidden;

/** Moves an element in or out; `done` comes at once when nothing is to move. */
function move(element: Element | null, kind: Motion, inward: boolean, duration: number, done?: () => void) {
  if (!element?.animate || duration === 0) {
    done?.();
    return;
  }
  const frames = inward ? [hidden[kind], shown[kind]] : [shown[kind], hidden[kind]];
  const easing = inward ? 'cubic-bezier(0.2, 0.8, 0.2, 1)' : 'ease-in';
  const animation = element.animate(frames, { duration, easing, fill: 'both' });
  // A finished animation would go on holding its last frame against the styles.
  animation.onfinish = () => {
    if (inward) animation.cancel();
    done?.();
  };
}

/** The browser side of the layer; how to use it is told in ModalLayer.tsx. */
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
  const [present, setPresent] = useState(visible);
  if (visible && !present) setPresent(true);
  const lastShown = useRef(children);
  if (visible) lastShown.current = children;

  const host = useRef<HTMLElement>(null);
  const scrimRef = useRef<HTMLElement>(null);
  const content = useRef<HTMLElement>(null);
  const requestClose = useStableCallback(frame.onRequestClose);
  const settled = useStableCallback((isShown: boolean) => onSettled?.(isShown));
  // Taken while drawing: a field with `autoFocus` has the focus before any effect runs.
  const focusedBefore = useRef<Element | null>(null);
  if (!visible) focusedBefore.current = null;
  else focusedBefore.current ??= document.activeElement;

  useLayoutEffect(() => {
    const element = host.current;
    if (!element) return;
    if (!visible) {
      returnFocusFrom(element);
      return;
    }
    const layer = { host: element, requestClose };
    if (focusedBefore.current) rememberFocus(focusedBefore.current);
    enter(layer);
    if (!element.contains(document.activeElement)) element.focus({ preventScroll: true });
    return () => {
      leave(layer);
      // For a layer that is taken away while open. One that stays to leave does it above: React, too, moves the focus.
      returnFocusFrom(element);
    };
  }, [visible, requestClose]);

  useLayoutEffect(() => {
    if (!present) return;
    const duration = layerDuration(animation, visible);
    const entrance = animation === 'none' ? 'fade' : animation;
    let current = true;
    move(scrimRef.current, 'fade', visible, duration);
    // What grew into its place only fades when it leaves.
    move(content.current, visible || entrance !== 'pop' ? entrance : 'fade', visible, duration, () => {
      if (!current) return;
      if (!visible) setPresent(false);
      settled(visible);
    });
    return () => {
      current = false;
    };
  }, [visible, present, animation, settled]);

  if (!present) return null;
  const into = (ref: { current: HTMLElement | null }) => (node: unknown) => {
    ref.current = node as HTMLElement | null;
  };
  return createPortal(
    <View
      ref={into(host)}
      role="dialog"
      aria-modal={visible}
      aria-hidden={!visible}
      aria-label={label}
      tabIndex={-1}
      style={styles.host}
    >
      {scrim ? (
        <View ref={into(scrimRef)} style={[StyleSheet.absoluteFill, { backgroundColor: colors.overlay }]} />
      ) : null}
      <View ref={into(content)} pointerEvents={visible ? 'box-none' : 'none'} style={styles.fill}>
        <LayerFrame {...frame}>{lastShown.current}</LayerFrame>
      </View>
    </View>,
    document.body,
  );
}

/** A layer that opens by itself takes the focus as a whole, and a frame around the window would tell nobody anything. */
const noOutline = { outlineStyle: 'none' } as unknown as ViewStyle;

const styles = StyleSheet.create({
  // `fixed` is known to browsers only.
  host: { position: 'fixed' as 'absolute', top: 0, right: 0, bottom: 0, left: 0, overflow: 'hidden', ...noOutline },
  fill: { flex: 1 },
});
