import { notHereYet } from '@/components/NotHereYet';

export const MipoHouseScreen = notHereYet('珀珀小屋');
