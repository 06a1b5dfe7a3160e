/*
 * Reads the user's career and the catalog, and sets role and specialty together; setting answers
 * with a profile as reading does.
 */
import type { CareerCatalog, CareerProfile } from '@/contracts/career';
import { call } from '../call';

export const career = {
  getCareer: (token: string) => call<CareerProfile>('GET', '/career', token),
  getCareerCatalog: (token: string) => call<CareerCatalog>('GET', '/career/catalog', token),
  setCareer: (token: string, role: string, specialty: string) =>
    call<CareerProfile>('POST', '/career/set', token, { role, specialty }),
};
