import { at, bothSides, circle, group, lineOf, path, solid, stroke } from '../paint.ts';
import { rod } from '../props.ts';
import { box, GOLD, WOOD } from '../things.ts';
import { paintedEgg } from './company.ts';

/** A brick thrown out to attract jade. */
const brickAndJade =
  box(-44, 6, 62, 34, 5, '#e0785c') +
  stroke('M-38 23H12M-14 10V20M-26 27V36M0 27V36', '#f6b49c', 4) +
  circle([18, -16], 20, 'none', { line: lineOf('#7fd0a0'), width: 19 }) +
  circle([18, -16], 20, 'none', { line: '#9fe4b8', width: 11 }) +
  stroke('M5 -27Q11 -34 20 -35', '#f2fff4', 4.5);

const paperLantern = (color: string) =>
  stroke('M0 -48V-34', '#8a5a3c', 5) +
  stroke('M0 34V47', '#e2a23c', 7) +
  solid('M-14 -30C-50 -24 -50 24 -14 30H14C50 24 50 -24 14 -30Z', color) +
  path('M-10 -30C-24 -16 -24 16 -10 30M10 -30C24 -16 24 16 10 30', 'none', { line: '#ffd0a0', width: 4.5 }) +
  box(-18, -37, 36, 10, 4, GOLD, 3.5) +
  box(-18, 27, 36, 10, 4, GOLD, 3.5);

const lightChain =
  stroke('M-48 -30Q0 6 48 -30', '#5f7a94', 5) +
  [
    [-34, -19, '#ffd75e'],
    [-12, -9, '#ff9f8c'],
    [12, -9, '#8fd6b6'],
    [34, -19, '#ffd75e'],
  ]
    .map(([x, y, color]) =>
      at(
        [Number(x), Number(y)],
        circle([0, 20], 17, String(color), { opacity: 0.35 }) +
          solid('M-5 4H5C14 14 12 32 0 32C-12 32 -14 14 -5 4Z', String(color), { width: 3 }) +
          box(-6, -3, 12, 9, 3, '#5f7a94', 2.5),
      ),
    )
    .join('');

const lighthouse =
  path('M10 -30L50 -44V-12ZM-10 -30L-50 -44V-12Z', '#fff0a0', { opacity: 0.85 }) +
  solid('M-13 -18H13L20 38H-20Z', '#fffdf6') +
  path('M-15 -4H15L17 10H-17ZM-18.5 24H18.5L20 36H-20Z', '#ef6a55') +
  box(-17, -24, 34, 9, 3, '#5f7a94', 3.5) +
  solid('M-11 -38H11V-24H-11Z', '#ffe28a', { width: 3.5 }) +
  solid('M-15 -37L0 -49L15 -37Z', '#ef6a55', { width: 3.5 }) +
  solid('M-42 46Q-34 34 -16 36H16Q34 34 42 46Z', '#8f9db4');

const riverLights =
  path('M-50 6Q0 -16 50 6V30Q0 52 -50 30Z', '#5f86d0') +
  [
    [-26, -2, 0.62],
    [24, -8, 0.5],
    [2, 16, 0.9],
  ]
    .map(([x, y, size]) =>
      at(
        [x, y],
        circle([0, -8], 28, '#ffe28a', { opacity: 0.4 }) +
          solid('M0 -36C13 -22 13 -8 0 -4C-13 -8 -13 -22 0 -36Z', '#ffb03c', { width: 3 }) +
          bothSides(solid('M0 14C14 14 30 8 32 -8C18 -10 6 -2 0 14Z', '#ff9fb4', { width: 3.5 })) +
          solid('M0 15C-12 6 -12 -6 0 -14C12 -6 12 6 0 15Z', '#ffc9d8', { width: 3.5 }),
        { size },
      ),
    )
    .join('') +
  stroke('M-38 30Q-28 24 -18 30M18 28Q28 22 38 27', '#c9dcfa', 4.5);

const eggAndBrush =
  at([-8, 2], paintedEgg('#fff3e0', '#74c3e6'), { turn: -10, size: 1.1 }) +
  group(
    rod('M0 46V2', WOOD, 6) +
      box(-6, -8, 12, 12, 3, '#c9d2d8', 3) +
      solid('M-7 -8C-9 -22 -2 -30 2 -36C8 -26 9 -16 7 -8Z', '#f2705c', { width: 3 }),
    'translate(22 2) rotate(28)',
  );

/** By achievement. */
export const CONTRIBUTION: Readonly<Record<string, string>> = {
  first_contribution: brickAndJade,
  contribution_approved_5: paperLantern('#f2604c'),
  contribution_approved_20: lightChain,
  contribution_approved_50: lighthouse,
  contribution_approved_100: riverLights,
  mipo_sticker_contributor: eggAndBrush,
};
