import { notHereYet } from '@/components/NotHereYet';

export const CareerScreen = notHereYet('我的职业');
