import { notHereYet } from '@/components/NotHereYet';

export const LearningGoalsScreen = notHereYet('学习目标');
