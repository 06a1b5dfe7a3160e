import { notHereYet } from '@/components/NotHereYet';

export const SettingsScreen = notHereYet('设置');
