import { notHereYet } from '@/components/NotHereYet';

export const WelcomeLetterScreen = notHereYet('给你的一封信');
