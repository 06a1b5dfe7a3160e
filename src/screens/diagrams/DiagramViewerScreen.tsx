/*
 * Holds the place of the 图示查看 page with the shared `notHereYet` component.
 */
import { notHereYet } from '@/components/NotHereYet';

export const DiagramViewerScreen = notHereYet('图示查看');
