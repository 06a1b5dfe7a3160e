/*
 * Exports the placeholder screen that notHereYet builds for the label 病历模拟.
 */
import { notHereYet } from '@/components/NotHereYet';

export const ClinicalCasesScreen = notHereYet('病历模拟');
