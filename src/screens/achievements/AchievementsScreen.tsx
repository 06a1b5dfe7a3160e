import { notHereYet } from '@/components/NotHereYet';

export const AchievementsScreen = notHereYet('成就墙');
