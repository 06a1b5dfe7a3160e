import { useEffect, useMemo, useRef } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { fullPose, type Loop, type LoopPose, type LoopViewProps } from './loop';

function css(pose: LoopPose) {
  const { opacity, x, y, turn, scale } = fullPose(pose);
  return { opacity, transform: `translate(${x}px, ${y}px) rotate(${turn}deg) scale(${scale})` };
}

/** The way there, for a breathing loop also the way back, then the rest. */
function keyframes({ poses, ms, pauseMs = 0, pace }: Loop) {
  const way = pace === 'turn' ? poses : [...poses, ...poses.slice(0, -1).reverse()];
  const moving = ms / (ms + pauseMs);
  const frames = way.map((pose, at) => [`${((100 * moving * at) / (way.length - 1)).toFixed(3)}%`, css(pose)]);
  return Object.fromEntries([...frames, ['100%', css(way[way.length - 1])]]);
}

/** The browser moves it by itself, off the page's own thread, however many there are. Equal loops share their rules. */
const sheets = new Map<string, ViewStyle>();

function sheetOf(loop: Loop): ViewStyle {
  const key = JSON.stringify(loop);
  const known = sheets.get(key);
  if (known) return known;
  const { ms, pauseMs = 0, pace } = loop;
  const { moving } = StyleSheet.create({
    moving: {
      animationKeyframes: keyframes(loop),
      animationDuration: `${ms + pauseMs}ms`,
      animationIterationCount: 'infinite',
      animationTimingFunction: pace === 'turn' ? 'linear' : 'cubic-bezier(0.37, 0, 0.63, 1)',
    } as ViewStyle,
  });
  sheets.set(key, moving);
  return moving;
}

/** Out of view a movement rests: the browser would go on working it out. */
const inView =
  typeof IntersectionObserver === 'undefined'
    ? null
    : new IntersectionObserver(
        (changes) => {
          for (const { target, isIntersecting } of changes) {
            (target as HTMLElement).style.animationPlayState = isIntersecting ? 'running' : 'paused';
          }
        },
        { rootMargin: '64px' },
      );

export function LoopView({ loop, active, style, children }: LoopViewProps) {
  const view = useRef<View>(null);
  const moving = useMemo(() => (active ? sheetOf(loop) : null), [active, loop]);
  useEffect(() => {
    const element = view.current as unknown as Element | null;
    if (!inView || !active || !element) return;
    inView.observe(element);
    return () => inView.unobserve(element);
  }, [active]);
  return (
    <View ref={view} style={[style, css(loop.poses[0]) as ViewStyle, moving]}>
      {children}
    </View>
  );
}
