export type Holiday = { date: string; name: string; isOffDay: boolean };

const DAY_MS = 24 * 60 * 60_000;
const chinese = new Intl.DateTimeFormat('en-u-ca-chinese', { month: 'numeric', day: 'numeric', timeZone: 'UTC' });

/** 清明 falls on April 4 or 5; this rule holds for the whole century. */
const qingming = (year: number) => Math.floor((year % 100) * 0.2422 + 4.81) - Math.floor((year % 100) / 4);

const FIXED: Record<string, string> = { '01-01': '元旦', '05-01': '劳动节', '10-01': '国庆节' };
const LUNAR: Record<string, string> = { '1/1': '春节', '5/5': '端午节', '8/15': '中秋节' };

/** The seven public holidays of a year, on their own day. Bridge days are announced only late in the year before. */
export function holidaysOf(year: number): Holiday[] {
  const fixed = { ...FIXED, [`04-0${qingming(year)}`]: '清明节' };
  const found: Holiday[] = [];
  for (let at = Date.UTC(year, 0, 1); at < Date.UTC(year + 1, 0, 1); at += DAY_MS) {
    const date = new Date(at).toISOString().slice(0, 10);
    const name = fixed[date.slice(5)] ?? LUNAR[chinese.format(at)];
    if (name) found.push({ date, name, isOffDay: true });
  }
  return found;
}
