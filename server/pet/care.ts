/*
 * Holds the rules of the pet game as functions that change one `Pet` in place; storing it is left
 * to the caller. `catchUp` has to run before an action, because the actions rely on ended
 * activities being settled, daily counters reset and stamina being current. An action that refuses
 * throws before it has changed anything. Achievements are unlocked in `catchUp` alone, so what an
 * action earns is paid out the next time the pet is brought up to date.
 */
import type { EducationLevel } from '@/contracts/pet';
import { cnDayKey } from '@/core/days';
import { chinaCareWeekKey, WEEKLY_DAY_POINTS } from '@/pet/careCalendar';
import { PET_PLAY_STAMINA_REQUIRED } from '@/pet/catalogPolicy';
import { ACHIEVEMENTS, countOf } from '../achievements';
import { badRequest } from '../errors';
import { countTitleDay, isAchieved, limitedTitleKeys } from './limitedTitles';
import {
  CARE,
  EDUCATION,
  FOODS,
  JOBS,
  MAX_AFFECTION,
  MIN_ACTIVITY_SATIETY,
  MIN_ACTIVITY_SPIRIT,
  nextEducation,
  outfitOf,
  STAGES,
  studyCosts,
  TOYS,
} from './shop';
import { SKINS, THEMES } from './wardrobe';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

/**
 * `endsAt` is a moment in milliseconds, not a duration. `jobId` is set for work alone.
 */
type Activity = { kind: 'rest' | 'study' | 'work'; endsAt: number; jobId?: string };

/** Everything about one pet. Maps hold counts, or the time at which something was unlocked. */
export type Pet = {
  name: string;
  renames: number;
  avatarUrl: string | null;
  level: number;
  exp: number;
  stamina: number;
  maxStamina: number;
  satiety: number;
  spirit: number;
  coins: number;
  activity: Activity | null;
  /** Up to when idle recovery has been counted. */
  idleSince: number;
  education: EducationLevel;
  /**
   * Lessons finished at the present school; `promote` sets it back to 0.
   */
  studyProgress: number;
  studyingSubject: string;
  lastStudyDate: string | null;
  promotedTo: EducationLevel | null;
  /**
   * The day to which `playsToday` and `patsToday` belong.
   */
  careDate: string;
  playsToday: number;
  patsToday: number;
  affectionActiveDays: number;
  affectionWeekDays: number;
  affectionWeekStart: string;
  affectionActivityDate: string;
  lastLoginDate: string;
  /** By the names of `achievements.json`; what is missing was never counted. */
  counts: Record<'pats' | 'loginDays' | 'loginStreak' | 'focusSessions' | 'affection', number> & Record<string, number>;
  /** The records up to which `counts` is right, by subject. */
  countedUpTo?: Record<string, number | string | null>;
  /** When each was unlocked. */
  achievements?: Record<string, number>;
  /** The one that is shown at home. */
  showcase?: string[];
  lastCareDate?: string;
  /**
   * Stock by id. An entry that is used up stays with a count of 0, so test the count and not the
   * presence of the key.
   */
  foods: Record<string, number>;
  toys: Record<string, number>;
  skins: Record<string, number>;
  skinId: string;
  themes: Record<string, number>;
  themeId: string;
  /** Days that count towards a limited title, by its id. */
  titleDays?: Record<string, number>;
  /** The limited title on display; null shows none, absent the first. */
  titleKey?: string | null;
};

/**
 * The time under `skins.sprout` also serves as the day of joining when limited titles are worked
 * out, so it must not be rewritten later.
 */
export const newPet = (now: number): Pet => ({
  name: '珀珀',
  renames: 0,
  avatarUrl: null,
  level: 1,
  exp: 0,
  stamina: 100,
  maxStamina: 100,
  satiety: 80,
  spirit: 70,
  coins: 120,
  activity: null,
  idleSince: now,
  education: EDUCATION[0],
  studyProgress: 0,
  studyingSubject: '',
  lastStudyDate: null,
  promotedTo: null,
  careDate: '',
  playsToday: 0,
  patsToday: 0,
  affectionActiveDays: 0,
  affectionWeekDays: 0,
  affectionWeekStart: '',
  affectionActivityDate: '',
  lastLoginDate: '',
  counts: { pats: 0, loginDays: 0, loginStreak: 0, focusSessions: 0, affection: 0 },
  foods: { snack: 2 },
  toys: {},
  skins: { sprout: now, [outfitOf(EDUCATION[0]).skinId]: now },
  skinId: 'sprout',
  themes: { sprout: now },
  themeId: 'sprout',
});

/**
 * A negative count takes away. There is no lower bound here, so callers check the stock first.
 */
const add = (bag: Record<string, number>, id: string, count = 1) => {
  bag[id] = (bag[id] ?? 0) + count;
};
/**
 * Keeps the result between 0 and `max`, and `by` may be negative: 98 plus 5 gives 100, 2 minus 3
 * gives 0.
 */
const raise = (value: number, by: number, max = 100) => Math.max(0, Math.min(max, value + by));

export const nextLevelExp = (level: number) => 40 + level * 20;

/**
 * Several levels can be gained at once: 150 points at level 1 pay 60, then 80, and leave 10 at
 * level 3, unless the highest level stops it sooner. At that level points pile up unspent.
 */
export function gainExp(pet: Pet, exp: number) {
  pet.exp += exp;
  while (pet.level < CARE.maxLevel && pet.exp >= nextLevelExp(pet.level)) {
    pet.exp -= nextLevelExp(pet.level);
    pet.level++;
    pet.maxStamina = Math.min(CARE.maxStaminaCap, pet.maxStamina + CARE.levelUpMaxStaminaBonus);
  }
}

function promote(pet: Pet, to: EducationLevel, now: number) {
  // The reward belongs to the school being left, so it is read before `education` changes.
  const reward = STAGES[pet.education].reward;
  pet.education = to;
  pet.studyProgress = 0;
  pet.promotedTo = to;
  // An outfit that is already owned keeps its first unlock time.
  pet.skins[outfitOf(to).skinId] ??= now;
  if (!reward) return;
  pet.coins += reward.coins;
  pet.maxStamina = Math.min(CARE.maxStaminaCap, pet.maxStamina + reward.maxStaminaBonus);
  for (const food of reward.foods) add(pet.foods, food);
  for (const toy of reward.toys) add(pet.toys, toy);
  gainExp(pet, reward.exp);
}

const ENDED = { rest: 'petRests', study: 'petLessons', work: 'petJobs' } as const;

/**
 * Pays out an activity that has run its full time. It leaves `pet.activity` in place; `catchUp`
 * clears it directly afterwards, and without that the reward would come again on the next call.
 */
function finish(pet: Pet, { kind, jobId, endsAt }: Activity) {
  add(pet.counts, ENDED[kind]);
  if (kind === 'rest') {
    pet.stamina = raise(pet.stamina, CARE.restStaminaRecovery, pet.maxStamina);
    pet.spirit = raise(pet.spirit, CARE.restSpiritRecovery);
    gainExp(pet, 3);
  } else if (kind === 'work') {
    // A job that is no longer in the list pays no coins, but the experience still counts.
    pet.coins += JOBS.find((job) => job.id === jobId)?.coinReward ?? 0;
    gainExp(pet, 8);
  } else {
    pet.studyProgress++;
    // A lesson at the first school brings 6 points, at the second 8. This is worked out before a
    // promotion can change the school.
    gainExp(pet, 6 + EDUCATION.indexOf(pet.education) * 2);
    const next = nextEducation(pet.education);
    // `endsAt` dates the new outfit to the end of the lesson, not to the moment somebody looked.
    // Without a next school the progress stays full, and `study` then refuses.
    if (next && pet.studyProgress >= STAGES[pet.education].sessions) promote(pet, next, endsAt);
  }
}

/** Brings the pet up to now: what has ended, what it has regained, what it has earned. */
export function catchUp(pet: Pet, now: number) {
  const { activity } = pet;
  if (activity && now >= activity.endsAt) {
    finish(pet, activity);
    pet.activity = null;
    // Idle recovery starts when the activity ended, so the time between that and now is credited
    // just below.
    pet.idleSince = activity.endsAt;
  }
  if (!pet.activity) {
    const perPoint = CARE.idleStaminaRegenMinutesPerPoint * MINUTE;
    // Whole points only, and never fewer than 0 should the clock stand before `idleSince`.
    const points = Math.max(0, Math.floor((now - pet.idleSince) / perPoint));
    pet.stamina = raise(pet.stamina, points, pet.maxStamina);
    // Moves on by the time that was turned into points, so the rest is not lost. If a point took 5
    // minutes, 12 minutes would give 2 points and leave 2 minutes for the next call. Time spent at
    // full stamina is used up too.
    pet.idleSince += points * perPoint;
  }
  const today = cnDayKey(now);
  if (pet.careDate !== today) {
    pet.careDate = today;
    pet.playsToday = 0;
    pet.patsToday = 0;
  }
  if (pet.lastLoginDate !== today) {
    // The streak grows if the last visit was on the day of 24 hours ago, else it starts again at
    // 1. This needs the old `lastLoginDate`, which is overwritten two lines on.
    pet.counts.loginStreak = pet.lastLoginDate === cnDayKey(now - DAY) ? pet.counts.loginStreak + 1 : 1;
    pet.counts.loginDays++;
    pet.lastLoginDate = today;
    // Inside the check for a new day, so that a day counts once towards a title.
    countTitleDay(pet, today, now);
  }
  // Outfits and achievements come after the login counters, so a streak completed by this very
  // visit is rewarded at once.
  for (const { id, goal } of SKINS) {
    if (goal && countOf(pet, goal) >= goal.target) pet.skins[id] ??= now;
  }
  unlockAchievements(pet, now);
}

/** What was achieved stays so, whatever becomes of the records. Each brings its reward once. */
function unlockAchievements(pet: Pet, now: number) {
  pet.achievements ??= {};
  for (const achievement of ACHIEVEMENTS) {
    // The stored time is what prevents a second reward, even if the count later falls below the
    // target.
    if (pet.achievements[achievement.id] || !isAchieved(pet, achievement)) continue;
    pet.achievements[achievement.id] = now;
    pet.coins += achievement.rewardCoins;
    gainExp(pet, achievement.rewardExp);
  }
}

/** Days in a row on which somebody fed, patted or played with the pet. */
function countCare(pet: Pet, now: number) {
  const today = cnDayKey(now);
  if (pet.lastCareDate === today) return;
  // `careStreak` is absent from a new pet, hence the fallback. A day left out starts the streak
  // again at 1.
  pet.counts.careStreak = pet.lastCareDate === cnDayKey(now - DAY) ? (pet.counts.careStreak ?? 0) + 1 : 1;
  pet.lastCareDate = today;
}

export function gainAffection(pet: Pet, points: number) {
  pet.counts.affection = raise(pet.counts.affection, points, MAX_AFFECTION);
}

/** The first time together on a day brings the two closer, a little less with each day of the week. */
function spendTime(pet: Pet, now: number) {
  const today = cnDayKey(now);
  if (pet.affectionActivityDate === today) return;
  const week = chinaCareWeekKey(now);
  if (pet.affectionWeekStart !== week) {
    pet.affectionWeekStart = week;
    pet.affectionWeekDays = 0;
  }
  // The days already counted this week are the index: the first day takes entry 0, and a day
  // beyond the table brings nothing. The counter therefore rises after this line.
  gainAffection(pet, WEEKLY_DAY_POINTS[pet.affectionWeekDays] ?? 0);
  pet.affectionWeekDays++;
  pet.affectionActiveDays++;
  pet.affectionActivityDate = today;
}

/**
 * Builds the error without throwing it; callers write `throw refuse(...)`.
 */
const refuse = (message: string) => badRequest(message, 'pet_refused');

/** The one way to spend coins: `pets.change(userId, (pet) => pay(pet, price))`. Refuses what the pet cannot pay. */
export function pay(pet: Pet, price: number) {
  if (pet.coins < price) throw badRequest('金币不够啦', 'not_enough_coins');
  pet.coins -= price;
}

type Cost = ReturnType<typeof studyCosts>;
/**
 * Shared start of lessons and jobs. One sentence covers every reason for refusal, so the caller
 * supplies it.
 */
function begin(pet: Pet, activity: Activity, cost: Cost, refusal: string) {
  // Stamina must cover its cost in full, so it can be subtracted plainly. Spirit and satiety need
  // only reach a minimum, and `raise` stops them at 0 if the cost is higher.
  const ready =
    pet.stamina >= cost.staminaCost && pet.spirit >= MIN_ACTIVITY_SPIRIT && pet.satiety >= MIN_ACTIVITY_SATIETY;
  if (pet.activity || !ready) throw refuse(refusal);
  pet.stamina -= cost.staminaCost;
  pet.spirit = raise(pet.spirit, -cost.spiritCost);
  pet.satiety = raise(pet.satiety, -cost.satietyCost);
  pet.activity = activity;
}

/**
 * All refusals come first. `playToy` relies on this to keep the toy when the pet cannot play.
 */
function play(pet: Pet, now: number) {
  if (pet.activity) throw refuse('珀珀现在正在休息、学习或打工，先结束当前活动再陪它玩吧～');
  if (pet.stamina < PET_PLAY_STAMINA_REQUIRED) throw refuse('珀珀有点累，先休息一下吧。');
  if (pet.satiety < CARE.minPlaySatiety) throw refuse('珀珀有点饿，先喂点零食吧。');
  countCare(pet, now);
  spendTime(pet, now);
  pet.stamina -= PET_PLAY_STAMINA_REQUIRED;
  pet.satiety = raise(pet.satiety, -3);
  // Past the daily limit a game still costs stamina and satiety and still counts as time together,
  // but brings no spirit or experience.
  if (pet.playsToday < CARE.playMoodDailyLimit) {
    pet.spirit = raise(pet.spirit, CARE.playSpiritGain);
    gainExp(pet, CARE.playExpGain);
  }
  pet.playsToday++;
  add(pet.counts, 'petPlays');
}

/** What one can do with the pet. Each takes the pet as of now and changes it, or refuses in a sentence. */
export const actions = {
  // There is no check for an activity, so the pet can be patted while it rests, studies or works.
  pat(pet: Pet, now: number) {
    countCare(pet, now);
    spendTime(pet, now);
    if (pet.patsToday < CARE.patMoodDailyLimit) pet.spirit = raise(pet.spirit, CARE.patSpiritGain);
    // Compares what today's earlier pats have brought with the cap: with a gain of 2 and a cap of
    // 10, five pats would count. `patsToday` must rise after both checks.
    if (pet.patsToday * CARE.patExpGain < CARE.patExpDailyCap) gainExp(pet, CARE.patExpGain);
    pet.patsToday++;
    pet.counts.pats++;
  },
  feed(pet: Pet, now: number, foodId: string) {
    const food = FOODS.find(({ id }) => id === foodId);
    // A stock of 0 is refused just like a food that was never owned.
    if (!food || !pet.foods[food.id]) throw refuse('这个食物你还没有，先去商店买一点吧');
    add(pet.foods, food.id, -1);
    add(pet.counts, 'petMeals');
    countCare(pet, now);
    spendTime(pet, now);
    pet.satiety = raise(pet.satiety, food.satiety);
    pet.stamina = raise(pet.stamina, food.stamina, pet.maxStamina);
  },
  // The unused second parameter keeps the order of pet, time and choice that the other actions
  // have.
  buyFood(pet: Pet, _: number, foodId: string) {
    const food = FOODS.find(({ id }) => id === foodId);
    if (!food) throw refuse('商店里没有这种食物');
    // Throws when coins are short, so the food is added only once it is paid.
    pay(pet, food.price);
    add(pet.foods, food.id);
  },
  buyToy(pet: Pet, _: number, toyId: string) {
    const toy = TOYS.find(({ id }) => id === toyId);
    if (!toy) throw refuse('商店里没有这种玩具');
    pay(pet, toy.price);
    add(pet.toys, toy.id);
  },
  playFree: play,
  playToy(pet: Pet, now: number, toyId: string) {
    const toy = TOYS.find(({ id }) => id === toyId);
    if (!toy || !pet.toys[toy.id]) throw refuse('这个玩具你还没有，先去商店买一点吧');
    play(pet, now);
    add(pet.toys, toy.id, -1);
    pet.spirit = raise(pet.spirit, toy.spirit);
    gainAffection(pet, toy.affection);
  },
  // Resting costs nothing, and its gains come from `finish` when the time is up.
  rest(pet: Pet, now: number) {
    if (pet.activity) throw refuse('珀珀正在进行其他活动，先结束当前活动再试试吧～');
    pet.activity = { kind: 'rest', endsAt: now + CARE.restDurationMinutes * MINUTE };
  },
  study(pet: Pet, now: number, subject: string) {
    const stage = STAGES[pet.education];
    const refusal = '现在没法学习（可能在休息/打工，或精力等条件不够）';
    if (pet.studyProgress >= stage.sessions) throw refuse('珀珀已经学完了所有课程，去做点别的吧～');
    // Comes before `spendTime`, so that a refused lesson brings no affection.
    begin(pet, { kind: 'study', endsAt: now + stage.minutes * MINUTE }, studyCosts(pet.education), refusal);
    spendTime(pet, now);
    pet.studyingSubject = subject;
    pet.lastStudyDate = cnDayKey(now);
  },
  work(pet: Pet, now: number, jobId: string) {
    const refusal = '现在没法打这份工（可能在休息/学习，或等级、精力等条件不够）';
    const job = JOBS.find(({ id }) => id === jobId);
    // Schools are compared by their place in `EDUCATION`. A job without a minimum is open from the
    // first school; an unknown job passes here and is refused on the next line.
    const schooled = EDUCATION.indexOf(pet.education) >= EDUCATION.indexOf(job?.minEducation ?? EDUCATION[0]);
    if (!job || pet.level < job.minLevel || !schooled) throw refuse(refusal);
    // The job itself serves as the cost, since it carries the same cost fields as a lesson.
    begin(pet, { kind: 'work', jobId, endsAt: now + job.durationMs }, job, refusal);
    spendTime(pet, now);
  },
  /** Ended early, an activity brings nothing; what it cost is spent. */
  stop(pet: Pet, now: number, kind: Activity['kind']) {
    // An activity that `catchUp` has settled no longer matches, so a late stop changes nothing and
    // raises no error.
    if (pet.activity?.kind !== kind) return;
    pet.activity = null;
    // Recovery counts from now, so the time spent in the broken-off activity brings no stamina.
    pet.idleSince = now;
  },
  wear(pet: Pet, _: number, skinId: string) {
    const skin = SKINS.find(({ id }) => id === skinId);
    // An outfit on trial can be worn without being entered in `skins`, so it does not become owned
    // this way.
    if (!skin || !(pet.skins[skin.id] || canTryOn(skin))) throw refuse('还没拥有这个皮肤');
    pet.skinId = skin.id;
  },
  showAchievements(pet: Pet, ids: readonly string[]) {
    // One id that is not unlocked refuses the whole list and leaves the old showcase as it was.
    if (ids.some((id) => !pet.achievements?.[id])) throw refuse('还没有解锁这个成就');
    pet.showcase = [...ids];
  },
  showTitle(pet: Pet, key: string | null) {
    // null passes without a check, because it means showing no title.
    if (key !== null && !limitedTitleKeys(pet).includes(key)) throw refuse('还没有获得这个称号');
    pet.titleKey = key;
  },
  /** A theme is paid once; asking again costs nothing. */
  unlockTheme(pet: Pet, now: number, themeId: string) {
    const theme = THEMES.find(({ id }) => id === themeId);
    if (!theme) throw refuse('没有找到这套色系');
    if (pet.themes[theme.id]) return;
    pay(pet, theme.priceCoins);
    pet.themes[theme.id] = now;
  },
  wearTheme(pet: Pet, _: number, themeId: string) {
    // Looks at own keys only, so a name such as `constructor`, which every object inherits, does
    // not pass for an owned theme.
    if (!Object.hasOwn(pet.themes, themeId)) throw refuse('还没有解锁这套色系');
    pet.themeId = themeId;
  },
};

/** Outfits earned by coming back day after day may be worn from the first day. */
export const canTryOn = ({ goal }: (typeof SKINS)[number]) => goal?.count === 'loginStreak';
