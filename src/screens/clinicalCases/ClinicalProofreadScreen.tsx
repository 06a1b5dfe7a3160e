/*
 * Exports the placeholder screen that notHereYet builds for the label 病历校对.
 */
import { notHereYet } from '@/components/NotHereYet';

export const ClinicalProofreadScreen = notHereYet('病历校对');
