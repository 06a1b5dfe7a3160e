import { notHereYet } from '@/components/NotHereYet';

export const PreferencesScreen = notHereYet('学习偏好');
