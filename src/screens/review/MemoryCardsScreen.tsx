import { notHereYet } from '@/components/NotHereYet';

export const MemoryCardsScreen = notHereYet('记忆卡');
