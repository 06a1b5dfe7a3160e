/*
 * Holds the fixed tables of the pet's economy: food, toys, jobs, the school ladder, affection
 * titles and the limits of care. Small builders turn minutes into milliseconds and lay costs out
 * as flat fields. `EDUCATION` sets the order of the ladder, and study costs, the next level and
 * the outfit of a level are looked up by position in it. From all this `studyByEducation` and
 * `policy` are put together once at load, as parts of the catalogue for the app.
 */
import type { EducationLevel } from '@/contracts/pet';
import { WEEKLY_DAY_POINTS } from '@/pet/careCalendar';
import { FALLBACK_CARE_RULES, GROWTH_STAGES } from '@/pet/careRules';
import { EDUCATION_OUTFIT_REWARDS } from '@/pet/characterManifest';

const MINUTE = 60_000;

/**
 * The graduation rewards in `STAGES` name these ids as plain strings, so an id changed here has to
 * be changed there too.
 */
export const FOODS = [
  { id: 'snack', name: '小饼干', price: 8, stamina: 2, satiety: 12 },
  { id: 'meal', name: '家常便当', price: 20, stamina: 6, satiety: 32 },
  { id: 'feast', name: '暖暖大餐', price: 45, stamina: 14, satiety: 70 },
];

/**
 * Each toy is also given once as a graduation reward in `STAGES`, again by its id.
 */
export const TOYS = [
  { id: 'ball', name: '小皮球', price: 15, spirit: 10, affection: 0 },
  { id: 'puzzle', name: '骨骼拼图', price: 25, spirit: 16, affection: 1 },
  { id: 'kite', name: '银杏风筝', price: 30, spirit: 20, affection: 1 },
  { id: 'blocks', name: '细胞积木', price: 35, spirit: 22, affection: 1 },
  { id: 'music_box', name: '八音盒', price: 50, spirit: 30, affection: 2 },
  { id: 'console', name: '掌上游戏机', price: 80, spirit: 45, affection: 2 },
];

type Costs = { staminaCost: number; spiritCost: number; satietyCost: number };
/**
 * The order is stamina, spirit, satiety. All three are plain numbers, so the type checker does not
 * notice swapped arguments.
 */
const costs = (staminaCost: number, spiritCost: number, satietyCost: number): Costs => ({
  staminaCost,
  spiritCost,
  satietyCost,
});

/**
 * Takes minutes and stores milliseconds: 45 becomes 2,700,000. `minEducation` stands last because
 * the first three jobs have none.
 */
const job = (
  id: string,
  name: string,
  minLevel: number,
  minutes: number,
  coinReward: number,
  cost: Costs,
  minEducation?: EducationLevel,
) => ({ id, name, minLevel, minEducation, durationMs: minutes * MINUTE, coinReward, ...cost });

/**
 * Pay per minute rises down the list, from 12 coins for 10 minutes (1.2 a minute) to 360 for 180
 * (2 a minute).
 */
export const JOBS = [
  job('chores', '整理小屋', 1, 10, 12, costs(8, 3, 4)),
  job('delivery', '校园跑腿', 3, 20, 26, costs(14, 5, 8)),
  job('waiter', '茶饮店帮手', 6, 30, 42, costs(18, 8, 10)),
  job('cashier', '书店收银', 10, 45, 66, costs(22, 10, 12), 'elementary'),
  job('clerk', '图书馆助理', 15, 60, 92, costs(26, 12, 14), 'middle'),
  job('tech', '检验科助手', 22, 90, 145, costs(32, 15, 18), 'high'),
  job('dev', '病历系统小工程师', 30, 120, 205, costs(38, 18, 20), 'college'),
  job('research', '实验室研究员', 40, 150, 275, costs(44, 20, 24), 'master'),
  job('prof', '带教老师', 55, 180, 360, costs(50, 22, 26), 'doctor'),
];

/**
 * The order comes from the outfit rewards, not from the keys of `STAGES`. Everything that works by
 * index, including the rarities in the wardrobe, depends on it.
 */
export const EDUCATION = EDUCATION_OUTFIT_REWARDS.map(({ educationLevel }) => educationLevel);

type Stage = {
  label: string;
  sessions: number;
  /**
   * The length of one session, not of the stage: kindergarten takes 3 sessions of 5 minutes, 15 in
   * all.
   */
  minutes: number;
  subjects: string[];
  /**
   * A food that is given twice is listed twice. The last stage has no reward, as no level follows
   * it.
   */
  reward?: { coins: number; exp: number; maxStaminaBonus: number; foods: string[]; toys: string[] };
};

const reward = (coins: number, exp: number, maxStaminaBonus: number, foods: string[], toys: string[] = []) => ({
  coins,
  exp,
  maxStaminaBonus,
  foods,
  toys,
});

/**
 * The `Record` type makes the compiler demand a stage for each education level.
 */
export const STAGES: Record<EducationLevel, Stage> = {
  kindergarten: {
    label: '幼儿园',
    sessions: 3,
    minutes: 5,
    subjects: ['认识身体', '洗手歌', '好好吃饭'],
    reward: reward(30, 20, 2, ['snack', 'snack'], ['ball']),
  },
  preschool: {
    label: '学前班',
    sessions: 5,
    minutes: 8,
    subjects: ['五官与感觉', '数一数骨头', '急救电话'],
    reward: reward(45, 30, 2, ['meal']),
  },
  elementary: {
    label: '小学',
    sessions: 8,
    minutes: 12,
    subjects: ['科学小实验', '营养与健康', '人体小百科', '阅读'],
    reward: reward(70, 50, 3, ['meal', 'snack'], ['puzzle']),
  },
  middle: {
    label: '初中',
    sessions: 12,
    minutes: 15,
    subjects: ['生物', '化学', '物理', '英语'],
    reward: reward(100, 80, 3, ['meal', 'meal'], ['kite']),
  },
  high: {
    label: '高中',
    sessions: 16,
    minutes: 20,
    subjects: ['生物与健康', '有机化学', '数学', '英语', '语文'],
    reward: reward(150, 120, 4, ['feast'], ['blocks']),
  },
  college: {
    label: '大学',
    sessions: 24,
    minutes: 25,
    subjects: ['系统解剖学', '生理学', '病理学', '药理学', '诊断学', '内科学', '外科学'],
    reward: reward(220, 180, 4, ['feast', 'meal'], ['music_box']),
  },
  master: {
    label: '硕士',
    sessions: 30,
    minutes: 35,
    subjects: ['医学统计', '文献精读', '临床轮转', '课题设计', '论文写作'],
    reward: reward(320, 260, 5, ['feast', 'feast'], ['console']),
  },
  doctor: {
    label: '博士',
    sessions: 40,
    minutes: 45,
    subjects: ['前沿综述', '独立课题', '学术报告', '教学实践', '学位论文'],
  },
};

/** Each step up the ladder asks a little more. */
export const studyCosts = (education: EducationLevel) => {
  // Costs grow with the position on the ladder: step 0 costs 6, 3 and 3, and step 3 costs 15, 6
  // and 9 of stamina, spirit and satiety.
  const step = EDUCATION.indexOf(education);
  return costs(6 + step * 3, 3 + step, 3 + step * 2);
};

/**
 * For the last level the index runs past the end, which gives undefined; callers take that as the
 * top of the ladder.
 */
export const nextEducation = (education: EducationLevel): EducationLevel | undefined =>
  EDUCATION[EDUCATION.indexOf(education) + 1];

/**
 * Safe to index this way because `EDUCATION` was mapped from the same array, entry for entry.
 */
export const outfitOf = (education: EducationLevel) => EDUCATION_OUTFIT_REWARDS[EDUCATION.indexOf(education)];

/**
 * `Object.fromEntries` gives up the exact keys, so the type of the result is keyed by any string,
 * not by `EducationLevel`.
 */
export const studyByEducation = Object.fromEntries(
  EDUCATION.map((education) => {
    const { label, sessions, minutes, subjects, reward: graduationReward } = STAGES[education];
    const next = nextEducation(education);
    // This local name hides the exported `policy` further down. At the last level `promotedOutfit`
    // and `graduationReward` are undefined.
    const policy = {
      label,
      requiredSessions: sessions,
      ...studyCosts(education),
      durationMs: minutes * MINUTE,
      subjects,
      outfit: outfitOf(education),
      promotedOutfit: next && outfitOf(next),
      graduationReward,
    };
    return [education, policy];
  }),
);

/** The numbers of care. They are told to the app too, since an older one may know others. */
export const CARE = FALLBACK_CARE_RULES;

/**
 * This and the two limits below also go out to the app through `policy`.
 */
export const MIN_ACTIVITY_SPIRIT = 15;
export const MIN_ACTIVITY_SATIETY = 15;
export const MAX_AFFECTION = 1000;

/**
 * Has to stay sorted upwards by `minAffection`, because the current title is found as the last one
 * reached. The entry at 0 gives even a new pet a title.
 */
export const AFFECTION_TITLES = [
  { title: '初次见面', icon: '🌱', minAffection: 0 },
  { title: '慢慢熟悉', icon: '🍃', minAffection: 15 },
  { title: '好搭子', icon: '🤝', minAffection: 60 },
  { title: '心照不宣', icon: '💛', minAffection: 180 },
  { title: '最佳拍档', icon: '🌟', minAffection: 400 },
  { title: '一路同行', icon: '🌈', minAffection: 800 },
];

/**
 * The weekly maximum is summed from the day points, so the two cannot disagree. The rest time is
 * kept in minutes among the care rules and sent in milliseconds.
 */
export const policy = {
  educationOrder: EDUCATION,
  growthStages: [...GROWTH_STAGES],
  affectionTitles: AFFECTION_TITLES,
  affectionWeeklyDayPoints: [...WEEKLY_DAY_POINTS],
  affectionWeeklyMaxPoints: WEEKLY_DAY_POINTS.reduce((sum, points) => sum + points, 0),
  maxAffection: MAX_AFFECTION,
  maxLevel: CARE.maxLevel,
  minActivitySpirit: MIN_ACTIVITY_SPIRIT,
  minActivitySatiety: MIN_ACTIVITY_SATIETY,
  minPlaySatiety: CARE.minPlaySatiety,
  restDurationMs: CARE.restDurationMinutes * MINUTE,
  restStaminaRecovery: CARE.restStaminaRecovery,
  restSpiritRecovery: CARE.restSpiritRecovery,
  careRules: CARE,
};
