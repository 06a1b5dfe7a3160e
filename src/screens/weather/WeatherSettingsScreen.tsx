/*
 * Makes the 天气设置 screen with `notHereYet`, adding nothing else.
 */
import { notHereYet } from '@/components/NotHereYet';

export const WeatherSettingsScreen = notHereYet('天气设置');
