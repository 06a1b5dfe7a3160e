/*
 * Exports the placeholder screen that notHereYet builds for the label 临床工具.
 */
import { notHereYet } from '@/components/NotHereYet';

export const ClinicalToolsScreen = notHereYet('临床工具');
