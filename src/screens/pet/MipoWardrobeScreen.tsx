import { notHereYet } from '@/components/NotHereYet';

export const MipoWardrobeScreen = notHereYet('珀珀衣柜');
