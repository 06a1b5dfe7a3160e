import type { Outfit } from '../pet.ts';
import { FESTIVE } from './festive.ts';
import { KEEPSAKES } from './keepsakes.ts';
import { SCHOOL } from './school.ts';

/** By outfit id. */
export const OUTFITS: Readonly<Record<string, Outfit>> = { sprout: {}, ...SCHOOL, ...KEEPSAKES, ...FESTIVE };
