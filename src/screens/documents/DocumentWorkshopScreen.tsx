/*
 * Holds the place of the 文档工坊 page with the shared `notHereYet` component.
 */
import { notHereYet } from '@/components/NotHereYet';

export const DocumentWorkshopScreen = notHereYet('文档工坊');
