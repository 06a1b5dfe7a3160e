import { useForegroundTask } from '@/native/useForegroundTask';
import { receiptReminderManager } from './receiptReminderManager';

/** Plans the account's receipt reminders, also on each return to the app. `onReady` comes once they are in place. */
export function useBookkeepingReceiptReminderSync(userId: string | null, onReady: (userId: string | null) => void) {
  useForegroundTask(
    (isCurrent) =>
      void receiptReminderManager.setAccount(userId).then(
        () => {
          if (isCurrent()) onReady(userId);
        },
        () => undefined,
      ),
    userId ?? 'nobody',
  );
}
