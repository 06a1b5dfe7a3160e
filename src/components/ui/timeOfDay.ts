import { isTimeOfDay } from '@/core/days';

const FALLBACK = '22:00';

/** Hours and minutes as they are typed: one or two digits each. */
export function timeFromFields(hourText: string, minuteText: string): string | null {
  const valid = (text: string, most: number) => /^\d{1,2}$/u.test(text) && Number(text) <= most;
  if (!valid(hourText, 23) || !valid(minuteText, 59)) return null;
  return `${hourText.padStart(2, '0')}:${minuteText.padStart(2, '0')}`;
}

export function fieldsFromTime(value: string): [hour: string, minute: string] {
  const time = isTimeOfDay(value) ? value : FALLBACK;
  return [time.slice(0, 2), time.slice(3)];
}

export const typedDigits = (text: string) => text.replace(/\D/gu, '').slice(0, 2);

/** One step up or down, round the clock. Anything that is no time counts from zero. */
export function stepField(text: string, step: 1 | -1, modulus: 24 | 60): string {
  const typed = /^\d{1,2}$/u.test(text) ? Number(text) : 0;
  const current = typed < modulus ? typed : 0;
  return String((current + step + modulus) % modulus).padStart(2, '0');
}
