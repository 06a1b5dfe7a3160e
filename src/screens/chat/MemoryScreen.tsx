import { notHereYet } from '@/components/NotHereYet';

export const MemoryScreen = notHereYet('记忆');
