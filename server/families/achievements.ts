/*
 * Shows a user's achievements with their progress and lets them wear at most one. Both routes go
 * through the pet record: reading calls `change` without an edit, and choosing passes an edit and
 * answers with the showcase of the pet that comes back.
 */
import type { AchievementShowcase, AchievementsAnswer } from '@/contracts/achievements';
import { ACHIEVEMENTS, unitOf } from '../achievements';
import { badRequest } from '../errors';
import type { Family } from '../family';
import { actions, type Pet } from '../pet/care';
import { isMissed, progressOf } from '../pet/limitedTitles';
import { createPets } from '../pet/record';

const showcaseOf = ({ showcase = [] }: Pet): AchievementShowcase => ({
  slotCount: 1,
  maxSlots: 1,
  equippedIds: showcase,
  nextSlotCost: null,
});

const answerOf = (pet: Pet, now: number): AchievementsAnswer => ({
  achievements: ACHIEVEMENTS.filter((achievement) => !isMissed(pet, achievement, now)).map((achievement) => {
    // `goal` and `outfit` are left out of the answer; the goal comes back as the progress fields
    // below.
    const { goal, outfit: _, ...shown } = achievement;
    const unlockedAt = pet.achievements?.[achievement.id];
    // An unlocked achievement shows its full target whatever the records say now. Otherwise
    // progress is capped at the target: 7 of 30 gives 23 percent, rounded down.
    const current = unlockedAt ? goal.target : Math.min(goal.target, progressOf(pet, achievement));
    return {
      ...shown,
      unlocked: unlockedAt !== undefined,
      unlockedAt,
      progressCurrent: current,
      progressTarget: goal.target,
      progressPercent: Math.floor((current / goal.target) * 100),
      progressUnit: unitOf(goal),
      progressStartsAt: goal.from,
    };
  }),
  showcase: showcaseOf(pet),
});

/** What was achieved, from the records of every subject, and the one that is worn. */
export default {
  name: 'achievements',
  routes(route, { db, now }) {
    const pets = createPets(db, now);
    route('GET', '/achievements', ({ userId }) => answerOf(pets.change(userId), now()));
    route('POST', '/achievements/showcase', ({ userId, body }) => {
      const { equippedIds: ids } = body;
      // An empty list passes too, and then no id is handed on to be worn.
      if (!Array.isArray(ids) || ids.length > 1 || !ids.every((id) => typeof id === 'string')) throw badRequest();
      return { showcase: showcaseOf(pets.change(userId, (pet) => actions.showAchievements(pet, ids))) };
    });
  },
} satisfies Family;
