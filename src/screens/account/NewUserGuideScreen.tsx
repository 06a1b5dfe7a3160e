import { notHereYet } from '@/components/NotHereYet';

export const NewUserGuideScreen = notHereYet('新手使用教程');
