/** The zone that was asked for last: to make a format takes a thousand times as long as to use it. */
let last: { timeZone: string; format: Intl.DateTimeFormat } | null = null;

function formatFor(timeZone: string): Intl.DateTimeFormat {
  if (last?.timeZone !== timeZone) {
    const format = new Intl.DateTimeFormat('sv-SE', { timeZone, dateStyle: 'short', timeStyle: 'medium' });
    last = { timeZone, format };
  }
  return last.format;
}

function offsetIn(timeZone: string, at: number): number {
  const shown = formatFor(timeZone).format(at);
  return Date.parse(`${shown.replace(' ', 'T')}Z`) - Math.floor(at / 1000) * 1000;
}

/** What the clocks of a zone show at a moment, written as if it were UTC. Throws for a zone that nobody knows. */
export const wallTime = (at: number, timeZone: string) => at + offsetIn(timeZone, at);

/** The moment at which the clocks of a zone show a time. */
export const momentOf = (wall: number, timeZone: string) => wall - offsetIn(timeZone, wall - offsetIn(timeZone, wall));
