/**
 * Decides whether the typing dots show and move, and runs one repeating pulse for each dot. The
 * presentation goes to `startTypingDotsEffect`, which builds an animator only when there is to be
 * movement. The animator makes its loops on start and holds them until stop, which also puts every
 * dot back at rest. The animation system is passed in as a runtime, so the timing can be followed
 * without a real one.
 */
export const TYPING_INDICATOR_DOT_COUNT = 3;
export const TYPING_INDICATOR_DOT_STAGGER_MS = 160;
export const TYPING_INDICATOR_DOT_HALF_CYCLE_MS = 420;
export const TYPING_INDICATOR_DOT_MIN_OPACITY = 0.3;
/** Of every dot while the system asks for less movement. */
export const TYPING_INDICATOR_DOT_STATIC_OPACITY = 0.85;
export const TYPING_INDICATOR_DOT_RESTING_VALUE = 0;
export const TYPING_INDICATOR_DOT_PEAK_VALUE = 1;

export type TypingIndicatorPresentation = { visible: boolean; animated: boolean; dotCount: number };

/**
 * Less movement stops the animation but does not hide the dots: while a reply is awaited it gives
 * visible, not animated, and a count of 3.
 */
export const resolveTypingIndicatorPresentation = ({
  awaitingReply,
  reducedMotion,
}: {
  awaitingReply: boolean;
  reducedMotion: boolean;
}): TypingIndicatorPresentation => ({
  visible: awaitingReply,
  animated: awaitingReply && !reducedMotion,
  dotCount: awaitingReply ? TYPING_INDICATOR_DOT_COUNT : 0,
});

export const resolveTypingIndicatorAccessibilityLabel = (petName: string) => `${petName.trim() || '珀珀'}正在回复`;

export type DotLoop = { start(): void; stop(): void };
/** The value that a dot's opacity follows. */
export type DotValue = { stopAnimation(): void; setValue(value: number): void };

/** What the dots need of an animation system; `S` is one of its steps. */
export type AnimationRuntime<V extends DotValue, S> = {
  change(value: V, to: number, ms: number): S;
  delay(ms: number): S;
  sequence(steps: S[]): S;
  loop(step: S): DotLoop;
};

type DotLoopOptions<V extends DotValue, S> = {
  runtime: AnimationRuntime<V, S>;
  value: V;
  dotIndex: number;
  dotCount: number;
};

/** One dot, which waits for its turn before it pulses and for the others after it, so that all keep one beat. */
export function createAnimatedDotLoop<V extends DotValue, S>({
  runtime,
  value,
  dotIndex,
  dotCount,
}: DotLoopOptions<V, S>): DotLoop {
  // The two delays always add up to (dotCount - 1) * 160, whatever the index, so the loops repeat
  // with one period and keep their stagger. With three dots, dot 2 waits 320, pulses for 840 and
  // waits 0.
  const pulse = runtime.loop(
    runtime.sequence([
      runtime.delay(dotIndex * TYPING_INDICATOR_DOT_STAGGER_MS),
      runtime.change(value, TYPING_INDICATOR_DOT_PEAK_VALUE, TYPING_INDICATOR_DOT_HALF_CYCLE_MS),
      runtime.change(value, TYPING_INDICATOR_DOT_RESTING_VALUE, TYPING_INDICATOR_DOT_HALF_CYCLE_MS),
      runtime.delay((dotCount - 1 - dotIndex) * TYPING_INDICATOR_DOT_STAGGER_MS),
    ]),
  );
  return {
    start: () => pulse.start(),
    stop() {
      // The loop and any change under way are halted first, so that the resting value is the last
      // one written.
      pulse.stop();
      value.stopAnimation();
      value.setValue(TYPING_INDICATOR_DOT_RESTING_VALUE);
    },
  };
}

export type TypingDotsAnimator = DotLoop & { isRunning(): boolean; liveLoopCount(): number };

export function createTypingDotsAnimator({
  dotCount,
  createLoop,
}: {
  dotCount: number;
  createLoop(index: number): DotLoop;
}): TypingDotsAnimator {
  let live: DotLoop[] = [];
  let running = false;
  return {
    start() {
      // A second set of loops would pull at the same values as the first.
      if (running) return;
      running = true;
      for (let index = 0; index < dotCount; index += 1) {
        const loop = createLoop(index);
        live.push(loop);
        loop.start();
      }
    },
    stop() {
      // The list is emptied before the loops are stopped, so a repeated stop finds nothing to do
      // and a later start builds fresh loops.
      const stopped = live;
      live = [];
      running = false;
      for (const loop of stopped) loop.stop();
    },
    isRunning: () => running,
    liveLoopCount: () => live.length,
  };
}

export const createAnimatedTypingDotsAnimator = <V extends DotValue, S>({
  runtime,
  values,
  dotCount,
}: {
  runtime: AnimationRuntime<V, S>;
  values: readonly V[];
  dotCount: number;
}) =>
  createTypingDotsAnimator({
    dotCount,
    // `values` needs at least `dotCount` entries, since each index is used without a check.
    createLoop: (dotIndex) => createAnimatedDotLoop({ runtime, value: values[dotIndex], dotIndex, dotCount }),
  });

/** Moves the dots while they are to move; the answer, if any, stops them. */
export function startTypingDotsEffect({
  presentation,
  createAnimator,
}: {
  presentation: TypingIndicatorPresentation;
  createAnimator(): TypingDotsAnimator;
}): (() => void) | undefined {
  if (!presentation.animated) return undefined;
  const animator = createAnimator();
  animator.start();
  // Can be handed out without its object, because `stop` works on closed-over variables and not on
  // `this`.
  return animator.stop;
}
