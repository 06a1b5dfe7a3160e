/*
 * Offers the frames and marks that several medals share, as functions returning SVG markup. Those
 * that take content draw their own ground first and put the content on top: calendar moves it down
 * and everyDay shrinks it, while sheet and speech leave it where the caller drew it.
 */
import { bothSides, circle, ellipse, group, lighter, lineOf, path, solid, stroke } from '../paint.ts';
import { box, sprig } from '../things.ts';

/** What returns on several medals, drawn around the origin in a square of 100 as all symbols are. */

export const INK = '#3f5573';

/**
 * The same check mark is stroked twice, the first time 7 wider, so 3.5 of the line colour show on
 * either side.
 */
export const tick = (color: string, width = 12) =>
  stroke('M-20 1L-6 16L21 -15', lineOf(color), width + 7) + stroke('M-20 1L-6 16L21 -15', color, width);

/**
 * Every step is two thirds of r. With r 15 the outline starts at -5 -15 and goes on in steps of
 * 10, reaching 15 on all four sides.
 */
export const cross = (r: number, color: string) =>
  path(
    `M${-r / 3} ${-r}h${r / 1.5}v${r / 1.5}h${r / 1.5}v${r / 1.5}h${-r / 1.5}v${r / 1.5}h${-r / 1.5}v${-r / 1.5}h${-r / 1.5}v${-r / 1.5}h${r / 1.5}Z`,
    color,
  );

export const sheet = (content = '', lines: readonly number[] = []) =>
  solid('M-32 -40Q-32 -45 -27 -45H15L33 -27V40Q33 45 28 45H-27Q-32 45 -32 40Z', '#fffdf6') +
  path('M15 -45V-27H33Z', '#dfe3ea', { line: '#a9adb8', width: 3 }) +
  lines.map((y) => stroke(`M-20 ${y}H20`, '#c3cad6', 5)).join('') +
  content;

/**
 * The bubble without its tail runs from -40 to 26, so content that should sit in its middle has to
 * be raised by 7.
 */
export const speech = (color: string, content = '') =>
  solid('M-44 -22Q-44 -40 -26 -40H26Q44 -40 44 -22V8Q44 26 26 26H-4L-24 44L-22 26H-26Q-44 26 -44 8Z', color) + content;

/**
 * Below the coloured head the page runs from -14 to 42; its middle is 14, hence the shift of the
 * content.
 */
export const calendar = (color: string, content: string) =>
  box(-40, -36, 80, 78, 11, '#fffdf6') +
  solid('M-40 -14V-25Q-40 -36 -29 -36H29Q40 -36 40 -25V-14Z', color) +
  bothSides(stroke('M19 -44V-29', lineOf(color), 9) + stroke('M19 -44V-29', '#fff', 3.5)) +
  group(content, 'translate(0 14)');

/** One dot for each day of a week without a gap. */
export const everyDay = (color: string, content: string) =>
  Array.from({ length: 7 }, (_, index) =>
    group(circle([0, -43.5], 5.5, color, { line: lineOf(color), width: 2.5 }), `rotate(${(index * 360) / 7})`),
  ).join('') + group(content, 'scale(0.7)');

/** The pet's head. `eyes` are drawn at their height. */
export const head = (eyes = bothSides(ellipse([16, 6], 6.5, 8, '#46291d') + circle([14, 3], 2.4, '#fff'))) =>
  group(sprig('#7ccb8c', 1.35), 'translate(0 -37)') +
  path('M0 -28C28 -28 43 -6 43 14C43 36 24 44 0 44C-24 44 -43 36 -43 14C-43 -6 -28 -28 0 -28Z', '#fffdfb', {
    line: '#b0887a',
  }) +
  bothSides(ellipse([29, 18], 8, 5.5, '#ffb1ab')) +
  eyes +
  stroke('M-7 17Q-3.5 23 0 18Q3.5 23 7 17', '#7d4736', 3.5);

/**
 * The leaf's foot lies at the origin, so laurel can turn a lighter twin by 75 degrees about that
 * same point.
 */
const laurelLeaf = (color: string) => path('M0 0Q-11 -9 -5 -20Q9 -15 0 0Z', color, { line: lineOf(color), width: 2.5 });

/** Two branches that meet at the bottom. */
export const laurel = (color: string, r = 42) =>
  bothSides(
    [100, 78, 56, 34, 12]
      .map((turn) =>
        group(
          laurelLeaf(color) + group(laurelLeaf(lighter(color, 0.2)), 'rotate(75)'),
          `rotate(${-turn + 180}) translate(0 ${-r}) rotate(-100)`,
        ),
      )
      .join(''),
  );
