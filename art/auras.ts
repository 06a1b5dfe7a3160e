import { at, circle, group, leafPath, path, radial, sparkle, star, starPath, stroke, svg } from './paint.ts';

/** Light that turns slowly behind the pet, so it has to look right at every angle. */
type Aura = { light: string; edge: string; motif: string; small: string; rays?: number };

const SIDE = 512;
const REACH = 208;

const around = (count: number, radius: number, motif: string, from = 0) =>
  Array.from({ length: count }, (_, index) => {
    const turn = from + (index * 360) / count;
    return group(motif, `rotate(${turn}) translate(0 ${-radius})`);
  }).join('');

const petal = (color: string, length = 44, width = 13) =>
  path(
    `M0 ${-length / 2}C${width} ${-length / 6} ${width} ${length / 4} 0 ${length / 2}C${-width} ${length / 4} ${-width} ${-length / 6} 0 ${-length / 2}Z`,
    color,
  );

const wave = (color: string) => stroke('M-34 6Q-22 -12 -10 0Q2 12 14 0Q22 -8 34 -2', color, 7);

const dot = (r: number, color: string) => circle([0, 0], r, color);

const leaf = (color: string) => group(path(leafPath(40, 22), color), 'rotate(-90) translate(-18 0)');

const page = (color: string) =>
  path('M-20 -12Q-8 -18 0 -10Q8 -18 20 -12V12Q8 6 0 14Q-8 6 -20 12Z', color, { line: '#ffffff', width: 3 });

export const AURAS: Readonly<Record<string, Aura>> = {
  'healer-lantern': { light: '#ffe7a6', edge: '#f2c65c', motif: leaf('#eec25d'), small: dot(5, '#ffdf8e') },
  'homecoming-starlight': { light: '#b8f0f2', edge: '#5cc3de', motif: wave('#5cbfe0'), small: sparkle(15, '#ffe9a3') },
  'together-wyde': { light: '#c8f2f4', edge: '#74cbe0', motif: wave('#74cbe0'), small: dot(7, '#ff9f8c') },
  'everlight-court': {
    light: '#ffe2a0',
    edge: '#e8bd5a',
    motif: petal('#f2c868', 56, 11),
    small: star(10, '#fff0b4'),
    rays: 24,
  },
  'gilded-ledger': {
    light: '#ffeab0',
    edge: '#eebd55',
    motif: circle([0, 0], 17, '#f3c765', { line: '#d79c3c', width: 4 }) + path('M-5 -5H5V5H-5Z', '#fff6d8'),
    small: dot(5, '#9fe3dc'),
    rays: 20,
  },
  'knowledge-star-crown': {
    light: '#ded7ff',
    edge: '#9587ea',
    motif: star(19, '#ffd25e'),
    small: dot(5, '#b3a6f5'),
    rays: 16,
  },
  'verdant-lexicon': { light: '#cdf3ea', edge: '#8fd0d4', motif: leaf('#86cfb4'), small: sparkle(14, '#b39ae8') },
  'medical-english-graduate': { light: '#cff5e6', edge: '#8fdcc4', motif: page('#8fdcc4'), small: dot(6, '#ffb59c') },
  'starlit-dialogue': {
    light: '#cfc6ff',
    edge: '#7fe0cc',
    motif: sparkle(26, '#8fe8d2'),
    small: path(starPath(9), '#c9b6ff'),
  },
};

export function drawAura({ light, edge, motif, small, rays = 0 }: Aura): string {
  const halo = circle(
    [0, 0],
    246,
    radial([
      [0, light, 0.85],
      [0.62, light, 0.62],
      [0.82, edge, 0.26],
      [1, edge, 0],
    ]),
  );
  const ring = circle([0, 0], REACH, 'none', { line: edge, width: 3, opacity: 0.75 });
  const inner = circle([0, 0], REACH - 26, 'none', {
    line: '#ffffff',
    width: 3,
    opacity: 0.6,
    extra: 'stroke-dasharray="3 13"',
  });
  const beams = rays ? around(rays, REACH + 16, stroke('M0 0V-15', edge, 4, 'opacity="0.7"')) : '';
  return svg(
    at([SIDE / 2, SIDE / 2], halo + ring + inner + beams + around(8, REACH, motif) + around(8, REACH, small, 22.5)),
    [0, 0, SIDE, SIDE],
  );
}
