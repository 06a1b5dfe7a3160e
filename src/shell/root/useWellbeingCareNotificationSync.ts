import { api } from '@/api';
import { useStore } from '@/core/signals';
import { useForegroundTask } from '@/native/useForegroundTask';
import { permissionGrants } from '@/notifications/reminderChannel';
import { syncWellbeingCareNotifications } from '@/wellbeing/careReminders';

/** Plans the next care reminders at the start and on each return to the app, without ever asking for permission. */
export function useWellbeingCareNotificationSync(token: string | null, userId: string | null) {
  const grants = useStore(permissionGrants);
  useForegroundTask(
    async (isCurrent) => {
      if (!token) return;
      try {
        const preferences = await api.getWellbeingCare(token);
        if (isCurrent()) await syncWellbeingCareNotifications(preferences, { requestPermission: false });
      } catch (error) {
        console.warn('wellbeing care notification sync deferred', error);
      }
    },
    token && userId && `${userId} ${token} ${grants}`,
  );
}
