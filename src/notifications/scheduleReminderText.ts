/*
 * Writes the title and body of a schedule reminder: how long until the start, what and where, and
 * what the weather asks for. The lead is counted from the moment the reminder comes, but the
 * weather is looked up for the start. A forecast for the hour goes before one for the day, and
 * that before the current snapshot.
 */
import type { ScheduleOccurrence } from '@/contracts/schedule';
import { cnDayKey } from '@/core/days';

const MINUTE = 60_000;
const HOURLY_REACH_MS = 3 * 60 * MINUTE;

type Weather = { condition?: string | null; windLevel?: number | null };

/** What a reminder looks at in the weather. Anything may be missing. */
export type WeatherContext = {
  snapshot: Weather & { currentTempC?: number | null };
  hourly24: readonly (Weather & { forecastAt: number; tempC?: number | null })[];
  daily7: readonly (Weather & { date: string; highTempC?: number | null; lowTempC?: number | null })[];
};

/** What to take along for a start at that time. Empty when the weather asks for nothing. */
function weatherNote(startAt: number, { snapshot, hourly24, daily7 }: WeatherContext): string {
  const away = (forecastAt: number) => Math.abs(forecastAt - startAt);
  // Sorts a copy, since `sort` would reorder the caller's list.
  const [nearest] = [...hourly24].sort((a, b) => away(a.forecastAt) - away(b.forecastAt));
  // For a start at 15:00 a forecast for 18:00 still counts; one for 18:01 is too far off.
  const hour = nearest && away(nearest.forecastAt) <= HOURLY_REACH_MS ? nearest : undefined;
  const day = daily7.find(({ date }) => date === cnDayKey(startAt));

  const condition = hour?.condition ?? day?.condition ?? snapshot.condition;
  const wind = hour?.windLevel ?? day?.windLevel ?? snapshot.windLevel ?? 0;
  // A day has no single temperature, so its high and low are looked at on their own below.
  const temperature = hour?.tempC ?? snapshot.currentTempC;
  // A missing value becomes NaN, which fails every comparison, so it can't call for a note.
  const atLeast = (value: number | null | undefined, least: number) => (value ?? Number.NaN) >= least;
  const atMost = (value: number | null | undefined, most: number) => (value ?? Number.NaN) <= most;

  // The first match wins, so the order is the ranking: rain hides strong wind, and heat hides
  // cold.
  if (condition === 'storm') return '，可能有强降雨，带伞并留意通勤安全';
  if (condition === 'rain') return '，预计有雨，记得带伞';
  if (condition === 'snow') return '，可能有雪，注意保暖和路滑';
  if (wind >= 6) return '，风有点大，路上注意安全';
  // The day's high counts even if the hour itself is mild: 20 degrees at the start and a high of
  // 35 still ask for water.
  if (atLeast(temperature, 32) || atLeast(day?.highTempC, 34)) return '，天气较热，记得带水';
  if (atMost(temperature, 10) || atMost(day?.lowTempC, 8)) return '，天气偏凉，带件外套';
  return '';
}

function leadText(ms: number): string {
  // At least one minute, also when the start is now or has passed.
  const minutes = Math.max(1, Math.round(ms / MINUTE));
  // Only full hours are told in hours: 120 minutes become 2 hours, 90 stay 90 minutes.
  return minutes % 60 === 0 ? `${minutes / 60} 小时后` : `${minutes} 分钟后`;
}

const TITLES: Partial<Record<string, string>> = { course: '📚 课程提醒', shift: '🩺 值班提醒' };

/** What a reminder says when it comes at `triggerAt`. */
export function scheduleReminderText(
  occurrence: ScheduleOccurrence,
  triggerAt: number,
  weather: WeatherContext | null,
) {
  const { kind, title, startAt, location, shiftType } = occurrence;
  const lead = leadText(startAt - triggerAt);
  const what = `${title}${location ? ` · ${location}` : ''}`;
  const note = weather ? weatherNote(startAt, weather) : '';
  return {
    title: TITLES[kind] ?? '📅 日程提醒',
    body:
      kind === 'shift' && shiftType
        ? `${lead}${shiftType}：${what}，记得提前准备${note}。`
        : `${lead}${what}，珀珀提醒你留好准备时间${note}。`,
  };
}
