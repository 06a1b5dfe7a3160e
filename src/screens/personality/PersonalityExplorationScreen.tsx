/*
 * Builds the 人格探索 screen entirely with the shared `notHereYet` helper.
 */
import { notHereYet } from '@/components/NotHereYet';

export const PersonalityExplorationScreen = notHereYet('人格探索');
