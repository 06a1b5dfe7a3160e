import { useEffect } from 'react';
import { api } from '@/api';
import { useAcceptPet } from '@/components/pet/useAcceptPet';
import { useForegroundTask } from '@/native/useForegroundTask';
import { pendingNavigation } from '@/navigation/pendingNavigation';
import { useBookkeepingReceiptReminderSync } from '@/notifications/useBookkeepingReceiptReminderSync';
import { useWellbeingCareNotificationSync } from './useWellbeingCareNotificationSync';

/**
 * What runs for the signed-in account, whatever gate is still open. The floating pet, weather and widgets add their lines
 * here when they are built.
 */
export function useAccountServices(token: string | null, userId: string | null) {
  const acceptPet = useAcceptPet();

  useEffect(() => {
    if (!token) return;
    const quietly = (work: Promise<unknown>) => work.catch(() => undefined);
    void quietly(api.syncHolidays(token));
    void quietly(api.syncCompanion(token));
  }, [token]);

  useForegroundTask(async (isCurrent) => {
    if (!token) return;
    const pet = await api.getPet(token).catch(() => null);
    if (pet && isCurrent()) await acceptPet(pet);
  }, token);

  useWellbeingCareNotificationSync(token, userId);
  useBookkeepingReceiptReminderSync(token ? userId : null, pendingNavigation.receiptReminderAccountReady);
}
