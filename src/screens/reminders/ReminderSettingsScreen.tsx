import { notHereYet } from '@/components/NotHereYet';

export const ReminderSettingsScreen = notHereYet('提醒设置');
