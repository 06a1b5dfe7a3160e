/*
 * Exports a screen made by `notHereYet`, with its title alone.
 */
import { notHereYet } from '@/components/NotHereYet';

export const MipoGardenScreen = notHereYet('珀珀花园');
