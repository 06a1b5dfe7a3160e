import { notHereYet } from '@/components/NotHereYet';

export const MemoryReviewScreen = notHereYet('错题记忆复习');
