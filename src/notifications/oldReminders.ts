import { onceUntilFailure } from '@/core/overlap';
import { keyValue } from '@/native/keyValue';
import { notifications } from '@/native/notifications';
import { retireLegacyPlanAlarms } from './planAlarms';

const KEY = 'reminderSchemaVersion';
const VERSION = 'v4-plan-alarm-retired-20260810';

const purged = onceUntilFailure(async () => {
  if ((await keyValue.get(KEY)) === VERSION) return;
  for (const { id } of await notifications.scheduled()) {
    if (id.startsWith('task-')) await notifications.cancel(id).catch(() => undefined);
  }
  await retireLegacyPlanAlarms();
  await keyValue.set(KEY, VERSION).catch(() => undefined);
});

/** Takes away what earlier versions of the app have planned, once per installation. Never fails; it tries again later. */
export const purgeOldReminders = (): Promise<void> => purged().catch(() => undefined);
