import { notHereYet } from '@/components/NotHereYet';

export const MemorizeScreen = notHereYet('考点背诵');
