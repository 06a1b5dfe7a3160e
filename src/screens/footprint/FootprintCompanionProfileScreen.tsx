/*
 * Calls `notHereYet` once, at import, for a titled screen.
 */
import { notHereYet } from '@/components/NotHereYet';

export const FootprintCompanionProfileScreen = notHereYet('小伙伴主页');
