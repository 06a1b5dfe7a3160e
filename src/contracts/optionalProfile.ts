import type { JsonRecord } from '@/core/text';

export const GENDERS = ['woman', 'man', 'nonbinary', 'self_described', 'prefer_not_to_say'] as const;
export const BIRTHDAY_PRECISIONS = ['year', 'month', 'day'] as const;
export const MAX_SELF_DESCRIPTION = 40;

export type BirthdayPrecision = (typeof BIRTHDAY_PRECISIONS)[number];

/** What people may tell about themselves, each at the least detail they choose. Null is not given. */
export type OptionalProfile = {
  gender: (typeof GENDERS)[number] | null;
  /** The person's own word, with "self_described" only. */
  genderSelfDescription: string | null;
  birthdayPrecision: BirthdayPrecision | null;
  birthdayYear: number | null;
  birthdayMonth: number | null;
  birthdayDay: number | null;
};

export const EMPTY_PROFILE: OptionalProfile = {
  gender: null,
  genderSelfDescription: null,
  birthdayPrecision: null,
  birthdayYear: null,
  birthdayMonth: null,
  birthdayDay: null,
};

const FIELDS = Object.keys(EMPTY_PROFILE) as (keyof OptionalProfile)[];

/** Exactly the fields of a profile, whatever else came with them. */
export const compactProfile = (answer: JsonRecord | OptionalProfile) =>
  Object.fromEntries(FIELDS.map((field) => [field, (answer as JsonRecord)[field] ?? null])) as OptionalProfile;

export const sameProfile = (one: OptionalProfile, other: OptionalProfile) =>
  FIELDS.every((field) => one[field] === other[field]);

const within = (value: number | null, min: number, max: number) => value !== null && value >= min && value <= max;

/** Whether a birthday has all the parts that its precision names, no others, and can be a day of somebody's birth. */
export function validBirthday(profile: OptionalProfile, thisYear: number): boolean {
  const { birthdayPrecision: precision, birthdayYear: year, birthdayMonth: month, birthdayDay: day } = profile;
  if (!precision) return year === null && month === null && day === null;
  if (!within(year, 1900, thisYear)) return false;
  if (precision === 'year') return month === null && day === null;
  if (!within(month, 1, 12)) return false;
  if (precision === 'month') return day === null;
  const daysOfMonth = new Date(Date.UTC(Number(year), Number(month), 0)).getUTCDate();
  return within(day, 1, daysOfMonth);
}
