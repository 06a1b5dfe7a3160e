import { notHereYet } from '@/components/NotHereYet';

export const TasksScreen = notHereYet('计划');
