/*
 * Has no state of its own; `notHereYet` supplies the screen.
 */
import { notHereYet } from '@/components/NotHereYet';

export const FootprintOceanMailboxScreen = notHereYet('澜汐信箱');
