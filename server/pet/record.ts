/*
 * Keeps each user's pet as one JSON text in the `pets` table and turns it into the two answers the
 * app reads: the pet's own state and the catalogue of what can be owned. All access goes through
 * `change`, which loads or creates the pet, brings it up to the present, lets a callback mutate it
 * and stores the result in one transaction. The pet it returns can be given to `petAnswer` or
 * `catalogAnswer`, which derive mood, title, ownership and unlock progress from it.
 */
import type { AppThemeItem, PetCatalog, PetProfile } from '@/contracts/pet';
import { ACHIEVEMENTS, type Achievement, countOf, unitOf } from '../achievements';
import { createCounts } from '../counts';
import type { Db } from '../database';
import { canTryOn, catchUp, newPet, nextLevelExp, type Pet } from './care';
import { limitedTitleKeys, progressOf, shownTitleKey } from './limitedTitles';
import { AFFECTION_TITLES, CARE, FOODS, JOBS, outfitOf, policy, studyByEducation, TOYS } from './shop';
import { SKINS, THEMES } from './wardrobe';

/**
 * The pet is a single JSON text, so a new field on it needs no new column. The row goes with its
 * user as long as SQLite enforces foreign keys.
 */
export const petTables = `CREATE TABLE pets (
    user_id TEXT PRIMARY KEY REFERENCES users ON DELETE CASCADE,
    pet TEXT NOT NULL
  ) WITHOUT ROWID;`;

const RENAME_COINS = 50;
/**
 * The first rename is free; once `renames` has left zero, the next one costs 50 coins.
 */
export const renameCost = (pet: Pet) => (pet.renames === 0 ? 0 : RENAME_COINS);
/**
 * Each value must be a valid time in milliseconds, as `toISOString` throws on anything else.
 */
const isoDates = (times: Record<string, number>) =>
  Object.fromEntries(Object.entries(times).map(([id, at]) => [id, new Date(at).toISOString()]));

/**
 * The order of the tests is the priority: rest wins over hunger, hunger over tiredness, and all of
 * them over affection. A pet that is hungry and very fond of its owner therefore shows as hungry.
 */
function moodOf({ activity, satiety, spirit, stamina, counts }: Pet) {
  if (activity?.kind === 'rest') return 'sleepy';
  if (satiety <= CARE.hungrySatietyAtOrBelow) return 'hungry';
  if (spirit <= CARE.tiredSpiritAtOrBelow || stamina <= CARE.tiredStaminaAtOrBelow) return 'tired';
  if (counts.affection >= CARE.happyAffectionAtLeast) return 'happy';
  return stamina >= CARE.curiousStaminaAtLeast && satiety >= CARE.curiousSatietyAtLeast ? 'curious' : 'calm';
}

/** The pet as the app knows it. */
export function petAnswer(pet: Pet): PetProfile {
  const { activity, counts } = pet;
  // A pet has one activity at a time, so at most one of the three end times in the answer is not
  // 0.
  const endsAt = (kind: string) => (activity?.kind === kind ? activity.endsAt : 0);
  // Takes the last title whose threshold is reached, which needs the titles sorted upwards. At 70
  // affection the thresholds 0, 15 and 60 pass, and the title for 60 is taken.
  const title = AFFECTION_TITLES.filter(({ minAffection }) => minAffection <= counts.affection).at(-1);
  // A skin that is worn without an entry in `skins` is on trial: it goes into `trialSkinIds` and
  // stays out of `ownedSkins`. The education reward is present only while `promotedTo` is set.
  return {
    petName: pet.name,
    mipoAvatarUrl: pet.avatarUrl,
    renameCostNext: renameCost(pet),
    level: pet.level,
    exp: pet.exp,
    nextLevelExp: nextLevelExp(pet.level),
    affectionTitle: title && { icon: title.icon, title: title.title },
    mood: moodOf(pet),
    stamina: pet.stamina,
    maxStamina: pet.maxStamina,
    satiety: pet.satiety,
    spirit: pet.spirit,
    coins: pet.coins,
    affection: counts.affection,
    affectionActiveDays: pet.affectionActiveDays,
    affectionWeekDays: pet.affectionWeekDays,
    affectionWeekStart: pet.affectionWeekStart,
    affectionActivityDate: pet.affectionActivityDate,
    education: pet.education,
    educationReward: pet.promotedTo ? { outfit: outfitOf(pet.promotedTo) } : undefined,
    studyProgress: pet.studyProgress,
    studyingSubject: pet.studyingSubject,
    lastStudyDate: pet.lastStudyDate ?? '',
    isResting: activity?.kind === 'rest',
    restEndsAt: endsAt('rest'),
    isStudying: activity?.kind === 'study',
    studyEndsAt: endsAt('study'),
    isWorking: activity?.kind === 'work',
    workEndsAt: endsAt('work'),
    workingJobId: activity?.jobId ?? null,
    careDate: pet.careDate,
    playsToday: pet.playsToday,
    foods: pet.foods,
    toys: pet.toys,
    ownedSkins: Object.keys(pet.skins),
    trialSkinIds: pet.skins[pet.skinId] ? [] : [pet.skinId],
    equippedSkinId: pet.skinId,
    skinUnlockDates: isoDates(pet.skins),
    limitedTitleKeys: limitedTitleKeys(pet),
    equippedLimitedTitleKey: shownTitleKey(pet),
    equippedAppThemeId: pet.themeId,
  };
}

/** A price, and how far away it is. */
const priceText = (price: number, coins: number) =>
  price > coins ? `${price} 金币 · 还差 ${price - coins}` : `${price} 金币解锁`;

/** The pictures for the pet's card, each with the achievement that brings it. */
const BACKGROUNDS = {
  'morning-bloom': 'login_streak_7',
  'starlit-study': 'review_50',
  'deep-sea-lab': 'correct_100',
  'cloud-graduation': 'pet_study_20',
  'snow-focus': 'focus_streak_7',
};

/**
 * A background has no state of its own; it is owned exactly when its achievement has an entry on
 * the pet. Progress is capped at the target, so 130 correct answers out of 100 are told as 100.
 */
const backgrounds = (pet: Pet): AppThemeItem[] =>
  Object.entries(BACKGROUNDS).map(([id, achievementId]) => {
    // The cast holds only while each achievement id in `BACKGROUNDS` exists in `ACHIEVEMENTS`;
    // without a match the destructuring below would throw.
    const achievement = ACHIEVEMENTS.find((one) => one.id === achievementId) as Achievement;
    const { name, goal } = achievement;
    const owned = pet.achievements?.[achievementId] !== undefined;
    return {
      id,
      kind: 'limited',
      name,
      owned,
      equipped: false,
      unlockLabel: `解锁成就「${name}」后获得`,
      unlockProgressCurrent: Math.min(goal.target, progressOf(pet, achievement)),
      unlockProgressTarget: goal.target,
      unlockProgressUnit: unitOf(goal),
    };
  });

/** What there is to own, seen from one pet. */
export function catalogAnswer(pet: Pet): PetCatalog {
  // A theme that is not in `pet.themes` has no date here, so its `unlockedAt` is undefined.
  const unlockDates = isoDates(pet.themes);
  return {
    jobs: JOBS,
    foods: FOODS,
    toys: TOYS,
    skins: SKINS.map((skin) => {
      // Takes the raw goal out of what is sent; the app gets current progress, target and unit
      // instead. Without a goal all three are undefined.
      const { goal, ...shown } = skin;
      const unlocked = Boolean(pet.skins[skin.id]);
      return {
        ...shown,
        unlocked,
        limitedLabel: skin.limited ? '限定' : undefined,
        lockedReason: unlocked ? '' : skin.unlockLabel,
        trialEquippable: !unlocked && canTryOn(skin),
        unlockProgressCurrent: goal && Math.min(goal.target, countOf(pet, goal)),
        unlockProgressTarget: goal?.target,
        unlockProgressUnit: goal?.unit,
      };
    }),
    studyByEducation,
    policy,
    appThemes: {
      coins: pet.coins,
      items: [
        ...backgrounds(pet),
        ...THEMES.map((theme) => {
          // Even a theme that costs 0 needs an entry to count as owned. For a locked one the text
          // gives the gap: with 45 coins, a price of 60 is told as 15 short.
          const owned = Boolean(pet.themes[theme.id]);
          return {
            ...theme,
            kind: 'standard',
            owned,
            equipped: pet.themeId === theme.id,
            purchasable: !owned,
            lockedReason: owned ? '' : priceText(theme.priceCoins, pet.coins),
            unlockedAt: unlockDates[theme.id],
          };
        }),
      ],
    },
  };
}

export function createPets(db: Db, now: () => number) {
  // `pluck` makes `get` return the bare JSON text, or undefined when the user has no row yet.
  const find = db.prepare('SELECT pet FROM pets WHERE user_id = ?').pluck();
  const put = db.prepare('INSERT OR REPLACE INTO pets VALUES (?, ?)');
  const bringInCounts = createCounts(db, now);
  return {
    /**
     * Reads the pet as of now, lets `act` change it and keeps the result, all or nothing. The one way to the pet, also
     * for rewards from elsewhere.
     */
    change(userId: string, act: (pet: Pet, now: number) => void = () => {}): Pet {
      // A throw in `act` rolls everything back. `act` has to finish synchronously, because its
      // return value is ignored and changes made after an await would miss the write.
      return db.transaction(() => {
        const kept = find.get(userId) as string | undefined;
        // A user without a row gets a new pet, and since nothing was kept to compare it with, even
        // a plain read stores it.
        const pet: Pet = kept ? JSON.parse(kept) : newPet(now());
        bringInCounts(userId, pet);
        // The first catch-up gives `act` a pet that is current; the second runs on what `act` left
        // behind, before the pet is stored and returned.
        catchUp(pet, now());
        act(pet, now());
        catchUp(pet, now());
        const changed = JSON.stringify(pet);
        // Compares with the text that was read, so a call that changed nothing writes nothing.
        if (changed !== kept) put.run(userId, changed);
        return pet;
      })();
    },
  };
}
