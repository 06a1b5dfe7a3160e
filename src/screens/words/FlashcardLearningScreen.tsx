import { notHereYet } from '@/components/NotHereYet';

export const FlashcardLearningScreen = notHereYet('刷卡学习');
