/*
 * Lets a user pick a role with a specialty and shows where they stand in it. The catalog and the
 * check of a choice both come from ROLES, so what is offered and what is accepted stay in step.
 */
import type { CareerCatalog } from '@/contracts/career';
import { badRequest } from '../errors';
import { createCareers, ROLES } from '../exam/careers';
import type { Family } from '../family';
import { text } from '../input';

/**
 * Builds an object with one entry per role, keyed by the role's name, so names in ROLES must be
 * unique or a later one replaces an earlier one.
 */
const byRole = <T>(read: (role: (typeof ROLES)[number]) => T) =>
  Object.fromEntries(ROLES.map((role) => [role.role, read(role)]));

const CATALOG: CareerCatalog = {
  labels: byRole(({ role }) => role),
  specialties: byRole(({ specialties }) => specialties),
  ranks: byRole(({ ranks }) => ranks.map(({ title, levelRequired }) => ({ title, levelRequired }))),
};

/** The profession somebody has chosen, and the titles that practice brings there. */
export default {
  name: 'career',
  routes(route, { db, now }) {
    const careers = createCareers(db, now);

    route('GET', '/career', ({ userId }) => careers.of(userId));
    route('GET', '/career/catalog', () => CATALOG);
    route('POST', '/career/set', ({ userId, body }) => {
      const role = text(body, 'role', { max: 100 });
      const specialty = text(body, 'specialty', { max: 100 });
      // The specialty has to belong to the chosen role; one that exists only under another role is
      // refused.
      if (!ROLES.some((known) => known.role === role && known.specialties.includes(specialty))) throw badRequest();
      careers.choose(userId, role, specialty);
      return careers.of(userId);
    });
  },
} satisfies Family;
