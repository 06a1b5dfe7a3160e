import { notHereYet } from '@/components/NotHereYet';

export const GameCenterScreen = notHereYet('小游戏中心');
