/*
 * Turns the name of a mood and a face size into a breathing loop for LoopView. Shares of the size
 * become points, and finished loops are kept by mood and size.
 */
import { ownEntry } from '@/core/text';
import type { Loop } from './loop';

/** One breath of a mood. Lift and sway are shares of the face's size. */
type Motion = {
  /**
   * Time for one direction; faceMotion doubles it for the full breath.
   */
  halfMs: number;
  pauseMs?: number;
  lift: number;
  sway?: number;
  tilt: readonly [from: number, to: number];
  scale: number;
  opacity?: number;
};

const calm = [-0.4, 0.4] as const;
const IDLE: Motion = { halfMs: 2600, pauseMs: 1800, lift: 0.04, tilt: calm, scale: 1.018 };
const WEARY: Motion = { halfMs: 3200, lift: 0.012, tilt: [0, -0.6], scale: 1.006, opacity: 0.94 };

const MOTIONS: Record<string, Motion> = {
  idle: IDLE,
  happy: { halfMs: 1400, lift: 0.08, tilt: calm, scale: 1.04 },
  thinking: { halfMs: 2400, lift: 0.018, sway: 0.012, tilt: [-0.8, 1.2], scale: 1.018 },
  sleep: WEARY,
  hungry: WEARY,
  tired: WEARY,
  edge: { halfMs: 2600, lift: 0.025, sway: 0.055, tilt: [-2, 2.5], scale: 1.018 },
  study: { halfMs: 2400, lift: 0.018, tilt: calm, scale: 1.018 },
  work: { halfMs: 1700, lift: 0.045, sway: 0.035, tilt: [-1.5, 2], scale: 1.018 },
  play: { halfMs: 1400, lift: 0.12, tilt: [-3, 3], scale: 1.04 },
};

const loops = new Map<string, Loop>();

/** The same loop object for the same mood and size, so that many faces share one movement. */
export function faceMotion(animation: string, size: number): Loop {
  const key = `${animation} ${size}`;
  const known = loops.get(key);
  if (known) return known;
  // An unknown mood breathes like idle but without the rest between breaths.
  const motion = ownEntry(MOTIONS, animation) ?? { ...IDLE, pauseMs: 0 };
  // For happy at size 100 the second pose is lifted to y -8, with scale 1.04 and 2800 ms for the
  // round. Opacity goes to both poses, so a weary face is evenly dimmed and does not pulse.
  const { halfMs, pauseMs, lift, sway = 0, tilt, scale, opacity } = motion;
  const loop: Loop = {
    poses: [
      { opacity, x: -sway * size, turn: tilt[0] },
      { opacity, x: sway * size, y: -lift * size, turn: tilt[1], scale },
    ],
    ms: 2 * halfMs,
    pauseMs,
    pace: 'breathe',
  };
  loops.set(key, loop);
  return loop;
}
