/** "解锁于 2026/8/8", or what is said of a time that was never kept. */
export function unlockDateLine(isoTime: string | undefined, unknown: string): string {
  const time = new Date(isoTime ?? Number.NaN);
  if (Number.isNaN(time.getTime())) return `解锁日期：${unknown}`;
  return `解锁于 ${time.getFullYear()}/${time.getMonth() + 1}/${time.getDate()}`;
}
