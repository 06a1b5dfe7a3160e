import { notHereYet } from '@/components/NotHereYet';

export const ExamScreen = notHereYet('学习');
