/*
 * Exports the placeholder screen that notHereYet builds for the label 病历模拟病例.
 */
import { notHereYet } from '@/components/NotHereYet';

export const ClinicalCaseScreen = notHereYet('病历模拟病例');
