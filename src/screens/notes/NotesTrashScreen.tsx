import { notHereYet } from '@/components/NotHereYet';

export const NotesTrashScreen = notHereYet('笔记回收站');
