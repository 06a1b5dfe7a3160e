import { notHereYet } from '@/components/NotHereYet';

export const FiveMovementsSixQiScreen = notHereYet('中医运气学习盘');
