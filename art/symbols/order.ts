/*
 * Builds the drawings for the schedule and bookkeeping achievements as strings of SVG markup, put
 * together once when the module loads. A drawing is a sum of pieces, and SVG paints in document
 * order, so a later piece covers an earlier one and the order of the + terms is part of the
 * picture. Coordinates run around the origin, with y growing downward. A drawing reused in
 * another, as the receipt is in lookUp, has to stand above it. index.ts spreads both exported
 * records into SYMBOLS, where a key repeated in a later record silently replaces the earlier one.
 */
import {
  at,
  ball,
  bothSides,
  circle,
  ellipse,
  group,
  heart,
  leafPath,
  lineOf,
  path,
  solid,
  sparkle,
  stroke,
} from '../paint.ts';
import { rod } from '../props.ts';
import { box, coin, GOLD, gleam, WOOD } from '../things.ts';
import { everyDay, INK } from './shapes.ts';

/**
 * The cells stand 25 units apart both ways and measure 17 by 18; a line in the cell's own colour,
 * 4 wide, adds 2 on every side, so gaps of 4 and 3 remain. The rows mix numbers and strings, and
 * String(color) settles the type.
 */
const timetable =
  box(-42, -38, 84, 78, 9, '#fffdf6') +
  solid('M-42 -20V-29Q-42 -38 -33 -38H33Q42 -38 42 -29V-20Z', '#4fb0a8') +
  [
    [-33, -12, '#ffb09c'],
    [-8, -12, '#ffdf8a'],
    [17, 13, '#a9c8f4'],
    [-33, 13, '#a6e0c0'],
    [17, -12, '#e6ebf0'],
    [-8, 13, '#e6ebf0'],
  ]
    .map(([x, y, color]) => path(`M${x} ${y}h17v18h-17Z`, String(color), { line: String(color), width: 4 }))
    .join('');

/**
 * The half disc is the left one, as its arc runs counterclockwise from top to bottom. It paints
 * over part of the ball's edge, which is why a bare circle follows. The rays step by 40 degrees
 * from -40 to 160; 200, 240 and 280 are left out, since they would point at the night half.
 */
const sunAndMoon =
  ball([0, 0], 43, '#ffd05c') +
  path('M0 -43A43 43 0 0 0 0 43Z', '#5a68b4') +
  circle([0, 0], 43, 'none', { line: '#8a6a4c' }) +
  at([-20, -4], path('M5 -15A15 15 0 1 0 13 8A13 13 0 0 1 5 -15Z', '#ffe9a6')) +
  at(
    [20, -2],
    circle([0, 0], 8, '#ff9f4a') +
      [-60, -20, 20, 60, 100, 140]
        .map((turn) => group(stroke('M0 -13V-16', '#ff9f4a', 4), `rotate(${turn + 20})`))
        .join(''),
  );

/**
 * A leaf is first turned about its tip at the origin and then moved up by 6; the other way round,
 * the four tips would no longer meet in one point.
 */
const clover =
  rod('M2 8Q4 30 16 42', '#5fae7c', 6) +
  [45, 135, 225, 315]
    .map((turn) =>
      at(
        [0, -6],
        group(
          solid('M0 0C-14 -8 -24 -28 -12 -35C-5 -39 0 -33 0 -29C0 -33 5 -39 12 -35C24 -28 14 -8 0 0Z', '#74c98a'),
          `rotate(${turn})`,
        ),
      ),
    )
    .join('');

const owl =
  bothSides(solid('M14 -34L34 -46L36 -20Z', '#9a7a64')) +
  solid('M-38 6C-38 -26 -22 -38 0 -38C22 -38 38 -26 38 6C38 32 22 44 0 44C-22 44 -38 32 -38 6Z', '#b08c74') +
  solid('M-20 22C-20 8 20 8 20 22C20 36 10 43 0 43C-10 43 -20 36 -20 22Z', '#f0dcc6', { width: 3 }) +
  bothSides(
    circle([16, -8], 15, '#fff6dc', { line: '#7a5a48', width: 3.5 }) +
      circle([14, -7], 7.5, INK) +
      circle([12, -10], 2.6, '#fff'),
  ) +
  path('M-6 3H6L0 14Z', '#ffb03c', { line: '#a8662c', width: 3 });

/**
 * A link is stroked twice along the same path, 17 wide and then 10, which leaves a border of 3.5
 * on either side. The path reaches from -4 to 38 and its mirror image from -38 to 4, so the links
 * overlap by 8.
 */
const chain = group(
  bothSides(
    path(`M38 0a16 16 0 0 1 -16 16h-10a16 16 0 0 1 0 -32h10a16 16 0 0 1 16 16Z`, 'none', {
      line: lineOf('#6fb8d8'),
      width: 17,
    }) +
      path(`M38 0a16 16 0 0 1 -16 16h-10a16 16 0 0 1 0 -32h10a16 16 0 0 1 16 16Z`, 'none', {
        line: '#8fd0ea',
        width: 10,
      }),
  ) +
    stroke('M-4 -16H8', '#5f9fc4', 10) +
    stroke('M-12 -16H12', '#ffc94f', 10),
  'rotate(-35)',
);

/** By achievement. */
export const SCHEDULE: Readonly<Record<string, string>> = {
  schedule_course_first: timetable,
  schedule_shift_week: sunAndMoon,
  schedule_weeks_4: clover,
  schedule_night_5: owl,
  schedule_linked_5: chain,
};

const receipt =
  solid('M-28 -44H28V42L19 35L9 43L0 35L-9 43L-19 35L-28 42Z', '#fffdf6') +
  stroke('M-17 -28H17M-17 -14H6M-17 0H12', '#c9cfd8', 5.5) +
  at([8, 17], coin, { size: 0.3 });

const thickLedger =
  path('M-30 -28H38V46H-24Z', '#fff6df', { line: '#b99a70' }) +
  stroke('M36 -18V40M31 -20V42', '#d9c09a', 3) +
  box(-40, -42, 70, 80, 8, '#c9694f') +
  stroke('M-28 -40V36', '#8f4030', 5) +
  at([4, -4], coin, { size: 0.42 });

/**
 * The coin comes first so that the body hides its lowest 2 units: it ends near -24, while the back
 * rises to -26.
 */
const piggy =
  at([4, -36], coin, { size: 0.26 }) +
  bothSides(solid('M14 26H26V43H14Z', '#f2a0b0')) +
  solid('M-44 6C-44 -16 -24 -26 0 -26C26 -26 42 -12 42 8C42 28 24 36 0 36C-26 36 -44 28 -44 6Z', '#ffb9c4') +
  solid('M-26 -20L-38 -36L-14 -27Z', '#f2a0b0') +
  ellipse([-38, 8], 9, 11, '#ff9db0', { line: '#a8566a', width: 3.5 }) +
  circle([-41, 8], 2, '#a8566a') +
  circle([-35, 8], 2, '#a8566a') +
  circle([-22, -4], 4, INK) +
  stroke('M-6 -18H12', '#a8566a', 5.5);

const stream =
  solid('M-38 -22H12V20Q12 26 6 26H-32Q-38 26 -38 20Z', '#6cbfa8') +
  rod('M-34 -18C-34 -48 8 -48 8 -18', '#6cbfa8', 5) +
  rod('M10 10L32 -16', '#6cbfa8', 8) +
  solid('M24 -26L42 -12L36 -4L18 -18Z', '#8fdcc4') +
  [
    [30, 8],
    [42, 14],
    [33, 28],
    [44, 36],
  ]
    .map(([x, y]) => circle([x, y], 4.5, GOLD, { line: '#b97f2c', width: 2.5 }))
    .join('') +
  at([-13, 2], heart(10, '#eafff6'));

/**
 * On each rod one bead sits above the bar at -5 and two below it, at 6 and 17, 16 and 4, or 6 and
 * 18. A bead reaches 6 from its centre, so 18 is the lowest place before the frame at 24.
 */
const abacus =
  box(-46, -34, 92, 68, 8, '#b9744a') +
  path('M-36 -24H36V24H-36Z', '#fff0d4') +
  [-24, 0, 24]
    .map(
      (x, index) =>
        stroke(`M${x} -24V24`, '#8a5636', 4) +
        [-15, index === 1 ? 16 : 6, index === 2 ? 18 : index === 1 ? 4 : 17]
          .map((y) => ellipse([x, y], 10, 6, ['#ef6a55', '#ffb03c', '#4fa8a0'][index], { line: '#6b3f2c', width: 2.5 }))
          .join(''),
    )
    .join('') +
  stroke('M-38 -5H38', '#b9744a', 5);

/**
 * fill-opacity thins only the filling of the lens, so the receipt shows through while the rim
 * stays full. The handle starts 19 units from the lens centre, under the rim at 20.
 */
const lookUp =
  at([-8, 0], receipt, { size: 0.84 }) +
  rod('M26 24L42 42', '#e88a5f', 9) +
  circle([13, 10], 20, '#dff3ff', { line: '#4a7fb0', width: 7, extra: 'fill-opacity="0.85"' }) +
  at([13, 10], coin, { size: 0.2 });

const signpost =
  rod('M0 -42V46', WOOD, 7) +
  solid('M-34 -34H28L44 -22L28 -10H-34Z', '#74c9ae') +
  solid('M34 -4H-28L-44 8L-28 20H34Z', '#ffc94f') +
  stroke('M-20 -22H16M-18 8H20', '#fffdf0', 5.5);

const treasure =
  solid('M-42 0C-42 -34 42 -34 42 0Z', '#c98a5c') +
  [-22, 0, 20].map((x, index) => circle([x, -3], 10 + (index % 2) * 2, GOLD, { line: '#b97f2c', width: 3 })).join('') +
  box(-44, 2, 88, 40, 6, '#b9744a') +
  bothSides(stroke('M28 6V38', '#ffd98a', 7)) +
  box(-10, -4, 20, 22, 5, GOLD) +
  circle([0, 7], 3.6, '#8a5a2c');

/**
 * The quarter is drawn at the top right and turned clockwise, so the colours go top right, bottom
 * right, bottom left, top left. The emblems further down are placed by hand in that same order:
 * whoever moves a colour has to move its emblem too.
 */
const seasons =
  [
    ['#ffc2d0', 0],
    ['#8fd8a0', 90],
    ['#ffb869', 180],
    ['#b4d8f6', 270],
  ]
    .map(([color, turn]) => path('M0 0V-44A44 44 0 0 1 44 0Z', String(color), { extra: `transform="rotate(${turn})"` }))
    .join('') +
  stroke('M0 -43V43M-43 0H43', '#fff', 5) +
  circle([0, 0], 44, 'none', { line: '#a8745c' }) +
  at(
    [20, -20],
    [0, 72, 144, 216, 288].map((turn) => group(ellipse([0, -7], 5, 6.5, '#f2708c'), `rotate(${turn})`)).join('') +
      circle([0, 0], 4, '#ffe08a'),
  ) +
  at([20, 20], circle([0, 0], 9, '#ffd75e', { line: '#e09a2c', width: 3 })) +
  at([-20, 20], group(path(leafPath(28, 17), '#e0643f'), 'translate(-11 8) rotate(-40)')) +
  at([-20, -20], [0, 60, 120].map((turn) => group(stroke('M0 -11V11', '#fff', 4.5), `rotate(${turn})`)).join(''));

/**
 * The yellow slice spans about 115 degrees, roughly a third of the pie. The red one is moved 9
 * right and 11 up from the pie's centre at -2 4, so it looks pulled out.
 */
const shares =
  ball([-2, 4], 40, '#8fc8ea') +
  solid('M-2 4L-2 -36A40 40 0 0 0 -38 21Z', '#ffc94f') +
  at([7, -7], solid('M0 0V-40A40 40 0 0 1 38 12Z', '#f28e78'));

/**
 * flatMap gives one flat list of nine keys. With map, join would turn the inner lists into text
 * with commas between the keys.
 */
const calculator =
  box(-34, -45, 68, 90, 10, '#7f8fd8') +
  box(-25, -36, 50, 22, 4, '#e2fbe8', 3) +
  stroke('M4 -25H16', '#3f7a5c', 5) +
  [-17, 0, 17].flatMap((x) => [0, 16, 32].map((y) => circle([x, y], 6, x === 17 ? '#ffb03c' : '#fff'))).join('');

const strongbox =
  bothSides(box(20, 36, 14, 10, 3, '#5a7a94', 3.5)) +
  box(-44, -42, 88, 82, 11, '#7fa4c0') +
  box(-33, -31, 66, 60, 7, '#a9c8dc', 3.5) +
  ball([0, -1], 18, GOLD) +
  [0, 60, 120].map((turn) => at([0, -1], group(stroke('M0 -12V12', '#a3702a', 4.5), `rotate(${turn})`))).join('') +
  circle([0, -1], 5, '#fff0bf');

const wallet =
  solid('M-30 -26L26 -38L32 -18H-30Z', '#9fe0b8', { width: 3.5 }) +
  box(-43, -24, 86, 64, 11, '#c98a5c') +
  stroke('M-32 -12H28', '#ecc49a', 4, 'stroke-dasharray="7 7"') +
  box(14, -2, 34, 22, 9, '#dba878') +
  circle([27, 9], 5, GOLD);

const ingot =
  solid('M-48 -14C-40 -20 -30 -10 -22 -4H22C30 -10 40 -20 48 -14C46 16 30 36 0 36C-30 36 -46 16 -48 -14Z', GOLD) +
  solid('M-24 -2C-24 -34 24 -34 24 -2C14 8 -14 8 -24 -2Z', '#ffdf85') +
  gleam(-8, -16, 8, 4.5) +
  at([34, -34], sparkle(12, '#fff')) +
  stroke('M-26 18Q0 30 26 18', '#e09f34', 5);

/** By achievement. */
export const BOOKKEEPING: Readonly<Record<string, string>> = {
  bookkeeping_first: receipt,
  bookkeeping_20: thickLedger,
  bookkeeping_100: piggy,
  bookkeeping_300: stream,
  bookkeeping_1000: abacus,
  bookkeeping_days_7: lookUp,
  bookkeeping_days_30: signpost,
  bookkeeping_days_100: treasure,
  bookkeeping_days_365: seasons,
  bookkeeping_budget_first: shares,
  bookkeeping_budget_6: calculator,
  bookkeeping_budget_12: strongbox,
  engagement_bookkeeping_streak_7: everyDay('#ffb03c', wallet),
  engagement_bookkeeping_total_14: ingot,
};
