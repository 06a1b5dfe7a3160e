/*
 * Checks which one step of care is advised when the pet lacks something, how a game's refusal is
 * read, which care buttons stay open and how remaining time is written. The cases start from a pet
 * with full strength and change a few fields, so each result can be traced to those fields. Advice
 * and remaining time are worked out against one fixed moment instead of the real clock.
 */
import { describe, expect, it } from 'vitest';
import type { PetCatalog, PetProfile } from '@/contracts/pet';
import { formatActivityRemaining, formatActivityRemainingAccessibility } from './activityTime';
import { activityRecovery, buildMipoCareActions, gameRecovery } from './careRecovery';

/**
 * Noon in UTC+8, so the care day is 2026-03-10 and a `careDate` of 2026-03-09 is already past.
 */
const NOW = Date.parse('2026-03-10T04:00:00Z');
const ball = { id: 'ball', name: '小球', price: 10, spirit: 5, affection: 0 };
const catalog = {
  jobs: [{ id: 'chores', name: '家务', minLevel: 1 }],
  foods: [{ id: 'snack' }],
  toys: [ball],
  skins: [],
  studyByEducation: {},
  policy: { minActivitySpirit: 20, minActivitySatiety: 10, minPlaySatiety: 15 },
} as unknown as PetCatalog;
const fit = {
  stamina: 100,
  spirit: 100,
  satiety: 100,
  level: 1,
  foods: {},
  toys: {},
  careDate: '',
  workingJobId: null,
};
const pet = (change: object = {}) => ({ ...fit, ...change }) as unknown as PetProfile;
const today = { spirit: 5, careDate: '2026-03-10' };

describe('care that helps', () => {
  // Low stamina outranks low satiety, which outranks low spirit. When spirit alone is short, plays
  // decide: 5 today reach the fallback limit of 5, yesterday's 5 count as 0, and a missing count
  // for today is taken as the limit. An owned ball, which gives 5 spirit, makes play useful again.
  it.each([
    ['rest', { isResting: true }, 'current', '珀珀正在休息。'],
    ['study', { stamina: 5, spirit: 10 }, 'rest', '精力不足：当前 5，需要 10；心情不足：当前 10，需要 20。先休息'],
    ['play', { stamina: 8, satiety: 10, spirit: 0 }, 'feed', '饱腹度不足：当前 10，需要 15。先看看'],
    ['work', { spirit: 5, careDate: '2026-03-09', playsToday: 5 }, 'play', '心情不足：当前 5，需要 20。可以陪'],
    ['work', { ...today, playsToday: 5 }, 'rest', '心情不足'],
    ['work', today, 'rest', '心情不足'],
    ['work', { ...today, playsToday: 5, toys: { ball: 1 } }, 'play', '心情不足'],
  ] as const)('%s with %j leads to %s', (kind, state, target, message) => {
    const advice = activityRecovery(catalog, pet(state), { kind, staminaRequired: 10 }, NOW);
    expect(advice?.target).toBe(target);
    expect(advice?.message.startsWith(message)).toBe(true);
  });

  it('lets a rested pet do everything', () => {
    for (const kind of ['rest', 'study', 'work', 'play'] as const) {
      expect(activityRecovery(catalog, pet(), { kind, staminaRequired: 10 }, NOW)).toBeNull();
    }
  });

  // The status must be 409 and the text a known refusal. The payload's `error` wins over
  // `message`, which is read when the payload is no record.
  it.each([
    [{ status: 409, rawPayload: { error: '珀珀有点饿，先喂点零食吧。' }, message: 'x' }, 'feed'],
    [{ status: 409, rawPayload: 'x', message: '珀珀有点累，先休息一下吧。' }, 'rest'],
    [{ status: 409, rawPayload: { error: '别的' } }, undefined],
    [{ status: 400, rawPayload: { error: '珀珀有点饿，先喂点零食吧。' } }, undefined],
    ['珀珀有点饿，先喂点零食吧。', undefined],
  ])('reads the refusal of a game: %j', (error, target) => {
    expect(gameRecovery(error)?.target).toBe(target);
  });
});

it('keeps only the running activity and feeding open', () => {
  const studying = pet({ isStudying: true, studyEndsAt: NOW });
  const brief = (state: Parameters<typeof buildMipoCareActions>[0]) =>
    buildMipoCareActions(state).map(({ title, detail, disabled }) => `${title}/${detail}${disabled ? '/关' : ''}`);
  expect(brief({ pet: studying, catalog, catalogReadOnly: false, busy: false })).toEqual([
    '喂食/购买食物',
    '休息/先结束学习/关',
    '结束学习/积累经验中',
    '打工/先结束学习/关',
    '陪它玩/先结束学习/关',
  ]);
  const offline = brief({ pet: pet({ isResting: true }), catalog, catalogReadOnly: true, busy: false });
  expect(offline.filter((text) => !text.endsWith('关'))).toEqual(['结束休息/恢复精力中']);
  // With no job in the catalog there is no default job to name, so the button shows its general
  // text and stays shut.
  const withoutJobs = brief({ pet: pet(), catalog: { ...catalog, jobs: [] }, catalogReadOnly: false, busy: false });
  expect(withoutJobs[3]).toBe('打工/赚取金币/关');
});

// A started second counts as a whole one, so 0.2 gives 1, and a time already past stays at 0.
it.each([
  [3662, '1:01:02', '1时01分', '剩余 1 小时 1 分钟 2 秒'],
  [59, '0:59', '0:59', '剩余 59 秒'],
  [3600, '1:00:00', '1时00分', '剩余 1 小时 0 秒'],
  [0.2, '0:01', '0:01', '剩余 1 秒'],
  [-5, '0:00', '0:00', '剩余 0 秒'],
])('tells %s seconds', (seconds, long, compact, spoken) => {
  const end = NOW + seconds * 1000;
  expect(formatActivityRemaining(end, NOW)).toBe(long);
  expect(formatActivityRemaining(end, NOW, true)).toBe(compact);
  expect(formatActivityRemainingAccessibility(end, NOW)).toBe(spoken);
  expect(formatActivityRemaining(0, NOW)).toBe('');
});
