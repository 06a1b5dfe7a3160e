/*
 * The screen is whatever `notHereYet` builds around this title.
 */
import { notHereYet } from '@/components/NotHereYet';

export const FloatingPetScreen = notHereYet('悬浮宠物设置');
