const DAY_OFFSET_CN = 8 * 60 * 60 * 1000;

/** The calendar day in UTC+8, YYYY-MM-DD, wherever the phone is. */
export function cnDayKey(ms = Date.now()): string {
  return new Date(ms + DAY_OFFSET_CN).toISOString().slice(0, 10);
}

/** The calendar day on the phone's own clock, YYYY-MM-DD. */
export function localDayKey(ms = Date.now()): string {
  const date = new Date(ms);
  const two = (value: number) => String(value).padStart(2, '0');
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
}
