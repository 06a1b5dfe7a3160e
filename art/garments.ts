import { halfWidth, type Wrap, wrap } from './body.ts';
import {
  at,
  ball,
  both,
  circle,
  clipTo,
  darker,
  ellipse,
  group,
  lighter,
  lineOf,
  lit,
  type Point,
  path,
  radialAt,
  solid,
  stroke,
} from './paint.ts';

/** Clothes in pieces, each drawn where it sits on the standing pet. */

/** The round of the body, on all that lies on it. */
const roundness = radialAt(
  [
    [0.45, '#4b2440', 0],
    [0.8, '#4b2440', 0.1],
    [1, '#4b2440', 0.26],
  ],
  [226, 330],
  230,
);

type Cloth = Partial<Wrap> & { fill?: string; print?: string; trim?: string; trimWidth?: number };

/** Cloth around the torso, with what is printed on it and a border along its hem. */
export function cloth(color: string, { fill, print = '', trim, trimWidth = 15, ...shape }: Cloth = {}): string {
  const outline = wrap({ top: 310, bottom: 420, bottomDip: 30, ...shape });
  const inside = `clip-path="${clipTo(outline)}"`;
  const printed = path(outline, fill ?? lit(color)) + group(print, '', inside);
  // The border is what the same cut leaves free when it is drawn a little higher.
  const bordered = (border: string) =>
    path(outline, lit(border)) +
    group(
      path(outline, fill ?? lit(color), { line: darker(border, 0.25), width: 2.5 }) +
        group(group(print, `translate(0 ${trimWidth})`), '', inside),
      `translate(0 ${-trimWidth})`,
    );
  return group(trim ? bordered(trim) : printed, '', inside) + path(outline, roundness, { line: lineOf(color) });
}

/** Two cloths of one cut: the lower shows where the upper is open in the middle. */
export function opened(inner: string, outer: string, gap = 30): string {
  const left = clipTo(`M0 0H${256 - gap * 0.6}L${256 - gap} 600H0Z`);
  const right = clipTo(`M512 0H${256 + gap * 0.6}L${256 + gap} 600H512Z`);
  return inner + group(outer, '', `clip-path="${left}"`) + group(outer, '', `clip-path="${right}"`);
}

/** The edge line of an open coat. */
export const openingEdge = (color: string, gap = 30, bottom = 448) =>
  both(stroke(`M${256 + gap * 0.78} 345L${256 + gap * 0.92} ${bottom}`, color, 6));

export const buttons = (color: string, heights = [364, 388, 412], x = 256, r = 5.5) =>
  heights.map((y) => ball([x, y], r, color, { width: 2.5 })).join('');

/** Along the neck. */
export const neckband = (color: string, height = 16, out = 7) =>
  cloth(color, { top: 306, bottom: 306 + height, topDip: 34, bottomDip: 36, out });

export const roundCollar = (color: string) =>
  both(solid('M256 344C276 342 322 334 352 318C366 336 352 366 322 370C292 374 264 366 256 344Z', color));

export const sailorCollar = (color: string, stripe: string) =>
  both(
    solid('M256 384L270 344C306 342 344 334 372 320C386 336 384 358 374 372C336 384 300 384 256 384Z', color) +
      stroke('M282 372C314 375 342 372 364 363C372 352 373 342 369 332', stripe, 4),
  );

/** Folded lapels down to the first button. */
export const lapels = (color: string, depth = 46) =>
  both(solid(`M256 ${344 + depth}L262 346C292 342 322 334 344 322L352 350L326 356L330 368Z`, color));

/** Left over right, as scholars wore it. */
export const crossedCollar = (color: string, inner = '#fff8ec', until = 440) => {
  const band = (d: string, tone: string) => stroke(d, lineOf(tone), 27) + stroke(d, tone, 20);
  const within = clipTo(wrap({ top: 306, topDip: 28, bottom: until, bottomDip: 30, out: 7 }));
  const under = 'M420 306C372 344 318 352 262 392';
  const over = 'M92 306C140 350 226 356 296 392C330 408 372 412 440 404';
  return (
    group(band(under, color) + band(over, color), '', `clip-path="${within}"`) +
    group(stroke('M420 296C372 334 318 340 256 346C194 340 140 334 92 296', inner, 9), '', `clip-path="${within}"`)
  );
};

export const hood = (color: string, lining = lighter(color, 0.5)) =>
  solid(
    'M112 322C130 372 190 388 256 386C322 388 382 372 400 322C376 342 320 352 256 352C192 352 136 342 112 322Z',
    color,
  ) + path('M134 334C176 352 216 356 256 356C296 356 336 352 378 334C340 366 172 366 134 334Z', lining);

export const scarf = (color: string, tail = true, knit = false) => {
  const band = cloth(color, { top: 300, bottom: 326, topDip: 34, bottomDip: 44, out: 12 });
  const marks = knit
    ? stroke(
        'M150 342l8 14M184 352l6 15M220 358l3 16M292 358l-3 16M328 352l-6 15M362 342l-8 14',
        darker(color, 0.14),
        4,
      )
    : '';
  const end =
    solid('M306 352L344 346L354 420L314 426Z', color) +
    stroke('M317 426l2 12M328 425l2 12M339 423l2 12M350 421l2 10', lineOf(color), 5);
  return (tail ? end : '') + band + marks;
};

export const bow = (place: Point, color: string, size = 1) =>
  at(
    place,
    solid('M-6 4L-22 44L-8 38L0 48L4 8Z', darker(color, 0.08)) +
      solid('M6 4L24 42L10 38L2 48L-2 8Z', darker(color, 0.08)) +
      solid('M0 0C-14 -24 -44 -26 -46 -12C-50 4 -46 20 -38 20C-24 20 -10 12 0 0Z', color) +
      solid('M0 0C14 -24 44 -26 46 -12C50 4 46 20 38 20C24 20 10 12 0 0Z', color) +
      ball([0, 1], 10, color),
    { size },
  );

export const tie = (color: string) =>
  solid('M246 350H266L264 364L274 408L256 424L238 408L248 364Z', color) + solid('M244 346H268L264 364H248Z', color);

export const kerchief = (color: string) =>
  solid('M252 358L214 410L244 400L256 372Z', color) +
  solid('M260 358L300 408L270 400L256 372Z', color) +
  solid('M150 326C190 350 322 350 362 326C356 342 290 366 256 368C222 366 156 342 150 326Z', color) +
  ball([256, 362], 11, color);

/** A strip that hangs from the neck on both sides. */
export const stole = (color: string, end = '', trim = lighter(color, 0.6)) =>
  both(
    solid(
      'M286 344C320 340 342 332 360 322C372 330 370 342 362 350C344 362 336 396 338 436L300 440C296 404 292 372 286 344Z',
      color,
    ) +
      stroke('M302 428L336 424', trim, 6) +
      at([318, 402], end),
  );

export const pocket = ([x, y]: Point, color: string, content = '') =>
  at([x, y], content + solid('M-22 -14H22V8Q22 20 10 20H-10Q-22 20 -22 8Z', color, { width: 3 }));

/** From the shoulders to the ground, behind the pet. */
export const cape = (
  color: string,
  {
    lining = darker(color, 0.25),
    fill,
    print = '',
    hem,
  }: { lining?: string; fill?: string; print?: string; hem?: string } = {},
) => {
  const outline =
    'M140 300C84 330 56 400 50 456C90 476 130 452 168 468C220 482 292 482 344 468C382 452 422 476 462 456C456 400 428 330 372 300Z';
  return (
    path(outline, fill ?? lit(color)) +
    group(
      stroke('M96 360C84 396 78 430 78 466M416 360C428 396 434 430 434 466', lining, 7, 'opacity="0.4"') +
        print +
        (hem ? stroke('M50 456C90 476 130 452 168 468C220 482 292 482 344 468C382 452 422 476 462 456', hem, 18) : ''),
      '',
      `clip-path="${clipTo(outline)}"`,
    ) +
    path(outline, 'none', { line: lineOf(color) })
  );
};

/** Over the shoulders, in front. */
export const capelet = (color: string, options: Cloth = {}) =>
  cloth(color, { top: 300, topDip: 40, bottom: 362, bottomDip: 44, out: 14, ...options });

export const apron = (color: string, trim: string, print = '') =>
  solid(
    'M196 342Q256 358 316 342L326 384C366 388 380 396 384 404C376 434 340 456 256 460C172 456 136 434 128 404C132 396 146 388 186 384Z',
    color,
  ) +
  stroke('M140 414C156 434 196 448 256 450C316 448 356 434 372 414', trim, 4, 'stroke-dasharray="1 10"') +
  both(
    stroke('M312 344C330 336 348 328 362 318', color, 13) +
      stroke('M312 344C330 336 348 328 362 318', lighter(color, 0.35), 5),
  ) +
  print;

export const overalls = (color: string, button: string, print = '') =>
  cloth(color, { top: 378, topDip: 18, bottom: 440, bottomDip: 16, print }) +
  solid('M198 352Q256 364 314 352L320 410Q256 420 192 410Z', color) +
  both(
    stroke('M306 358C326 348 342 338 356 322', lineOf(color), 20) +
      stroke('M306 358C326 348 342 338 356 322', color, 13) +
      ball([304, 362], 8, button, { width: 3 }),
  ) +
  solid('M232 380H280V398Q280 408 270 408H242Q232 408 232 398Z', lighter(color, 0.12), { width: 3 });

/** Small motifs, the same one at many places. */
export const scattered = (
  motif: string,
  places: readonly (readonly [x: number, y: number, turn?: number, size?: number])[],
) => places.map(([x, y, turn = 0, size = 1]) => at([x, y], motif, { turn, size })).join('');

/** Rows of waves for hems. */
export const waves = (y: number, color: string, width = 5, dip = 18) =>
  stroke(
    `M60 ${y}${Array.from({ length: 14 }, (_, index) => {
      const x = 60 + (index + 1) * 28;
      const sag = dip * (1 - ((x - 256) / 196) ** 2);
      return `Q${x - 14} ${y + sag - 15} ${x} ${y + sag}`;
    }).join('')}`,
    color,
    width,
  );

// On the head. The sprout grows through; `headHeight` of the outfit says how far up.

export const mortarboard = (color: string, tassel: string) =>
  solid('M186 124C190 96 322 96 326 124C320 142 192 142 186 124Z', darker(color, 0.12)) +
  solid('M256 66L372 94L256 126L140 94Z', color) +
  stroke('M160 93L256 72', lighter(color, 0.45), 4, 'opacity="0.6"') +
  stroke('M256 96Q320 98 346 108V142', lineOf(tassel), 8) +
  stroke('M256 96Q320 98 346 108V142', tassel, 4) +
  solid('M338 140H354L358 172Q346 178 334 172Z', tassel, { width: 3 }) +
  ball([256, 96], 7, tassel, { width: 2.5 });

export const beret = (color: string) =>
  solid('M172 122C150 96 190 62 262 64C336 64 372 92 350 118C330 138 196 142 172 122Z', color) +
  path('M190 98C204 80 236 74 262 76', 'none', {
    line: lighter(color, 0.6),
    width: 7,
    extra: 'stroke-linecap="round"',
  }) +
  solid('M184 120C210 136 306 136 334 118L332 130C300 148 212 148 186 132Z', darker(color, 0.12));

export const roundCap = (color: string, band: string, top = 78) =>
  solid(
    `M180 130C178 ${top} 214 ${top - 12} 256 ${top - 12}C298 ${top - 12} 334 ${top} 332 130C300 144 212 144 180 130Z`,
    color,
  ) + solid('M178 120C210 136 302 136 334 120L336 136C302 154 210 154 176 136Z', band);

export const brimmedHat = (color: string, band: string) =>
  solid('M132 132C150 108 362 108 380 132C392 154 318 164 256 164C194 164 120 154 132 132Z', color) +
  solid('M186 130C184 84 214 70 256 70C298 70 328 84 326 130C300 146 212 146 186 130Z', lighter(color, 0.12)) +
  solid('M185 118C212 134 300 134 327 118L328 134C300 150 212 150 184 134Z', band, { width: 3 });

export const headband = (color: string, y = 148, height = 20) =>
  solid(wrap({ top: y - 12, bottom: y - 12 + height, topDip: 26, bottomDip: 26, out: 2 }), color);

export const crown = (color: string, gem: string, points = 5, height = 46) => {
  const step = 148 / (points * 2);
  const zigzag = Array.from({ length: points * 2 + 1 }, (_, index) => {
    const x = 182 + index * step;
    const arch = 16 * (1 - ((x - 256) / 74) ** 2);
    return `L${x} ${(index % 2 ? 118 - height : 104) - arch * (index % 2 ? 1 : -0.3)}`;
  }).join('');
  return (
    solid(`M182 132${zigzag}L330 132C300 150 212 150 182 132Z`, color) +
    stroke('M190 128C216 142 296 142 322 128', lighter(color, 0.6), 4) +
    ball([256, 126], 9, gem, { width: 3 }) +
    both(ball([300, 121], 6, gem, { width: 2.5 }))
  );
};

/** A thin ring around the head with something in its middle. */
export const circlet = (color: string, jewel: string) =>
  stroke('M147 140Q256 180 365 140', lineOf(color), 13) +
  stroke('M147 140Q256 180 365 140', color, 7) +
  at([256, 160], jewel);

export const glasses = (color: string) =>
  both(
    circle([322, 240], 38, '#ffffff', { line: color, width: 6.5, extra: 'fill-opacity="0.14"' }) +
      stroke('M359 232L374 228', color, 6),
  ) + stroke('M284 236Q256 224 228 236', color, 6.5);

export const goggles = (strap: string, glass: string) =>
  headband(strap, 146, 16) +
  both(
    ball([292, 158], 27, '#f3f6f2') +
      circle([292, 158], 18, lit(glass), { line: lineOf(glass), width: 3 }) +
      ellipse([285, 151], 6, 4, '#fff', { opacity: 0.85 }),
  );

export const earmuffs = (color: string, band: string) =>
  stroke('M98 200C104 92 408 92 414 200', lineOf(band), 17) +
  stroke('M98 200C104 92 408 92 414 200', band, 9) +
  both(ball([412, 210], 33, color) + ellipse([402, 198], 11, 8, '#fff', { opacity: 0.5 }));

export const headphones = (color: string, pad: string) =>
  stroke('M94 214C96 80 416 80 418 214', lineOf(color), 22) +
  stroke('M94 214C96 80 416 80 418 214', color, 14) +
  both(
    solid('M398 178Q398 170 408 170Q440 174 440 214Q440 254 408 258Q398 258 398 250Z', color) +
      solid('M388 176H402V252H388Q380 214 388 176Z', pad),
  );

/** Along the upper edge of the forehead, piece by piece on a green stem. */
export const wreath = (pieces: readonly string[]) => {
  const stem = 'M153 139Q256 165 359 139';
  const laid = pieces.map((piece, index) => {
    const across = (2 * index) / (pieces.length - 1) - 1;
    return at([256 + across * halfWidth(140) * 0.93, 152 - 14 * across ** 2], piece, { turn: across * 30 });
  });
  return stroke(stem, '#4f8f5f', 9) + stroke(stem, '#86c48b', 4) + laid.join('');
};

export const flower = (petal: string, heartColor = '#ffd75e', r = 17) =>
  [0, 72, 144, 216, 288]
    .map((turn) =>
      group(
        ellipse([0, -r * 0.62], r * 0.46, r * 0.56, lit(petal), { line: lineOf(petal), width: 2.5 }),
        `rotate(${turn})`,
      ),
    )
    .join('') + circle([0, 0], r * 0.34, heartColor);

/** Beside the right ear. */
export const pin = (content: string, place: Point = [346, 160]) => at(place, content);

export const backpack = (color: string) =>
  solid(
    'M100 318C66 322 56 350 58 384C60 420 72 440 100 440H412C440 440 452 420 454 384C456 350 446 322 412 318Z',
    color,
  );

export const straps = (color: string) =>
  both(
    stroke('M330 336C352 350 360 390 352 434', lineOf(color), 22) +
      stroke('M330 336C352 350 360 390 352 434', color, 14),
  );
