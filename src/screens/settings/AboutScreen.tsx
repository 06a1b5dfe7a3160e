import { notHereYet } from '@/components/NotHereYet';

export const AboutScreen = notHereYet('关于');
