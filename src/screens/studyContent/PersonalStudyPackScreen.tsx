import { notHereYet } from '@/components/NotHereYet';

export const PersonalStudyPackScreen = notHereYet('资料学习包');
