import { notHereYet } from '@/components/NotHereYet';

export const NoteEditorScreen = notHereYet('笔记编辑');
