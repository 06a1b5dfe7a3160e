/*
 * Makes the schedule screen by giving its title to notHereYet.
 */
import { notHereYet } from '@/components/NotHereYet';

export const ScheduleScreen = notHereYet('珀珀日程');
