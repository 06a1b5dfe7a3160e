import { api } from '@/api';
import { useForegroundTask } from '@/native/useForegroundTask';
import { syncWellbeingCareNotifications } from '@/wellbeing/careReminders';

/** Plans the next care reminders at the start and on each return to the app, without ever asking for permission. */
export function useWellbeingCareNotificationSync(token: string | null, userId: string | null) {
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
    token && userId && `${userId} ${token}`,
  );
}
