/** The app checks it before it asks, the server whatever the app has checked. */
export const MIN_AGE = 18;
export const UNDERAGE_MESSAGE = '当前内测出于未成年人保护与审慎运营考虑，仅向年满 18 周岁的用户提供。';

/** Whole years. Without the day of birth, the month of birth itself counts as not reached. */
export const ageInYears = (birthYear: number, birthMonth: number, today: { year: number; month: number }): number =>
  today.year - birthYear - (today.month <= birthMonth ? 1 : 0);
