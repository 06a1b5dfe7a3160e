import type { AccountData } from '@/core/account';
import { files } from '@/native/files';

export const CALENDAR_TYPE = 'text/calendar';
const BEGINNING = '澄屿-珀珀日程-';

/**
 * Writes a calendar file for other apps. It stays, since they read it in their own time, until the account leaves the
 * phone.
 */
export async function writeCalendarFile(text: string, now = Date.now()): Promise<{ uri: string; name: string }> {
  const name = `${BEGINNING}${now}.ics`;
  const uri = files.uri('cache', name);
  await files.write(uri, text);
  return { uri, name };
}

export const calendarFileData: AccountData = {
  name: 'calendar files',
  async erase() {
    const written = files.list(files.uri('cache')).filter(({ name }) => name.startsWith(BEGINNING));
    await Promise.all(written.map(({ uri }) => files.delete(uri)));
  },
};
