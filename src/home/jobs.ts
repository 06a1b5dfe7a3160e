/*
 * Turns a job into what can be shown of it: its minutes, its costs and whether the pet can start
 * it. The verdict comes from canStartJob alone; the list of obstacles in jobState only finds words
 * for it.
 */
import type { PetCatalog, PetJob, PetProfile } from '@/contracts/pet';
import { canStartJob, educationLabel, educationMeets } from '@/pet/catalogPolicy';

/**
 * Rounded to the nearest minute: 90,000 ms gives 2.
 */
export const minutesOf = (ms: number) => Math.round(ms / 60_000);

export const costsOf = ({
  staminaCost,
  spiritCost,
  satietyCost,
}: Pick<PetJob, 'staminaCost' | 'spiritCost' | 'satietyCost'>) =>
  `精力 -${staminaCost} · 心情 -${spiritCost} · 饱腹 -${satietyCost}`;

export type JobState = {
  /** The pet has to grow or learn more for it. */
  locked: boolean;
  canStart: boolean;
  /** What is in the way; empty when nothing is. */
  reason: string;
};

export function jobState(catalog: PetCatalog, pet: PetProfile, job: PetJob): JobState {
  const { policy } = catalog;
  const canStart = canStartJob(catalog, pet, job);
  const tooYoung = pet.level < job.minLevel;
  const tooLittleSchool = !educationMeets(catalog, pet.education, job.minEducation);
  // A minimum that is not set blocks nothing, and a value equal to it is enough.
  const short = (need: number | undefined, value: number) => need !== undefined && value < need;
  // The order is the priority, since only the first row that holds is told. The last one catches a
  // refusal that no row above explains.
  const reasons: [boolean, string][] = [
    [tooYoung, `Lv.${job.minLevel} 解锁`],
    [tooLittleSchool, `需要${educationLabel(catalog, job.minEducation ?? '')}学历`],
    [Boolean(job.blockedReason), job.blockedReason ?? ''],
    [pet.stamina < job.staminaCost, '精力不足'],
    [short(policy?.minActivitySpirit, pet.spirit), `心情需达到 ${policy?.minActivitySpirit}`],
    [short(policy?.minActivitySatiety, pet.satiety), `饱腹需达到 ${policy?.minActivitySatiety}`],
    [!canStart, '暂时不能开始'],
  ];
  const [, reason] = reasons.find(([holds]) => holds) ?? [true, ''];
  // Low stamina, spirit or satiety leaves locked false; only level and schooling set it.
  return { locked: tooYoung || tooLittleSchool, canStart, reason };
}
