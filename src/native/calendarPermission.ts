// biome-ignore lint/correctness/useReactNativePlatformComponents: the phone is always an Android one
import { PermissionsAndroid } from 'react-native';
import type { CalendarPermission } from './calendarPermission.types';

/**
 * Both permissions are named here once, and the two methods use the pair together.
 */
const { READ_CALENDAR, WRITE_CALENDAR } = PermissionsAndroid.PERMISSIONS;

export const calendarPermission: CalendarPermission = {
  async granted() {
    // Only looks up the present state and shows no dialog; one of the two without the other counts
    // as false.
    const held = await Promise.all([READ_CALENDAR, WRITE_CALENDAR].map((name) => PermissionsAndroid.check(name)));
    return held.every(Boolean);
  },
  async request() {
    const answers = await PermissionsAndroid.requestMultiple([READ_CALENDAR, WRITE_CALENDAR]);
    // The answers come as a record by permission name, so a refusal of either one makes the whole
    // answer false.
    return [READ_CALENDAR, WRITE_CALENDAR].every((name) => answers[name] === PermissionsAndroid.RESULTS.GRANTED);
  },
};
