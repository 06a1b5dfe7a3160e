import { type Point, polygon } from './paint.ts';

/** The pet's one soft drop, and cloth that hangs on it. */
export const BODY = 'M256 92c-98 0-166 92-166 196 0 104 70 170 166 170s166-66 166-170c0-104-68-196-166-196z';
const MIDDLE = 256;

const bezier = (a: number, b: number, c: number, d: number, t: number) =>
  a * (1 - t) ** 3 + 3 * b * (1 - t) ** 2 * t + 3 * c * (1 - t) * t ** 2 + d * t ** 3;

const EDGE: Point[] = Array.from({ length: 201 }, (_, index) => {
  const t = (index % 100) / 100;
  if (index === 200) return [256, 458];
  return index < 100
    ? [bezier(256, 354, 422, 422, t), bezier(92, 92, 184, 288, t)]
    : [bezier(422, 422, 352, 256, t), bezier(288, 392, 458, 458, t)];
});

/** Half the body's width at a height. */
export function halfWidth(y: number): number {
  const next = EDGE.findIndex(([, edgeY]) => edgeY >= y);
  if (next < 0) return 0;
  const [x1, y1] = EDGE[next];
  const [x0, y0] = EDGE[Math.max(0, next - 1)];
  const share = y1 === y0 ? 0 : (y - y0) / (y1 - y0);
  return x0 + (x1 - x0) * share - MIDDLE;
}

export type Wrap = {
  /** Heights at the sides, and how much lower the edge lies in the middle. */
  top: number;
  topDip?: number;
  bottom: number;
  bottomDip?: number;
  /** How far the cloth stands off the body. */
  out?: number;
  /** 0 follows the body's round underside, 1 falls straight from its widest place, more swings out. */
  hang?: number;
};

/** How far a corner of radius `r` draws in at a distance from its end. */
const rounded = (distance: number, r: number) =>
  distance < r ? r - Math.sqrt(Math.max(0, r * r - (r - distance) ** 2)) : 0;

/** A piece of cloth around the body, as seen from a little above. */
export function wrap({ top, topDip = 34, bottom, bottomDip = 14, out = 5, hang = 0 }: Wrap): string {
  const widest = halfWidth(Math.max(top, 292));
  const reach = (y: number) => {
    const body = halfWidth(Math.min(y, 457));
    const fall = Math.max(0, (y - 300) / 160);
    // Thick cloth lies close at its upper edge.
    const off = Math.min(out, 4 + (y - top) * 0.4);
    return y > 300 ? body + (widest - body) * Math.min(hang, 1) + Math.max(0, hang - 1) * 60 * fall + off : body + off;
  };
  const steps = 36;
  const side = Array.from({ length: steps + 1 }, (_, index): Point => {
    const y = top + ((bottom - top) * (1 - Math.cos((Math.PI * index) / steps))) / 2;
    return [reach(y) - rounded(y - top, 9), y];
  });
  const sag = (y: number, dip: number, width: number) =>
    Array.from({ length: steps - 1 }, (_, index): Point => {
      // Closer together towards the sides, where the edge turns.
      const across = Math.cos((Math.PI * (index + 1)) / steps);
      return [width * across, y + dip * (1 - across ** 2) ** 0.62];
    });
  const [topWidth] = side[0];
  const [bottomWidth] = side[steps];
  const points = [
    ...side,
    ...sag(bottom, bottomDip, bottomWidth),
    ...side.map(([x, y]): Point => [-x, y]).reverse(),
    ...sag(top, topDip, -topWidth),
  ];
  return polygon(points.map(([x, y]): Point => [MIDDLE + x, y]));
}
