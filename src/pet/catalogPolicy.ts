/*
 * Turns the catalog's policy into labels and into early answers about lessons, jobs and play.
 * Labels look in the catalog first where it can supply one, then in the app's tables, and often
 * end with the raw key. Lists of stages and titles pass through one filter and sort, on which the
 * searches for the current and next entry rely. The checks on starting an activity combine what
 * the pet is doing with its strength; a threshold that the catalog leaves out blocks nothing.
 */
import type {
  AffectionTitle,
  EducationLevel,
  EducationStudyPolicy,
  GrowthStage,
  PetCatalog,
  PetJob,
  PetProfile,
} from '@/contracts/pet';
import { ownEntry } from '@/core/text';

/*
 * The server decides everything about the pet. These functions put its rules into words and tell in advance what it would
 * refuse, so that a button can say so.
 */

/** What any play needs. */
export const PET_PLAY_STAMINA_REQUIRED = 8;

const MOOD_LABELS: Record<string, string> = {
  calm: '安静',
  happy: '开心',
  sleepy: '困了',
  curious: '好奇',
  hungry: '饿了',
  tired: '累了',
};

const EDUCATION_LABELS: Record<EducationLevel, string> = {
  kindergarten: '幼儿园',
  preschool: '学前班',
  elementary: '小学',
  middle: '初中',
  high: '高中',
  college: '大学',
  master: '硕士',
  doctor: '博士',
};

/**
 * An unknown mood is shown by its key instead of failing.
 */
export const moodLabel = (mood: string): string => ownEntry(MOOD_LABELS, mood) ?? mood;

export const studyPolicy = (catalog: PetCatalog, level: string): EducationStudyPolicy | null =>
  ownEntry(catalog.studyByEducation ?? {}, level) ?? null;

export function educationLabel(catalog: PetCatalog | null, level: string): string {
  // `||` lets an empty label fall through to the app's name as well as a missing one.
  return (catalog && studyPolicy(catalog, level)?.label) || ownEntry(EDUCATION_LABELS, level) || level;
}

/** Entries with a name and a number, lowest first; equal ones keep the server's order. */
function usable<T>(entries: readonly T[] | undefined, name: keyof T, from: keyof T): T[] {
  // `Number.isFinite` does not convert, so a threshold of '70' is dropped. `filter` returns a new
  // array, which keeps `sort` from reordering the catalog's own list.
  return (entries ?? [])
    .filter((entry) => Boolean(entry[name]) && Number.isFinite(entry[from]))
    .sort((one, other) => Number(one[from]) - Number(other[from]));
}

export const usableGrowthStages = (catalog: PetCatalog | null): GrowthStage[] =>
  usable(catalog?.policy?.growthStages, 'label', 'minLevel');

const usableAffectionTitles = (catalog: PetCatalog | null): AffectionTitle[] =>
  usable(catalog?.policy?.affectionTitles, 'title', 'minAffection');

/**
 * The list rises, so the last stage at or below the level is the one reached. With stages at 2 and
 * 10, level 9 finds the one at 2, and level 1 finds none.
 */
export const growthStageLabel = (catalog: PetCatalog | null, level: number): string =>
  usableGrowthStages(catalog).findLast(({ minLevel }) => minLevel <= level)?.label ?? '成长中';

export const currentAffectionTitle = (catalog: PetCatalog | null, affection: number): AffectionTitle | null =>
  usableAffectionTitles(catalog).findLast(({ minAffection }) => minAffection <= affection) ?? null;

/**
 * Strictly greater: a title whose threshold has just been met is the current one, not the next.
 */
export const nextAffectionTitle = (catalog: PetCatalog | null, affection: number): AffectionTitle | null =>
  usableAffectionTitles(catalog).find(({ minAffection }) => minAffection > affection) ?? null;

export function educationMeets(catalog: PetCatalog, level: string, required: string | null | undefined): boolean {
  const order: readonly string[] = catalog.policy?.educationOrder ?? [];
  // With no requirement, or no order to compare by, nothing can be refused here.
  if (!required || order.length === 0) return true;
  // The requirement must be in the order; an unknown `level` then has index -1 and falls below it.
  return order.includes(required) && order.indexOf(level) >= order.indexOf(required);
}

export function educationProgressLabel(catalog: PetCatalog, pet: PetProfile): string {
  const policy = studyPolicy(catalog, pet.education);
  // With one of three sessions done this reads like `硕士班 · 1/3 次`. Without a policy there is no
  // total, so the other form gives just the count.
  if (policy) return `${policy.label} · ${pet.studyProgress}/${policy.requiredSessions} 次`;
  return `${educationLabel(catalog, pet.education)} · 已完成 ${pet.studyProgress} 次`;
}

const atLeast = (value: number, needed: number | undefined) => needed === undefined || value >= needed;

/** Whether the pet is fit for a lesson or a job. */
function fitFor({ staminaCost }: { staminaCost: number }, { policy }: PetCatalog, pet: PetProfile): boolean {
  return (
    pet.stamina >= staminaCost &&
    atLeast(pet.spirit, policy?.minActivitySpirit) &&
    atLeast(pet.satiety, policy?.minActivitySatiety)
  );
}

/** A lesson that is running is ended, not started, so studying itself is no obstacle. The same holds for jobs. */
export function canStartStudy(catalog: PetCatalog, pet: PetProfile): boolean {
  if (pet.isResting || pet.isWorking) return false;
  const lesson = studyPolicy(catalog, pet.education);
  // Where the catalog has no lesson for this schooling there is no cost or session limit to check,
  // so the answer is yes. Otherwise the sessions must not be used up: 3 of 3 is refused.
  return !lesson || (pet.studyProgress < lesson.requiredSessions && fitFor(lesson, catalog, pet));
}

export function canStartJob(catalog: PetCatalog, pet: PetProfile, job: PetJob): boolean {
  // The server's own verdict, yes or no, replaces the checks below, including those on rest and
  // strength.
  if (typeof job.canStart === 'boolean') return job.canStart;
  const qualified = pet.level >= job.minLevel && educationMeets(catalog, pet.education, job.minEducation);
  return qualified && !pet.isResting && !pet.isStudying && fitFor(job, catalog, pet);
}

export function canPlay(catalog: PetCatalog, pet: PetProfile): boolean {
  const free = !pet.isResting && !pet.isStudying && !pet.isWorking;
  // Spirit is left out, so a pet in low spirits can still play.
  return free && pet.stamina >= PET_PLAY_STAMINA_REQUIRED && atLeast(pet.satiety, catalog.policy?.minPlaySatiety);
}
