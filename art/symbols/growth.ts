import { at, ball, bothSides, circle, group, lighter, lineOf, solid, star, stroke } from '../paint.ts';
import { rod } from '../props.ts';
import { box, CORAL, coin, GOLD, HOME_ICONS, LEAF, sprig, WOOD } from '../things.ts';
import { head } from './shapes.ts';

const SOIL = '#a9745a';

const soil =
  solid('M-42 40C-40 20 -20 14 0 14C20 14 40 20 42 40Q0 50 -42 40Z', SOIL) + bothSides(circle([18, 30], 3, '#d9b098'));

const breakingGround =
  rod('M0 20V-8', LEAF, 6) + at([0, -8], sprig(LEAF, 2)) + soil + stroke('M-14 16L-4 22L4 15L14 21', '#7a4c38', 4.5);

const youngPlant =
  rod('M0 24V-30', '#5fae7c', 6) +
  at([0, 10], sprig('#8fd89a', 2)) +
  at([0, -12], sprig(LEAF, 1.8)) +
  at([0, -30], sprig('#a6e0a0', 1.3)) +
  soil;

const potted =
  rod('M0 10V-16', '#5fae7c', 6) +
  at([0, -2], sprig('#8fd89a', 1.7)) +
  at([0, -20], sprig(LEAF, 2.1)) +
  solid('M-28 14H28L21 42Q20 46 15 46H-15Q-20 46 -21 42Z', CORAL) +
  box(-34, 4, 68, 14, 5, lighter(CORAL, 0.15)) +
  bothSides(circle([8, 29], 2.8, '#7a3c34')) +
  stroke('M-4 34Q0 38 4 34', '#7a3c34', 3);

const crownOfLeaves =
  'M-24 12C-44 14 -50 -8 -36 -18C-36 -38 -14 -48 0 -40C14 -48 36 -38 36 -18C50 -8 44 14 24 12Q0 20 -24 12Z';

const tree =
  solid('M-9 8L-7 36Q-10 44 -16 46H16Q10 44 7 36L9 8Z', '#b98560') +
  solid(crownOfLeaves, '#74c285') +
  [
    [-20, -12],
    [6, -26],
    [22, -4],
    [-4, 0],
  ]
    .map(([x, y]) => circle([x, y], 5, '#ff8f7c', { line: '#a3453a', width: 2.5 }))
    .join('');

/** Wide enough for others to sit under. */
const canopy =
  solid('M-7 -4L-6 34L-14 46H14L6 34L7 -4Z', '#b98560') +
  solid(
    'M-48 10C-50 -20 -28 -42 0 -42C28 -42 50 -20 48 10C40 18 32 4 24 10C16 18 8 4 0 10C-8 18 -16 4 -24 10C-32 4 -40 18 -48 10Z',
    '#5fb58a',
  ) +
  stroke('M-32 -10Q-24 -26 -8 -32', '#c9f2c0', 6) +
  bothSides(stroke('M20 46H36', '#8fcf86', 6));

const guardian =
  at([0, 6], head(), { size: 0.9 }) +
  solid('M-21 -13L-25 -33L-10 -24L0 -38L10 -24L25 -33L21 -13Q0 -21 -21 -13Z', GOLD) +
  at([0, 41], solid('M0 -13L20 -7C20 5 12 13 0 17C-12 13 -20 5 -20 -7Z', '#6fb8e4') + star(8, '#fff3c0'));

const schoolbag =
  rod('M-14 -34C-14 -48 14 -48 14 -34', '#d9604c', 5) +
  solid('M-36 4C-36 -26 -24 -38 0 -38C24 -38 36 -26 36 4V34Q36 44 26 44H-26Q-36 44 -36 34Z', CORAL) +
  solid('M-36 2C-36 -26 -24 -38 0 -38C24 -38 36 -26 36 2Q0 16 -36 2Z', lighter(CORAL, 0.25)) +
  box(-20, 14, 40, 22, 6, GOLD) +
  at([0, -14], sprig('#6cc08b', 1.2));

const growingFromBook =
  rod('M0 12V-10', '#5fae7c', 6) + at([0, -12], sprig(LEAF, 2.1)) + at([0, 18], HOME_ICONS.study, { size: 0.86 });

const blackboard =
  bothSides(rod('M24 20L32 46', WOOD, 5)) +
  box(-46, -40, 92, 66, 8, WOOD) +
  box(-38, -32, 76, 50, 4, '#4f9a7c', 2.5) +
  stroke('M-26 -18H2M-26 -4H-8', '#dff5e6', 6) +
  at([20, 0], star(12));

const purse =
  solid('M-18 -18C-46 -4 -48 44 -22 44H22C48 44 46 -4 18 -18Z', '#c98a5c') +
  solid('M-20 -20L-28 -38Q-14 -32 -8 -40Q0 -32 8 -40Q14 -32 28 -38L20 -20Z', '#dba878') +
  rod('M-20 -19H20', CORAL, 5) +
  at([0, 15], coin, { size: 0.42 });

const tools =
  group(rod('M0 42V-14', WOOD, 9) + solid('M-22 -34H14Q26 -34 28 -20L12 -14H-22Z', '#9fb4c6'), 'rotate(-36)') +
  group(
    rod('M0 40V-14', '#6fc0b4', 10) +
      solid('M-8 -12Q-21 -20 -18 -34Q-15 -42 -8 -45V-30H8V-45Q15 -42 18 -34Q21 -20 8 -12Z', '#b7c8d6'),
    'rotate(36)',
  );

const goldMedal =
  solid('M-30 -46H-8L8 -8H-10Z', '#ef6a55') +
  solid('M30 -46H8L-8 -8H10Z', '#f58d76') +
  ball([0, 16], 30, GOLD) +
  circle([0, 16], 21, '#fff0bf', { line: '#d9952f', width: 3 }) +
  at([0, 18], sprig('#e39a30', 1.1));

const sleepMask =
  stroke('M-46 -12Q0 -38 46 -12', '#6f74b8', 7) +
  solid(
    'M-44 -6C-42 -24 42 -24 44 -6C46 20 30 30 16 26C8 24 6 14 0 14C-6 14 -8 24 -16 26C-30 30 -46 20 -44 -6Z',
    '#8f95e0',
  ) +
  bothSides(stroke('M11 0Q21 11 31 0', '#fff', 5)) +
  at([30, -36], stroke('M-6 -6H6L-6 6H6', '#6f74b8', 5));

const pillow =
  solid(
    'M-38 -24Q-46 -34 -34 -34Q0 -24 34 -34Q46 -34 38 -24Q46 0 38 24Q46 34 34 34Q0 26 -34 34Q-46 34 -38 24Q-46 0 -38 -24Z',
    '#b9bdf2',
  ) +
  bothSides(stroke('M8 -3Q16 6 24 -3', '#5f64a8', 5)) +
  stroke('M-5 10Q0 15 5 10', '#5f64a8', 4);

const bowAndArrow =
  stroke('M-16 -40L-30 30', '#c9b79c', 4) +
  group(
    stroke('M-16 -42C30 -38 40 10 -24 34', lineOf(WOOD), 14) + stroke('M-16 -42C30 -38 40 10 -24 34', WOOD, 8),
    '',
  ) +
  rod('M-42 4L34 -14', '#8fb4c8', 5) +
  solid('M30 -24L48 -17L35 -3Z', '#ef6a55', { width: 3 }) +
  solid('M-48 -6L-32 -6L-28 2L-44 14Z', LEAF, { width: 3 });

const promotion =
  rod('M-26 -46L0 -18L26 -46', '#5fa8d8', 7) +
  box(-36, -16, 72, 60, 9, '#fffdf6') +
  box(-12, -23, 24, 13, 5, '#b9cbd8') +
  solid('M0 -4L20 15H9V33H-9V15H-20Z', '#ffb03c');

/** By achievement. */
export const GROWTH: Readonly<Record<string, string>> = {
  level_5: breakingGround,
  level_10: youngPlant,
  level_25: potted,
  level_50: tree,
  level_75: canopy,
  level_99: guardian,
  pet_study_1: schoolbag,
  pet_study_20: growingFromBook,
  pet_study_100: blackboard,
  work_1: purse,
  work_20: tools,
  work_100: goldMedal,
  rest_1: pillow,
  rest_20: sleepMask,
  rest_100: bowAndArrow,
  career_first_promotion: promotion,
};
