/*
 * Exports the placeholder screen that notHereYet builds for the label 病历模拟文书.
 */
import { notHereYet } from '@/components/NotHereYet';

export const ClinicalDocumentScreen = notHereYet('病历模拟文书');
