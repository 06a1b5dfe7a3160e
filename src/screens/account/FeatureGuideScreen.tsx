import { notHereYet } from '@/components/NotHereYet';

export const FeatureGuideScreen = notHereYet('新功能介绍');
