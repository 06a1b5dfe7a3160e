/*
 * Exports the placeholder screen that notHereYet builds for the label 临床工具分类.
 */
import { notHereYet } from '@/components/NotHereYet';

export const ClinicalCategoryScreen = notHereYet('临床工具分类');
