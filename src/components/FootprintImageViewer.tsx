/*
 * Shows local pictures full screen, with paging by button or swipe and zooming by pinch. The
 * viewer mounts an Album for each opening; the Album owns the page index, and Strip slides the row
 * of pages to match it. Each page wraps its picture in a ZoomableFootprintImage, which handles
 * touches itself and asks the Album for another page only when a swipe ends at normal size. Zoom
 * and position live outside React state and go straight to animated values, so a gesture causes no
 * renders.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import {
  Animated,
  Easing,
  type GestureResponderEvent,
  PanResponder,
  type PanResponderGestureState,
  Pressable,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  ModalLayer,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { useLast, useStableCallback } from '@/core/react';
import {
  clampFootprintImageViewerOffset,
  clampFootprintImageViewerScale,
  footprintImageViewerPageStep,
  normalizeFootprintImageViewerIndex,
} from '@/footprint/imageViewer';
import { AppImage } from '@/native/AppImage';
import { useNativeDriver } from '@/native/animation';
import { isMotionReduced } from '@/native/motion';

/** What is said depends on where the pictures come from. */
const WORDS = {
  footprint: {
    close: '关闭足迹大图',
    previous: '查看上一张足迹图片',
    next: '查看下一张足迹图片',
    failed: '图片加载失败，点此重试',
    retry: '重新加载所选足迹图片',
  },
  chat: {
    close: '关闭图片',
    previous: '查看上一张图片',
    next: '查看下一张图片',
    failed: '图片读取失败，点此重试',
    retry: '重新读取本机聊天图片',
  },
};

type Context = keyof typeof WORDS;

type FootprintImageViewerProps = {
  visible: boolean;
  /** One page for each picture on this phone; null is one that it does not have. */
  localUris: readonly (string | null)[];
  /** The page that it opens at. */
  initialIndex: number;
  /**
   * Chooses the wording, and also what a page without a picture shows.
   */
  context?: Context;
  onClose(): void;
};

/** Pictures over the whole screen, to leaf through and to look at closely. */
export function FootprintImageViewer({
  visible,
  localUris,
  initialIndex,
  context = 'footprint',
  onClose,
}: FootprintImageViewerProps) {
  useAppTheme();
  // An empty list counts as closed, so the Album can rely on at least one page when it opens.
  const open = visible && localUris.length > 0;
  // The Album reads its first index only when it mounts. A changed count gives it a new key and so
  // a fresh start at the page now asked for.
  const { last, count } = useLast(open ? initialIndex : null);
  return (
    <ModalLayer visible={open} onRequestClose={onClose} animation="fade" scrim={false} label="查看图片">
      {last === null ? null : (
        <Album key={count} localUris={localUris} initialIndex={last} context={context} onClose={onClose} />
      )}
    </ModalLayer>
  );
}

/**
 * The viewer has filled in the default context by now, so nothing is optional here.
 */
type AlbumProps = Omit<Required<FootprintImageViewerProps>, 'visible'>;

function Album({ localUris, initialIndex, context, onClose }: AlbumProps) {
  const { colors } = useAppTheme();
  const { width, height } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  const count = localUris.length;
  // initialIndex matters for the first render only; from then on the Album leafs by itself, and a
  // later change of the prop does not move it.
  const [index, setIndex] = useState(() => normalizeFootprintImageViewerIndex(initialIndex, count));
  // Swipes do not check for the ends: one back from the first page asks for -1. Every target
  // therefore goes through the normalizer before it becomes the index.
  const goTo = useStableCallback((target: number) => setIndex(normalizeFootprintImageViewerIndex(target, count)));
  const words = WORDS[context];
  const step = (label: string, icon: IconName, target: number) => {
    // With three pictures and index 2, "next" has target 3, which is not below count, so the
    // button is off.
    const disabled = target < 0 || target >= count;
    return (
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={label}
        accessibilityState={{ disabled }}
        disabled={disabled}
        onPress={() => goTo(target)}
        style={({ pressed }) => [styles.round, disabled && styles.off, pressed && styles.pressed]}
      >
        <Icon name={icon} size={iconSize.lg} color={colors.white} />
      </Pressable>
    );
  };

  // Only the current page and its direct neighbours are mounted: at index 2 of five, pages 1, 2
  // and 3. That limits how many pictures are held while the next one is already there to slide in.
  // A page two steps away unmounts and loses its zoom. The size in the key mounts a page's zoom
  // afresh when the window changes, as the old offsets were limited for the old size.
  return (
    <View style={styles.page}>
      <Strip index={index} width={width}>
        {localUris.map((uri, page) =>
          Math.abs(page - index) > 1 ? null : (
            // biome-ignore lint/suspicious/noArrayIndexKey: a page is its place in the album
            <View key={page} aria-hidden={page !== index} style={[styles.leaf, { width, height, left: page * width }]}>
              <ZoomableFootprintImage
                key={`${width}x${height}`}
                width={width}
                height={height}
                onRequestPage={(by) => goTo(page + by)}
              >
                <LocalFootprintViewerImage key={uri} uri={uri} context={context} />
              </ZoomableFootprintImage>
            </View>
          ),
        )}
      </Strip>
      <View
        pointerEvents="box-none"
        style={[styles.chrome, { paddingTop: top + spacing.md, paddingBottom: bottom + spacing.lg }]}
      >
        <View pointerEvents="box-none" style={styles.bar}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={words.close}
            onPress={onClose}
            style={({ pressed }) => [styles.round, pressed && styles.pressed]}
          >
            <Icon name="close" size={iconSize.xl} color={colors.white} />
          </Pressable>
          <View style={styles.pager}>
            {step(words.previous, 'chevron-back', index - 1)}
            <Text accessibilityLiveRegion="polite" style={styles.count}>{`${index + 1} / ${count}`}</Text>
            {step(words.next, 'chevron-forward', index + 1)}
          </View>
        </View>
        <View pointerEvents="none" style={styles.hint}>
          <Icon name="hand-left-outline" size={iconSize.xs} color={colors.white} />
          <Text style={styles.hintText}>{count > 1 ? '左右滑动 · 双指缩放' : '双指缩放查看细节'}</Text>
        </View>
      </View>
    </View>
  );
}

/** The pages side by side, moved so that the current one is in sight. */
function Strip({ index, width, children }: { index: number; width: number; children: React.ReactNode }) {
  // Starts at the opening page without sliding there: index 2 at a width of 400 gives -800, which
  // cancels the page's own left of 800.
  const [x] = useState(() => new Animated.Value(-index * width));
  const shownWidth = useRef(width);
  useEffect(() => {
    // A new width means that the pages already lie at new places. Gliding would show the wrong
    // part of the row on the way, so the strip jumps with duration 0, as it does under reduced
    // motion.
    const turned = shownWidth.current !== width;
    shownWidth.current = width;
    const duration = turned || isMotionReduced() ? 0 : 240;
    const easing = Easing.out(Easing.cubic);
    const move = Animated.timing(x, { toValue: -index * width, duration, easing, useNativeDriver });
    move.start();
    // Ends a move that is still under way when the index or width changes again or the strip
    // unmounts.
    return () => move.stop();
  }, [index, width, x]);
  return (
    <Animated.View style={[StyleSheet.absoluteFill, { transform: [{ translateX: x }] }]}>{children}</Animated.View>
  );
}

type Transform = { scale: number; x: number; y: number };
const AT_REST: Transform = { scale: 1, x: 0, y: 0 };
/** From here on one finger moves the picture instead of leafing on. */
const ZOOMED = 1.01;
/** A picture that was let go this close to its own size goes back to it. */
const NEARLY_AT_REST = 1.02;

/**
 * Null with fewer than two touches, which is how the handlers tell a drag from a pinch. Further
 * fingers are ignored. Touches at (0, 0) and (3, 4) are 5 apart.
 */
function fingerDistance({ nativeEvent: { touches } }: GestureResponderEvent): number | null {
  const [a, b] = touches;
  return b ? Math.hypot(a.pageX - b.pageX, a.pageY - b.pageY) : null;
}

type ZoomableProps = {
  width: number;
  height: number;
  onRequestPage(step: -1 | 1): void;
  children: React.ReactNode;
};

function ZoomableFootprintImage({ width, height, onRequestPage, children }: ZoomableProps) {
  useAppTheme();
  // Created once and then only written to, so the view keeps the same animated values for as long
  // as it is mounted.
  const [drawn] = useState(() => ({
    scale: new Animated.Value(1),
    x: new Animated.Value(0),
    y: new Animated.Value(0),
  }));
  // Has to keep its identity between renders, since the responder below is built from it. A
  // rebuilt responder would start from AT_REST while the drawn values kept the zoom.
  const requestPage = useStableCallback(onRequestPage);

  const { panHandlers } = useMemo(() => {
    // The transform as last drawn. The handlers read it from here because the animated values are
    // only written to.
    let at = AT_REST;
    // Where the picture stood when the drag began, and how far the gesture had already travelled
    // by then.
    let pan = { x: 0, y: 0, dx: 0, dy: 0 };
    // The finger distance and scale at the start of the pinch; null while fewer than two fingers
    // are being followed.
    let pinch: { distance: number; scale: number } | null = null;

    // The one place that moves the picture. The offset is limited for the new scale before it is
    // stored, so zooming out also pulls a shifted picture back within its bounds.
    function put({ scale, x, y }: Transform) {
      at = { scale, ...clampFootprintImageViewerOffset({ x, y, scale, viewportWidth: width, viewportHeight: height }) };
      for (const part of ['scale', 'x', 'y'] as const) drawn[part].setValue(at[part]);
    }
    const startPan = ({ dx, dy }: PanResponderGestureState) => {
      pan = { x: at.x, y: at.y, dx, dy };
    };
    const startPinch = (distance: number | null) => {
      pinch = distance === null ? null : { distance, scale: at.scale };
    };
    // Capturing comes before the children are asked. Two fingers, or one on an enlarged picture,
    // therefore belong to this view even when they land on the retry panel; a single tap at normal
    // size can still reach it.
    const takesOver = (event: GestureResponderEvent) => event.nativeEvent.touches.length >= 2 || at.scale > ZOOMED;

    return PanResponder.create({
      onStartShouldSetPanResponderCapture: takesOver,
      onMoveShouldSetPanResponderCapture: takesOver,
      onStartShouldSetPanResponder: () => true,
      // Asks again once the finger moves, so that a swipe may also begin on the retry panel.
      onMoveShouldSetPanResponder: () => true,
      // Keeps the gesture until the fingers are lifted when another view asks for it.
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant(event, gesture) {
        startPan(gesture);
        // Both fingers may already be down when the gesture is granted; then the pinch starts
        // here, otherwise this leaves it null.
        startPinch(fingerDistance(event));
      },
      onPanResponderMove(event, gesture) {
        const distance = fingerDistance(event);
        if (distance !== null) {
          // The first move with a second finger only records the distance. Scaling starts with the
          // next move, so the picture does not jump when that finger lands.
          if (!pinch) startPinch(distance);
          else {
            // Measured from the start of the pinch, not from the last move: fingers that go from
            // 100 to 150 apart at scale 2 give 3 before the limits apply. Math.max keeps a
            // starting distance of 0 from dividing by zero.
            const scale = clampFootprintImageViewerScale((pinch.scale * distance) / Math.max(1, pinch.distance));
            put({ ...at, scale });
          }
          return;
        }
        // With one finger lifted the picture stays where it is.
        if (pinch) startPan(gesture);
        // A second finger that comes down again then starts a new pinch from the present scale.
        pinch = null;
        // At normal size the picture does not follow the finger; the swipe is judged when it is
        // let go.
        if (at.scale > ZOOMED) {
          // dx counts from the start of the whole gesture, so the part travelled before this drag
          // is taken off. With the picture at x 30 when dx was 100, a dx of 120 puts it at 50,
          // before the limits.
          put({ ...at, x: pan.x + gesture.dx - pan.dx, y: pan.y + gesture.dy - pan.dy });
        }
      },
      onPanResponderRelease(_event, { dx, dy }) {
        pinch = null;
        // An enlarged picture stays as it was left and never turns the page. At 1.015 it could
        // still be dragged, but on release it falls below 1.02 and goes back to its own size.
        if (at.scale > NEARLY_AT_REST) return;
        put(AT_REST);
        // Zero means that the movement did not count as a swipe.
        const step = footprintImageViewerPageStep(dx, dy);
        if (step !== 0) requestPage(step);
      },
      // When the system takes the gesture away, the picture stays where it is and no page is
      // turned.
      onPanResponderTerminate() {
        pinch = null;
      },
    });
  }, [drawn, width, height, requestPage]);

  const transform = [{ translateX: drawn.x }, { translateY: drawn.y }, { scale: drawn.scale }];
  return (
    <Animated.View {...panHandlers} style={[styles.canvas, { width, height, transform }]}>
      {children}
    </Animated.View>
  );
}

/**
 * Mounted with the uri as its key, so a failure sticks to that one picture and a new uri starts
 * clean.
 */
function LocalFootprintViewerImage({ uri, context }: { uri: string | null; context: Context }) {
  const { colors } = useAppTheme();
  const [failed, setFailed] = useState(false);
  if (uri && !failed) {
    // An error swaps the picture for the retry panel. Pressing that clears the flag, which mounts
    // a new AppImage and so loads the file again.
    return <AppImage source={uri} contentFit="contain" onError={() => setFailed(true)} style={styles.picture} />;
  }
  // A chat picture that this phone does not have gets an explanation without a retry, since there
  // is no file to read again.
  if (!uri && context === 'chat') {
    return (
      <View style={styles.panel}>
        <Icon name="image-outline" size={34} color={colors.white} />
        <Text style={styles.panelTitle}>这张图片在本机没有回看记录</Text>
        <Text style={styles.panelText}>可能来自较早版本、其他设备，或已被清理。</Text>
      </View>
    );
  }
  // The wording is renamed to text because failed already names the state above.
  const { failed: text, retry } = WORDS[context];
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={retry}
      onPress={() => setFailed(false)}
      style={({ pressed }) => [styles.panel, pressed && styles.pressed]}
    >
      <Icon name="image-outline" size={34} color={colors.white} />
      <Text style={styles.panelTitle}>{text}</Text>
    </Pressable>
  );
}

const VEIL = 'rgba(255,255,255,0.16)';

const styles = createThemedStyles((colors) => ({
  page: { flex: 1, overflow: 'hidden', backgroundColor: colors.ink },
  leaf: { position: 'absolute', top: 0 },
  canvas: { alignItems: 'center', justifyContent: 'center' },
  picture: { width: '100%', height: '100%' },
  chrome: { ...StyleSheet.absoluteFill, justifyContent: 'space-between', paddingHorizontal: spacing.lg },
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  pager: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
  round: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    backgroundColor: VEIL,
  },
  off: { opacity: 0.28 },
  pressed: { opacity: 0.7 },
  count: {
    minWidth: 52,
    textAlign: 'center',
    fontSize: font.body,
    fontWeight: font.w_semibold,
    fontVariant: ['tabular-nums'],
    color: colors.white,
  },
  hint: {
    flexDirection: 'row',
    alignSelf: 'center',
    alignItems: 'center',
    gap: spacing.xs,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: radius.pill,
    backgroundColor: VEIL,
  },
  hintText: { fontSize: font.small, color: colors.white },
  panel: {
    maxWidth: 300,
    alignItems: 'center',
    gap: spacing.sm,
    margin: spacing.xl,
    padding: spacing.xl,
    borderRadius: radius.lg,
    backgroundColor: VEIL,
  },
  panelTitle: { fontSize: font.body, fontWeight: font.w_semibold, textAlign: 'center', color: colors.white },
  panelText: { fontSize: font.small, lineHeight: 20, textAlign: 'center', color: colors.white, opacity: 0.8 },
}));
