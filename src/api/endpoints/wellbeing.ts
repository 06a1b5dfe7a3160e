import type { OptionalProfile } from '@/contracts/optionalProfile';
import { call } from '../call';

export const wellbeing = {
  getOptionalProfile: (token: string) => call<OptionalProfile>('GET', '/me/wellbeing-profile', token),
  updateOptionalProfile: (token: string, profile: OptionalProfile) =>
    call<OptionalProfile>('PUT', '/me/wellbeing-profile', token, profile),
  getWellbeingCare: (token: string) => call('GET', '/me/wellbeing-care', token),
  updateWellbeingCare: (token: string, prefs: object) => call('PUT', '/me/wellbeing-care', token, prefs),
};
