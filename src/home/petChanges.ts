import type { PetCatalog, PetProfile } from '@/contracts/pet';
import { educationLabel } from '@/pet/catalogPolicy';

/* What the home page tells when the pet's record has changed. */

export const petNameOf = ({ petName }: Pick<PetProfile, 'petName'>) => petName.trim() || '珀珀';

const STATS = { spirit: '心情', satiety: '饱腹', stamina: '精力', affection: '默契度', coins: '金币' } as const;
const MOST_STATS = 3;

const learned = (before: PetProfile, after: PetProfile) =>
  !after.isStudying && (after.studyProgress ?? 0) > (before.studyProgress ?? 0);

/** Something that took its time is over. That has words of its own, so the numbers are not told as well. */
const isCompletion = (before: PetProfile, after: PetProfile) =>
  (before.isWorking && !after.isWorking) || before.education !== after.education || learned(before, after);

/** "+20 饱腹  +10 精力"; empty when nothing changed that shows. */
export function statChanges(before: PetProfile, after: PetProfile): string {
  if (isCompletion(before, after)) return '';
  return (Object.keys(STATS) as (keyof typeof STATS)[])
    .map((stat) => ({ label: STATS[stat], change: Math.round(after[stat] - before[stat]) }))
    .filter(({ change }) => change !== 0)
    .slice(0, MOST_STATS)
    .map(({ label, change }) => `${change > 0 ? '+' : ''}${change} ${label}`)
    .join('  ');
}

export type Completion = { text: string | null; floats: string[] };

/** The news of work that is done, a lesson learned or a stage of school finished; the last one has the word. */
export function completionOf(before: PetProfile, after: PetProfile, catalog: PetCatalog): Completion {
  const name = petNameOf(after);
  const news: Completion = { text: null, floats: [] };
  if (before.isWorking && !after.isWorking) {
    const coins = after.coins - before.coins;
    const closer = after.affection > before.affection ? '默契度 +1' : '今日默契活动已记录';
    news.text = coins > 0 ? `${name}带着小金币袋回来啦！+${coins} 金币 · ${closer}` : `${name}打工回来啦，辛苦啦～`;
    if (coins > 0) news.floats.push(`+${coins} 金币`);
  }
  if (before.education !== after.education) {
    news.text = `🎓 恭喜毕业！${name}升入了 ${educationLabel(catalog, after.education)}～`;
  } else if (learned(before, after)) {
    news.text = '自习完成，进度 +1 学时～';
    news.floats.push('+1 学时');
  }
  return news;
}
