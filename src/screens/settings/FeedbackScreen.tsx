import { notHereYet } from '@/components/NotHereYet';

export const FeedbackScreen = notHereYet('反馈');
