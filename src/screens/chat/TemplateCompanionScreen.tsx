import { notHereYet } from '@/components/NotHereYet';

export const TemplateCompanionScreen = notHereYet('快捷互动');
