/** Reading and writing the phone's calendar, always asked for together. A browser has no calendar and refuses. */
export interface CalendarPermission {
  granted(): Promise<boolean>;
  /** Asks the user where needed; true when both were granted. */
  request(): Promise<boolean>;
}
