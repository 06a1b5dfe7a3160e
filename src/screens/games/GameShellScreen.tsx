import { notHereYet } from '@/components/NotHereYet';

export const GameShellScreen = notHereYet('小游戏');
