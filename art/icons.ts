import { at, circle, group, linear, path, radial, sparkle, svg } from './paint.ts';
import { petFigure } from './pet.ts';
import { POSES } from './poses.ts';

/** The launcher cuts circles, drops and squares out of a picture; only the middle two thirds are always seen. */
const SIDE = 512;

const sky = path(
  `M0 0H${SIDE}V${SIDE}H0Z`,
  linear(
    [
      [0, '#dff3e6'],
      [0.55, '#bfe3d2'],
      [1, '#8ecbb8'],
    ],
    [0.2, 0],
    [0.8, 1],
  ),
);

const light = circle(
  [256, 230],
  250,
  radial([
    [0, '#fffdf0', 0.85],
    [0.6, '#fffdf0', 0.3],
    [1, '#fffdf0', 0],
  ]),
);

const scenery =
  sky +
  light +
  path('M0 392C90 356 170 420 256 392C342 364 430 424 512 384V512H0Z', '#ffffff', { opacity: 0.34 }) +
  path('M0 432C90 396 170 460 256 432C342 404 430 464 512 424V512H0Z', '#ffffff', { opacity: 0.4 });

const pet = (size: number, y: number) =>
  group(petFigure(POSES.idle), `translate(256 ${y}) scale(${size}) translate(-256 -260)`);

const frame = [0, 0, SIDE, SIDE] as const;

export const appIcon = () =>
  svg(scenery + at([70, 150], sparkle(24, '#fffbe4')) + at([446, 112], sparkle(17, '#fffbe4')) + pet(1.2, 328), frame);

export const iconBackground = () => svg(scenery, frame);
export const iconForeground = () => svg(pet(0.8, 294), frame);

/** One colour: the launcher takes only the shape. */
export const iconMonochrome = () => {
  const face =
    'M256 92c-98 0-166 92-166 196 0 104 70 170 166 170s166-66 166-170c0-104-68-196-166-196z' +
    'M164 240a26 32 0 1 0 52 0a26 32 0 1 0 -52 0zM296 240a26 32 0 1 0 52 0a26 32 0 1 0 -52 0z' +
    'M222 284q14 28 34 10q20 18 34 -10l-12 -6q-12 17 -22 2q-10 15 -22 -2z';
  const ears =
    'M306 110C324 78 360 66 386 70C404 80 408 124 388 176Z M206 110C188 78 152 66 126 70C108 80 104 124 124 176Z';
  const leaves =
    'M250 96C249 82 252 66 258 54C236 66 192 52 178 16C208 0 252 16 262 44C268 10 312 -8 340 8C336 40 300 60 268 56C262 68 262 84 262 96Z';
  return svg(
    group(
      `<path fill="#ffffff" fill-rule="evenodd" d="${face}"/><path fill="#ffffff" d="${ears}"/><path fill="#ffffff" d="${leaves}"/>`,
      'translate(256 270) scale(0.72) translate(-256 -240)',
    ),
    frame,
  );
};
