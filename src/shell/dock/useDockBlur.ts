import { useCallback, useEffect, useReducer, useRef, useState } from 'react';
import { appState } from '@/native/appState';
import { type BlurTargetRef, blurGoesStale } from '@/native/blur';
import { initialDockBlurTargetHandoff, reduceDockBlurTargetHandoff } from './blurHandoff';

const SETTLE_MS = 900;
const FIRST_REFRESH_MS = 3000;
const REFRESH_GAP_MS = 5000;

function afterTwoFrames(callback: () => void) {
  let frame = requestAnimationFrame(() => {
    frame = requestAnimationFrame(callback);
  });
  return () => cancelAnimationFrame(frame);
}

export type DockBlur = {
  blurTarget: BlurTargetRef | null;
  /** Each new value throws the blur view away and builds a fresh one. */
  remountKey: number;
  /** Each new value covers the glass while that happens. */
  rebindMaskNonce: number;
  onActiveTarget(target: BlurTargetRef, active: boolean): void;
};

/** Hands the dock's blur from page to page, and renews it where the phone is known to leave a stale picture. */
export function useDockBlur(): DockBlur {
  const handoff = useRef(initialDockBlurTargetHandoff<BlurTargetRef>());
  const [blurTarget, setBlurTarget] = useState<BlurTargetRef | null>(null);
  const [remountKey, remount] = useReducer((key: number) => key + 1, 0);
  const [rebindMaskNonce, mask] = useReducer((nonce: number) => nonce + 1, 0);
  const lastRefresh = useRef(Number.NEGATIVE_INFINITY);
  const pending = useRef(new Set<() => void>());

  useEffect(() => {
    if (!blurGoesStale) return;
    const cancellations = pending.current;
    const refresh = () => {
      if (Date.now() - lastRefresh.current < REFRESH_GAP_MS) return;
      lastRefresh.current = Date.now();
      remount();
    };
    const first = setTimeout(refresh, FIRST_REFRESH_MS);
    const unsubscribe = appState.subscribe((state) => state === 'active' && refresh());
    return () => {
      clearTimeout(first);
      unsubscribe();
      for (const cancel of cancellations) cancel();
    };
  }, []);

  const onActiveTarget = useCallback((target: BlurTargetRef, active: boolean) => {
    const before = handoff.current;
    const after = reduceDockBlurTargetHandoff(before, { target, active });
    handoff.current = after;
    // Where the blur shows whatever lies behind it, any page will do: the first one stays.
    setBlurTarget((held) => (blurGoesStale || !held ? after.visibleTarget : held));
    if (!blurGoesStale || after.remountKey === before.remountKey) return;
    mask();
    const settle = setTimeout(remount, SETTLE_MS);
    pending.current.add(afterTwoFrames(remount)).add(() => clearTimeout(settle));
  }, []);

  return { blurTarget, remountKey, rebindMaskNonce, onActiveTarget };
}
