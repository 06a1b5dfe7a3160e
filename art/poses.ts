import type { PetAnimationKey } from '../src/pet/characterManifest.ts';
import {
  at,
  ball,
  circle,
  ellipse,
  group,
  heart,
  leafPath,
  linear,
  type Point,
  path,
  solid,
  sparkle,
  star,
  stroke,
} from './paint.ts';
import type { Pose } from './pet.ts';

const drop = (place: Point, size = 1, turn = 0) =>
  at(
    place,
    path('M0 -20C8 -6 14 0 14 9A14 14 0 0 1 -14 9C-14 0 -8 -6 0 -20Z', '#a9dcf7', { line: '#5fa9d6', width: 3.5 }) +
      ellipse([-5, 8], 3.5, 5.5, '#fff', { opacity: 0.85 }),
    { size, turn },
  );

const letterZ = (place: Point, size: number) =>
  at(place, stroke('M-12 -12H12L-12 12H12', '#fff', 13) + stroke('M-12 -12H12L-12 12H12', '#8796e0', 7), {
    size,
    turn: -10,
  });

/** A cloud that rises from the head, with something in it. */
const thought = (content: string) =>
  group(
    circle([378, 60], 7, '#fff', { line: '#a9b7d8', width: 3.5 }) +
      circle([396, 36], 11, '#fff', { line: '#a9b7d8', width: 3.5 }) +
      path(
        'M398 4C384 2 380 -18 394 -24C396 -38 418 -42 426 -32C440 -42 462 -36 464 -22C480 -18 480 2 464 6C458 18 440 18 432 12C420 20 404 16 398 4Z',
        '#fff',
        { line: '#a9b7d8' },
      ) +
      at([430, -11], content),
    'translate(-4 10)',
  );

const bun =
  solid('M-22 9C-24 -6 -10 -17 0 -17C10 -17 24 -6 22 9C14 14 -14 14 -22 9Z', '#fff0dc', { width: 3 }) +
  stroke('M0 -15Q-1 -8 -7 -5M0 -15Q1 -8 7 -5M0 -15V-6', '#cfa27f', 2.5);

const pillow = group(
  solid(
    'M152 352C146 336 166 330 184 338C232 326 282 326 328 338C346 330 366 336 360 352C368 380 368 404 360 428C364 446 346 450 330 442C282 452 230 452 182 442C166 450 148 446 152 428C144 404 144 380 152 352Z',
    '#c3c9f4',
  ) +
    stroke('M176 356Q256 342 336 356', '#fff', 4, 'stroke-dasharray="2 12" opacity="0.9"') +
    stroke('M176 428Q256 440 336 428', '#fff', 4, 'stroke-dasharray="2 12" opacity="0.9"') +
    at([256, 393], star(28, '#ffe08a'), { turn: -10 }),
  'rotate(-5 256 390)',
);

const bowl =
  ellipse([256, 372], 66, 17, '#a8604a', { line: '#7e4434' }) +
  ellipse([256, 376], 54, 11, '#7c4234') +
  solid('M190 374C194 424 218 438 256 438C294 438 318 424 322 374C306 394 206 394 190 374Z', '#f08c74') +
  stroke('M204 398Q256 418 308 398', '#fff3e2', 6) +
  at([256, 421], heart(8, '#fff0e0'));

const book =
  solid('M142 366Q200 346 256 370Q312 346 370 366L376 444Q314 426 256 446Q198 426 136 444Z', '#4f9f86') +
  path(
    'M152 362Q206 342 256 364L256 434Q204 416 146 434Z',
    linear(
      [
        [0, '#fffdf4'],
        [1, '#f3e6ca'],
      ],
      [0, 0],
      [1, 0],
    ),
    {
      line: '#b99a70',
      width: 3,
    },
  ) +
  path(
    'M360 362Q306 342 256 364L256 434Q308 416 366 434Z',
    linear(
      [
        [0, '#efe0c0'],
        [0.4, '#fffdf4'],
      ],
      [0, 0],
      [1, 0],
    ),
    {
      line: '#b99a70',
      width: 3,
    },
  ) +
  stroke('M172 376Q204 366 236 376M170 392Q204 382 236 392M168 408Q204 398 236 408', '#cdb894', 4) +
  stroke('M276 376Q308 366 342 376M276 392Q308 382 344 392', '#cdb894', 4) +
  path(
    'M318 398C310 390 298 396 302 404C304 410 314 414 318 418C322 414 332 410 334 404C338 396 326 390 318 398Z',
    '#ff9d8c',
  );

const parcel =
  solid('M156 338L356 338L364 446L148 446Z', '#e2ad72') +
  path('M156 338L356 338L350 322L162 322Z', '#f2cb98', { line: '#a06a45' }) +
  path('M236 322H276L278 388L256 378L234 388Z', '#fff0cf', { line: '#c39a6c', width: 3 }) +
  at([318, 414], path(leafPath(30, 17), '#5fae80'), { turn: -30 }) +
  at([318, 414], path(leafPath(26, 15), '#7cc795'), { turn: -150 }) +
  stroke('M176 410H214M176 424H200', '#b57f50', 5);

const beachBall = (r: number) =>
  ball([0, 0], r, '#fff6e4') +
  path(
    `M0 ${-r}C${-r * 0.95} ${-r * 0.6} ${-r * 0.95} ${r * 0.6} 0 ${r}C${-r * 0.3} ${r * 0.4} ${-r * 0.3} ${-r * 0.4} 0 ${-r}Z`,
    '#ff9b86',
  ) +
  path(
    `M0 ${-r}C${r * 0.95} ${-r * 0.6} ${r * 0.95} ${r * 0.6} 0 ${r}C${r * 0.3} ${r * 0.4} ${r * 0.3} ${-r * 0.4} 0 ${-r}Z`,
    '#6fc3b2',
  ) +
  ellipse([-r * 0.36, -r * 0.46], r * 0.22, r * 0.14, '#fff', {
    opacity: 0.8,
    extra: `transform="rotate(-35 ${-r * 0.36} ${-r * 0.46})"`,
  });

const doorEdge =
  path(
    'M26 40H116Q138 40 138 62V478H26Z',
    linear(
      [
        [0, '#bfe0d2', 0],
        [0.55, '#bfe0d2', 0.9],
        [1, '#d9efe4'],
      ],
      [0, 0],
      [1, 0],
    ),
  ) +
  stroke('M112 40Q138 40 138 64V476', '#6fa992', 5) +
  stroke('M125 62V474', '#fff', 4, 'opacity="0.6"');

export const POSES: Record<PetAnimationKey, Pose> = {
  idle: {
    face: { eyes: 'open', mouth: 'smile' },
    left: { hand: [106, 410], bend: 16 },
    right: { hand: [406, 410], bend: 16 },
    carrying: { hand: [428, 314], bend: -58 },
  },
  happy: {
    face: { eyes: 'glad', mouth: 'laugh' },
    left: { hand: [72, 244], bend: 16 },
    right: { hand: [440, 244], bend: 16 },
    carrying: { hand: [436, 262], bend: 16 },
    lift: 16,
    droop: -8,
    front:
      at([64, 128], heart(17), { turn: -14 }) +
      at([446, 120], heart(13), { turn: 14 }) +
      at([92, 74], sparkle(15, '#ffd466')),
  },
  thinking: {
    face: { eyes: 'open', mouth: 'small', brows: 'curious', look: [6, -7] },
    left: { hand: [218, 326], bend: -30 },
    right: { hand: [406, 410], bend: 16 },
    carrying: { hand: [414, 316], bend: -58 },
    tilt: 3,
    droop: 6,
    front: thought([-16, 0, 16].map((x) => circle([x, 0], 5.5, '#7f93c9')).join('')),
  },
  sleep: {
    face: { eyes: 'closed', mouth: 'asleep' },
    left: { hand: [172, 388], bend: 10 },
    right: { hand: [340, 382], bend: 10 },
    tilt: -5,
    squash: 1.05,
    droop: 30,
    held: pillow,
    front: letterZ([400, 62], 0.7) + letterZ([428, 24], 0.95) + letterZ([458, -18], 1.2),
  },
  edge: {
    face: { eyes: 'bright', mouth: 'smile', look: [5, 0] },
    left: { hand: [112, 372], bend: 0 },
    right: { hand: [420, 252], bend: 22 },
    tilt: 7,
    droop: 8,
    hiddenLeftOf: 136,
    front: doorEdge + ball([134, 322], 23, '#f5b55c') + ball([130, 388], 20, '#f5b55c'),
  },
  hungry: {
    face: { eyes: 'teary', mouth: 'wobble', brows: 'worried', look: [2, -3] },
    left: { hand: [186, 404], bend: 20 },
    right: { hand: [326, 404], bend: 20 },
    droop: 16,
    held: bowl,
    front: thought(bun),
  },
  tired: {
    face: { eyes: 'sleepy', mouth: 'flat', brows: 'worried' },
    left: { hand: [134, 424], bend: 6 },
    right: { hand: [374, 428], bend: 6 },
    tilt: 4,
    squash: 1.06,
    droop: 46,
    front: drop([432, 216], 1.1, -8) + drop([74, 236], 0.8, 10),
  },
  study: {
    face: { eyes: 'down', mouth: 'smile' },
    left: { hand: [150, 408], bend: 14 },
    right: { hand: [362, 408], bend: 14 },
    held: book,
    front:
      at([426, 96], sparkle(20, '#ffd466')) +
      at([456, 134], sparkle(11, '#ffd466')) +
      at([84, 112], sparkle(13, '#ffd466')),
  },
  work: {
    face: { eyes: 'open', mouth: 'smile', brows: 'keen' },
    left: { hand: [158, 412], bend: 14 },
    right: { hand: [354, 412], bend: 14 },
    tilt: -3,
    held: parcel,
    front: drop([424, 190], 0.95, -10) + stroke('M46 300H76M40 330H66M48 360H74', '#b9c6cf', 6),
  },
  play: {
    face: { eyes: 'wink', mouth: 'laugh' },
    left: { hand: [70, 300], bend: 16 },
    right: { hand: [432, 214], bend: 18 },
    tilt: -6,
    lift: 14,
    droop: -10,
    front:
      at([434, 100], beachBall(42), { turn: 24 }) +
      stroke('M380 66Q390 44 410 36M468 44Q476 50 480 60', '#b9c6cf', 5) +
      at([60, 150], star(14), { turn: -12 }),
  },
};
