import { notHereYet } from '@/components/NotHereYet';

export const CollectionsScreen = notHereYet('收藏夹');
