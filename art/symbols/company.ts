import {
  at,
  ball,
  bothSides,
  circle,
  ellipse,
  group,
  heart,
  lineOf,
  path,
  solid,
  sparkle,
  star,
  stroke,
} from '../paint.ts';
import { rod } from '../props.ts';
import { beachBall, box, CORAL, GOLD, gleam, HOME_ICONS, LEAF, WOOD } from '../things.ts';
import { calendar, everyDay, head, INK, speech } from './shapes.ts';

const pat =
  at([0, 16], head(bothSides(stroke('M10 8Q16 1 22 8', '#46291d', 4.5))), { size: 0.76 }) +
  solid(
    'M-10 -22C-26 -22 -28 -36 -16 -40C-4 -48 22 -48 34 -38L50 -40V-18L34 -18C26 -8 8 -8 2 -14C-6 -10 -14 -14 -10 -22Z',
    '#ffe2c9',
    {
      line: '#a8745c',
    },
  );

const steamer =
  stroke('M-16 -34Q-22 -40 -16 -47M2 -34Q-4 -41 2 -48M20 -34Q14 -40 20 -47', '#d9ae98', 5) +
  bothSides(solid('M2 -4C2 -22 12 -28 20 -28C30 -28 38 -20 38 -4Z', '#fffaf2', { line: '#b98c74' })) +
  stroke('M-20 -26V-18M20 -26V-18', '#d9b8a0', 4) +
  box(-46, -6, 92, 24, 6, '#e0b070') +
  box(-42, 18, 84, 24, 6, '#d09a58') +
  stroke('M-36 6H36M-32 30H32', '#f6d9a8', 4);

const hotpot =
  stroke('M-12 -36Q-18 -42 -12 -48M12 -36Q6 -42 12 -48', '#d9ae98', 5) +
  bothSides(rod('M38 4H48V14H40', '#8a6a5c', 5)) +
  ellipse([0, -4], 42, 14, '#f58a5c', { line: '#8a3c34' }) +
  circle([-18, -8], 9, '#fff3e2', { line: '#c98a64', width: 3 }) +
  path('M2 -12Q14 -22 24 -10Q14 -2 2 -12Z', LEAF, { line: '#3f8f66', width: 3 }) +
  circle([4, 0], 6, '#ffd766', { line: '#c98a34', width: 2.5 }) +
  solid('M-42 0Q0 22 42 0C42 26 28 42 0 42C-28 42 -42 26 -42 0Z', '#d9584a') +
  at([0, 27], heart(8, '#ffe9d6'));

const twoPieces =
  at([-4, 10], solid('M-42 -22H2V-8C18 -16 18 20 2 12V28H-42Z', '#74c3e6'), { turn: -8 }) +
  at([4, -8], solid('M4 -22H42V28H4V14C18 20 18 -14 4 -8Z', '#ffb85c'), { turn: 8 });

const pinwheel =
  rod('M0 0V46', '#f3e6cf', 6) +
  at(
    [0, -8],
    [0, 90, 180, 270]
      .map((turn, index) =>
        group(
          solid('M0 0C-4 -20 8 -40 34 -38C40 -18 24 -4 0 0Z', ['#ff8f7c', '#ffd05c', '#74c9ae', '#86b0ee'][index]),
          `rotate(${turn})`,
        ),
      )
      .join('') + ball([0, 0], 7, '#fff6e4'),
  );

const twoHearts = at([14, -10], heart(33, '#ffb3a6'), { turn: 14 }) + at([-12, 8], heart(37, '#f2705c'), { turn: -10 });

const fullHeart = heart(52, '#f2705c') + gleam(-22, -16, 10, 6) + at([12, 4], sparkle(15, '#fff'));

const unspoken = speech('#ffb0a0', at([0, -7], heart(22, '#ffffff')));

const linkedHearts =
  stroke('M-24 -2C-10 -34 10 34 24 2', '#ffffff', 5, 'stroke-dasharray="1 9"') +
  at([-25, -4], heart(26, '#f58d9c')) +
  at([25, 4], heart(26, '#8fa8ee')) +
  at([0, -34], sparkle(13, '#ffd75e')) +
  at([0, 36], sparkle(9, '#ffd75e'));

const oneGlance =
  bothSides(
    ellipse([23, 0], 21, 26, '#46291d', { line: '#2c1a14', width: 3 }) +
      ellipse([23, 14], 13, 8, '#c98c5c', { opacity: 0.75 }),
  ) +
  [-46, 0].map((x) => circle([x + 16, -10], 8, '#fff') + circle([x + 30, 9], 3.6, '#fff')).join('') +
  bothSides(stroke('M8 -38Q24 -47 38 -36', '#a9745c', 5));

const bestKnown =
  at([-4, 2], head(bothSides(stroke('M9 8Q16 -1 23 8', '#46291d', 5))), { size: 0.92 }) +
  at([29, 27], heart(21, '#f2705c'), { turn: 10 });

const lampPost =
  circle([0, -22], 27, '#fff0a8', { opacity: 0.55 }) +
  rod('M0 -4V38', '#4f6f8c', 7) +
  box(-17, 36, 34, 10, 4, '#4f6f8c') +
  solid('M-15 -34H15L11 -4H-11Z', '#ffe28a', { line: '#4f6f8c' }) +
  solid('M-22 -33L0 -48L22 -33Z', '#5f86a8');

const sun =
  Array.from({ length: 10 }, (_, index) => group(stroke('M0 -36V-44', '#ff9f4a', 8), `rotate(${index * 36})`)).join(
    '',
  ) +
  ball([0, 0], 29, '#ffd05c') +
  bothSides(circle([10, -3], 3.6, '#7a4a2c') + ellipse([17, 6], 5, 3.4, '#ff9f7c')) +
  stroke('M-6 6Q0 13 6 6', '#7a4a2c', 4);

const pavilion =
  at([0, -42], star(8, '#ffd75e')) +
  solid('M0 -36Q12 -16 46 -10L42 2H-42L-46 -10Q-12 -16 0 -36Z', '#7f74cc') +
  bothSides(box(22, 2, 9, 32, 2, '#e58a72', 3.5)) +
  at([0, 16], star(13)) +
  box(-42, 33, 84, 12, 4, '#e9d9b8');

const chatterbox =
  at([-16, -24], speech('#fffdf6', bothSides(circle([14, -6], 5, INK)) + circle([0, -6], 5, INK)), {
    size: 0.44,
    turn: -12,
  }) +
  at([18, -28], speech('#ffd05c', at([0, -6], heart(18, '#f2705c'))), { size: 0.42, turn: 12 }) +
  solid('M-38 2H38L33 40Q32 44 27 44H-27Q-32 44 -33 40Z', '#74c9ae') +
  solid('M-38 2L-50 -10L-24 -8L-12 2ZM38 2L50 -10L24 -8L12 2Z', '#a2e0cc') +
  stroke('M-8 20Q0 30 8 20', '#2f6b57', 5) +
  bothSides(circle([14, 15], 3.6, '#2f6b57'));

const nightTalk =
  at([2, 8], solid('M6 -52A32 32 0 1 0 38 -6A27 27 0 0 1 6 -52Z', '#ffe08a')) +
  at([-14, 22], speech('#8f95e0', [-18, 0, 18].map((x) => circle([x, -7], 5.5, '#fff')).join('')), { size: 0.6 });

const openDoor =
  box(-32, -44, 64, 88, 6, '#c98a5c') +
  path('M-23 -35H23V43H-23Z', '#fff0b8') +
  solid('M-23 -35L8 -27V45L-23 43Z', '#7cc0a8') +
  circle([1, 9], 3.8, GOLD) +
  stroke('M-40 46H40', '#8fcf86', 7);

const armchair =
  bothSides(rod('M26 36V44', WOOD, 5)) +
  solid('M-30 10V-22Q-30 -42 -10 -42H10Q30 -42 30 -22V10Z', '#f2a08a') +
  solid('M-26 8H26V28H-26Z', '#f7c0ae') +
  bothSides(solid('M22 4Q22 -8 34 -8Q46 -8 46 4V26Q46 36 36 36H22Z', CORAL)) +
  solid('M-24 24H24V38H-24Z', CORAL) +
  at([0, -14], heart(11, '#fff0e6'));

const footprint = (color: string) =>
  solid('M-11 2C-13 -10 13 -10 12 4C11 14 8 20 0 20C-8 20 -10 12 -11 2Z', color) +
  [-11, -3.5, 4.5, 12]
    .map((x, index) => circle([x, [-11, -16, -16, -10][index]], 4.4, color, { line: lineOf(color), width: 2.5 }))
    .join('');

const footprints =
  at([-18, 24], footprint('#d99a6c'), { turn: -12, size: 1.15 }) +
  at([16, -14], footprint('#d99a6c'), { turn: 14, size: 1.15 });

const treadOnWaves =
  at([-14, -16], footprint('#e2a678'), { turn: -10 }) +
  at([18, -24], footprint('#e2a678'), { turn: 12, size: 0.9 }) +
  solid('M-48 22C-40 4 -24 8 -16 18C-8 4 8 4 16 18C24 4 40 4 48 18V32Q0 56 -48 32Z', '#6cbfe6') +
  stroke('M-38 30Q-28 22 -18 30Q-6 38 4 30Q16 22 28 30', '#e6f8ff', 5);

export const paintedEgg = (color: string, band: string) =>
  solid('M0 -38C18 -38 30 -10 30 8C30 28 17 38 0 38C-17 38 -30 28 -30 8C-30 -10 -18 -38 0 -38Z', color) +
  stroke('M-25 -2L-15 8L-5 -2L5 8L15 -2L25 8', band, 6);

const eggBasket =
  rod('M-36 6C-36 -54 36 -54 36 6', WOOD, 6) +
  at([-18, -2], paintedEgg('#ffc2b0', '#fff'), { size: 0.56, turn: -14 }) +
  at([18, -2], paintedEgg('#a9d8f2', '#fff'), { size: 0.56, turn: 14 }) +
  at([0, -6], paintedEgg('#ffe08a', '#f28e78'), { size: 0.62 }) +
  solid('M-44 6H44L34 38Q32 44 25 44H-25Q-32 44 -34 38Z', '#e0b070') +
  stroke('M-34 18H34M-30 30H30', '#b9824c', 4, 'stroke-dasharray="9 9"');

/** By achievement. */
export const COMPANY: Readonly<Record<string, string>> = {
  first_pat: pat,
  feed_1: HOME_ICONS.feed,
  feed_20: steamer,
  feed_100: hotpot,
  play_1: beachBall,
  play_20: twoPieces,
  play_100: pinwheel,
  affection_close_friend: twoHearts,
  affection_max: fullHeart,
  affection_140: unspoken,
  affection_190: linkedHearts,
  affection_250: oneGlance,
  affection_300: bestKnown,
  login_streak_7: everyDay('#ffb03c', calendar(CORAL, at([0, 4], heart(20, '#f2705c')))),
  login_streak_30: lampPost,
  engagement_login_streak_7: sun,
  engagement_login_total_15: pavilion,
  engagement_chat_streak_7: chatterbox,
  engagement_chat_total_14: nightTalk,
  invite_1: openDoor,
  invite_3: armchair,
  invite_10: footprints,
  invite_30: treadOnWaves,
  mipo_sticker_vol1_complete: eggBasket,
};
