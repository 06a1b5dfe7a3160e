import { notHereYet } from '@/components/NotHereYet';

export const KnowledgeTreeScreen = notHereYet('知识树');
