/*
 * Holds the place of the 我的图示 page with the shared `notHereYet` component.
 */
import { notHereYet } from '@/components/NotHereYet';

export const DiagramLibraryScreen = notHereYet('我的图示');
