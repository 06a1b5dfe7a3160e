import { notHereYet } from '@/components/NotHereYet';

export const PrivacyDataScreen = notHereYet('我的数据与隐私');
