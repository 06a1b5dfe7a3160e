import { cnDayKey } from '@/core/days';
import { ACHIEVEMENTS, type Achievement, countOf } from '../achievements';
import type { Pet } from './care';

/** Titles that can be earned only between two dates: for having joined then, or for a number of days with the app. */
const TITLES = ACHIEVEMENTS.filter(({ limited }) => limited);

const joinedOn = (pet: Pet) => cnDayKey(pet.skins.sprout);
const isWithin = (day: string, { from = '', until = '9999' }: Achievement['goal']) => from <= day && day <= until;

/** How far the pet's account is towards an achievement. */
export function progressOf(pet: Pet, { id, limited, goal }: Achievement): number {
  if (limited) return goal.count === 'joined' ? Number(isWithin(joinedOn(pet), goal)) : (pet.titleDays?.[id] ?? 0);
  return countOf(pet, goal);
}

export const isAchieved = (pet: Pet, achievement: Achievement) =>
  progressOf(pet, achievement) >= achievement.goal.target;

/** Its time has passed without this account. */
export const isMissed = (pet: Pet, { id, goal: { until = '9999' } }: Achievement, now: number) =>
  until < cnDayKey(now) && !pet.achievements?.[id];

/** The titles that a pet's account has earned, in the order in which they are listed. */
export const limitedTitleKeys = (pet: Pet): string[] =>
  TITLES.filter((title) => isAchieved(pet, title)).map(({ id }) => id);

/** Counts a day with the app, and hands over the outfits that come with a title. */
export function countTitleDay(pet: Pet, day: string, now: number) {
  pet.titleDays ??= {};
  for (const { id, goal } of TITLES) {
    if (goal.count === 'loginDays' && isWithin(day, goal)) pet.titleDays[id] = (pet.titleDays[id] ?? 0) + 1;
  }
  const earned = limitedTitleKeys(pet);
  for (const { id, outfit } of TITLES) {
    if (outfit && earned.includes(id)) pet.skins[outfit] ??= now;
  }
}

/** The title on display: the chosen one, or the first where nobody has chosen yet. */
export function shownTitleKey(pet: Pet): string | null {
  const earned = limitedTitleKeys(pet);
  if (pet.titleKey === null) return null;
  return earned.find((key) => key === pet.titleKey) ?? earned[0] ?? null;
}
