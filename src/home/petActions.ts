/*
 * Pairs each request that changes the pet with a check on its record, so that a lost answer can be
 * settled by comparing the record before with the one after. Actions without a parameter are
 * constants; the others are built for one subject, job, food or toy, which both the request and
 * the check then use.
 */
import { api } from '@/api';
import type { PetProfile } from '@/contracts/pet';
import type { MipoActiveActivity } from '@/pet/careRecovery';

/** One change of the pet: how it is asked for, and how its record shows that it was made when the answer got lost. */
export type PetAction = {
  send(token: string): Promise<unknown>;
  /**
   * The newer record comes first. Both have the same type, so swapped arguments would compile and
   * turn the comparisons round.
   */
  isMade(after: PetProfile, before: PetProfile): boolean;
};

/**
 * An id that is not held counts as 0, so a first purchase shows as 0 to 1, and a last portion
 * whose entry is gone as 1 to 0.
 */
const count = (held: Record<string, number>, id: string) => held[id] ?? 0;

/**
 * A pat has no field to compare, so it counts as made. Starting and stopping are judged by the
 * flag afterwards, while free play needs today's count to have risen.
 */
export const petActions = {
  pat: { send: api.patPet, isMade: () => true },
  restStart: { send: api.restStart, isMade: ({ isResting }) => isResting },
  restStop: { send: api.restStop, isMade: ({ isResting }) => !isResting },
  studyStop: { send: api.studyStop, isMade: ({ isStudying }) => !isStudying },
  workStop: { send: api.workStop, isMade: ({ isWorking }) => !isWorking },
  playFree: { send: api.playFree, isMade: (after, before) => (after.playsToday ?? 0) > (before.playsToday ?? 0) },
} satisfies Record<string, PetAction>;

/** Ends what runs, with the name that a failure is told under. */
export const activityStops: Record<MipoActiveActivity['key'], readonly [string, PetAction]> = {
  rest: ['结束休息', petActions.restStop],
  study: ['结束学习', petActions.studyStop],
  work: ['结束打工', petActions.workStop],
};

export const studyStart = (subject?: string): PetAction => ({
  send: (token) => api.studyStart(token, subject),
  isMade: ({ isStudying }) => isStudying,
});
export const workStart = (jobId: string): PetAction => ({
  send: (token) => api.workStart(token, jobId),
  isMade: ({ isWorking }) => isWorking,
});
/**
 * Feeding uses up a portion, so fewer of this food must be left than before.
 */
export const feed = (foodId: string): PetAction => ({
  send: (token) => api.feedPet(token, foodId),
  isMade: (after, before) => count(after.foods, foodId) < count(before.foods, foodId),
});
export const buyFood = (foodId: string): PetAction => ({
  send: (token) => api.buyFood(token, foodId),
  isMade: (after, before) => count(after.foods, foodId) > count(before.foods, foodId),
});
/**
 * Playing uses up a toy, so its count is expected to fall as with food.
 */
export const playToy = (toyId: string): PetAction => ({
  send: (token) => api.playToy(token, toyId),
  isMade: (after, before) => count(after.toys, toyId) < count(before.toys, toyId),
});
export const buyToy = (toyId: string): PetAction => ({
  send: (token) => api.buyToy(token, toyId),
  isMade: (after, before) => count(after.toys, toyId) > count(before.toys, toyId),
});
