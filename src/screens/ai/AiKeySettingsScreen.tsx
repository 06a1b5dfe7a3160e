import { notHereYet } from '@/components/NotHereYet';

export const AiKeySettingsScreen = notHereYet('AI密钥');
