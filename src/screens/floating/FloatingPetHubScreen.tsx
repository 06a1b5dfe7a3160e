/*
 * Makes the screen at import by giving `notHereYet` its title.
 */
import { notHereYet } from '@/components/NotHereYet';

export const FloatingPetHubScreen = notHereYet('悬浮宠物');
