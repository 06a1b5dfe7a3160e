/*
 * Answers false to both questions at once, without asking the user.
 */
import type { CalendarPermission } from './calendarPermission.types';

export const calendarPermission: CalendarPermission = { granted: async () => false, request: async () => false };
