/*
 * Builds the bookkeeping screen by passing its name to `notHereYet`.
 */
import { notHereYet } from '@/components/NotHereYet';

export const BookkeepingScreen = notHereYet('记账');
