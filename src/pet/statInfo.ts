/*
 * Writes the explanatory sheets for the pet's numbers. statInfoContent resolves the care rules
 * from the catalog once, then calls the builder that SHEETS holds for the asked key. The builders
 * put the current values of the pet and the rules into fixed sentences, so limits and gains in the
 * text follow the rules. The catalog may be null, and the stage and education texts have wording
 * for missing data.
 */
import type { CareRules, PetCatalog, PetProfile } from '@/contracts/pet';
import { growthStageRows, resolveCareRules } from './careRules';
import { educationLabel, educationProgressLabel, growthStageLabel } from './catalogPolicy';

export type PetStatKey = 'stage' | 'exp' | 'stamina' | 'satiety' | 'spirit' | 'coins' | 'education';

export type StatInfoSheet = { title: string; subtitle: string; sections: { title: string; text: string }[] };

type Subject = { pet: PetProfile; catalog: PetCatalog | null; rules: CareRules };

/**
 * The headings are the keys of an object and appear in the order they are written. Two sections of
 * one sheet therefore cannot share a heading.
 */
const sheet = (title: string, subtitle: string, sections: Record<string, string>): StatInfoSheet => ({
  title,
  subtitle,
  sections: Object.entries(sections).map(([heading, text]) => ({ title: heading, text })),
});

function educationLadderText(catalog: PetCatalog | null): string {
  // Levels whose label comes out empty are dropped before counting, so the number in the text
  // matches the names shown. Three labels give two arrows and 一共 3 级.
  const labels = (catalog?.policy?.educationOrder ?? []).map((level) => educationLabel(catalog, level)).filter(Boolean);
  // Without a catalog, a policy or any label, a general sentence replaces the list.
  return labels.length > 0 ? `${labels.join(' → ')}，一共 ${labels.length} 级` : '从幼儿园一路到博士，一级一级往上升';
}

/**
 * The record type demands a builder for each stat key, so a new key does not compile until it has
 * its sheet.
 */
const SHEETS: Record<PetStatKey, (subject: Subject) => StatInfoSheet> = {
  stage({ pet, catalog, rules }) {
    const rows = growthStageRows(catalog, pet.level);
    // Taken as the final stage, which relies on the rows running from lowest to highest. With no
    // rows it is undefined, and the text uses the maximum level and a general name instead.
    const last = rows.at(-1);
    return sheet('成长阶段', `现在是${growthStageLabel(catalog, pet.level)}（Lv.${pet.level}）`, {
      怎么成长: `攒经验升级就会进入下一个阶段，一共 ${rows.length} 个阶段；等级最高 ${rules.maxLevel} 级，到 ${last?.minLevel ?? rules.maxLevel} 级就成为「${last?.label ?? '最终阶段'}」。每个阶段有自己的颜色，上面的名字和小圆点就是当前阶段的颜色。`,
    });
  },
  exp: ({ pet, rules }) =>
    sheet('经验与等级', `Lv.${pet.level} · 经验 ${pet.exp}/${pet.nextLevelExp}`, {
      是什么: `珀珀的成长值。经验条攒满就升一级，最高 ${rules.maxLevel} 级；等级决定它处在哪个成长阶段（点上面的阶段名可以看全部阶段）。`,
      有什么用: `每升一级精力上限 +${rules.levelUpMaxStaminaBonus}（最高 ${rules.maxStaminaCap}）；等级也是职业称号和一部分成就的门槛。`,
      怎么获得: `每天前几次摸头各 +${rules.patExpGain} 经验（每天最多 ${rules.patExpDailyCap} 点）；每天前 ${rules.playMoodDailyLimit} 次陪它玩每次 +${rules.playExpGain} 经验；休息完成、学习和打工结束、答题与专注、小游戏、学历晋级奖励都会加经验。`,
    }),
  // The upper bound is the pet's own maximum, which grows; satiety and spirit are shown against a
  // fixed 100.
  stamina: ({ pet, rules }) =>
    sheet('精力', `${pet.stamina}/${pet.maxStamina}`, {
      是什么: `珀珀做事的体力。上限随等级和学历一起长：每升一级 +${rules.levelUpMaxStaminaBonus}，学历晋级另有加成，最高 ${rules.maxStaminaCap}。`,
      有什么用: `学习、打工和小游戏都要消耗精力，不够就开始不了；精力太低（${rules.tiredStaminaAtOrBelow} 以下）它会显示「累了」。`,
      怎么恢复: `主动休息一次（${rules.restDurationMinutes} 分钟）会回 ${rules.restStaminaRecovery} 点精力和 ${rules.restSpiritRecovery} 点心情。只有空闲时才会自然恢复：每 ${rules.idleStaminaRegenMinutesPerPoint} 分钟回 1 点；学习、打工期间不自然恢复，主动休息也不叠加空闲恢复。`,
    }),
  satiety: ({ pet, rules }) =>
    sheet('饱腹度', `${pet.satiety}/100`, {
      是什么: `珀珀吃没吃饱。低于 ${rules.hungrySatietyAtOrBelow} 会显示「饿了」，低于 ${rules.minPlaySatiety} 就没心情陪你玩了。`,
      有什么用: `饱腹度到 ${rules.curiousSatietyAtLeast}、精力到 ${rules.curiousStaminaAtLeast} 时珀珀最有好奇心；学习、打工和小游戏都会消耗一些。`,
      怎么恢复: '在首页给它喂食：零食、正餐、大餐用金币买，越贵回得越多；学历晋级会解锁新的食物。',
    }),
  spirit: ({ pet, rules }) =>
    sheet('心情', `${pet.spirit}/100`, {
      是什么: `珀珀当下的情绪值。低于 ${rules.tiredSpiritAtOrBelow} 它会显示「累了」；默契度到 ${rules.happyAffectionAtLeast} 以后，状态好的时候会显示「开心」。`,
      有什么用: '心情好时更愿意陪你学习和打工，也是陪玩、小游戏效果的基础；学习和打工会消耗一些心情。',
      怎么提升: `每天前 ${rules.patMoodDailyLimit} 次摸头各 +${rules.patSpiritGain}；每天前 ${rules.playMoodDailyLimit} 次陪它玩每次 +${rules.playSpiritGain}；用玩具、休息完成也会加。`,
    }),
  // Needs neither catalog nor rules: only the balance varies.
  coins: ({ pet }) =>
    sheet('金币', `${pet.coins} 枚`, {
      是什么: '珀珀的零花钱，也是你在澄屿里的通用积分。',
      有什么用: '买食物、玩具、装扮和主题，给笔记扩容；有些活动也用它兑换。',
      怎么获得: '打工是主要来源；学历晋级、成就、答题与专注奖励、小游戏，以及活动或维护补偿都会发金币。',
    }),
  // Progress within a level can be told only with a catalog; without one the subtitle is just the
  // label of the level.
  education: ({ pet, catalog }) =>
    sheet('学历', catalog ? educationProgressLabel(catalog, pet) : educationLabel(null, pet.education), {
      是什么: `珀珀的学业阶段：${educationLadderText(catalog)}。`,
      有什么用: '每晋一级都发金币、经验和精力上限奖励，并解锁新的食物和玩具；学历越高，每次学习消耗越大、收获也越多。',
      怎么提升: '在首页陪珀珀一次次完成学习，攒够本阶段要求的学习次数就晋级。',
    }),
};

/** What a number of the pet means, what it is for and how it grows. */
export const statInfoContent = (key: PetStatKey, pet: PetProfile, catalog: PetCatalog | null): StatInfoSheet =>
  SHEETS[key]({ pet, catalog, rules: resolveCareRules(catalog) });
