/*
 * Exports the placeholder screen that notHereYet builds for the label 病历模拟已归档.
 */
import { notHereYet } from '@/components/NotHereYet';

export const ClinicalArchivedCasesScreen = notHereYet('病历模拟已归档');
