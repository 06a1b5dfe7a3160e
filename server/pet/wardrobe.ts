/*
 * Lists the outfits and colour themes a pet can own, with their rarity or price and the words that
 * tell how to get them. The outfits of the school ladder are derived from the tables in the shop;
 * the others go through `skin`, which looks up the name in the character manifest and, unless one
 * is given, the goal by id. The catalogue adds to each entry what a single pet has of it. The ids
 * are the keys under which a pet keeps what it owns, so changing one would cut existing pets off
 * from it.
 */
import type { EducationLevel } from '@/contracts/pet';
import { defaultCharacterManifest, resolveSkin } from '@/pet/characterManifest';
import { type Goal, outfitGoal } from '../achievements';
import { EDUCATION, outfitOf, STAGES } from './shop';

type Rarity = 'legendary' | 'epic' | 'rare' | 'uncommon' | 'common' | 'base';

export type Skin = {
  id: string;
  name: string;
  description: string;
  rarity: Rarity;
  /** How to earn it, in words. */
  unlockLabel: string;
  /**
   * Set only on the outfits that come from the school ladder.
   */
  educationLevel?: EducationLevel;
  /**
   * The catalogue turns this into a label; it does not lock anything there.
   */
  limited?: boolean;
  /** Absent where what it asks for is not recorded here yet; such an outfit stays locked. */
  goal?: Goal;
};

/**
 * The default goal also applies when the options hold only `limited`, and even when `goal` is
 * passed as undefined, since a default parameter fills in for both.
 */
const skin = (
  id: string,
  rarity: Rarity,
  description: string,
  unlockLabel: string,
  { limited, goal = outfitGoal(id) }: Pick<Skin, 'limited' | 'goal'> = {},
): Skin => ({
  id,
  rarity,
  name: resolveSkin(defaultCharacterManifest, id).name,
  description,
  unlockLabel,
  goal,
  limited,
});

/**
 * One rarity for each step of the ladder, matched by index: step 4 is rare, step 7 legendary. A
 * ladder with more than these eight steps needs more entries here.
 */
const EDUCATION_RARITY: Rarity[] = ['common', 'common', 'uncommon', 'uncommon', 'rare', 'rare', 'epic', 'legendary'];

/**
 * These have no goal, so the catalogue gives no progress for them, only the words. The first level
 * has its own wording, because the pet begins there and is not promoted into it.
 */
const educationSkins: Skin[] = EDUCATION.map((educationLevel, index) => ({
  id: outfitOf(educationLevel).skinId,
  name: outfitOf(educationLevel).name,
  description: `珀珀读到${STAGES[educationLevel].label}时的样子，每种状态都有自己的神情。`,
  rarity: EDUCATION_RARITY[index],
  unlockLabel: index === 0 ? '入学就有' : `陪珀珀升入${STAGES[educationLevel].label}`,
  educationLevel,
}));

/**
 * The catalogue keeps this order. Two entries write their goal out instead of relying on the
 * lookup by id: a total of 7 study days for one, a login streak of 7 for the other.
 */
export const SKINS: Skin[] = [
  skin('sprout', 'base', '两片小叶子，一颗圆圆的心。你们第一次见面时的珀珀。', '从一开始就陪着你'),
  ...educationSkins,
  skin('peach-cafe', 'common', '暖桃色的围裙，把认真学习也过得有烟火气。', '第一次摸摸珀珀'),
  skin('cloud-researcher', 'uncommon', '轻云一样的研究装，适合带着问题出发。', '完成第一次专注'),
  skin('dawn-scholar', 'uncommon', '第一道题留下的晨光，别在胸前。', '完成第一道练习题'),
  skin('bamboo-scribe', 'uncommon', '青竹短衫，陪你把日常积累写成一卷。', '累计七个学习日', {
    goal: { count: 'studyDays', target: 7, unit: '天' },
  }),
  skin('wyde-scholar', 'rare', '一百道题汇成的一片浅澜。', '累计答题一百道'),
  skin('guardian', 'rare', '走了这么远，已经是彼此的好搭子。', '达到「好搭子」默契称号'),
  skin('autumn-runner', 'rare', '把每一步练习都算作里程。', '累计完成一千道题'),
  skin('night-focus', 'epic', '二十次安静的夜晚，攒成一身星光。', '完成二十局专注'),
  skin('snow-reader', 'epic', '雪夜的针织披风，纪念一次扎实的发挥。', '模拟考取得满分'),
  skin('dawn-companion', 'epic', '薄荷色的晨曦，连着七天与你道早安。', '连续登录七天'),
  skin('time-scribe', 'epic', '暖茶与青金，一笔一笔记下生活。', '连续记账七天'),
  skin('azure-study', 'epic', '云页翻动，七天没有停笔。', '连续答题七天'),
  skin('blossom-whisper', 'epic', '风铃响起来，是你又来聊天了。', '连续聊天七天'),
  skin('homecoming-starlight', 'legendary', '星光落进海面，又跟着你回家。', '连续登录七天', {
    limited: true,
    goal: { count: 'loginStreak', target: 7, unit: '天' },
  }),
  skin('everlight-court', 'legendary', '十五个日子点亮的星庭鎏金。', '累计登录十五天'),
  skin('gilded-ledger', 'legendary', '鎏金琉璃，照见十四天的认真。', '累计记账十四天'),
  skin('knowledge-star-crown', 'legendary', '一阶一阶走上来，头上就有了星星。', '累计答题十四天'),
  skin('verdant-lexicon', 'legendary', '三千个单词，变成湖蓝色的花边。', '累计掌握三千个单词'),
  skin('medical-english-graduate', 'legendary', '带着医学英语，去更远的地方。', '完成医学英语词书'),
  skin('starlit-dialogue', 'legendary', '极光很长，你们的话更长。', '累计聊天十四天'),
  skin('healer-lantern', 'legendary', '月白长衣与一盏不灭的小灯，敬每一位医者。', '2026 中国医师节限定', {
    limited: true,
  }),
  skin('together-wyde', 'legendary', '谢谢你在最开始的时候就来了。', '初澜感谢礼赠送', { limited: true }),
];

/**
 * A theme is bought with coins and has no goal; whether it is owned, worn or still too dear is
 * worked out for each pet in the catalogue.
 */
const theme = (id: string, name: string, description: string, priceCoins: number) => ({
  id,
  name,
  description,
  priceCoins,
});

/** Colour themes share their ids with the outfits whose colours they wear. */
export const THEMES = [
  theme('sprout', '初芽', '澄屿本来的颜色，像刚下过雨的叶子。', 0),
  theme('cloud-researcher', '云灰', '安静的灰蓝，适合久坐看书。', 60),
  theme('bamboo-scribe', '青竹', '竹影清凉，眼睛也歇一歇。', 60),
  theme('peach-cafe', '蜜桃', '软软的桃粉，像午后的甜点。', 60),
  theme('dawn-scholar', '晨光', '第一缕光照在书页上。', 80),
  theme('azure-study', '青霄', '抬头就是晴天。', 80),
  theme('autumn-runner', '秋日', '橙红的叶子落在跑道边。', 80),
  theme('snow-reader', '雪夜', '雪落无声，灯还亮着。', 80),
  theme('time-scribe', '旧纸', '茶色的纸，慢慢地写。', 120),
  theme('blossom-whisper', '花信', '花开的时候，风会先说。', 120),
  theme('night-focus', '星夜', '深紫的夜，只留一件事。', 120),
  theme('knowledge-star-crown', '星冠', '靛蓝的天，一颗一颗数过去。', 160),
];
