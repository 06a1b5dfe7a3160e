import { notHereYet } from '@/components/NotHereYet';

export const ForgettingCurveScreen = notHereYet('遗忘曲线');
