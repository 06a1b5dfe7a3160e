/*
 * Keeps two kinds of settings for a user: an optional personal profile and preferences for medical
 * content. Both are stored through `createPreference`, each under its own name and with its own
 * starting value. The profile is read by `readProfile`, which also checks fields against each
 * other; the preferences are checked one by one in their route.
 */
import { CONTENT_ANGLES, CONTENT_LEVELS, INITIAL_PREFERENCES } from '@/contracts/medicalPreferences';
import {
  BIRTHDAY_PRECISIONS,
  EMPTY_PROFILE,
  GENDERS,
  MAX_SELF_DESCRIPTION,
  type OptionalProfile,
  sameProfile,
  validBirthday,
} from '@/contracts/optionalProfile';
import { cnDayKey } from '@/core/days';
import type { JsonRecord } from '@/core/text';
import { badRequest } from '../errors';
import type { Family } from '../family';
import { choice, integer, optional, text } from '../input';
import { createPreference } from '../preferences';

/**
 * Gives a complete profile in which a field that was left out is null. Single fields are read
 * first, because the two checks at the end compare several of them.
 */
function readProfile(body: JsonRecord, thisYear: number): OptionalProfile {
  const given = <T>(key: keyof OptionalProfile, read: (key: string) => T) =>
    optional(body, key, () => read(key)) ?? null;
  // This bound is only a coarse one for year, month and day alike. A month of 13 gets through
  // here, so it is `validBirthday` that has to judge the date as a whole.
  const number = (key: string) => integer(body, key, 1, 9_999);
  const profile: OptionalProfile = {
    gender: given('gender', (key) => choice(body, key, GENDERS)),
    genderSelfDescription: given('genderSelfDescription', (key) => text(body, key, { max: MAX_SELF_DESCRIPTION })),
    birthdayPrecision: given('birthdayPrecision', (key) => choice(body, key, BIRTHDAY_PRECISIONS)),
    birthdayYear: given('birthdayYear', number),
    birthdayMonth: given('birthdayMonth', number),
    birthdayDay: given('birthdayDay', number),
  };
  const describesItself = profile.gender === 'self_described';
  // Both sides are booleans, so this refuses either mismatch: 'self_described' without a
  // description, and a description beside another gender or none.
  if (describesItself !== (profile.genderSelfDescription !== null)) throw badRequest('请补充自我描述。');
  if (!validBirthday(profile, thisYear)) throw badRequest('请填写真实存在的生日。');
  return profile;
}

/** What people tell about themselves so that the app suits them. All of it can be left out. */
export default {
  name: 'profile',
  routes(route, { db, now }) {
    const profiles = createPreference(db, now, 'optional profile', () => EMPTY_PROFILE);
    // A function, not a constant, so that a server that runs over New Year moves on to the new
    // year. The day key starts with its four digits.
    const thisYear = () => Number(cnDayKey(now()).slice(0, 4));
    route('GET', '/me/wellbeing-profile', ({ userId }) => profiles.read(userId).value);
    route('PUT', '/me/wellbeing-profile', ({ userId, body }) => {
      const profile = readProfile(body, thisYear());
      // A profile with nothing filled in is forgotten instead of stored; reading then falls back
      // to `EMPTY_PROFILE`.
      if (sameProfile(profile, EMPTY_PROFILE)) profiles.forget(userId);
      else profiles.write(userId, profile);
      return profile;
    });

    const learning = createPreference(db, now, 'medical learning', () => INITIAL_PREFERENCES);
    // These texts may be empty and keep the spaces at their ends, unlike the description in the
    // profile.
    const words = (body: JsonRecord, key: string, name: string) => text(body, key, { min: 0, trim: false, name });
    route('GET', '/preferences/medical', ({ userId }) => learning.read(userId).value);
    route('POST', '/preferences/medical', ({ userId, body }) => {
      learning.write(userId, {
        specialty: words(body, 'specialty', '专业方向'),
        topics: words(body, 'topics', '关注主题'),
        style: choice(body, 'style', CONTENT_ANGLES),
        difficulty: choice(body, 'difficulty', CONTENT_LEVELS),
      });
      // Reads back what was written, so the answer is what a GET would give.
      return learning.read(userId).value;
    });
  },
} satisfies Family;
