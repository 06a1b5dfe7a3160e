/*
 * Draws the pictures for home, jobs, toys and the catching game, and supplies the colours and
 * small helpers that the achievement symbols build on as well. Drawings are bare SVG fragments
 * without a frame, so they can be shrunk, turned and nested in one another; icon is the final
 * step, which wraps a fragment for showing on its own. The exported tables lead from a name to a
 * finished fragment. The drawings are computed on loading, from top to bottom, so a colour or
 * helper has to stand above the first drawing that uses it.
 */
import {
  at,
  ball,
  bothSides,
  boxPath,
  circle,
  darker,
  ellipse,
  group,
  heart,
  leafPath,
  lighter,
  lineOf,
  lit,
  path,
  solid,
  star,
  starPath,
  stroke,
  svg,
} from './paint.ts';

/**
 * The things of the pet's house, each drawn around the origin in a square of 100. They are seen at the size of a
 * fingertip: a few round shapes, one colour that tells it from its neighbours, no line that would vanish.
 */

const CREAM = '#fff6e4';
export const LEAF = '#7ccb8c';
/**
 * CORAL, GOLD and WOOD also colour achievement symbols, so a new value here repaints those too.
 */
export const CORAL = '#f28e78';
export const GOLD = '#ffc94f';
export const WOOD = '#d79a63';

/**
 * x and y are the top left corner, not the middle: a box at -42 -38 that is 84 wide and 78 high
 * ends at 42 40. Mind that line is a width here, while sprig takes a colour under the same name.
 */
export const box = (x: number, y: number, width: number, height: number, r: number, color: string, line = 4) =>
  solid(boxPath(x, y, width, height, r), color, { width: line });

/** The pet's own sign: what belongs to its house bears it somewhere. Stamped on something it has no line. */
export const sprig = (color = LEAF, size = 1, line: string | null = lineOf(color)) =>
  at(
    [0, 0],
    bothSides(path(leafPath(17, 11), color, { line, width: 2.5 }), -24) + stroke('M0 0V9', line ?? color, 4.5),
    {
      size,
    },
  );

/**
 * The turn names x and y as its centre, so the spot tilts in place. Without them it would swing
 * around the origin and land somewhere else.
 */
export const gleam = (x: number, y: number, rx = 6, ry = 3.5, turn = -35) =>
  ellipse([x, y], rx, ry, '#fff', { opacity: 0.75, extra: `transform="rotate(${turn} ${x} ${y})"` });

const bowl =
  path('M-35 -4C-36 -26 -18 -36 0 -36C18 -36 36 -26 35 -4Z', '#fffdf8', { line: '#c9a58e' }) +
  stroke('M-18 -20L-13 -22M-3 -27L2 -27M13 -20L18 -18M-7 -14L-2 -15M5 -16L10 -14', '#e6cdb8', 4) +
  at([0, -35], sprig(LEAF, 0.9)) +
  solid('M-45 -8Q0 2 45 -8C45 22 26 39 0 39C-26 39 -45 22 -45 -8Z', CORAL) +
  solid('M-17 37H17L14 46H-14Z', darker(CORAL, 0.1)) +
  at([0, 17], heart(11, CREAM));

/**
 * The crescent is two arcs between the same ends: the long way round with radius 28, then back
 * with 23. The ends are about 48.4 apart, more than twice 23, so SVG enlarges that radius to about
 * 24.2 and the way back becomes a half circle.
 */
const moonOnPillow =
  solid(
    'M-42 8Q-46 0 -36 0Q0 -8 36 0Q46 0 42 8Q47 24 42 38Q46 47 36 45Q0 38 -36 45Q-46 47 -42 38Q-47 24 -42 8Z',
    '#b9bdf2',
  ) +
  stroke('M-30 10Q0 4 30 10', '#e9eaff', 4, 'stroke-dasharray="1 8"') +
  solid('M6 -46A28 28 0 1 0 30 -4A23 23 0 0 1 6 -46Z', '#ffd766') +
  at([27, -32], star(9, '#fff0b0'));

const openBook =
  solid('M0 -22Q-24 -36 -47 -26V30Q-24 22 0 36Q24 22 47 30V-26Q24 -36 0 -22Z', '#5cb893') +
  path('M0 -23Q-21 -38 -40 -31V20Q-20 14 0 27Q20 14 40 20V-31Q21 -38 0 -23Z', '#fffaf0', {
    line: '#b99a70',
    width: 3,
  }) +
  stroke('M0 -20V24', '#dcc7a0', 4) +
  stroke('M-31 -16Q-20 -18 -10 -12M-31 -3Q-20 -5 -10 1', '#cdb58d', 4.5) +
  at([20, -6], heart(11, CORAL));

/**
 * The handle is a line without a fill, so its border comes from stroking one path twice: 12 wide
 * under 5 leaves 3.5 on either side. Both strokes need the identical path, or the border slips.
 * Other thin parts further down are made the same way.
 */
const satchel =
  stroke('M-15 -22C-15 -44 15 -44 15 -22', lineOf(WOOD), 12) +
  stroke('M-15 -22C-15 -44 15 -44 15 -22', WOOD, 5) +
  box(-45, -24, 90, 64, 13, WOOD) +
  solid('M-45 -12Q-45 -24 -33 -24H33Q45 -24 45 -12V0Q20 16 0 16Q-20 16 -45 0Z', lighter(WOOD, 0.28)) +
  box(-10, 6, 20, 18, 5, GOLD, 3);

/**
 * The panels bulge to about 31 outside and 10 inside, which leaves a cream strip of about 20 in
 * the middle. At the top and bottom they run over the ball's edge, so a bare circle draws it once
 * more.
 */
export const beachBall =
  ball([0, 0], 43, '#fff6e4') +
  path('M0 -43C-41 -26 -41 26 0 43C-13 17 -13 -17 0 -43Z', '#ff9b86') +
  path('M0 -43C41 -26 41 26 0 43C13 17 13 -17 0 -43Z', '#6fc3b2') +
  circle([0, 0], 43, 'none', { line: '#a8745c' }) +
  gleam(-17, -22, 9, 5.5);

/**
 * Two discs of the same radius lie 5 apart, and the darker one below shows as the thickness of the
 * coin. The whole reaches from -45 to 46, so a user who sets it at size 0.3 gets a coin about 27
 * high.
 */
export const coin =
  ball([0, 3], 43, darker(GOLD, 0.18)) +
  ball([0, -2], 43, GOLD) +
  circle([0, -2], 32, lighter(GOLD, 0.35), { line: '#e0a03a', width: 3.5 }) +
  at([0, 2], sprig('#e79f35', 1.35)) +
  gleam(-20, -22, 9, 5);

const mortarboard =
  solid('M-28 -4V22Q0 38 28 22V-4Z', '#3f8f8a') +
  solid('M-5 -35Q0 -37 5 -35L45 -16Q50 -13 45 -10L5 9Q0 11 -5 9L-45 -10Q-50 -13 -45 -16Z', '#56b0a4') +
  stroke('M0 -13L35 -2V18', lineOf(GOLD), 8) +
  stroke('M0 -13L35 -2V18', GOLD, 4) +
  solid('M29 17H41L44 36Q35 41 26 36Z', GOLD, { width: 3 });

const shirtOnHanger =
  stroke('M0 -24V-30Q11 -32 9 -41Q5 -49 -5 -44', lineOf(WOOD), 9) +
  stroke('M0 -24V-30Q11 -32 9 -41Q5 -49 -5 -44', WOOD, 4) +
  solid(
    'M-14 -26Q0 -14 14 -26L30 -20Q41 -14 47 4L31 12L27 7V36Q27 42 20 42H-20Q-27 42 -27 36V7L-31 12L-47 4Q-41 -14 -30 -20Z',
    '#83d0b8',
  ) +
  solid('M0 -10Q-16 -20 -18 -8Q-18 4 0 -4Q18 4 18 -8Q16 -20 0 -10Z', CORAL, { width: 3 }) +
  stroke('M-19 28H19', CREAM, 5);

/** On the buttons of home and house. */
export const HOME_ICONS = {
  feed: bowl,
  rest: moonOnPillow,
  study: openBook,
  work: satchel,
  play: beachBall,
  coin,
  education: mortarboard,
  wardrobe: shirtOnHanger,
};

/** As white and round as who lives in it, under a leaf. */
export const house =
  path('M-34 -6C-42 20 -40 42 -28 43H28C40 42 42 20 34 -6Z', '#fffaf4', { line: '#a98272' }) +
  solid('M-12 43V24Q-12 10 0 10Q12 10 12 24V43Z', WOOD) +
  circle([6, 28], 2.6, '#fff0c0') +
  bothSides(circle([25, 14], 6.5, '#ffe08a', { line: '#c08a4a', width: 3 })) +
  solid('M-48 4C-44 -24 -20 -38 0 -40C20 -38 44 -24 48 4C36 12 24 -2 12 4C4 9 -4 9 -12 4C-24 -2 -36 12 -48 4Z', LEAF, {
    line: '#35875f',
  }) +
  stroke('M-30 -12Q-18 -26 -4 -30', '#e6fbd2', 5) +
  at([0, -38], sprig('#8fdc92', 0.95));

const bucketAndBroom =
  stroke('M34 -46L12 14', lineOf(WOOD), 12) +
  stroke('M34 -46L12 14', WOOD, 6) +
  solid('M2 10L20 17L22 43Q4 46 -14 33Z', GOLD) +
  stroke('M4 24L-1 33M13 27L10 38', '#c98a34', 3.5) +
  solid('M-46 -10H-4L-9 34Q-25 40 -41 34Z', '#7fc4e8') +
  ellipse([-25, -10], 21, 6.5, '#dff5ff', { line: '#46749a', width: 3.5 }) +
  circle([-32, -19], 8, '#fff', { line: '#8fc3de', width: 3 }) +
  circle([-17, -18], 6, '#fff', { line: '#8fc3de', width: 3 }) +
  circle([-25, -33], 4.5, '#fff', { line: '#8fc3de', width: 2.5 });

/**
 * The pin's point at 0 -4 lies on the tape, which begins at -8, so it seems to stand on the
 * parcel.
 */
const parcelOnItsWay =
  box(-38, -8, 76, 52, 7, '#e2ad72') +
  solid('M-38 -1Q-38 -8 -31 -8H31Q38 -8 38 -1V8H-38Z', '#f2cb98', { width: 3.5 }) +
  path('M-9 -8H9V22L0 16L-9 22Z', CREAM, { line: '#c39a6c', width: 3 }) +
  solid('M0 -4C-16 -20 -19 -27 -19 -33A19 17 0 0 1 19 -33C19 -27 16 -20 0 -4Z', '#f2705c') +
  circle([0, -32], 7.5, '#fff');

/**
 * The straw ends at -20, and the lid, painted later, covers -27 to -15: the straw seems to come
 * out of it.
 */
const bubbleTea =
  stroke('M10 -20L20 -48', '#3f8f8a', 11) +
  stroke('M10 -20L20 -48', '#8fe0cc', 5) +
  solid('M-30 -18H30L23 39Q22 45 15 45H-15Q-22 45 -23 39Z', '#f1c9a0') +
  path('M-28 -4Q-14 4 0 -4Q14 -12 28 -4L27 -18H-28Z', '#fff3e2') +
  [
    [-11, 34],
    [2, 37],
    [14, 33],
    [-5, 24],
    [9, 23],
  ]
    .map(([x, y]) => circle([x, y], 5, '#6a3d2d'))
    .join('') +
  box(-36, -27, 72, 12, 6, '#ffffff') +
  at([0, 8], heart(8, CORAL));

/**
 * The paper slip ends at -14 and the body starts at -18, so the slip seems to rise from behind it.
 */
const till =
  solid('M-18 -46H12V-14H-18Z', '#fffdf6', { line: '#b9a58c', width: 3 }) +
  stroke('M-11 -36H5M-11 -27H0', '#c9b79c', 4) +
  solid('M-34 -18H34L44 16H-44Z', '#63bdb0') +
  box(4, -12, 24, 12, 4, '#d9fbef', 3) +
  [-24, -11, 2, 15, 28]
    .filter((x) => x < 28)
    .map((x) => circle([x, 8], 4, CREAM))
    .join('') +
  [-22, -10].map((x) => circle([x, -5], 4, CREAM)).join('') +
  box(-46, 14, 92, 29, 7, '#4a9c92') +
  box(-11, 23, 22, 10, 5, GOLD, 3);

/**
 * The pages of a book end exactly where its cover does on the right, at 40, 44 and 34 from the
 * bottom up, so the cream reaches the open side. Moving or widening a book means changing both its
 * box and its pages.
 */
const pileOfBooks =
  box(-42, 20, 82, 22, 6, '#e87f6c') +
  path('M-30 26H40V36H-30Q-35 31 -30 26Z', CREAM) +
  box(-36, -2, 80, 22, 6, '#5aa6d8') +
  path('M-24 4H44V14H-24Q-29 9 -24 4Z', CREAM) +
  box(-44, -24, 78, 22, 6, '#7cc795') +
  path('M-32 -18H34V-8H-32Q-37 -13 -32 -18Z', CREAM) +
  solid('M6 -24H20V-4L13 -10L6 -4Z', GOLD, { width: 3 }) +
  at([-14, -29], sprig(LEAF, 1.1));

/**
 * The tube is built upright around its own origin from three boxes and then turned by 14 as one
 * piece, which keeps its parts in line. It follows the arm and lies over it where they meet.
 */
const microscope =
  stroke('M6 -18C40 -18 42 24 14 34', '#39587a', 15) +
  stroke('M6 -18C40 -18 42 24 14 34', '#7fa8d8', 7) +
  box(-34, 32, 70, 13, 6, '#5c86bd') +
  box(-34, 14, 40, 9, 4, '#b7d2ee', 3.5) +
  at(
    [-8, -14],
    box(-10, -18, 20, 36, 5, '#eaf3fb') +
      box(-7, 16, 14, 12, 3, '#5c86bd', 3.5) +
      box(-8, -32, 16, 15, 4, '#5c86bd', 3.5),
    { turn: 14 },
  ) +
  circle([-20, 14], 4.5, CORAL);

const laptop =
  box(-38, -36, 76, 56, 8, '#6d78c9') +
  box(-30, -28, 60, 40, 4, '#eefcff', 2.5) +
  stroke('M-25 -6H-11L-5 -19L5 5L11 -6H25', '#f2705c', 5.5) +
  solid('M-38 20H38L48 34Q49 40 42 40H-42Q-49 40 -48 34Z', '#c9d0f2') +
  stroke('M-11 31H11', '#8088b8', 5);

const roundFlask =
  path('M-11 -42H11V-13L36 26Q43 42 28 42H-28Q-43 42 -36 26L-11 -13Z', '#f6fcff', { line: '#5f8798' }) +
  path('M-21 8Q-8 0 2 8Q12 14 21 8L32 27Q37 38 27 38H-27Q-37 38 -32 27Z', lit('#a98ae0')) +
  circle([-10, 24], 5, '#fff', { opacity: 0.85 }) +
  circle([9, 28], 3.8, '#fff', { opacity: 0.85 }) +
  box(-17, -48, 34, 10, 5, '#d6e6ee') +
  circle([25, -25], 6, '#cdb6f2', { line: '#8d6cc8', width: 3 }) +
  circle([33, -41], 4, '#cdb6f2', { line: '#8d6cc8', width: 2.5 });

const wardRound =
  box(-44, -38, 88, 62, 8, WOOD) +
  box(-36, -30, 72, 46, 4, '#4f9a7c', 2.5) +
  stroke('M-24 -16H-6M-24 -5H-12', '#dff5e6', 5) +
  path('M12 -21H22V-12H31V-2H22V7H12V-2H3V-12H12Z', '#fff') +
  stroke('M-30 20C-30 46 4 46 4 26', '#2f5366', 10) +
  stroke('M-30 20C-30 46 4 46 4 26', '#86b4c8', 4.5) +
  ball([4, 27], 10.5, '#e6eef2') +
  circle([4, 27], 4, '#8fb0be');

/** By job. */
export const JOB_ICONS = {
  chores: bucketAndBroom,
  delivery: parcelOnItsWay,
  waiter: bubbleTea,
  cashier: till,
  clerk: pileOfBooks,
  tech: microscope,
  dev: laptop,
  research: roundFlask,
  prof: wardRound,
};

const rubberBall =
  ball([0, 2], 42, '#f2705c') +
  path('M-41 -6Q0 16 41 -6Q43 8 39 17Q0 38 -39 17Q-43 8 -41 -6Z', CREAM, { line: '#a3433a', width: 3 }) +
  at([0, 14], star(11)) +
  gleam(-17, -22, 10, 6);

const bone = (color: string) =>
  path('M-15 -5C-15 -14 -29 -13 -26 -3C-33 2 -27 13 -18 9H18C27 13 33 2 26 -3C29 -13 15 -14 15 -5Z', color, {
    line: '#b99a70',
    width: 3,
  });

const puzzlePiece =
  solid(
    'M-38 -26H-12C-18 -46 18 -46 12 -26H38V-4C18 -10 18 28 38 22V42H12C18 24 -18 24 -12 42H-38V22C-50 28 -50 -10 -38 -4Z',
    '#74c3e6',
  ) + at([-1, 4], group(bone('#fffaf0'), 'rotate(-32) scale(0.8)'));

/**
 * The tail starts at 18, above the leaf's lowest point at 22, and is drawn first so that the leaf
 * hides the join.
 */
const ginkgoKite =
  stroke('M2 18Q-6 30 6 36Q18 42 10 49', '#a8754a', 4) +
  solid('M0 22C-8 6 -26 -2 -46 -8C-42 -32 -22 -46 -4 -42L0 -30L4 -42C22 -46 42 -32 46 -8C26 -2 8 6 0 22Z', '#ffcb45') +
  stroke('M0 16V-22M-4 6Q-18 -12 -32 -16M4 6Q18 -12 32 -16M-2 4Q-10 -16 -16 -32M2 4Q10 -16 16 -32', '#fff0b8', 3.5) +
  solid('M6 35L-8 28V42ZM6 35L20 28V42Z', CORAL, { width: 3 });

/**
 * One colour gives the whole cell: strongly lightened for the body, darkened for the large spot
 * and unchanged for the small ones.
 */
const cell = (color: string) =>
  path('M-12 2Q-14 -12 -2 -11Q9 -14 12 -3Q14 11 3 11Q-10 13 -12 2Z', lighter(color, 0.72)) +
  circle([3, 2], 4.5, darker(color, 0.2)) +
  circle([-6, -3], 2, color) +
  circle([-3, 6], 1.8, color) +
  circle([3, -7], 1.8, color);

/**
 * The blocks are 42 wide with their middles at -22 and 22, so the lower two keep a gap of 2 before
 * their lines are added. As const keeps every row a typed triple, which is why no Number or String
 * is needed here.
 */
const cellBlocks = (
  [
    [-22, 21, '#f28e78'],
    [22, 21, '#6cbfe0'],
    [0, -22, '#8fd07f'],
  ] as const
)
  .map(([x, y, color]) => at([x, y], box(-21, -21, 42, 42, 8, color) + cell(color)))
  .join('');

/**
 * The crank starts at 36 under a box that ends at 37, so it seems to enter the side.
 */
const musicBox = group(
  solid('M-38 0L-43 -34Q-43 -41 -35 -41H21Q29 -41 31 -34L36 0Z', '#f7c9d4') +
    at([-5, -19], star(12)) +
    stroke('M36 22H46V6', '#8f5a3c', 9) +
    stroke('M36 22H46V6', GOLD, 4) +
    box(-43, -2, 80, 44, 8, '#e58aa2') +
    stroke('M-32 33H26', '#fbd9e2', 5) +
    stroke('M-9 18V4L9 0V14', '#fff', 5) +
    circle([-14, 18], 6, '#fff') +
    circle([4, 14], 6, '#fff'),
  'translate(-1 0)',
);

const handheld =
  box(-47, -29, 94, 58, 22, '#7fd0bc') +
  box(-22, -20, 44, 40, 6, '#3d5a66', 3) +
  at([0, 4], sprig('#a6ee9f', 1.2)) +
  stroke('M-34 -7V7M-41 0H-27', '#fff', 6.5) +
  circle([33, -7], 5, CORAL) +
  circle([36, 7], 5, GOLD);

/** By toy. */
export const TOY_ICONS = {
  ball: rubberBall,
  puzzle: puzzlePiece,
  kite: ginkgoKite,
  blocks: cellBlocks,
  music_box: musicBox,
  console: handheld,
};

/**
 * The ends lie at 6 and the control point at 0, so the middle of the mouth rises by 3 and its
 * corners turn down.
 */
const hush = (color: string) => stroke('M-9 6Q0 0 9 6', color, 4.5);

/** Eyes under lowered brows: what is better not caught looks back. */
const grudge = (color: string) =>
  bothSides(circle([10, -5], 4.5, color) + stroke('M4 -10L17 -16', color, 4.5)) + at([0, 4], hush(color));

/**
 * The brows fall from -12 outside to -5 inside, and the pupils sit 2 nearer the middle than the
 * eyes: both make the scowl.
 */
const imp =
  bothSides(solid('M11 -28Q26 -32 24 -48Q42 -36 33 -16Z', '#ffd766')) +
  solid('M-40 10C-40 -18 -22 -32 0 -32C22 -32 40 -18 40 10C40 32 24 42 0 42C-24 42 -40 32 -40 10Z', '#9a7fd6') +
  bothSides(circle([14, 3], 8, '#fff') + circle([12, 5], 4.5, '#3d2a5c') + stroke('M5 -5L23 -12', '#4c3578', 5)) +
  path('M-16 19Q0 30 18 16Q14 34 0 34Q-12 34 -16 19Z', '#5b2f55') +
  path('M-9 23.5L-3 25L-7 31Z', '#fff');

const gloom =
  stroke('M-20 30L-24 42M2 32L-2 45M23 30L19 42', '#5f9fce', 7) +
  solid('M-28 26Q-48 24 -46 6Q-44 -10 -28 -10Q-24 -36 2 -36Q24 -36 28 -14Q47 -12 47 7Q46 25 28 26Z', '#8798ad') +
  at([0, 4], grudge('#33435a'));

/**
 * Twenty points 18 degrees apart lie in turn at radius 47 and 31, which gives ten spikes. Sine
 * serves for x and negative cosine for y, so the round starts at the top and goes clockwise: index
 * 0 gives M0 -47 and index 1 gives L10 -29. The number of points must stay even, or two inner or
 * outer points would meet at the seam.
 */
const burr =
  solid(
    `${Array.from({ length: 20 }, (_, index) => {
      const turn = (index * Math.PI) / 10;
      const r = index % 2 ? 31 : 47;
      return `${index ? 'L' : 'M'}${Math.round(Math.sin(turn) * r)} ${Math.round(-Math.cos(turn) * r)}`;
    }).join('')}Z`,
    '#e5573f',
  ) + at([0, 3], grudge('#5c1d17'));

const sandglass =
  path('M-23 -34H23C23 -12 6 -8 6 0C6 8 23 12 23 34H-23C-23 12 -6 8 -6 0C-6 -8 -23 -12 -23 -34Z', '#effaff', {
    line: '#5f88b0',
  }) +
  path('M-17 -20H17C14 -9 3 -7 0 2C-3 -7 -14 -9 -17 -20Z', GOLD) +
  path('M-18 32C-16 18 -6 18 0 11C6 18 16 18 18 32Z', GOLD) +
  box(-33, -46, 66, 13, 6, '#6fb4e6') +
  box(-33, 33, 66, 13, 6, '#6fb4e6');

const closedBook =
  box(-36, -42, 72, 84, 9, '#5cb893') +
  path('M-27 26H33V36H-27Q-32 31 -27 26Z', '#fffaf0') +
  stroke('M-24 -40V22', '#3f8f72', 5) +
  at([6, -8], heart(14, '#fff0cf'));

/** What falls in the catching game: those worth catching shine in warm colours. */
export const CATCH_PIECES = {
  coin,
  star:
    path(starPath(42, 5, 0.56), lit(GOLD), { line: '#c98a2c', width: 6 }) +
    path(starPath(38, 5, 0.56), lit(GOLD), { line: lighter(GOLD, 0.2), width: 5 }) +
    gleam(-12, -10, 7, 4),
  book: closedBook,
  hourglass: sandglass,
  imp,
  cloud: gloom,
  burr,
};

/**
 * The frame starts at -52 -52 and is 104 wide and high, 2 more on every side than the square of
 * 100, so that outlines at the edge are not cut off. It expects a bare fragment, such as an entry
 * of the tables above.
 */
export const icon = (drawing: string) => svg(drawing, [-52, -52, 104, 104]);
