/*
 * Takes its whole screen from `notHereYet`, adding only a title.
 */
import { notHereYet } from '@/components/NotHereYet';

export const FocusScreen = notHereYet('专注陪学');
