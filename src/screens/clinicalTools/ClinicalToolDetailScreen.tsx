/*
 * Exports the placeholder screen that notHereYet builds for the label 临床工具详情.
 */
import { notHereYet } from '@/components/NotHereYet';

export const ClinicalToolDetailScreen = notHereYet('临床工具详情');
