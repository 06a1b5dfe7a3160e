/*
 * Holds the place of the 图示工坊 page with the shared `notHereYet` component.
 */
import { notHereYet } from '@/components/NotHereYet';

export const DiagramStudioScreen = notHereYet('图示工坊');
