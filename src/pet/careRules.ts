/*
 * Supplies the numbers of care and the growth stages, using the catalog where it has them and the
 * app's own values otherwise. Rules are merged field by field, while stages are replaced as a
 * whole list. The rows for display join both: a stage ends just before the next one starts, and
 * the last ends at the resolved highest level.
 */
import type { CareRules, GrowthStage, PetCatalog } from '@/contracts/pet';
import { usableGrowthStages } from './catalogPolicy';

/** The numbers of care as the app knows them; the server's own replace them one by one. */
export const FALLBACK_CARE_RULES: Readonly<CareRules> = Object.freeze({
  maxLevel: 99,
  levelUpMaxStaminaBonus: 3,
  maxStaminaCap: 200,
  restDurationMinutes: 20,
  restStaminaRecovery: 10,
  restSpiritRecovery: 5,
  idleStaminaRegenMinutesPerPoint: 10,
  patMoodDailyLimit: 8,
  patSpiritGain: 1,
  patExpDailyCap: 10,
  patExpGain: 2,
  playMoodDailyLimit: 5,
  playSpiritGain: 15,
  playExpGain: 2,
  minPlaySatiety: 15,
  hungrySatietyAtOrBelow: 25,
  tiredSpiritAtOrBelow: 25,
  tiredStaminaAtOrBelow: 20,
  curiousStaminaAtLeast: 70,
  curiousSatietyAtLeast: 55,
  happyAffectionAtLeast: 60,
});

/**
 * Keep these in rising order: `growthStageRows` takes each end from the following entry and sorts
 * nothing itself.
 */
export const GROWTH_STAGES: readonly GrowthStage[] = [
  { label: '幼年期', minLevel: 1 },
  { label: '成长期', minLevel: 10 },
  { label: '少年期', minLevel: 20 },
  { label: '青年期', minLevel: 35 },
  { label: '成年期', minLevel: 50 },
  { label: '成熟期', minLevel: 70 },
  { label: '守护神', minLevel: 90 },
];

/**
 * The catalog's rules are spread last so that they win; a null catalog adds nothing.
 */
export const resolveCareRules = (catalog: PetCatalog | null): CareRules => ({
  ...FALLBACK_CARE_RULES,
  ...catalog?.policy?.careRules,
});

export type GrowthStageRow = { label: string; minLevel: number; maxLevel: number; current: boolean };

/** The stages with the levels that each covers. */
export function growthStageRows(catalog: PetCatalog | null, level: number): GrowthStageRow[] {
  const known = usableGrowthStages(catalog);
  const stages = known.length > 0 ? known : GROWTH_STAGES;
  return stages.map(({ label, minLevel }, index) => {
    const next = stages[index + 1];
    const maxLevel = next ? next.minLevel - 1 : resolveCareRules(catalog).maxLevel;
    // Both ends are inclusive. A level outside all ranges, such as one above `maxLevel`, marks no
    // row as current.
    return { label, minLevel, maxLevel, current: level >= minLevel && level <= maxLevel };
  });
}
