import { notHereYet } from '@/components/NotHereYet';

export const SpeechSettingsScreen = notHereYet('朗读设置');
