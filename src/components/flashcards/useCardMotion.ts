import { useEffect, useMemo, useState } from 'react';
import { Animated, PanResponder } from 'react-native';
import type { RecallAssessment } from '@/contracts/recall';
import { useStableCallback } from '@/core/react';
import { useNativeDriver } from '@/native/animation';
import { useReducedMotion } from '@/native/motion';

const CLAIM = 12;
const SWIPE = 84;
const FOLD_MS = 110;
const OPEN = { toValue: 1, tension: 85, friction: 10, useNativeDriver };

/** What a swipe says: right for known, left for not, up for in between. Too short a one says nothing. */
export function swipedAssessment(dx: number, dy: number): RecallAssessment | null {
  if (Math.abs(dx) < SWIPE && dy > -SWIPE) return null;
  if (dy < -SWIPE && Math.abs(dy) > Math.abs(dx)) return 'fuzzy';
  return dx > 0 ? 'remembered' : 'forgotten';
}

type CardMotion = {
  /** Whether it can be swiped now. */
  loose: boolean;
  /** While it is being saved, the card stays where it was dropped. */
  held: boolean;
  onSwipe(assessment: RecallAssessment): void;
};

/** The card turns over and follows the finger. */
export function useCardMotion({ loose, held, onSwipe }: CardMotion) {
  const still = useReducedMotion();
  const [drawn] = useState(() => ({
    x: new Animated.Value(0),
    y: new Animated.Value(0),
    fold: new Animated.Value(1),
  }));

  const settle = useStableCallback(() => {
    for (const part of [drawn.x, drawn.y]) Animated.spring(part, { toValue: 0, useNativeDriver }).start();
  });
  useEffect(() => {
    if (!held) settle();
  }, [held, settle]);

  const mayMove = useStableCallback(() => loose);
  const release = useStableCallback((dx: number, dy: number) => {
    const assessment = loose ? swipedAssessment(dx, dy) : null;
    if (assessment) onSwipe(assessment);
    else settle();
  });
  const { panHandlers } = useMemo(
    () =>
      PanResponder.create({
        onMoveShouldSetPanResponder: (_, { dx, dy }) => mayMove() && (Math.abs(dx) > CLAIM || dy < -CLAIM),
        onPanResponderMove(_, { dx, dy }) {
          drawn.x.setValue(dx);
          drawn.y.setValue(Math.min(0, dy));
        },
        onPanResponderRelease: (_, { dx, dy }) => release(dx, dy),
        onPanResponderTerminate: settle,
      }),
    [drawn, mayMove, release, settle],
  );

  /** `turned` runs when the card stands on its edge, where the other side can take its place unseen. */
  function turn(turned: () => void) {
    if (still) return turned();
    Animated.timing(drawn.fold, { toValue: 0, duration: FOLD_MS, useNativeDriver }).start(({ finished }) => {
      if (!finished) return;
      turned();
      Animated.spring(drawn.fold, OPEN).start();
    });
  }

  const rotate = drawn.x.interpolate({ inputRange: [-240, 240], outputRange: ['-5deg', '5deg'] });
  return {
    panHandlers,
    turn,
    style: { transform: [{ translateX: drawn.x }, { translateY: drawn.y }, { rotate }, { scaleX: drawn.fold }] },
  };
}
