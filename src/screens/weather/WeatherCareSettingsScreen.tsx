/*
 * Makes the 天气关怀 screen with `notHereYet`, adding nothing else.
 */
import { notHereYet } from '@/components/NotHereYet';

export const WeatherCareSettingsScreen = notHereYet('天气关怀');
