function offsetIn(timeZone: string, at: number): number {
  const shown = new Date(at).toLocaleString('sv-SE', { timeZone });
  return Date.parse(`${shown.replace(' ', 'T')}Z`) - Math.floor(at / 1000) * 1000;
}

/** What the clocks of a zone show at a moment, written as if it were UTC. Throws for a zone that nobody knows. */
export const wallTime = (at: number, timeZone: string) => at + offsetIn(timeZone, at);

/** The moment at which the clocks of a zone show a time. */
export const momentOf = (wall: number, timeZone: string) => wall - offsetIn(timeZone, wall - offsetIn(timeZone, wall));
