/*
 * Reads and replaces the optional profile and the care preferences. Each pair of read and write
 * shares one route constant from the contracts, so the two cannot drift apart.
 */
import type { OptionalProfile } from '@/contracts/optionalProfile';
import {
  WELLBEING_CARE_ROUTE,
  WELLBEING_PROFILE_ROUTE,
  type WellbeingCarePreferences,
} from '@/contracts/wellbeingCare';
import { call } from '../call';

export const wellbeing = {
  getOptionalProfile: (token: string) => call<OptionalProfile>('GET', WELLBEING_PROFILE_ROUTE, token),
  updateOptionalProfile: (token: string, profile: OptionalProfile) =>
    call<OptionalProfile>('PUT', WELLBEING_PROFILE_ROUTE, token, profile),
  getWellbeingCare: (token: string) => call<WellbeingCarePreferences>('GET', WELLBEING_CARE_ROUTE, token),
  // Takes only `cycle` and `partner`, though the answer is the whole of the preferences. The
  // narrowing holds for the compiler alone: the object is passed on as it is, with whatever else
  // it carries.
  updateWellbeingCare: (token: string, prefs: Pick<WellbeingCarePreferences, 'cycle' | 'partner'>) =>
    call<WellbeingCarePreferences>('PUT', WELLBEING_CARE_ROUTE, token, prefs),
};
