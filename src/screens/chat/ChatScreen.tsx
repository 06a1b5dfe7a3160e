import { notHereYet } from '@/components/NotHereYet';

export const ChatScreen = notHereYet('聊天');
