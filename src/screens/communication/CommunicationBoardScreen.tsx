/*
 * Exports the placeholder screen that notHereYet builds for the label 沟通大字板.
 */
import { notHereYet } from '@/components/NotHereYet';

export const CommunicationBoardScreen = notHereYet('沟通大字板');
