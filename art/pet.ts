import { BODY } from './body.ts';
import { drawFace, type Face } from './face.ts';
import {
  at,
  ball,
  both,
  circle,
  clipTo,
  ellipse,
  group,
  leafPath,
  lighter,
  linear,
  linearBetween,
  lineOf,
  lit,
  mirrored,
  type Point,
  path,
  radial,
  solid,
  stroke,
  svg,
} from './paint.ts';

/** What every picture of the pet shows: 1 wide, 1.17 high. */
const VIEW = [26, -41, 460, 538] as const;
const FUR = '#f7bd66';
const PAW = '#f5b55c';
const LINE = lineOf(FUR);

type Arm = {
  hand: Point;
  /** How far the elbow stands out from the straight line. */
  bend?: number;
};

type Sleeve = { color: string; cuff?: string; width?: number };

/** One thing that the pet does: its limbs and face, and what belongs to the moment. */
export type Pose = {
  face: Face;
  left: Arm;
  right: Arm;
  /** The right arm when the outfit has something to carry; without one there is no hand free for it. */
  carrying?: Arm;
  /** Degrees, about the feet. */
  tilt?: number;
  /** Points off the ground. */
  lift?: number;
  /** Above 1 the body sinks together. */
  squash?: number;
  /** Degrees that the sprout hangs to the side. */
  droop?: number;
  /** Something stands before the pet up to here. */
  hiddenLeftOf?: number;
  /** Held before the body, under the paws. */
  held?: string;
  front?: string;
};

/** What the pet wears, each piece drawn on the standing pet. */
export type Outfit = {
  behind?: string;
  /** On the torso, from the innermost layer outwards. */
  cloth?: string;
  sleeves?: Sleeve;
  neck?: string;
  /** Before the eyes. */
  face?: string;
  head?: string;
  /** How far the sprout rises through what sits on the head. */
  headHeight?: number;
  shoes?: string;
  /** Around the origin, where the paw holds it. */
  carries?: string;
  /** Light and small things in the air, where the moment has none of its own. */
  around?: string;
};

const fur = radial(
  [
    [0, '#fff6dd'],
    [0.42, '#ffe2a6'],
    [0.82, '#f8bd66'],
    [1, '#eba04a'],
  ],
  [0.4, 0.26],
  0.82,
);
const belly = radial(
  [
    [0, '#fffdf6'],
    [0.7, '#fff3d6'],
    [1, '#ffedc4', 0.5],
  ],
  [0.5, 0.4],
  0.62,
);
const ground = radial([
  [0, '#2b2038', 0.26],
  [0.6, '#2b2038', 0.14],
  [1, '#2b2038', 0],
]);

function sprout(droop: number, rise: number): string {
  const leaf = linear(
    [
      [0, '#bdeaa0'],
      [0.5, '#74c98b'],
      [1, '#3f9d6f'],
    ],
    [0, 0],
    [1, 1],
  );
  const vein = (length: number) =>
    stroke(`M10 -1Q${length * 0.4} -9 ${length * 0.78} -6`, '#e2f7cf', 3, 'opacity="0.7"');
  const blade = (turn: number, length: number, flip = 1) =>
    group(
      path(leafPath(length, length * 0.46), leaf, { line: '#2f8560', width: 4 }) + vein(length),
      `translate(262 50) scale(${flip} 1) rotate(${turn})`,
    );
  const stem =
    stroke('M256 104C253 84 255 66 262 50', '#2f8560', 12) + stroke('M256 104C253 84 255 66 262 50', '#5cb97f', 6);
  return group(
    stem + blade(-14 + droop * 0.7, 82, -1) + blade(-24 + droop, 78),
    `translate(0 ${-rise}) rotate(${droop * 0.25} 256 104)`,
  );
}

const ear =
  path('M306 140C318 96 350 68 386 70C406 78 410 132 378 190Z', lit(FUR), { line: LINE }) +
  path('M330 140C338 112 358 92 380 90C391 100 390 134 366 176Z', '#ffc9b0');

const foot = (shoes?: string) =>
  shoes
    ? solid('M272 452C270 430 294 424 318 426C346 428 364 444 362 464C360 476 276 476 272 464Z', shoes) +
      stroke('M276 464Q318 472 358 464', lighter(shoes, 0.75), 6)
    : solid('M272 456C272 438 292 430 314 430C340 430 358 442 358 458C358 474 272 474 272 456Z', '#eeaa50');

const tail = solid('M384 408C424 424 466 398 462 346C456 322 430 330 424 346C418 366 404 372 386 366Z', FUR);

const SHOULDER: Point = [392, 346];

const between = (from: Point, to: Point, share: number): Point => [
  from[0] + (to[0] - from[0]) * share,
  from[1] + (to[1] - from[1]) * share,
];
const distance = ([x1, y1]: Point, [x2, y2]: Point) => Math.hypot(x2 - x1, y2 - y1);

/** The way of the right arm, as far as a share of it. */
function limb({ hand, bend = 18 }: Arm) {
  const straight = distance(SHOULDER, hand) || 1;
  const [x, y] = between(SHOULDER, hand, 0.5);
  const elbow: Point = [
    x + ((hand[1] - SHOULDER[1]) / straight) * bend,
    y - ((hand[0] - SHOULDER[0]) / straight) * bend,
  ];
  return {
    length: (straight + distance(SHOULDER, elbow) + distance(elbow, hand)) / 2,
    upTo(share: number) {
      const middle = between(SHOULDER, elbow, share);
      const end = between(middle, between(elbow, hand, share), share);
      return { end, path: `M${SHOULDER.join(' ')}Q${middle.join(' ')} ${end.join(' ')}` };
    },
  };
}

/** Towards the shoulder a colour fades into what is under it. */
const fading = (color: string, hand: Point, from: number, to: number) =>
  linearBetween(
    [
      [from, color, 0],
      [to, color],
    ],
    SHOULDER,
    hand,
  );

const shine = (d: string, color: string, hand: Point, width: number) =>
  stroke(d, fading(lighter(color, 0.3), hand, 0.2, 0.5), width * 0.36, 'transform="translate(-4 -5)" opacity="0.6"');

/** Without a line at the shoulder, so that it grows out of the body. */
function bareArm(arm: Arm): string {
  const { hand } = arm;
  const { path } = limb(arm).upTo(1);
  return (
    stroke(path, fading(lineOf(PAW), hand, 0.24, 0.5), 48) +
    stroke(path, fading(PAW, hand, -0.2, 0.2), 40) +
    shine(path, PAW, hand, 40)
  );
}

function sleevedArm(arm: Arm, { color, cuff = lighter(color, 0.5), width = 46 }: Sleeve): string {
  const { hand } = arm;
  const { length, upTo } = limb(arm);
  // The paw looks out, however long the arm.
  const { path, end: wrist } = upTo(Math.max(0.5, 1 - 25 / length));
  const turn = (Math.atan2(hand[1] - wrist[1], hand[0] - wrist[0]) * 180) / Math.PI;
  const half = width / 2;
  return (
    stroke(path, lineOf(color), width + 8) +
    stroke(path, color, width) +
    shine(path, color, hand, width) +
    ball(hand, 23, PAW) +
    at(wrist, solid(`M-6 ${-half - 3}Q2 0 -6 ${half + 3}L6 ${half + 2}Q14 0 6 ${-half - 2}Z`, cuff), { turn })
  );
}

/** The right one. */
const drawArm = (arm: Arm, sleeve?: Sleeve) => (sleeve ? sleevedArm(arm, sleeve) : bareArm(arm));

const flip = ([x, y]: Point): Point => [512 - x, y];

/** The pet with its shadow, to be placed in a drawing. */
export function petFigure(pose: Pose, outfit: Outfit = {}): string {
  const { tilt = 0, lift = 0, squash = 1, droop = 0 } = pose;
  const carrying = outfit.carries ? pose.carrying : undefined;
  const leftArm = mirrored(drawArm({ ...pose.left, hand: flip(pose.left.hand) }, outfit.sleeves));
  const figure = [
    outfit.behind,
    tail,
    both(foot(outfit.shoes)),
    both(ear),
    path(BODY, fur, { line: LINE }),
    !outfit.cloth && ellipse([256, 376], 106, 76, belly),
    circle([196, 148], 30, '#fff', {
      opacity: 0.35,
      extra: 'transform="rotate(-28 196 148) scale(1 0.55) translate(0 121)"',
    }),
    outfit.cloth,
    outfit.neck,
    drawFace(pose.face),
    outfit.face,
    outfit.head && sprout(droop, outfit.headHeight ?? 0) + outfit.head,
    !outfit.head && sprout(droop, 0),
    pose.held,
    leftArm,
    carrying && at(carrying.hand, outfit.carries ?? ''),
    drawArm(carrying ?? pose.right, outfit.sleeves),
  ];
  // In the air it is a little smaller, so that the tallest hat stays in the picture.
  const size = lift ? 0.95 : 1;
  const stance = `translate(0 ${-lift}) rotate(${tilt} 256 462) translate(256 462) scale(${size * squash} ${size / squash}) translate(-256 -462)`;
  const pet = [
    ellipse([256, 470], 150 - lift * 0.9, 17 - lift * 0.08, ground),
    group(figure.filter(Boolean).join(''), stance),
    !pose.front && outfit.around,
  ]
    .filter(Boolean)
    .join('');
  const seen = pose.hiddenLeftOf && clipTo(`M${pose.hiddenLeftOf} -100H600V600H${pose.hiddenLeftOf}Z`);
  return (seen ? group(pet, '', `clip-path="${seen}"`) : pet) + (pose.front ?? '');
}

export const drawPet = (pose: Pose, outfit?: Outfit) => svg(petFigure(pose, outfit), VIEW);
