import { notHereYet } from '@/components/NotHereYet';

export const HomeScreen = notHereYet('珀珀的家');
