/*
 * Exports the placeholder screen that notHereYet builds for the label 用药学习卡.
 */
import { notHereYet } from '@/components/NotHereYet';

export const DrugCardScreen = notHereYet('用药学习卡');
