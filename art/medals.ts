import {
  at,
  bothSides,
  boxPath,
  circle,
  clipTo,
  darker,
  group,
  lighter,
  linear,
  path,
  radial,
  solid,
  sparkle,
  star,
  stroke,
  svg,
  whiteEdge,
} from './paint.ts';
import { SYMBOLS } from './symbols/index.ts';
import { cross, head, laurel } from './symbols/shapes.ts';
import { stethoscope, wordbook } from './symbols/study.ts';
import { icon, sprig } from './things.ts';

/**
 * A medal is a frame in the colour of its rarity, a round ground in the colour of what it is for, and a symbol that
 * no other medal has. Most are seen no larger than a fingertip, so the symbol fills its ground.
 */

export const RARITIES = ['common', 'uncommon', 'rare', 'epic', 'legendary'] as const;
type Rarity = (typeof RARITIES)[number];

const around = (count: number, draw: (index: number) => string, from = 0) =>
  Array.from({ length: count }, (_, index) => group(draw(index), `rotate(${from + (index * 360) / count})`)).join('');

/** Metal has a line of its own deeper tone: a brown one would make it look like wood. */
const metal = (shape: string, color: string, width = 2.5) => solid(shape, color, { line: darker(color, 0.34), width });

/** A ring with the plate inside it, on which a picture lies. */
const ring = (color: string, plate: string, r = 43) =>
  metal(wave(40, r, 0), color) +
  circle([0, 0], (r + 35) / 2 + 0.8, 'none', { line: lighter(color, 0.62), width: 2.2 }) +
  circle([0, 0], 35, plate, { line: darker(color, 0.3), width: 2 });

const wave = (lobes: number, r: number, swell: number) =>
  `${Array.from({ length: lobes * 8 }, (_, index) => {
    const turn = (index / (lobes * 8)) * 2 * Math.PI;
    const out = r + Math.cos(turn * lobes) * swell;
    return `${index ? 'L' : 'M'}${(Math.sin(turn) * out).toFixed(2)} ${(-Math.cos(turn) * out).toFixed(2)}`;
  }).join('')}Z`;

const gem = (color: string) => metal('M0 -6L5.5 0L0 6L-5.5 0Z', color, 2);

const frameLeaf = (color: string) => metal('M0 5C-8 0 -8 -9 0 -14C8 -9 8 0 0 5Z', color, 2);

/** Each rarity is known by its outline alone: a coin, a wreath, a flower, a crest with stars, a sun. */
const FRAMES: Readonly<Record<Rarity, string>> = {
  common: ring('#a9c4ba', '#f4f7f5', 45),
  uncommon:
    bothSides(
      [163, 138, 113, 88, 63, 38]
        .map((turn, index) =>
          group(
            at([0, -40], frameLeaf(index % 2 ? '#8fd8a6' : '#b4e8b4'), { turn: -48, size: 0.86 }),
            `rotate(${turn})`,
          ),
        )
        .join(''),
    ) + ring('#74c79c', '#eef8f2', 41.5),
  rare:
    around(12, () => metal('M-12 -34C-14 -52 14 -52 12 -34Z', '#a9d8f7', 2)) +
    ring('#76b8ea', '#eff7fc', 41) +
    around(4, () => at([0, -42.5], gem('#f2fbff'))),
  epic:
    metal(wave(8, 43.5, 4.5), '#b698ea') +
    ring('#c9b2f2', '#f6f0fc', 40) +
    around(8, () => at([0, -43.5], star(5.6, '#ffd75e'))),
  legendary:
    around(8, () => metal('M-8 -36L0 -49.5L8 -36Z', '#ffb84a', 2)) +
    around(8, () => metal('M-8 -36L0 -47L8 -36Z', '#ffdb7a', 2), 22.5) +
    ring('#ffcf57', '#fff8e2', 42) +
    around(8, () => circle([0, -39.2], 2, '#f2705c'), 0),
};

export const medalFrame = (rarity: Rarity) => medal(FRAMES[rarity]);

/** What a medal is for gives its ground; the first that an id begins with counts. */
const GROUNDS: readonly (readonly [start: string, color: string])[] = [
  ['engagement_answer', '#a9d0f5'],
  ['engagement_login', '#ffd98a'],
  ['engagement_chat', '#cdbcf4'],
  ['engagement_bookkeeping', '#ffe08c'],
  ['medical_english', '#a8e0de'],
  ['wordbook', '#f7dfae'],
  ['learning_words', '#b0e4c8'],
  ['learning_quiz', '#d3c8f6'],
  ['focus', '#8f9fe0'],
  ['study_days', '#bfe6b4'],
  ['answer', '#b4d8f7'],
  ['first_answer', '#b4d8f7'],
  ['correct', '#ffe0b0'],
  ['review', '#f7d2c4'],
  ['exam', '#ffd0c8'],
  ['level', '#cdeaa8'],
  ['pet_study', '#ffe2a8'],
  ['work', '#cfe0ea'],
  ['career', '#cfe0ea'],
  ['rest', '#d6d4f8'],
  ['feed', '#ffe6b8'],
  ['play', '#c6ecf0'],
  ['affection', '#ffd6dc'],
  ['first_pat', '#ffd6dc'],
  ['login', '#ffd98a'],
  ['invite', '#c4e6da'],
  ['schedule', '#b4e2e4'],
  ['bookkeeping', '#ffe9a8'],
  ['mipo_sticker', '#e0d0f6'],
  ['contribution', '#56699c'],
  ['first_contribution', '#ffd9b0'],
];

/** The rarer, the more light lies on the ground. */
const LIGHT: Readonly<Record<Rarity, string>> = {
  common: '',
  uncommon: '',
  rare: around(8, () => path('M0 0L-7 -52H7Z', '#ffffff', { opacity: 0.32 })),
  epic: around(12, () => path('M0 0L-6 -52H6Z', '#ffffff', { opacity: 0.4 })),
  legendary: around(16, () => path('M0 0L-5 -52H5Z', '#fff6cc', { opacity: 0.6 })),
};

const ground = (color: string, light = '') =>
  group(
    circle(
      [0, 0],
      50,
      radial([
        [0, lighter(color, 0.6)],
        [1, color],
      ]),
    ) + light,
    '',
    `clip-path="${clipTo(wave(60, 50, 0))}"`,
  ) + circle([0, 0], 48.8, 'none', { line: darker(color, 0.2), width: 2.4 });

const onGround = (color: string, symbol: string, light = '') =>
  ground(color, light) + group(whiteEdge(symbol, 3), 'scale(0.8)');

const medal = (content: string) => svg(content, [-50, -50, 100, 100]);

/** Medals of one day or one year stand alone, so they bring their own rim. */
const rim = (color: string, scene: string) =>
  metal(wave(40, 48, 0), color, 3) +
  circle([0, 0], 43, 'none', { line: lighter(color, 0.65), width: 2.5 }) +
  group(scene, '', `clip-path="${clipTo(wave(60, 38, 0))}"`) +
  circle([0, 0], 38, 'none', { line: darker(color, 0.34), width: 2.5 });

const sea = (y: number, color: string) =>
  path(
    `M-50 ${y}Q-38 ${y - 9} -26 ${y}Q-14 ${y + 9} -2 ${y}Q10 ${y - 9} 22 ${y}Q34 ${y + 9} 50 ${y - 2}V50H-50Z`,
    color,
  );

const sky = (...colors: string[]) =>
  path('M-50 -50H50V50H-50Z', linear(colors.map((color, index) => [index / (colors.length - 1), color])));

const LIMITED: Readonly<Record<string, string>> = {
  first_wyde_companion_2026: rim(
    '#f2c14e',
    sky('#ffd9c0', '#fff0cf', '#d4f4ee') +
      around(14, () => path('M0 8L-4 -50H4Z', '#fff8d8', { opacity: 0.7 })) +
      sea(16, '#8fdcd8') +
      at([0, 4], head(), { size: 0.58 }) +
      sea(24, '#5cc0cc') +
      sea(32, '#3f9fbe'),
  ),
  domestic_homecoming_witness_2026: rim(
    '#8fcfd4',
    sky('#27407e', '#3f74ae', '#8fd8dc') +
      stroke('M26 -30Q4 -20 -6 6', '#fff3c0', 7, 'opacity="0.45"') +
      stroke('M26 -30Q8 -20 -4 2', '#fff3c0', 3, 'opacity="0.9"') +
      [
        [-24, -20, 5],
        [-10, -30, 3.5],
        [24, -4, 4],
        [-28, -2, 3],
      ]
        .map(([x, y, r]) => at([x, y], sparkle(r * 1.6, '#fff')))
        .join('') +
      at([-7, 4], star(17, '#ffe08a'), { turn: -14 }) +
      sea(18, '#4fb0c4') +
      sea(27, '#2f86aa'),
  ),
  physician_day_2026: rim(
    '#e9b954',
    sky('#fff3d0', '#ffe2ac', '#d6eeda') +
      at(
        [0, 0],
        circle(
          [0, 0],
          34,
          radial([
            [0, '#fffbe0'],
            [1, '#ffe39a', 0],
          ]),
        ),
      ) +
      group(laurel('#7cc08a', 30), 'translate(0 3)') +
      stroke('M-9 -24C-9 -37 9 -37 9 -24', '#b97f2c', 4.5) +
      solid('M-13 -24H13L17 -16H-17Z', '#f2c14e', { width: 3 }) +
      path(
        'M-16 -16H16L13 17H-13Z',
        radial([
          [0, '#fffdf0'],
          [1, '#ffd766'],
        ]),
        { line: '#a3702a', width: 3.5 },
      ) +
      at([0, 1], cross(9, '#ef6a55')) +
      solid('M-17 17H17V24H-17Z', '#f2c14e', { width: 3 }),
  ),
};

/** The medal of one achievement, or null when it has none of its own. */
export function achievementMedal(id: string, rarity: string): string | null {
  const [own, symbol] = [LIMITED[id], SYMBOLS[id]];
  const color = GROUNDS.find(([start]) => id.startsWith(start))?.[1];
  if (own) return medal(own);
  return symbol && color ? medal(onGround(color, symbol, LIGHT[rarity as Rarity])) : null;
}

/** Packaged, until the medal of one wordbook has arrived. */
const LEARNING_MEDALS = {
  'wordbook-25': onGround('#d8d2f6', wordbook('any', 'begun')),
  'wordbook-50': onGround('#d8d2f6', wordbook('any', 'half')),
  'wordbook-100': onGround('#d8d2f6', wordbook('any', 'done'), LIGHT.epic),
  'medical-english-graduate': onGround(
    '#a8e0de',
    at([0, 2], wordbook('medical', 'done')) + at([-30, 22], group(stethoscope, 'scale(0.5)')),
    LIGHT.legendary,
  ),
};

export const learningMedals = Object.entries(LEARNING_MEDALS).map(([name, drawing]) => ({
  name,
  draw: () => medal(drawing),
}));

/** Beside the name of who watches over the place: a shield of the sea, in gold. */
const guardianBadge =
  solid('M0 -47C14 -37 30 -35 42 -36C46 0 34 32 0 48C-34 32 -46 0 -42 -36C-30 -35 -14 -37 0 -47Z', '#f2c14e') +
  solid('M0 -35C11 -28 22 -26 32 -26C34 0 25 24 0 36C-25 24 -34 0 -32 -26C-22 -26 -11 -28 0 -35Z', '#4fb0b8', {
    width: 3,
  }) +
  at([0, -3], sprig('#eafff0', 1.6, null)) +
  stroke('M-22 17Q-14 9 -6 16Q2 23 10 16Q16 11 22 16', '#eafcff', 5.5);

export const identityBadge = () => icon(guardianBadge);

/** Behind a medal and two lines of text, drawn out to the width of its place. */
export const homecomingFrame = () => {
  const [width, height] = [720, 180];
  const line = (inset: number, color: string, thick: number) =>
    path(boxPath(inset, inset, width - 2 * inset, height - 2 * inset, 34 - inset), 'none', {
      line: color,
      width: thick,
    });
  const swell = (y: number, color: string, shift: number) =>
    path(
      `M0 ${y}${Array.from({ length: 7 }, (_, _index) => `q${30 + shift} -22 60 0t60 0`).join('')}V${height}H0Z`,
      color,
      { opacity: 0.55 },
    );
  const stars = [
    [470, 40, 9],
    [540, 66, 14],
    [600, 34, 8],
    [640, 78, 11],
    [400, 28, 6],
    [210, 30, 7],
  ];
  return svg(
    path(
      `M0 0H${width}V${height}H0Z`,
      linear(
        [
          [0, '#fffdf3'],
          [0.55, '#f8f6e4'],
          [1, '#e2f3ec'],
        ],
        [0, 0],
        [0.3, 1],
      ),
    ) +
      circle(
        [92, 90],
        150,
        radial([
          [0, '#fff2b8', 0.9],
          [1, '#fff2b8', 0],
        ]),
      ) +
      stroke('M470 40L540 66L600 34L640 78', '#e6cf85', 2.5, 'stroke-dasharray="2 9"') +
      stars.map(([x, y, r]) => at([x, y], sparkle(r, '#e9c45c'))).join('') +
      swell(140, '#bfe6e0', 0) +
      swell(156, '#93d2d2', 8) +
      line(5, '#d9b24c', 7) +
      line(13, '#fff6d4', 3),
    [0, 0, width, height],
  );
};
