import ICAL from 'ical.js';
import { momentOf, wallTime } from '../zones';
import { ZONE } from './occurrences';

/** The clocks of a place. What they show is written as if it were UTC. */
export type Clock = { momentOf(shown: number): number; shownAt(moment: number): number };

const ahead = (ms: number): Clock => ({ momentOf: (shown) => shown - ms, shownAt: (moment) => moment + ms });
export const UTC = ahead(0);
const HERE = ahead(ZONE);

const MOST_ZONES = 50;
/** The parser follows each from its first year on, which takes a while. */
const MOST_RULES = 20;

const isHere = (zone: string) => /shanghai|beijing|china|chongqing|hong_kong|中国|北京/iu.test(zone);

function known(zone: string): Clock | null {
  try {
    wallTime(0, zone);
  } catch {
    return null;
  }
  return { momentOf: (shown) => momentOf(shown, zone), shownAt: (moment) => wallTime(moment, zone) };
}

/** Once a year, as on the last Sunday in October. What else a rule can say could keep the parser counting for ever. */
const YEARLY =
  /^(?:(?:FREQ=YEARLY|INTERVAL=1|BYMONTH=(?:[1-9]|1[0-2])|BYDAY=(?:[1-4]|-1)[A-Z]{2}|UNTIL=\w+|WKST=[A-Z]{2})(?:;|$))+$/u;

/** A zone with a name of the program's own, as the file describes it. */
function described(description: string): Clock | null {
  const rules = [...description.matchAll(/^RRULE:(.*)$/gimu)];
  if (rules.length > MOST_RULES || rules.some(([, rule]) => !YEARLY.test(rule.trim()))) return null;
  try {
    const zone = new ICAL.Timezone(new ICAL.Component(ICAL.parse(description)));
    const offset = (shown: number) => zone.utcOffset(ICAL.Time.fromJSDate(new Date(shown), true)) * 1000;
    offset(0);
    return {
      momentOf: (shown) => shown - offset(shown),
      shownAt: (moment) => moment + offset(moment + offset(moment)),
    };
  } catch {
    return null;
  }
}

/** The lines of all components with that name. One search for both ends would take hours where an end is missing. */
export function componentsIn(content: string, name: string): string[] {
  const [, ...rest] = content.split(new RegExp(`^BEGIN:${name}[ \\t]*$`, 'imu'));
  const end = new RegExp(`^END:${name}`, 'imu');
  return rest.map((text) => text.slice(0, text.search(end)));
}

/**
 * Finds the clocks that a calendar file tells its times by. Times without a zone, and those of one that nobody knows, are
 * read on the calendar of UTC+8.
 */
export function fileClocks(content: string, missing: (zone: string) => void) {
  const descriptions = componentsIn(content, 'VTIMEZONE')
    .slice(0, MOST_ZONES)
    .map((lines) => `BEGIN:VTIMEZONE${lines}END:VTIMEZONE`);
  const nameIn = (description: string) => /^TZID[^:]*:(.*)$/imu.exec(description)?.[1].trim();
  const clocks = new Map<string, Clock>();

  function find(zone: string): Clock {
    if (zone === '' || isHere(zone)) return HERE;
    const description = descriptions.find((each) => nameIn(each) === zone);
    const clock = known(zone) ?? (description ? described(description) : null);
    if (!clock) missing(zone);
    return clock ?? HERE;
  }

  return function clockOf(zone: string): Clock {
    const clock = clocks.get(zone) ?? find(zone);
    clocks.set(zone, clock);
    return clock;
  };
}
