import { notHereYet } from '@/components/NotHereYet';

export const PersonalLearningContentScreen = notHereYet('个人学习内容');
