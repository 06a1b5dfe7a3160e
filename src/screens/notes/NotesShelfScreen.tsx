import { notHereYet } from '@/components/NotHereYet';

export const NotesShelfScreen = notHereYet('笔记');
