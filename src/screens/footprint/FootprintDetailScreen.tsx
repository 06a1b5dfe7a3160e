/*
 * A single `notHereYet` call supplies the screen; the title differs.
 */
import { notHereYet } from '@/components/NotHereYet';

export const FootprintDetailScreen = notHereYet('足迹详情');
