import {
  at,
  boxPath,
  circle,
  darker,
  ellipse,
  group,
  leafPath,
  lighter,
  linear,
  type Point,
  path,
  radial,
  soft,
  sparkle,
  starPath,
  stroke,
  svg,
} from './paint.ts';

/**
 * Landscapes and rooms behind the pet. It stands in the middle, so that is where they are calm; a card shows a
 * part of them only, so nothing that matters lies at an edge.
 */

const [WIDTH, HEIGHT] = [600, 800];
const whole = `M0 0H${WIDTH}V${HEIGHT}H0Z`;

const sky = (...colors: string[]) =>
  path(whole, linear(colors.map((color, index) => [index / (colors.length - 1), color])));

const glow = ([x, y]: Point, r: number, color: string, strength = 0.9) =>
  circle(
    [x, y],
    r,
    radial([
      [0, color, strength],
      [0.45, color, strength * 0.45],
      [1, color, 0],
    ]),
  );

/** Spread by chance, but the same for every drawing, so that a picture never changes by itself. */
function places(count: number, seed: number): Point[] {
  let state = seed * 7919;
  const next = () => {
    state = (state + 0x6d2b79f5) | 0;
    const mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    return (((mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed) >>> 0) / 2 ** 32;
  };
  return Array.from({ length: count }, () => [next(), next()]);
}

const hill = (y: number, swell: number, color: string, shift = 0) =>
  path(
    `M0 ${y + swell * 0.4}C${120 + shift} ${y - swell} ${230 + shift} ${y - swell * 0.8} ${330 + shift} ${y}C${430 + shift} ${y + swell * 0.7} 520 ${y - swell * 0.6} 600 ${y - swell * 0.2}V${HEIGHT}H0Z`,
    linear([
      [0, lighter(color, 0.35)],
      [0.5, color],
    ]),
  );

const cloud = ([x, y]: Point, size: number, color = '#ffffff', opacity = 0.9) =>
  at(
    [x, y],
    path(
      'M-70 22C-96 22 -96 -10 -68 -12C-64 -44 -22 -52 -6 -30C14 -52 56 -40 54 -10C86 -14 92 22 64 22Z',
      linear([
        [0, color, opacity],
        [1, color, opacity * 0.55],
      ]),
    ),
    { size },
  );

const blossom = (petal: string, r: number, heart = '#ffdf85') =>
  [0, 72, 144, 216, 288]
    .map((turn) => group(ellipse([0, -r * 0.62], r * 0.48, r * 0.58, petal), `rotate(${turn})`))
    .join('') + circle([0, 0], r * 0.32, heart);

const leaf = (length: number, color: string, turn: number) =>
  group(path(leafPath(length, length * 0.5), color), `rotate(${turn})`);

const MIDDLE: Point = [300, 410];

/** Flowers around a round mirror, in which the morning stands. */
function morningBloom(): string {
  const r = 218;
  const petals = ['#ffc2cf', '#ffe0b8', '#ffaebf', '#fff3ea', '#f6c8e6'];
  const wreath = Array.from({ length: 30 }, (_, index) => {
    const turn = (index / 30) * 360;
    const out = r + (index % 3) * 7 - 4;
    const sprig = leaf(44, index % 2 ? '#9fd3a4' : '#b9e0b0', -60) + leaf(36, '#a9d9ae', -128);
    return group(
      `${sprig}${blossom(petals[index % petals.length], 17 + (index % 4) * 4)}`,
      `rotate(${turn}) translate(0 ${-out})`,
    );
  });
  return (
    sky('#fff0e2', '#ffe3dc', '#f9dfe6', '#e4efd9') +
    glow([300, 250], 420, '#fff8dc', 1) +
    hill(640, 40, '#cfe6c0') +
    hill(700, 30, '#b7dab0', -40) +
    at(MIDDLE, circle([0, 0], r, '#fffdf6', { opacity: 0.75 }) + glow([0, -60], r, '#ffe9bd', 0.8) + wreath.join('')) +
    places(16, 7)
      .map(([x, y]) => at([x * WIDTH, 650 + y * 130], blossom(petals[Math.floor(x * 5)], 9 + y * 8)))
      .join('') +
    places(14, 3)
      .map(([x, y]) =>
        ellipse([x * WIDTH, y * 560], 7, 4, '#ffc2cf', {
          opacity: 0.7,
          extra: `transform="rotate(${x * 90} ${x * WIDTH} ${y * 560})"`,
        }),
      )
      .join('')
  );
}

const shelf = (x: number, y: number, seed: number) => {
  const colors = ['#5a78b8', '#7d6cb8', '#4f8f9e', '#b08a6a', '#8a6f9e', '#c4a56a'];
  let left = x + 8;
  const books = places(8, seed).map(([a, b], index) => {
    const [width, height] = [11 + a * 8, 54 + b * 24];
    const book = path(boxPath(left, y - height, width, height, 3), colors[(index + seed) % colors.length]);
    left += width + 2;
    return book + stroke(`M${left - width} ${y - height + 12}h${width - 4}`, '#ffffff', 2.5, 'opacity="0.35"');
  });
  return books.join('') + path(boxPath(x, y, 150, 12, 4), '#3c4a7c');
};

/** A tall window full of stars, between shelves, over a desk with a lamp. */
function starlitStudy(): string {
  const arch = 'M130 620V330A170 190 0 0 1 470 330V620Z';
  const stars = places(46, 21)
    .map(([x, y]) => at([140 + x * 320, 160 + y * 400], circle([0, 0], 1.4 + ((x * 10) % 1) * 2, '#fff6d8')))
    .join('');
  const sparks = (
    [
      [190, 300, 13],
      [262, 214, 10],
      [424, 396, 12],
      [180, 430, 9],
      [350, 190, 8],
    ] as const
  )
    .map(([x, y, r]) => at([x, y], sparkle(r, '#fff0bc')))
    .join('');
  return (
    sky('#2c3768', '#34427a', '#3b4a84') +
    path(
      arch,
      linear([
        [0, '#1f2a63'],
        [0.6, '#3c4f9c'],
        [1, '#7f86cc'],
      ]),
      { line: '#7b8bcb', width: 14 },
    ) +
    stars +
    sparks +
    at(
      [392, 262],
      glow([0, 0], 90, '#fff0b8', 0.7) + path('M10 -38A38 38 0 1 0 38 14A32 32 0 0 1 10 -38Z', '#ffe9a6'),
    ) +
    stroke('M300 148V620M130 400H470', '#7b8bcb', 6, 'opacity="0.55"') +
    [290, 400, 510].map((y, index) => shelf(-26, y, 3 + index) + shelf(476, y, 11 + index)).join('') +
    path(
      'M0 620H600V800H0Z',
      linear([
        [0, '#6a5a86'],
        [0.12, '#54497a'],
        [1, '#41396a'],
      ]),
    ) +
    path('M0 620H600V632H0Z', '#8d7aa8') +
    glow([96, 590], 170, '#ffd98a', 0.6) +
    stroke('M84 622V584L112 548', '#c9a86a', 7) +
    path('M92 556L118 530L142 560Q118 578 92 556Z', '#ffd27a') +
    ellipse([84, 624], 28, 7, '#c9a86a') +
    path(boxPath(452, 606, 96, 14, 4), '#d98f8f') +
    path(boxPath(462, 592, 82, 14, 4), '#7fb0c8')
  );
}

const jelly = (color: string) =>
  glow([0, 0], 70, color, 0.45) +
  stroke('M-16 10Q-24 34 -14 54M0 12Q8 38 -2 64M16 10Q24 34 16 52', color, 4, 'opacity="0.6"') +
  path('M-34 10C-34 -36 34 -36 34 10Q17 2 0 10Q-17 2 -34 10Z', color, { opacity: 0.85 });

/** Light falls from far above on glass in which the sea itself glows. */
function deepSeaLab(): string {
  const vessel = (shape: string, liquid: string, color: string) =>
    path(
      liquid,
      linear([
        [0, lighter(color, 0.4), 0.9],
        [1, color, 0.75],
      ]),
    ) + path(shape, '#dffaff', { line: '#c8f6ff', width: 5, extra: 'fill-opacity="0.14" stroke-opacity="0.75"' });
  const flask = vessel(
    'M-15 -92H15V-46L62 44Q70 62 50 62H-50Q-70 62 -62 44L-15 -46Z',
    'M-42 4H42L62 44Q70 62 50 62H-50Q-70 62 -62 44Z',
    '#5fe0c8',
  );
  const globe = vessel('M-13 -98H13V-56A60 60 0 1 1 -13 -56Z', 'M-59 4H59A60 60 0 0 1 -59 4Z', '#8fa8ff');
  const weed = (x: number, height: number, color: string) =>
    stroke(
      `M${x} 800C${x - 30} ${800 - height * 0.35} ${x + 34} ${800 - height * 0.6} ${x} ${800 - height}`,
      color,
      15,
      'opacity="0.75"',
    );
  return (
    sky('#7fd6e0', '#3fa6c4', '#256f9e', '#1b4c80') +
    soft(
      ['M150 -20L40 620H170L220 -20Z', 'M300 -20L270 700H400L360 -20Z', 'M450 -20L520 560H620L500 -20Z']
        .map((ray) => path(ray, '#eaffff', { opacity: 0.16 }))
        .join(''),
      14,
    ) +
    hill(690, 34, '#2a6f94') +
    at([92, 320], jelly('#f3b6dc'), { turn: -8 }) +
    at([520, 240], jelly('#b8c4ff'), { turn: 10, size: 0.8 }) +
    [
      [24, 190, '#2f9a96'],
      [60, 130, '#49b8a0'],
      [562, 210, '#2f9a96'],
      [590, 150, '#49b8a0'],
      [470, 80, '#3aa79a'],
    ]
      .map(([x, height, color]) => weed(Number(x), Number(height), String(color)))
      .join('') +
    at([112, 620], glow([0, 0], 120, '#7ff0d8', 0.5) + flask) +
    at([494, 610], glow([0, 0], 120, '#a9b8ff', 0.5) + globe) +
    hill(748, 18, '#3f86a4', 30) +
    places(34, 5)
      .map(([x, y], index) =>
        circle([x * WIDTH, 40 + y * 620], 3 + (index % 5) * 2.4, '#ffffff', {
          line: '#eaffff',
          width: 2,
          opacity: 0.5,
          extra: 'fill-opacity="0.25"',
        }),
      )
      .join('')
  );
}

/** High above the last lecture hall: caps fly, and the clouds carry. */
function cloudGraduation(): string {
  const cap = (color: string) =>
    path('M-24 4V24Q0 38 24 24V4Z', darker(color, 0.15)) +
    path('M0 -22L46 -2L0 18L-46 -2Z', color) +
    stroke('M0 -2L34 8V28', '#ffd777', 4) +
    circle([34, 30], 5, '#ffd777');
  const flags = ['#ffc0a8', '#ffe2a0', '#b4e4cf', '#bcd6f7', '#e0c8f4'];
  const bunting = Array.from({ length: 13 }, (_, index) => {
    const x = 24 + index * 46;
    const y = 130 + 76 * (1 - ((x - 300) / 300) ** 2);
    return at([x, y], path('M-15 0H15L0 30Z', flags[index % flags.length]), { turn: (300 - x) * 0.045 });
  }).join('');
  return (
    sky('#a9d4f5', '#cfe7fa', '#fbeadf', '#fff6ec') +
    glow([300, 430], 360, '#fff9e0', 0.95) +
    cloud([96, 280], 0.9) +
    cloud([516, 330], 1) +
    cloud([300, 90], 0.7, '#ffffff', 0.6) +
    stroke('M0 122Q300 290 600 122', '#ffffff', 5) +
    bunting +
    at([110, 410], cap('#6f9fd6'), { turn: -18 }) +
    at([492, 440], cap('#8f86d0'), { turn: 16, size: 0.9 }) +
    at([430, 300], cap('#6fbfae'), { turn: -8, size: 0.6 }) +
    [
      [40, 640, 1.5],
      [230, 670, 1.7],
      [430, 660, 1.6],
      [590, 640, 1.5],
      [120, 740, 2],
      [340, 760, 2.2],
      [560, 745, 2],
    ]
      .map(([x, y, size]) => cloud([x, y], size, '#ffffff', 0.95))
      .join('') +
    places(22, 9)
      .map(([x, y]) => at([x * WIDTH, 220 + y * 330], path(starPath(5 + y * 5), '#ffdf8e', { opacity: 0.85 })))
      .join('')
  );
}

/** Snow lies, snow falls, nothing else happens. */
function snowFocus(): string {
  const pine = ([x, y]: Point, size: number, color: string) =>
    at(
      [x, y],
      path('M-6 0H6V22H-6Z', '#a8a2b4') +
        [0, -34, -64]
          .map((up, index) => {
            const half = 46 - index * 11;
            return (
              path(`M0 ${up - 52}L${half} ${up}Q0 ${up + 14} ${-half} ${up}Z`, color) +
              path(
                `M0 ${up - 52}L${half * 0.5} ${up - 26}Q8 ${up - 18} 0 ${up - 26}Q-8 ${up - 18} ${-half * 0.5} ${up - 26}Z`,
                '#ffffff',
              )
            );
          })
          .join(''),
      { size },
    );
  return (
    sky('#cfdff2', '#e2ecf8', '#f3f6fb') +
    glow([420, 190], 190, '#fffaf0', 0.9) +
    circle([420, 190], 42, '#fffdf6') +
    path('M-20 560L120 350L210 460L330 320L470 470L540 400L640 540V700H-20Z', '#cddbec') +
    path(
      'M120 350L166 408L140 400L116 424L92 398L80 410ZM330 320L384 378L350 374L328 398L300 372L284 376Z',
      '#ffffff',
    ) +
    hill(560, 36, '#e3ecf6') +
    pine([70, 590], 1.15, '#9dbcc8') +
    pine([150, 572], 0.75, '#b3ccd6') +
    pine([540, 588], 1.25, '#9dbcc8') +
    pine([462, 566], 0.7, '#b3ccd6') +
    hill(640, 26, '#f0f5fb', -50) +
    hill(720, 20, '#ffffff', 30) +
    places(60, 13)
      .map(([x, y], index) => circle([x * WIDTH, y * 690], 2 + (index % 4) * 1.5, '#ffffff', { opacity: 0.9 }))
      .join('')
  );
}

const ground = (content: string) => svg(content, [0, 0, WIDTH, HEIGHT]);

/** By background id. */
export const COMPANION_BACKGROUNDS: Readonly<Record<string, () => string>> = {
  'morning-bloom': () => ground(morningBloom()),
  'starlit-study': () => ground(starlitStudy()),
  'deep-sea-lab': () => ground(deepSeaLab()),
  'cloud-graduation': () => ground(cloudGraduation()),
  'snow-focus': () => ground(snowFocus()),
};

/** Pale, so that whatever falls is seen at once. The ground lies where the pet runs. */
const meadow = (colors: string[], grass: string, far: string) =>
  sky(...colors) +
  glow([460, 150], 260, '#fffbe6', 0.9) +
  cloud([120, 170], 0.8, '#ffffff', 0.7) +
  cloud([450, 300], 1, '#ffffff', 0.55) +
  cloud([210, 430], 0.7, '#ffffff', 0.4) +
  hill(640, 40, far) +
  hill(716, 22, grass, -40) +
  places(18, 31)
    .map(([x, y]) => at([x * WIDTH, 735 + y * 60], blossom('#ffffff', 6 + y * 3)))
    .join('');

/** Where things fall: by day for fun, towards evening with questions. */
export const CATCH_FIELDS: Readonly<Record<string, () => string>> = {
  normal: () => ground(meadow(['#cdeaf5', '#e3f4f2', '#f4f8e6'], '#a9dba0', '#c9e8c0')),
  learn: () => ground(meadow(['#d8d6f6', '#efe0f2', '#fdeadb'], '#a8cfae', '#cfd9cf')),
};
