/*
 * Lets `notHereYet` build the screen from the title given here.
 */
import { notHereYet } from '@/components/NotHereYet';

export const FootprintScreen = notHereYet('足迹');
