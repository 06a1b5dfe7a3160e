/*
 * Checks the rules of care at their edges: what the pet may start, the names of its schooling,
 * stages and titles, and the points of a care week. One catalog and one pet serve the first two
 * groups, and each case overrides just the fields it is about. The catalog holds some unusable
 * entries on purpose, so the same data also shows what is filtered out. The calendar cases pass
 * their own times and need neither fixture.
 */
import { describe, expect, it } from 'vitest';
import type { PetCatalog, PetJob, PetProfile } from '@/contracts/pet';
import { chinaCareDayKey, chinaCareWeekKey, resolveAffectionDayProgress } from './careCalendar';
import { growthStageRows, resolveCareRules } from './careRules';
import {
  canPlay,
  canStartJob,
  canStartStudy,
  currentAffectionTitle,
  educationLabel,
  educationMeets,
  growthStageLabel,
  nextAffectionTitle,
} from './catalogPolicy';
import { statInfoContent } from './statInfo';

const lesson = { label: '硕士班', requiredSessions: 3, staminaCost: 20 };
/**
 * The stages are out of order and one has no label; one title has its threshold as a string.
 * Sorting and filtering leave two stages (2 and 10) and two titles (60 and 400). There is no
 * `minActivitySatiety`, so satiety does not hold back lessons or jobs here.
 */
const catalog = {
  jobs: [],
  foods: [],
  toys: [],
  skins: [],
  studyByEducation: { master: lesson },
  policy: {
    educationOrder: ['college', 'master', 'doctor'],
    growthStages: [
      { label: '成长期', minLevel: 10 },
      { label: '', minLevel: 1 },
      { label: '幼年期', minLevel: 2 },
    ],
    affectionTitles: [
      { title: '好搭子', minAffection: 60 },
      { title: '坏数据', minAffection: '70' },
      { title: '最佳拍档', minAffection: 400 },
    ],
    minActivitySpirit: 15,
    minPlaySatiety: 15,
    careRules: { maxLevel: 120 },
  },
} as unknown as PetCatalog;
/**
 * Fit for a lesson and a job as it stands: stamina 30 covers the cost of 20, spirit 20 passes the
 * minimum of 15, and one of three sessions is done. The activity flags are absent, which reads as
 * idle.
 */
const pet = {
  level: 12,
  education: 'master',
  studyProgress: 1,
  stamina: 30,
  maxStamina: 100,
  spirit: 20,
  satiety: 20,
} as PetProfile;
const job = { minLevel: 10, minEducation: 'master', staminaCost: 20 } as PetJob;

describe('what the pet may do', () => {
  // The refusals sit one step past a limit: stamina 19 against 20, spirit 14 against 15, and
  // stamina 7 against the 8 that play needs. Play ignores spirit, so 0 is no obstacle.
  it.each([
    ['a lesson', canStartStudy, {}, true],
    ['a lesson while another runs', canStartStudy, { isStudying: true }, true],
    ['a lesson at work', canStartStudy, { isWorking: true }, false],
    ['a lesson after the last one', canStartStudy, { studyProgress: 3 }, false],
    ['a lesson when tired', canStartStudy, { stamina: 19 }, false],
    ['a lesson in low spirits', canStartStudy, { spirit: 14 }, false],
    ['play with just enough strength and no spirit', canPlay, { stamina: 8, spirit: 0 }, true],
    ['play with too little strength', canPlay, { stamina: 7 }, false],
    ['play when hungry', canPlay, { satiety: 14 }, false],
    ['play while resting', canPlay, { isResting: true }, false],
  ])('%s', (_, test, change, allowed) => {
    expect(test(catalog, { ...pet, ...change })).toBe(allowed);
  });

  // A boolean `canStart` settles the matter before anything else is looked at, which is why level
  // 99 and a resting pet still give true.
  it.each([
    ['fits', {}, {}, true],
    ['of a higher level', { minLevel: 13 }, {}, false],
    ['for a doctor', { minEducation: 'doctor' }, {}, false],
    ['that the server refuses', { canStart: false }, {}, false],
    ['that the server allows', { canStart: true, minLevel: 99 }, { isResting: true }, true],
  ])('a job %s', (_, ofJob, ofPet, allowed) => {
    expect(canStartJob(catalog, { ...pet, ...ofPet }, { ...job, ...ofJob } as PetJob)).toBe(allowed);
  });

  it('an unknown school meets no requirement', () => {
    // A school missing from the order has index -1, which is below the 0 of college.
    expect(educationMeets(catalog, 'kindergarten', 'college')).toBe(false);
    // An unknown requirement is refused even for the highest school; without the `includes` check
    // its index of -1 would let everyone pass.
    expect(educationMeets(catalog, 'doctor', 'kindergarten')).toBe(false);
    expect(educationMeets(catalog, 'kindergarten', undefined)).toBe(true);
  });
});

describe('names of what has been reached', () => {
  it('come from the catalog, else from the app, else from the key', () => {
    // The last case shows that a name inherited from `Object.prototype` is not taken for an entry
    // of the table.
    expect([
      educationLabel(catalog, 'master'),
      educationLabel(null, 'master'),
      educationLabel(null, 'constructor'),
    ]).toEqual(['硕士班', '硕士', 'constructor']);
    // The stage for level 1 was dropped for its empty label, so no stage starts at or below 1 and
    // the general wording is used.
    expect([1, 2, 10].map((level) => growthStageLabel(catalog, level))).toEqual(['成长中', '幼年期', '成长期']);
  });

  it('a title is reached at its threshold', () => {
    expect([59, 60].map((affection) => currentAffectionTitle(catalog, affection)?.title)).toEqual([
      undefined,
      '好搭子',
    ]);
    // After 60 comes 400, as the entry with the string '70' is not usable. At 400 itself nothing
    // higher is left.
    expect([60, 400].map((affection) => nextAffectionTitle(catalog, affection)?.title)).toEqual([
      '最佳拍档',
      undefined,
    ]);
  });

  it('stages cover the levels up to the highest one', () => {
    // The last stage has no successor to end it, so it runs to the catalog's `maxLevel` of 120.
    expect(growthStageRows(catalog, 12).at(-1)).toEqual({
      label: '成长期',
      minLevel: 10,
      maxLevel: 120,
      current: true,
    });
    const own = growthStageRows(null, 35);
    // The app's own next stage begins at 50, so this one ends at 49.
    expect(own.filter(({ current }) => current)).toEqual([
      { label: '青年期', minLevel: 35, maxLevel: 49, current: true },
    ]);
    expect(resolveCareRules(catalog)).toMatchObject({ maxLevel: 120, playSpiritGain: 15 });
  });

  it('explanations speak with the numbers of the server', () => {
    const { subtitle, sections } = statInfoContent('stage', pet, catalog);
    expect(subtitle).toBe('现在是成长期（Lv.12）');
    expect(sections[0].text).toContain('一共 2 个阶段；等级最高 120 级，到 10 级就成为「成长期」');
    expect(statInfoContent('education', pet, catalog).sections[0].text).toContain('大学 → 硕士班 → 博士，一共 3 级');
  });
});

describe('the care week', () => {
  it('begins on Monday at midnight in UTC+8', () => {
    // This moment is 23:59:59 on Sunday in UTC+8. Sunday lies six days after its Monday, hence
    // 2026-03-02; one second later the new week begins.
    expect(chinaCareDayKey(Date.parse('2026-03-08T15:59:59Z'))).toBe('2026-03-08');
    expect(chinaCareWeekKey(Date.parse('2026-03-08T15:59:59Z'))).toBe('2026-03-02');
    expect(chinaCareWeekKey(Date.parse('2026-03-08T16:00:00Z'))).toBe('2026-03-09');
  });

  // Two days earn 5 + 4 = 9 and the third would bring 3. Nine recorded days are cut to the seven
  // in the table, worth 17. In the strange table '3' becomes 3, 'x' and -2 become 0 and 1.7
  // becomes 1; without a `weekStart` the record counts as this week, so 3 of 4 points are earned.
  it.each([
    ['this week', { weekDays: 2, weekStart: '2026-03-09' }, { weekDays: 2, weekPointsEarned: 9, nextDayPoints: 3 }],
    ['a full week', { weekDays: 9, weekStart: '2026-03-09' }, { weekDays: 7, weekPointsEarned: 17, nextDayPoints: 0 }],
    [
      'an earlier week',
      { weekDays: 5, weekStart: '2026-03-02' },
      { weekDays: 0, weekPointsEarned: 0, nextDayPoints: 5 },
    ],
    [
      'a strange table',
      { weekDays: 1, weeklyDayPoints: ['3', 'x', -2, 1.7] },
      { weeklyDayPoints: [3, 0, 0, 1], weekPointsRemaining: 1 },
    ],
  ])('%s', (_, record, expected) => {
    const now = Date.parse('2026-03-10T02:00:00Z');
    expect(resolveAffectionDayProgress({ ...record, now })).toMatchObject(expected);
  });
});
