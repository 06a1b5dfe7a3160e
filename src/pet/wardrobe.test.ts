/*
 * Checks the rules for outfits, colour themes, school outfits and the speed recorder, mostly by
 * handing small made-up catalogs to pure functions and comparing what comes back. The helpers
 * build the least that a function needs, and each case adds the fields it is about. Many checks
 * use toMatchObject, which compares only the fields listed, so a field left out of an expectation
 * is not tested there. The recorder is the one thing here with state, and it gets a clock that the
 * test moves by hand.
 */
import { describe, expect, it } from 'vitest';
import type { AppThemeItem, PetCatalog, PetCatalogSkin, PetProfile } from '@/contracts/pet';
import { educationOutfitView, isEducationPromotion } from './educationOutfit';
import { ownedThemeHistory, unlockDetails } from './themeTexts';
import { applyThemeMutation, mergeWardrobeCatalog, remainingUnlockDays, wardrobeSkinState } from './wardrobe';
import { createWardrobeDiagnosticRecorder } from './wardrobeDiagnostics';
import { sortSkinsByOwnershipAndRarity, sortSkinsByRarity, wardrobeCategories } from './wardrobeOrder';

const skin = (id: string, more: Partial<PetCatalogSkin> = {}): PetCatalogSkin => ({ id, name: id, ...more });
const ids = (skins: readonly { id: string }[]) => skins.map(({ id }) => id).join(' ');

describe('outfits', () => {
  // A Map keeps a key where it was first set but holds the value set last, so the newer "a" still
  // stands before "b".
  it('the last entry of an outfit stands where its first one stood', () => {
    const merged = mergeWardrobeCatalog([skin('a'), skin('b'), skin('a', { name: 'newer' })]);
    expect(merged).toEqual([skin('a', { name: 'newer' }), skin('b')]);
  });

  // The trial row leaves trialSkinIds empty, so trialWearing follows there from the worn id alone.
  // Not being owned is what turns equipped into false for the same id.
  it.each([
    ['owned and worn', { unlocked: true }, [], 'x', { owned: true, equipped: true }],
    ['locked by the catalog, whatever the pet says', { unlocked: false }, ['x'], '', { owned: false }],
    ['owned by the pet where the catalog is silent', {}, ['x'], '', { owned: true, equipped: false }],
    [
      'worn on trial',
      { trialEquippable: true },
      [],
      'x',
      { equipped: false, trialAvailable: true, trialWearing: true },
    ],
  ])('%s', (_, more, ownedSkinIds, equippedSkinId, expected) => {
    expect(wardrobeSkinState(skin('x', more), { ownedSkinIds, trialSkinIds: [], equippedSkinId })).toMatchObject(
      expected,
    );
  });

  it('days are counted down to none', () => {
    const days = (unlockProgressTarget?: number, unlockProgressCurrent?: number) =>
      remainingUnlockDays(skin('x', { unlockProgressTarget, unlockProgressCurrent }));
    // In order: 7 - 5 leaves 2; 7 - 9 is held at 0; a missing current value counts as 0, so 7
    // remain; a target of 0 or none gives null, which means there is no number to reach.
    expect([days(7, 5), days(7, 9), days(7), days(0), days()]).toEqual([2, 0, 7, null, null]);
  });

  it('one outfit without a rarity keeps the others in their order, and stands last among its own', () => {
    const skins = [skin('plain'), skin('base', { rarity: 'base' }), skin('epic', { rarity: 'epic' })];
    const more = [...skins, skin('worn', { rarity: 'epic' }), skin('locked', { rarity: 'legendary' })];
    // "plain" has no rarity, so the whole list comes back unsorted. Without it, the two that
    // remain are sorted, epic before base.
    expect(ids(sortSkinsByRarity(skins))).toBe('plain base epic');
    expect(ids(sortSkinsByRarity(skins.slice(1)))).toBe('epic base');
    // Ownership weighs more than rarity, so "locked" comes last although it is legendary. "worn"
    // and "epic" tie on both, and being equipped decides between them.
    expect(ids(sortSkinsByOwnershipAndRarity(more, ({ id }) => id !== 'locked', 'worn'))).toBe(
      'worn epic base plain locked',
    );
  });

  it('each outfit has one source', () => {
    const counts = wardrobeCategories([
      skin('a', { educationLevel: 'college', limited: true }),
      skin('b', { unlockActivityStreakStartsOn: '2026-08-08' }),
    ]).map(({ key, count }) => `${key} ${count}`);
    // "a" is limited as well, but its education level is looked at first, so it counts once.
    // "daily" has nothing and is dropped, while "all" stays even for an empty catalog.
    expect(counts).toEqual(['all 2', 'education 1', 'event 1']);
    expect(wardrobeCategories([])).toMatchObject([{ key: 'all', count: 0 }]);
  });
});

describe('colour themes', () => {
  const theme = (more: Partial<AppThemeItem> = {}): AppThemeItem => ({
    id: 'peach',
    kind: 'standard',
    name: '蜜桃',
    owned: false,
    equipped: false,
    ...more,
  });

  // An owned theme falls back from its label to its price and then to being a default one. One
  // that is not owned gives its locked reason or its label, and with neither the price alone
  // yields null.
  it.each([
    [{ owned: true, unlockLabel: ' 连续答题七天 ' }, '解锁条件：连续答题七天'],
    [{ owned: true, priceCoins: 60 }, '解锁方式：60 金币'],
    [{ owned: true }, '解锁方式：默认主题'],
    [{ lockedReason: '还差一点', unlockLabel: '七天' }, '还差一点'],
    [{ unlockLabel: '七天' }, '解锁条件：七天'],
    [{ priceCoins: 60 }, null],
  ])('%o', (more, text) => expect(unlockDetails(theme(more))).toBe(text));

  it('an owned theme tells its story', () => {
    // The day is read in the local time zone: 02:00 UTC is 10:00 on the same 8 August at UTC+8.
    expect(ownedThemeHistory(theme({ priceCoins: 60, unlockedAt: '2026-08-08T02:00:00Z' }))).toBe(
      '解锁原因：60 金币解锁\n解锁于 2026/8/8',
    );
    // "soon" cannot be parsed as a time, so it is treated like a time that was not kept.
    expect(ownedThemeHistory(theme({ unlockedAt: 'soon' }))).toBe('解锁原因：默认主题\n解锁日期：历史记录暂未保存');
  });

  it('what the server answers to a purchase is written into the catalog', () => {
    const catalog = {
      appThemes: { coins: 120, items: [theme({ lockedReason: '60 金币' }), theme({ id: 'sprout', equipped: true })] },
    } as PetCatalog;
    // The coins are rounded down from 60.9 to 60. Only the id the pet reports as equipped stays
    // equipped, so "sprout" loses its mark when "peach" gains it.
    const changed = applyThemeMutation(catalog, { coins: 60.9, equippedAppThemeId: 'peach' } as PetProfile, 'peach');
    expect(changed.appThemes).toMatchObject({
      coins: 60,
      items: [
        { owned: true, equipped: true, lockedReason: '' },
        { owned: false, equipped: false },
      ],
    });
    // A pet without coins or an equipped theme leaves the 120 coins alone and falls back to
    // "sprout". The same catalog is used again, so this also depends on the first call not having
    // changed it.
    expect(applyThemeMutation(catalog, {} as PetProfile, 'peach').appThemes).toMatchObject({
      coins: 120,
      items: [{ equipped: false }, { equipped: true }],
    });
  });
});

describe('school outfits', () => {
  const outfit = (educationLevel: string) => ({ skinId: `education-${educationLevel}`, educationLevel, name: '' });
  // The gaps are deliberate inputs for the cases below: the food "gone" is not among the foods,
  // "education-doctor" is not among the skins, and master asks for 0 lessons.
  const catalog = {
    foods: [{ id: 'snack', name: '小饼干' }],
    toys: [],
    skins: [skin('education-master', { educationLevel: 'master', unlocked: false })],
    studyByEducation: {
      college: {
        requiredSessions: 8,
        outfit: outfit('college'),
        promotedOutfit: outfit('master'),
        graduationReward: { coins: 30, exp: 0, maxStaminaBonus: 2, foods: ['snack', 'gone'] },
      },
      master: { requiredSessions: 0, outfit: outfit('doctor') },
    },
    policy: { educationOrder: ['college', 'master', 'doctor'] },
  } as unknown as PetCatalog;
  const pet = (education: string, studyProgress: number) =>
    ({ education, studyProgress, ownedSkins: ['education-master'] }) as unknown as PetProfile;

  it('the next one waits at the end of the stage', () => {
    // 3 of 8 lessons is 37.5 percent, shown as 38. The catalog's unlocked: false outweighs the
    // pet's own list, and the unknown food gets a general name in the rewards.
    expect(educationOutfitView(catalog, pet('college', 3))).toMatchObject({
      completed: 3,
      percent: 38,
      skin: { id: 'education-master' },
      owned: false,
      promoted: true,
      rewards: ['30 金币', '精力上限 +2', '小饼干', '食物奖励'],
    });
    expect(educationOutfitView(catalog, pet('master', -1))).toMatchObject({
      required: 1,
      completed: 0,
      skin: undefined,
      promoted: false,
      rewards: [],
    });
    // "constructor" is a name that every plain object inherits, so a careless lookup would find
    // something. It has to count as an unknown stage.
    expect(educationOutfitView(catalog, pet('constructor', 1))).toBeNull();
  });

  it('only a step up is a promotion', () => {
    const steps = [
      ['college', 'doctor'],
      ['master', 'master'],
      ['master', 'college'],
      ['kindergarten', 'master'],
    ];
    // The last pair is no promotion because kindergarten is missing from educationOrder, so there
    // is no place to step up from.
    expect(steps.map(([from, to]) => isEducationPromotion(catalog, from, to))).toEqual([true, false, false, false]);
  });
});

it('the wardrobe writes down at most eight lines about its speed', () => {
  let time = 100;
  const lines: string[] = [];
  const recorder = createWardrobeDiagnosticRecorder({ now: () => time, emit: (line) => lines.push(line) });
  recorder.record('catalog-merge', -1);
  // The error has to reach the caller, and the time spent before it still has to be counted as one
  // card build of 1.234 ms.
  expect(() =>
    recorder.measure('card-build', () => {
      time += 1.234;
      throw new Error('no picture');
    }),
  ).toThrow('no picture');
  // A height of 0 makes the whole viewport invalid, so it stays null. The 1001 different cards
  // then run into the limit of 1000 ids, and the nine snapshots into that of eight lines.
  recorder.viewport(390, 0, 250, 2);
  for (let card = 0; card < 1001; card++) recorder.cardMounted(String(card), 100);
  for (let line = 0; line < 9; line++) recorder.snapshot('entered');
  expect(lines).toHaveLength(8);
  expect(JSON.parse(lines[0].replace('[wardrobe-diag] ', ''))).toMatchObject({
    schema: 'norvane.wardrobe-render/v1',
    elapsedMs: 1.23,
    cardRenders: 1,
    uniqueCardsMounted: 1000,
    viewport: null,
    timings: { 'card-build': { count: 1, totalMs: 1.23, maxMs: 1.23 } },
  });
});
