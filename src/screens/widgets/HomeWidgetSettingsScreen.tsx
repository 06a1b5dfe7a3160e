/*
 * Makes the 桌面小组件 screen with `notHereYet`, adding nothing else.
 */
import { notHereYet } from '@/components/NotHereYet';

export const HomeWidgetSettingsScreen = notHereYet('桌面小组件');
