import { both, circle, clipTo, ellipse, group, linear, type Point, path, radial, stroke } from './paint.ts';

type Eyes = 'open' | 'bright' | 'teary' | 'sleepy' | 'glad' | 'closed' | 'wink' | 'down';
type Mouth = 'smile' | 'laugh' | 'small' | 'wobble' | 'asleep' | 'flat' | 'pant';
type Brows = 'none' | 'worried' | 'keen' | 'curious';

export type Face = { eyes: Eyes; mouth: Mouth; brows?: Brows; look?: Point };

const DARK = '#3a2318';
const LIPS = '#80482c';
const EYE: Point = [322, 240];

const iris = linear([
  [0, '#2b1a13'],
  [0.55, '#3f271b'],
  [1, '#8a5432'],
]);

/** The right eye; the left one is its mirror, but keeps the light on the same side. */
function openEye(side: 1 | -1, [lookX, lookY]: Point, { rx = 26, ry = 32, gleam = 1 } = {}): string {
  const center: Point = [256 + side * (EYE[0] - 256) + lookX, EYE[1] + lookY];
  const [x, y] = center;
  return (
    ellipse(center, rx, ry, iris) +
    ellipse([x, y + ry * 0.6], rx * 0.62, ry * 0.24, '#c98a52', { opacity: 0.45 }) +
    circle([x - 7 + lookX * 0.3, y - 12 + lookY * 0.3], 9.5 * gleam, '#fff') +
    circle([x + 9, y + 9], 4.4 * gleam, '#fff', { opacity: 0.9 })
  );
}

const closedLine = (d: string) => stroke(d, DARK, 8);
const gladEye = closedLine('M298 250Q322 214 346 250');
const shutEye = closedLine('M298 238Q322 264 346 238') + stroke('M346 239l8 -3', DARK, 5);

function eyesOf(kind: Eyes, look: Point): string {
  const pair = (options?: Parameters<typeof openEye>[2], towards = look) =>
    openEye(-1, towards, options) + openEye(1, towards, options);
  switch (kind) {
    case 'open':
      return pair();
    case 'bright':
      return pair({ rx: 28, ry: 35, gleam: 1.3 });
    case 'teary':
      return (
        pair({ rx: 28, ry: 33, gleam: 1.25 }) +
        both(path('M303 260q19 9 38 0q-5 14 -19 14t-19 -14z', '#e4f6ff', { opacity: 0.8 }))
      );
    case 'sleepy': {
      // The lids hang over the eyes, lowest at the outside.
      const open = clipTo('M296 236Q322 232 352 252V290H290ZM216 236Q190 232 160 252V290H222Z');
      return (
        group(pair({ gleam: 0.8 }, [0, 2]), '', `clip-path="${open}"`) + both(closedLine('M295 237Q322 232 352 252'))
      );
    }
    case 'down':
      return pair({ ry: 25 }, [look[0], 12]) + both(closedLine('M296 246Q322 210 349 244'));
    case 'glad':
      return both(gladEye);
    case 'closed':
      return both(shutEye);
    case 'wink':
      return openEye(-1, look) + gladEye;
  }
}

const inside = linear([
  [0, '#7a2f2a'],
  [1, '#a8443a'],
]);

const nose = path('M247 270q9 -4 18 0q-1 9 -9 10q-8 -1 -9 -10z', LIPS);

const MOUTHS: Record<Mouth, string> = {
  smile: `${nose}${stroke('M235 286q10 14 21 1q11 13 21 -1', LIPS, 5.5)}`,
  laugh: `${nose}${path('M232 286q24 8 48 0q1 34 -24 35q-25 -1 -24 -35z', inside, { line: LIPS, width: 4 })}${path('M240 310q16 -13 32 0q-6 9 -16 10q-10 -1 -16 -10z', '#ff9d8c')}`,
  small: `${nose}${stroke('M248 291q8 6 16 0', LIPS, 5.5)}`,
  wobble: `${nose}${stroke('M236 295q7 -9 13 -2q7 7 14 0q7 -7 13 2', LIPS, 5.5)}`,
  asleep: `${nose}${ellipse([256, 294], 8, 6.5, inside, { line: LIPS, width: 3.5 })}`,
  flat: `${nose}${stroke('M243 294q13 -5 26 1', LIPS, 5.5)}`,
  pant: `${nose}${path('M241 289q15 -8 30 0q2 17 -15 18q-17 -1 -15 -18z', inside, { line: LIPS, width: 4 })}`,
};

const BROWS: Record<Brows, string> = {
  none: '',
  worried: both(stroke('M304 196q17 -1 32 13', '#b97834', 6.5)),
  keen: both(stroke('M306 194q13 -7 26 -5', '#b97834', 6.5)),
  curious: stroke('M300 192q20 -15 40 -2', '#b97834', 6.5) + stroke('M172 203q16 -6 34 0', '#b97834', 6.5),
};

const blush = radial([
  [0, '#ff7f6e', 0.62],
  [0.55, '#ff8f7a', 0.34],
  [1, '#ff8f7a', 0],
]);

export const drawFace = ({ eyes, mouth, brows = 'none', look = [0, 0] }: Face) =>
  both(ellipse([368, 284], 34, 26, blush)) + BROWS[brows] + eyesOf(eyes, look) + MOUTHS[mouth];
