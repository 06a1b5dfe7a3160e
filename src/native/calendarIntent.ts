import { optionalModule } from './optionalModule';

/** Events of the app in the phone's calendar, each kept under a key of the app's. */
export type CalendarIntent = {
  /** "created" or "updated"; any other text means that the event was not written. */
  upsertEvent(
    sourceKey: string,
    title: string,
    startAt: number,
    endAt: number,
    allDay: boolean,
    location: string | null,
    description: string | null,
    rrule: string | null,
    defaultReminderMinutes: number,
  ): Promise<string>;
  /** "deleted", "not_found" or another text for a failure. */
  deleteEvent(sourceKey: string): Promise<string>;
  /** True when a calendar app was opened. */
  openCalendarApp(): Promise<boolean>;
};

/** Null in a build without the module. */
export const calendarIntent = optionalModule<CalendarIntent>('CalendarIntent');
