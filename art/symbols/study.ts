/*
 * Draws the pictures for the learning and focus achievements and gathers them in STUDY, which
 * index.ts merges into SYMBOLS. The constants are SVG strings, layered from back to front. Some
 * entries put a drawing into a frame from shapes.ts, and the word books share one function that
 * combines a book's colour and mark with how far it has been read. The module is evaluated from
 * top to bottom, so a drawing must stand above whatever uses it, and WORDBOOKS above STUDY, whose
 * entries already call wordbook on loading.
 */
import {
  at,
  ball,
  bothSides,
  circle,
  darker,
  ellipse,
  group,
  heart,
  leafPath,
  lineOf,
  path,
  solid,
  star,
  stroke,
} from '../paint.ts';
import { rod, text } from '../props.ts';
import { box, CORAL, GOLD, gleam, sprig } from '../things.ts';
import { calendar, cross, everyDay, INK, sheet, speech, tick } from './shapes.ts';

const BLUE = '#6cb0e4';
const GREEN = '#6cc08b';
const STEEL = '#b9cbd8';

/**
 * Drawn upright and then turned as a whole, which brings the tip from 0 47 to about -25 40. In
 * first_answer the size of 0.92 and the shift by 8 -6 put it near -15 31, just above the scribbled
 * line, so angle, size and shift belong together.
 */
const pencil = group(
  box(-11, -34, 22, 58, 2, GOLD) +
    path('M-4 -32H4V22H-4Z', '#ffe2a0') +
    solid('M-11 24L0 47L11 24Z', '#ffe9cf') +
    path('M-4.5 37L0 47L4.5 37Z', INK) +
    box(-11, -46, 22, 13, 5, '#ff9b9b'),
  'rotate(32)',
);

/**
 * The bar ends at 24, under plates that begin at 20. The inner plate is drawn after the outer one
 * and overlaps it by 1, so no gap opens between them.
 */
const dumbbell = group(
  rod('M-24 0H24', STEEL, 8) + bothSides(box(36, -15, 11, 30, 5, darker(CORAL, 0.12)) + box(20, -25, 17, 50, 7, CORAL)),
  'rotate(-28)',
);

const nib =
  box(-15, -46, 30, 30, 8, '#5f8fd6') +
  solid('M-17 -18H17L23 8L0 47L-23 8Z', GOLD) +
  stroke('M0 8V40', '#a3702a', 4) +
  circle([0, 4], 6, '#a3702a');

const inkAndQuill =
  solid('M-42 8Q-42 -2 -32 -2H6Q16 -2 16 8V34Q16 44 6 44H-32Q-42 44 -42 34Z', '#5a72b8') +
  box(-28, -14, 30, 14, 4, '#7f95d2') +
  path('M-32 20H6V26Q6 34 -2 34H-24Q-32 34 -32 26Z', '#dfe7fb') +
  stroke('M-12 -8Q4 -30 26 -42', '#8f7a66', 5) +
  solid('M-4 -12C2 -40 26 -50 46 -46C44 -26 30 -6 4 -10Z', '#fffaf0') +
  stroke('M4 -14Q20 -24 36 -38', '#cdb99f', 4);

/**
 * Both halves of the needle share their base and are turned as one group, so they stay opposite.
 * At 38 degrees the points fall between the marks, which stand at right angles.
 */
const compass =
  ball([0, 0], 44, GOLD) +
  circle([0, 0], 33, '#fffdf4', { line: '#c98f3a', width: 3.5 }) +
  [0, 90, 180, 270].map((turn) => group(stroke('M0 -28V-24', '#b99a70', 5), `rotate(${turn})`)).join('') +
  group(path('M0 -26L9 0H-9Z', '#ef6a55') + path('M0 26L9 0H-9Z', '#7fa8d8') + circle([0, 0], 4, '#fff'), 'rotate(38)');

const whale =
  stroke('M-12 -22Q-14 -38 -26 -38M-12 -22Q-10 -38 2 -38', '#8fd0f4', 6) +
  solid('M28 6C30 -8 24 -16 18 -24Q32 -26 36 -14Q42 -24 50 -18C50 -4 44 4 38 12Z', '#5a9fd8') +
  solid('M-46 10C-46 -14 -24 -20 -8 -18C14 -16 22 4 36 4C40 26 16 42 -10 40C-34 38 -46 28 -46 10Z', '#6cb4ea') +
  path('M-44 18Q-20 26 6 20Q2 38 -14 38Q-38 36 -44 18Z', '#eef9ff') +
  circle([-26, 6], 4.5, INK);

/**
 * Four bars through the centre give eight spokes. The ring goes on top, 17 wide and then 10, for a
 * border of 3.5; its outer edge lies at 35.5 and the bars reach 43, so their ends stick out as
 * handles.
 */
const helm =
  [0, 45, 90, 135].map((turn) => group(rod('M0 -43V43', '#c98a56', 7), `rotate(${turn})`)).join('') +
  circle([0, 0], 27, 'none', { line: lineOf('#d79a63'), width: 17 }) +
  circle([0, 0], 27, 'none', { line: '#e2a970', width: 10 }) +
  ball([0, 0], 11, GOLD);

const flame =
  solid(
    'M2 -47C6 -28 34 -16 34 14C34 34 20 46 0 46C-20 46 -34 34 -34 14C-34 -2 -24 -10 -20 -24C-10 -20 -8 -12 -8 -6C2 -14 4 -30 2 -47Z',
    '#ff8a4c',
  ) + path('M2 -8C4 4 18 10 18 25C18 36 10 41 0 41C-10 41 -18 35 -18 25C-18 16 -10 14 -9 6C-2 8 2 2 2 -8Z', '#ffd766');

/**
 * The disc is set off to the lower left, which gives the arrow from its centre room to reach 46
 * -48 and still stay inside the square.
 */
const target =
  ball([-4, 4], 41, '#f2705c') +
  circle([-4, 4], 29, '#fff') +
  circle([-4, 4], 17, '#f2705c') +
  circle([-4, 4], 6, '#fff') +
  rod('M-4 4L32 -32', '#8a6a4c', 5) +
  solid('M26 -28L30 -44L46 -48L42 -32Z', BLUE, { width: 3 });

/**
 * With both flags at 1 the arc takes the long way round, clockwise. The arrowhead sits on its
 * start, not its end, so the movement reads the other way.
 */
const turnBack = rod('M-26 -20A34 34 0 1 1 -34 12', '#5fae9c', 12) + solid('M-42 -38L-12 -34L-34 -8Z', '#5fae9c');

/**
 * Handle and spout come first so that the belly covers their ends.
 */
const teapot =
  rod('M28 -4C50 -10 50 26 26 24', '#d98a6a', 7) +
  solid('M-28 10Q-38 8 -42 -12L-50 -16L-44 -22L-32 -18Q-28 -6 -20 -6Z', '#e89a78') +
  solid('M-32 6C-32 -18 32 -18 32 6C32 30 20 40 0 40C-20 40 -32 30 -32 6Z', '#f0a884') +
  solid('M-20 -12Q0 -28 20 -12Q0 -4 -20 -12Z', '#f7c6a8') +
  ball([0, -24], 5.5, GOLD) +
  stroke('M-8 -36Q-14 -42 -8 -49M8 -36Q2 -42 8 -49', '#d9ae98', 4.5) +
  at([0, 14], path(leafPath(26, 15), '#7ac08a'), { turn: -24 });

const elephant =
  bothSides(solid('M16 -26C40 -44 52 -12 42 12C36 22 22 16 18 6Z', '#a9b9dc')) +
  solid(
    'M-26 -8C-26 -30 26 -30 26 -8C26 10 16 16 14 24C12 44 -2 48 -14 42L-12 32C-4 36 -4 26 -8 18C-20 12 -26 4 -26 -8Z',
    '#bccaea',
  ) +
  bothSides(circle([12, -6], 4, INK)) +
  at([0, -34], sprig('#7ccb8c', 0.8));

/**
 * SVG applies a list of transforms from right to left: the number is tilted about the origin first
 * and moved afterwards.
 */
const fullMarks = sheet(
  group(text('100', 20, '#ee5a48', 4), 'translate(-1 -2) rotate(-8)') +
    stroke('M-20 22Q0 14 22 20M-16 32Q2 25 18 30', '#ee5a48', 4.5),
);

const deskLamp =
  box(-34, 34, 48, 12, 6, '#4f8f9e') +
  rod('M-12 34L-24 4L8 -20', '#6fb4bf', 6) +
  path('M-8 4L44 -4L48 34H2Z', '#fff0a8', { opacity: 0.8 }) +
  solid('M-6 -2C-6 -26 14 -42 32 -34L44 -6Q20 10 -6 -2Z', '#63b8ad') +
  ellipse([21, -1], 13, 6, '#fff6cf', { extra: 'transform="rotate(-10 21 -1)"' });

/**
 * The treads at 22, 4 and -14 rise by 18, and the light lines follow 3 below them; a changed step
 * needs both.
 */
const stairs =
  solid('M-44 42V22H-20V4H4V-14H28V-14H44V42Z', '#8fa4e4') +
  stroke('M-40 25H-22M-16 7H2M8 -11H40', '#dfe6ff', 5) +
  at([28, -32], star(17));

const shell =
  solid(
    'M0 40C-14 40 -16 32 -18 28C-40 16 -50 -8 -40 -22C-30 -40 -14 -42 0 -42C14 -42 30 -40 40 -22C50 -8 40 16 18 28C16 32 14 40 0 40Z',
    '#ffb9a4',
  ) + stroke('M0 28V-34M-7 26L-20 -30M7 26L20 -30M-13 23L-35 -14M13 23L35 -14', '#fff0e6', 5);

const smileBubble = speech(
  '#8fd6b6',
  bothSides(circle([12, -14], 4.5, '#2f6b57')) + stroke('M-13 2Q0 14 13 2', '#2f6b57', 5.5),
);

const envelope =
  box(-44, -30, 88, 62, 8, '#fff6e4') +
  stroke('M-40 28L-12 4M40 28L12 4', '#d9c09a', 4) +
  solid('M-42 -26Q-40 -30 -34 -30H34Q40 -30 42 -26L6 8Q0 13 -6 8Z', '#ffe5c0') +
  at([0, 4], heart(12, CORAL));

/**
 * The cards are turned by 14 and -6, so the corners of the back one show behind the front one. In
 * the opposite order it would cover the letters.
 */
const wordCards =
  group(box(-24, -34, 52, 66, 7, '#a9dcc8'), 'rotate(14)') +
  group(
    box(-30, -36, 56, 70, 7, '#fffdf6') + text('Aa', 21, '#3f8f72', 4) + stroke('M-18 22H14', '#c9e4d6', 5),
    'rotate(-6)',
  );

/**
 * x serves twice, as place and as tilt: the star at -18 is also turned by -18, so the tilts differ
 * without a further column. The glass is painted before the stars, which therefore keep their full
 * colour.
 */
const jarOfStars =
  box(-20, -46, 40, 13, 5, '#c99a6b') +
  solid('M-26 -32H26Q38 -26 38 -12V32Q38 44 26 44H-26Q-38 44 -38 32V-12Q-38 -26 -26 -32Z', '#d9f0fb') +
  [
    [-18, 26, 12, '#ffd75e'],
    [10, 30, 12, '#ff9f8c'],
    [24, 10, 11, '#8fd6b6'],
    [-4, 6, 12, '#ffd75e'],
    [-24, 0, 10, '#b9a4ee'],
    [10, -14, 10, '#ffd75e'],
  ]
    .map(([x, y, r, color]) => at([Number(x), Number(y)], star(Number(r), String(color)), { turn: Number(x) }))
    .join('') +
  stroke('M-29 -10V14', '#fff', 5);

const rowingBoat =
  rod('M-4 -44V8', '#b07a4c', 5) +
  solid('M2 -42C30 -34 36 -12 34 0H2Z', '#fffaf0') +
  rod('M-14 -2L-44 30', '#b07a4c', 5) +
  solid('M-42 8H42C38 30 26 36 0 36C-26 36 -38 30 -42 8Z', '#d79a63') +
  stroke('M-34 18H34', '#f4cf9f', 5) +
  stroke('M-48 42Q-36 34 -24 42Q-12 50 0 42Q12 34 24 42Q36 50 48 42', '#5fb4dc', 6);

const whiteCoat =
  solid('M-16 -42L-34 -34Q-44 -28 -46 0L-42 28H-28V44H28V28H42L46 0Q44 -28 34 -34L16 -42Z', '#ffffff') +
  path('M-16 -42L0 -8L16 -42Z', '#8fd0d8', { line: '#5f8f98', width: 3.5 }) +
  stroke('M0 -6V42M-28 28V2M28 28V2', '#a9b9c4', 4) +
  at([15, 14], cross(8, '#f2705c'));

const twoTongues =
  at([10, -10], speech('#7cc9d4', at([0, -7], cross(15, '#fff'))), { size: 0.78 }) +
  at([-14, 18], group(speech('#fffdf6', text('A', 34, '#3f8f9e', 8)), 'scale(0.62)'));

export const stethoscope =
  rod('M-24 -42V-20C-24 6 20 6 20 -20V-42', '#5fa8b8', 7) +
  rod('M-2 0V16C-2 46 34 46 34 20', '#5fa8b8', 7) +
  ball([34, 12], 14, '#e9f1f5') +
  circle([34, 12], 6, '#8fb0be') +
  bothSides(circle([22, -43], 5.5, INK));

const medicalFriend = group(stethoscope, 'translate(-4 -2) scale(0.94)') + at([-26, 24], heart(20, '#f2705c'));

/**
 * The marks are drawn around the origin, because wordbook places and scales them itself. Null as
 * the sprig's last argument takes the outline from its leaves, and its stem then gets the leaf
 * colour. The keys also form the type of wordbook's first parameter, so a book added here is
 * accepted there at once.
 */
const WORDBOOKS = {
  cet4: { color: '#6cc08b', mark: at([0, 5], sprig('#f4ffe6', 1.6, null)) },
  cet6: { color: '#5f9fe0', mark: star(17, '#fff3c0') },
  postgraduate: { color: '#f0995a', mark: path('M-20 13L-5 -14L4 0L10 -8L21 13Z', '#fff3e0') },
  medical: { color: '#4fb4b8', mark: cross(15, '#fff') },
  any: { color: '#8f84d6', mark: heart(15, '#fff0e6') },
};

/** Begun it lies closed with its ribbon near the front, half read it lies open, and at the end it wears a cap. */
export function wordbook(book: keyof typeof WORDBOOKS, part: 'begun' | 'half' | 'done'): string {
  const { color, mark } = WORDBOOKS[book];
  // Built ahead of the branches because 'begun' and 'done' both use it, while 'half' returns a
  // drawing of its own. The mark stands at 6 since the spine stripe at -22 leaves the cover
  // between there and 33.
  const closed =
    box(-33, -42, 66, 84, 8, color) +
    path('M-25 28H31V36H-25Q-30 32 -25 28Z', '#fffaf0') +
    stroke('M-22 -40V24', darker(color, 0.22), 5) +
    at([6, -8], mark);
  // The cover ends at 42, so the lowest 8 units of the ribbon hang out below it and the notch at
  // 44 stays visible.
  if (part === 'begun') return closed + solid('M13 28H25V50L19 44L13 50Z', '#ef6a55', { width: 3 });
  // The marks are nearly as pale as the page, so the mark gets a disc in the book's colour behind
  // it. At 0.58 a star of radius 17 shrinks to about 10 and fits the disc of 15.
  if (part === 'half') {
    return (
      solid('M0 -24Q-24 -38 -47 -28V28Q-24 20 0 34Q24 20 47 28V-28Q24 -38 0 -24Z', color) +
      path('M0 -24Q-21 -38 -40 -32V18Q-20 13 0 26Q20 13 40 18V-32Q21 -38 0 -24Z', '#fffaf0', {
        line: lineOf(color),
        width: 3,
      }) +
      stroke('M0 -21V23', '#dcc7a0', 4) +
      at([-20, -7], group(ball([0, 0], 15, color, { width: 2.5 }) + group(mark, 'scale(0.58)'))) +
      stroke('M10 -16Q20 -21 31 -19M10 -3Q20 -8 31 -6', '#cdb58d', 4.5)
    );
  }
  // Only 'done' is left here. At 0.76 and moved down by 12, the book reaches from about -20 to 44,
  // which frees the top for the cap. The cap follows the book so that it lies over the upper edge.
  return (
    at([0, 12], closed, { size: 0.76 }) +
    solid('M-18 -28V-12Q0 -3 18 -12V-28Z', darker(INK, 0.1)) +
    solid('M0 -49L44 -32L0 -15L-44 -32Z', INK) +
    stroke('M0 -32L34 -24V-6', GOLD, 4.5) +
    circle([34, -3], 5, GOLD)
  );
}

const clipboard =
  box(-33, -36, 66, 80, 8, '#c98f5f') +
  box(-25, -27, 50, 63, 4, '#fffdf6', 2.5) +
  box(-14, -45, 28, 16, 5, STEEL) +
  group(tick('#6cc08b', 9), 'translate(0 2) scale(0.8)') +
  stroke('M-14 25H14', '#cfd6e0', 5);

const deskBell =
  ball([0, -31], 7, '#e2a23c') +
  solid('M-40 22C-40 -12 -22 -26 0 -26C22 -26 40 -12 40 22Z', GOLD) +
  gleam(-18, -2, 11, 5, -58) +
  box(-46, 20, 92, 17, 7, '#7f6fc0') +
  stroke('M34 -30L42 -38M-34 -30L-42 -38', '#c9a0f0', 5.5);

const bolt = solid('M10 -48L-32 8H-5L-13 48L32 -12H5Z', '#ffc93c');

const calmQuestion = speech(
  '#a795e6',
  stroke('M-12 -20C-11 -36 14 -35 13 -19C12 -8 1 -9 1 3', '#fff', 8.5) + circle([1, 15], 5.5, '#fff'),
);

/**
 * The petals go from the outer pair inward and the single middle one comes last, in front. They
 * share a foot near 0 32, which holds the flower together.
 */
const lotus =
  ellipse([0, 36], 44, 9, '#7cc9a4', { line: '#3f8f72', width: 3.5 }) +
  bothSides(solid('M2 32C20 32 44 22 46 0C30 -6 14 6 2 32Z', '#ffb6cb')) +
  bothSides(solid('M0 32C18 26 32 6 27 -22C10 -16 0 4 0 32Z', '#ffc9d8')) +
  solid('M0 33C-16 14 -16 -18 0 -40C16 -18 16 14 0 33Z', '#ffdde6');

const stool =
  bothSides(rod('M22 2L32 42', '#c98a56', 7)) +
  stroke('M-27 24H27', lineOf('#c98a56'), 10) +
  stroke('M-27 24H27', '#c98a56', 4) +
  solid('M-42 -8Q-42 -26 -22 -26H22Q42 -26 42 -8Q42 6 26 6H-26Q-42 6 -42 -8Z', '#f2a58c') +
  stroke('M-26 -15Q0 -20 26 -15', '#ffe0d2', 5);

/**
 * The glow is the ground for the rest. The wick follows the wax and precedes the flame, which
 * covers its upper 3 units.
 */
const candleLight =
  circle([0, -26], 24, '#fff0a8', { opacity: 0.6 }) +
  solid('M-38 30Q0 50 38 30L28 20H-28Z', '#d99a4c') +
  box(-15, -8, 30, 38, 5, '#fffaf0') +
  stroke('M0 -8V-16', INK, 4) +
  solid('M0 -46C14 -30 14 -16 0 -13C-14 -16 -14 -30 0 -46Z', '#ff9f4a', { width: 3 });

const anchor =
  circle([0, -33], 9, 'none', { line: lineOf('#7f9cc4'), width: 12 }) +
  circle([0, -33], 9, 'none', { line: '#a9c2e4', width: 5 }) +
  rod('M0 -22V40M-20 -12H20', '#a9c2e4', 7) +
  rod('M-38 10Q-34 38 0 40Q34 38 38 10', '#a9c2e4', 7) +
  bothSides(solid('M28 16L38 -3L47 15Z', '#a9c2e4', { width: 3 }));

/**
 * A curve whose ends lie at 33 and whose control points lie at 18 rises only three quarters of the
 * way, to 21.75. The second stone, with ends at 12 and control points at 25, sinks to that same
 * 21.75, so the two touch. Changing one stone means working out its neighbour again.
 */
const stones =
  solid('M-44 33C-44 18 44 18 44 33C44 47 -44 47 -44 33Z', '#8f9db4') +
  solid('M-31 12C-31 -2 31 -2 31 12C31 25 -31 25 -31 12Z', '#b4bfd0') +
  solid('M-20 -9C-20 -21 20 -21 20 -9C20 3 -20 3 -20 -9Z', '#cfd7e2') +
  at([1, -24], sprig('#8fe09a', 1.5));

const clock =
  ball([0, 0], 45, '#f2a05c') +
  circle([0, 0], 34, '#fffdf6', { line: '#b9743a', width: 3 }) +
  [0, 90, 180, 270].map((turn) => group(stroke('M0 -28V-25', '#c9a27c', 5.5), `rotate(${turn})`)).join('') +
  stroke('M0 0V-20M0 0L14 9', INK, 6.5) +
  circle([0, 0], 4.5, '#ef6a55');

/**
 * The hull's top at -12 hides the foot of the tower, which goes down to -4.
 */
const submarine =
  rod('M4 -20V-40H18', GOLD, 7) +
  box(-14, -26, 32, 22, 7, '#f5b93c') +
  solid('M34 10L48 -8V30Z', '#e2a23c') +
  solid('M-46 12C-46 -8 -28 -12 0 -12C26 -12 40 -2 40 12C40 28 26 36 0 36C-28 36 -46 30 -46 12Z', GOLD) +
  [-24, 0, 22].map((x) => circle([x, 11], 8, '#bfe9fb', { line: '#a3702a', width: 4 })).join('');

const divingHelmet =
  solid('M-40 44Q-42 24 -30 18H30Q42 24 40 44Z', '#d08a4a') +
  ball([0, -8], 37, '#e6a860') +
  circle([0, -8], 23, '#b9e9f7', { line: '#8f5c2c', width: 7 }) +
  stroke('M-13 -14Q-8 -22 1 -23', '#fff', 5.5) +
  bothSides(ball([37, -6], 8, '#d08a4a')) +
  bothSides(circle([22, 33], 4, '#ffe2b0'));

/**
 * One path holds both heaps of sand, the lower one beginning at the second M. The lids come last
 * and hide 3 units of glass at either end. things.ts has a smaller sandglass of its own, which a
 * change here does not reach.
 */
const sandglass =
  path('M-27 -36H27C27 -12 8 -8 8 0C8 8 27 12 27 36H-27C-27 12 -8 8 -8 0C-8 -8 -27 -12 -27 -36Z', '#effaff', {
    line: '#6f84c4',
    width: 6,
  }) +
  path('M-20 -20H20C16 -9 3 -6 0 4C-3 -6 -16 -9 -20 -20ZM-21 34C-18 18 -7 18 0 11C7 18 18 18 21 34Z', GOLD) +
  box(-37, -48, 74, 15, 6, '#93a4ec', 5) +
  box(-37, 33, 74, 15, 6, '#93a4ec', 5);

/**
 * A wave is two curves that meet at 0, the left one arching up and the right one hanging down by
 * the same amount. For y 22 and half 44 the path is M-44 22Q-22 13 0 22Q22 31 44 22. This first
 * wave crosses the foot of the moon, which ends at 24, so the moon has to be painted earlier.
 */
const moonOverWater =
  ball([0, -10], 34, '#ffe9a6') +
  circle([-10, -18], 6, '#f2cf7a') +
  circle([11, -6], 8, '#f2cf7a') +
  circle([-6, 6], 4, '#f2cf7a') +
  [
    [22, 44, '#7fa4ea'],
    [35, 32, '#a9c4f6'],
  ]
    .map(([y, half, color]) =>
      stroke(
        `M${-Number(half)} ${y}Q${-Number(half) / 2} ${Number(y) - 9} 0 ${y}Q${Number(half) / 2} ${Number(y) + 9} ${half} ${y}`,
        String(color),
        8,
      ),
    )
    .join('');

/** By achievement. */
export const STUDY: Readonly<Record<string, string>> = {
  first_answer: stroke('M-40 40Q-24 30 -12 38Q4 48 20 38', '#5f8fd6', 6) + at([8, -6], pencil, { size: 0.92 }),
  answer_10: dumbbell,
  answer_50: nib,
  answer_100: sheet(at([10, 22], sprig('#6cc08b', 1.5)), [-20, -6, 8]),
  answer_500: inkAndQuill,
  answer_1000: compass,
  answer_2500: whale,
  answer_5000: helm,
  correct_10: flame,
  correct_100: ball([0, 0], 43, GREEN) + group(tick('#ffffff', 11), 'scale(1.1)'),
  correct_1000: target,
  review_1: turnBack,
  review_50: teapot,
  review_300: elephant,
  exam_full_score: fullMarks,
  study_days_1: calendar(GREEN, at([0, 6], sprig('#6cc08b', 1.7))),
  study_days_100: deskLamp,
  engagement_answer_streak_7: everyDay('#7fb8f0', group(pencil, 'scale(1.15)')),
  engagement_answer_total_14: stairs,
  learning_words_50: shell,
  learning_words_200: smileBubble,
  learning_words_500: envelope,
  learning_words_1000: wordCards,
  learning_words_3000: jarOfStars,
  learning_words_5000: rowingBoat,
  medical_english_words_100: whiteCoat,
  medical_english_words_500: twoTongues,
  medical_english_words_1000: medicalFriend,
  wordbook_cet4_25: wordbook('cet4', 'begun'),
  wordbook_cet4_50: wordbook('cet4', 'half'),
  wordbook_cet4_graduate: wordbook('cet4', 'done'),
  wordbook_cet6_25: wordbook('cet6', 'begun'),
  wordbook_cet6_50: wordbook('cet6', 'half'),
  wordbook_cet6_graduate: wordbook('cet6', 'done'),
  wordbook_postgraduate_25: wordbook('postgraduate', 'begun'),
  wordbook_postgraduate_50: wordbook('postgraduate', 'half'),
  wordbook_postgraduate_graduate: wordbook('postgraduate', 'done'),
  medical_english_25: wordbook('medical', 'begun'),
  medical_english_50: wordbook('medical', 'half'),
  learning_quiz_correct_50: clipboard,
  learning_quiz_correct_200: deskBell,
  learning_quiz_correct_500: bolt,
  learning_quiz_correct_1000: calmQuestion,
  focus_first: lotus,
  focus_sessions_5: stool,
  focus_sessions_20: candleLight,
  focus_sessions_50: anchor,
  focus_sessions_100: stones,
  focus_minutes_60: clock,
  focus_minutes_600: submarine,
  focus_minutes_3000: divingHelmet,
  focus_streak_7: everyDay('#ffd766', sandglass),
  focus_days_30: moonOverWater,
};
