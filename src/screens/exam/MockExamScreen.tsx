import { notHereYet } from '@/components/NotHereYet';

export const MockExamScreen = notHereYet('模拟考场');
