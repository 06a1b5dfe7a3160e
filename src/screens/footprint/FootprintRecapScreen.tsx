/*
 * Passes a title to `notHereYet` and exports the result.
 */
import { notHereYet } from '@/components/NotHereYet';

export const FootprintRecapScreen = notHereYet('足迹时光回看');
